/*
 * Lets an officer edit the guild shop's selection locally and send it once it is complete. Opening
 * the page hides its content and asks for the current selection; the reply fills two lists with
 * the same ids, one kept as the baseline and one that clicks change. An accepted click redraws the
 * count and the rows. The selection goes out only if it has the exact size, the guild can pay and
 * it differs from the baseline.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>The officers choose what the guild's shop sells tomorrow.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.ShopSelect, IsBox = true, NodePath = "SubPanels/ShopSelectPanel")]
public sealed class SubGuildSelectPanel : GuildPage
{
    /// <summary>
    /// The ids as last received. Clicks leave them alone, so that SendSelection can tell whether
    /// anything has changed.
    /// </summary>
    private readonly List<string> _lastSelectShopItems = [];
    private readonly List<string> _curSelectShopItems = [];

    protected override bool IsForOfficers => true;

    private static GuildMutualTimesTpl? Rule => TemplateManager.GetTemplateData<GuildMutualTimesData>()?.Find(Guild.guildInfo.level);

    protected override void OnInit()
    {
        BindClosing();
        CreateRowPool<GuildShopItem>(Need("GuildShopItem"));
        BindButton("btnRelease", SendSelection);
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
        _lastSelectShopItems.Clear();
        _lastSelectShopItems.AddRange(chosen);
        _curSelectShopItems.Clear();
        _curSelectShopItems.AddRange(chosen);
        IReadOnlyList<GuildShopTpl> goods = TemplateManager.GetTemplateData<GuildShopData>()?.GetAll() ?? [];
        ShowRowsFromStart<GuildShopItem>(Need<RecyclingList>("Choices"), goods.Count, (row, index) =>
            row.ShowChoice(goods[index], _curSelectShopItems.Contains(goods[index].ItemID), () => Toggle(goods[index])));
        ShowCount();
    }

    private void ShowCount()
    {
        Need<Text>("textShopMaxCount").Content = Rule is { } rule
            ? UtilTools.BuildConsumeString(_curSelectShopItems.Count, rule.ShopMaxCount)
            : "";
        Need<Text>("textShopSelectCost").Content = $"{Rule?.ShopSelectCost:N0}";
    }

    private void Toggle(GuildShopTpl good)
    {
        // Remove returns true if the good was chosen, so a click that deselects skips the unlock
        // and limit checks below.
        if (!_curSelectShopItems.Remove(good.ItemID))
        {
            if (!GuildShopItem.IsUnlocked(good))
            {
                GuildLife.ShowNotice("GuildInfoPanel_BuyLevel", good.UnlockLevel);
                return;
            }
            // Without a rule for the guild's level the limit is 0, so nothing can be added.
            if (_curSelectShopItems.Count >= (Rule?.ShopMaxCount ?? 0))
            {
                GuildLife.ShowNotice("GuildShopSlectItemCountMax");
                return;
            }
            _curSelectShopItems.Add(good.ItemID);
        }
        ShowCount();
        LoopScrollManager.RefreshData(Need<RecyclingList>("Choices"));
    }

    private void SendSelection()
    {
        if (Rule is not { } rule)
            return;
        // The count must match exactly: with a ShopMaxCount of 6 and 4 chosen, the notice says
        // that 2 are missing. The comparison with the baseline further down ignores order, as it
        // looks at counts and membership only.
        if (_curSelectShopItems.Count != rule.ShopMaxCount)
            GuildLife.ShowNotice("GuildInfoPanel_SelectShopItemCountLess", rule.ShopMaxCount - _curSelectShopItems.Count);
        else if (Guild.guildInfo.guildCapital < rule.ShopSelectCost)
            GuildLife.ShowNotice("GuildInfoMoneyLess");
        else if (_lastSelectShopItems.Count == _curSelectShopItems.Count && _lastSelectShopItems.TrueForAll(_curSelectShopItems.Contains))
            GuildLife.ShowNotice("GuildInfoItemEqual");
        else
        {
            GuildLife.OnLogicApplyGuildShopSelectList(_curSelectShopItems);
            Hide();
            GuildLife.OnLogicQueryGuildInfo();
        }
    }
}
