using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>The officers choose what the guild's shop sells tomorrow.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.ShopSelect, IsOver = true, At = "SubPanels/ShopSelectPanel")]
public sealed class SubGuildSelectPanel : GuildPage
{
    private readonly List<string> lastSelectShopItems = [];
    private readonly List<string> curSelectShopItems = [];

    protected override bool IsForOfficers => true;

    private static GuildMutualTimesTpl? Rule => TemplateManager.GetTemplateData<GuildMutualTimesData>()?.Find(Guild.guildInfo.level);

    protected override void OnInit()
    {
        BindClosing();
        PoolRows<GuildShopItem>(Need("GuildShopItem"));
        BindButton("btnRelease", Order);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildLife>().guildTShopListCallBack.Add(this, ShowGoods);
        Need("Root").Active = false;
        GuildLife.OnLogicGuildShopSelectList();
    }

    private void ShowGoods(List<string> chosen)
    {
        if (!IsOpened)
            return;
        Need("Root").Active = true;
        lastSelectShopItems.Clear();
        lastSelectShopItems.AddRange(chosen);
        curSelectShopItems.Clear();
        curSelectShopItems.AddRange(chosen);
        IReadOnlyList<GuildShopTpl> goods = TemplateManager.GetTemplateData<GuildShopData>()?.GetAll() ?? [];
        StartRows<GuildShopItem>(Need<RecyclingList>("Choices"), goods.Count, (row, index) =>
            row.ShowChoice(goods[index], curSelectShopItems.Contains(goods[index].ItemID), () => Toggle(goods[index])));
        ShowCount();
    }

    private void ShowCount()
    {
        Need<Text>("textShopMaxCount").Content = Rule is { } rule
            ? UtilTools.BuildConsumeString(curSelectShopItems.Count, rule.ShopMaxCount)
            : "";
        Need<Text>("textShopSelectCost").Content = $"{Rule?.ShopSelectCost}";
    }

    private void Toggle(GuildShopTpl good)
    {
        if (!curSelectShopItems.Remove(good.ItemID))
        {
            if (!GuildShopItem.IsUnlocked(good))
            {
                GuildLife.Tell("GuildInfoPanel_BuyLevel", good.UnlockLevel);
                return;
            }
            if (curSelectShopItems.Count >= (Rule?.ShopMaxCount ?? 0))
            {
                GuildLife.Tell("GuildShopSlectItemCountMax");
                return;
            }
            curSelectShopItems.Add(good.ItemID);
        }
        ShowCount();
        LoopScrollManager.RefreshData(Need<RecyclingList>("Choices"));
    }

    private void Order()
    {
        if (Rule is not { } rule)
            return;
        if (curSelectShopItems.Count != rule.ShopMaxCount)
            GuildLife.Tell("GuildInfoPanel_SelectShopItemCountLess", rule.ShopMaxCount - curSelectShopItems.Count);
        else if (Guild.guildInfo.guildCapital < rule.ShopSelectCost)
            GuildLife.Tell("GuildInfoMoneyLess");
        else if (lastSelectShopItems.Count == curSelectShopItems.Count && lastSelectShopItems.TrueForAll(curSelectShopItems.Contains))
            GuildLife.Tell("GuildInfoItemEqual");
        else
        {
            GuildLife.OnLogicApplyGuildShopSelectList(curSelectShopItems);
            Hide();
            GuildLife.OnLogicQueryGuildInfo();
        }
    }
}
