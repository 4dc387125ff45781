/*
 * Shows the guild shop's goods, lets the player pick one with a count, and buys it or, for a
 * locked good, petitions for an upgrade of the shop building. Opening registers the callbacks
 * before it asks for the goods; the reply rebuilds the list and settles on a choice. The chosen
 * good and the count are the state behind the detail view, which ShowChosen redraws after a change
 * of choice, count or money. A purchase reply updates the stock in place or, if it is null,
 * triggers a new query.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Guild;

/// <summary>The guild's shop: today's goods, then those that it doesn't sell today. The price is in contribution and copper.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Shop, IsBox = true, NodePath = "SubPanels/ShopPanel")]
public sealed class SubGuildShopPanel : GuildPage
{
    /// <summary>
    /// Goods from the reply come first, in its order. Goods known only from the templates follow
    /// with index -1.
    /// </summary>
    private readonly List<GuildShopUnit> _shopList = [];
    private GuildShopUnit? _chosen;
    private long _buyCount;

    private static MoneyRecordData Money => ObjectManager.mRole!.Get<Purse>().moneyData;

    protected override void OnInit()
    {
        BindClosing();
        CreateRowPool<GuildShopItem>(Need("GuildShopItem"));
        BindButton("btnAddCount", AddOne);
        // Stops at 1 but leaves a 0 alone: 5 becomes Max(4, 1) = 4, 1 becomes Max(0, 1) = 1, and 0
        // becomes Max(-1, 0) = 0.
        BindButton("btnSubCount", () => SetCount(Math.Max(_buyCount - 1, Math.Min(_buyCount, 1))));
        BindButton("btnMax", SetMaxCount);
        BindButton("btnCount", () =>
        {
            if (_chosen?.GeTpl is { } row)
                NumInputPanel.ShowInputPanel(0, row.MemberLimit, count => SetCount(count), isright: false);
        }, ButtonAniType.none);
        BindButton(Need<Button>("btnConfirm"), Confirm, ButtonAniType.none, coolTime: 1);
    }

    protected override void OnRole(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        guild.guildShopListCallBack.Add(this, ShowGoods);
        guild.guildBuyShopItemCallBack.Add(this, OnBought);
        // The costs are shown against the player's money, so a change of either currency redraws
        // them.
        Money.Amounts(CapitalType.CAPITAL_GUILD_CURRENCY).Add(this, _ => ShowChosen());
        Money.Amounts(CapitalType.CAPITAL_COPPER).Add(this, _ => ShowChosen());
        Need("exChangeView").Active = false;
        GuildLife.OnLogicQueryGuildShop();
    }

    protected override void OnHide()
    {
        // Forgetting the choice makes the next opening start with the first good and a count of 1.
        _shopList.Clear();
        (_chosen, _buyCount) = (null, 0);
        LoopScrollManager.Clear(Need<RecyclingList>("Goods"));
    }

    private void ShowGoods(List<GuildShopUnit> goods)
    {
        if (!IsOpened)
            return;
        if (goods.Count == 0)
        {
            GuildLife.ShowNotice("GuildStopLevelLow");
            Hide();
            return;
        }
        // The id outlives the refill of the list, so the player's choice can be found again among
        // the new units.
        string? before = _chosen?.itemID;
        _shopList.Clear();
        _shopList.AddRange(goods);
        _shopList.AddRange((TemplateManager.GetTemplateData<GuildShopData>()?.GetAll() ?? [])
            .Where(row => !goods.Exists(good => good.itemID == row.ItemID))
            .Select(static row => new GuildShopUnit { index = -1, itemID = row.ItemID, maxNum = row.MemberLimit }));
        // The fallback to the first entry can't fail, as an empty reply has already closed the
        // page.
        Choose(_shopList.Find(good => good.itemID == before) ?? _shopList[0]);
        ShowRowsFromStart<GuildShopItem>(Need<RecyclingList>("Goods"), _shopList.Count, (row, index) =>
        {
            var good = _shopList[index];
            row.Show(good, good == _chosen, () => Choose(good));
        });
    }

    private void Choose(GuildShopUnit good)
    {
        if (good == _chosen)
            return;
        _chosen = good;
        SetCount(1);
        LoopScrollManager.RefreshData(Need<RecyclingList>("Goods"));
    }

    private void SetCount(long count)
    {
        _buyCount = count;
        ShowChosen();
    }

    private void ShowChosen()
    {
        if (!IsOpened || _chosen is not { GeTpl: { } row } good)
            return;
        Need("exChangeView").Active = true;
        foreach (string button in (string[])["btnAddCount", "btnSubCount", "btnMax", "btnCount"])
            Node.FindBelow(button)!.GetComponent<Button>()!.Usable = !good.bLock;
        // For a locked good this button asks for an upgrade instead of buying, which needs a
        // guild.
        Need("btnConfirm").Active = !good.bLock || ObjectManager.mRole?.IsJionGuild() == true;
        BindText("textBtnConfirm", good.bLock ? "GuildListPanel_ContactBtn" : "Guide_Shop_Step_04");
        if (UtilsProp.GetItemInfo(good.itemID, 0) is { } item)
        {
            BindImage("BuyIcon", UtilsProp.GetItemIconPath(item));
            Need<Text>("BuyName").Content = UtilsProp.GetColorName(item);
        }
        Need<Text>("BuyDesc").Content = TextManager.GetPropsString($"{good.itemID}_desc") ?? "";
        Need<Text>("BuyNum").Content = $"{_buyCount}";
        Need<Text>("BuyContrib").Content = UtilTools.BuildConsumeString(Money.MGuildContribute, _buyCount * row.NeedContrib);
        Need<Text>("BuyMoney").Content = UtilTools.BuildConsumeString(Money.MCopper, _buyCount * row.NeedMoney);
    }

    private void AddOne()
    {
        if (_chosen?.GeTpl is not { } row)
            return;
        if (_buyCount >= row.MemberLimit)
        {
            SetCount(row.MemberLimit);
            GuildLife.ShowNotice("GuildInfoPanel_Err_BuyLimit");
        }
        else if (Guild.GetGuildContribution() < (_buyCount + 1) * row.NeedContrib)
            GuildLife.ShowNotice("GuildInfoPanel_Err_Contribute");
        else
            SetCount(_buyCount + 1);
    }

    private void SetMaxCount()
    {
        // Rounds down to what the contribution pays for, capped by the stock: 250 at 60 each gives
        // 4, and with 3 left the result is 3. The test for 0 avoids a division by zero.
        if (_chosen is { GeTpl: { } row } good)
            SetCount(row.NeedContrib == 0 ? 0 : Math.Min(Guild.GetGuildContribution() / row.NeedContrib, good.num));
    }

    private void Confirm()
    {
        if (_chosen is not { GeTpl: { } row } good)
            return;
        var purse = ObjectManager.mRole!.Get<Purse>();
        // Comparing the stock with at least 1 lets a sold-out good report the limit even at a
        // count of 0, as 0 < 1. With a stock of 5 and a count of 0 that test passes on to the zero
        // notice. Contribution is checked before copper, and a failure there skips the copper
        // check and its tip.
        if (good.bLock)
            AskForUpgrade();
        else if (good.num < Math.Max(_buyCount, 1))
            GuildLife.ShowNotice("GuildInfoPanel_Err_BuyLimit");
        else if (_buyCount <= 0)
            GuildLife.ShowNotice("GuildInfoPanel_Err_BuyZero");
        else if (purse.HaveEnoughMoney(CapitalType.CAPITAL_GUILD_CURRENCY, row.NeedContrib * _buyCount, jumpTo: true, showTip: true)
            && purse.HaveEnoughMoney(CapitalType.CAPITAL_COPPER, row.NeedMoney * _buyCount, jumpTo: true, showTip: true))
            GuildLife.OnLogicBuyGuildShopItem(good.index, (int)_buyCount);
    }

    private static void AskForUpgrade() =>
        Ask(TextManager.GetUIString($"GuildBuildCallMaster{(int)GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN}"), static () =>
        {
            GuildLife.OnLogicGuildAddPetition(GuildLife.GetPettionTypeByBuildType(GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN));
            GuildLife.ShowNotice("Team_CallInfoAddSuccess");
        });

    private void OnBought(GuildShopUnit? bought)
    {
        if (!IsOpened)
            return;
        if (bought is null)
        {
            GuildLife.OnLogicQueryGuildShop();
            return;
        }
        GuildLife.ShowNotice("WelfarePanel_BuySuccessTip");
        // Goods from the templates share index -1, so the index alone wouldn't identify a unit.
        if (_shopList.Find(good => good.index == bought.index && good.itemID == bought.itemID) is { } good)
            good.num = bought.num;
        ShowChosen();
        LoopScrollManager.RefreshData(Need<RecyclingList>("Goods"));
    }
}
