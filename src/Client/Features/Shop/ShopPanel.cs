/*
 * Shows one currency shop at a time and sends the player's purchases. SelectShop sets the tab, and
 * ShowShop either draws the goods that CurrencyShops already holds or asks for them; the answer
 * arrives through OnGoods, and both ways end in ShowGoods. That fills the list with ShopGoodRow
 * rows, whose clicks go through Select to ShowGoodInfo, which fills the detail view that Buy reads
 * its count from. The tab, the selected good and the requested item are shared by these steps.
 * GoldMallPanel adds a button that opens PayPanel.
 */
using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Partners;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using GoodInfo = Orrin.Client.Messages.MessageDefine.GoodInfo;

namespace Orrin.Client.Features.Shop;

/// <summary>
/// The shops for currencies that are earned in the game, such as copper and chivalry. Each offers some of its goods at a time, which change
/// at certain hours.
/// </summary>
public class ShopPanel : PanelLogic
{
    /// <summary>
    /// The position in this list is the value of ShopTab, so both must keep the same order:
    /// ShopTab.SilverShop is 3 and picks BtnSilverShop.
    /// </summary>
    [NodeName]
    private static readonly (string Tab, ShopType Shop)[] s_tabs =
    [
        ("BtnForgelShop", ShopType.SHOP_TYPE_Coin), ("BtnPVPShop", ShopType.SHOP_TYPE_ACHIETICS),
        ("BtnCreditShop", ShopType.SHOP_TYPE_EXPLOIT), ("BtnSilverShop", ShopType.SHOP_TYPE_CAMPVALUE),
        ("BtnChivalrousShop", ShopType.SHOP_TYPE_CHIVALRY),
    ];

    private GoodsDetail _detail = null!;
    /// <summary>
    /// Not reset on hiding, so that OnRole can select the same tab again.
    /// </summary>
    private ShopTab _tab;
    /// <summary>
    /// Null while goods are awaited or when nothing suitable is in stock; Buy then does nothing.
    /// </summary>
    private GoodInfo? _selectedGood;

    /// <summary>The item for which the window was opened, until the player selects something.</summary>
    private string _requestedItem = "";

    /// <summary>
    /// The link's number is clamped to the existing tabs: -1 opens tab 0 and 9 opens tab 4.
    /// </summary>
    public static readonly Quests.Links.LinkTarget Links = new(nameof(ShopPanel),
        static link => Show((ShopTab)Math.Clamp(link.Number, 0, s_tabs.Length - 1), link.ItemId));

    protected static CurrencyShops Shops => ObjectManager.mRole!.Get<CurrencyShops>();

    private ShopType curShopType => s_tabs[(int)_tab].Shop;

    /// <summary>
    /// Null means that the goods haven't arrived, and makes ShowShop ask for them. An empty list is
    /// an answer and is shown as such.
    /// </summary>
    private List<GoodInfo>? Goods => Shops.mShopGoods.GetValueOrDefault(curShopType);

    private CapitalType Currency => Shops.mShopCapitalTypeDic.GetValueOrDefault(curShopType);

    /// <summary>
    /// Currency reads the role's shops, so without a role the base value has to serve.
    /// </summary>
    internal override CapitalType TitleCurrency => ObjectManager.mRole is null ? base.TitleCurrency : Currency;

    public static void Show(ShopTab tab, string item = "") => UIManager.CreatePanel<ShopPanel>(window => window.SelectShop(tab, item));

    protected override void OnInit()
    {
        _detail = Need("Right").GetOrAddComponent<GoodsDetail>();
        _detail.Init(Buy);
        foreach (var (index, (tab, shop)) in s_tabs.Index())
        {
            Node node = Node.FindChild(tab)!;
            node.Find("Text")!.GetComponent<Text>()!.Content = TextManager.GetUIString($"ShopPanel_Name{(int)shop}");
            BindButton(node.GetComponent<Button>(), () => SelectShop((ShopTab)index), soundIndex: TabSound);
        }
        BindButton(Need<Button>("BGRoot/CloseBtn"), HideSelf);
        BindButton(Need<Button>("btnRefresh"), () => CurrencyShops.OnLogicRefreshShop(curShopType), coolTime: 1);
        CreateRowPool<ShopGoodRow>(Need("ShopItem"));
    }

    protected override void OnRole(CRoleObject role)
    {
        var shops = role.Get<CurrencyShops>();
        shops.GoodsShown.Add(this, OnGoods);
        shops.GoodSold.Add(this, OnSold);
        shops.GoodsChanged.Add(this, OnGoodsChanged);
        SelectShop(_tab);
    }

    protected override void OnHide()
    {
        _requestedItem = "";
        Clear();
        ObjectManager.mRole?.Get<CurrencyShops>().ClearGoods();
    }

    protected override void OnClose(bool forceClose) => OnHide();

    private void SelectShop(ShopTab tab, string item = "")
    {
        (_tab, _requestedItem) = (tab, item);
        foreach (var (index, (name, shop)) in s_tabs.Index())
        {
            Node node = Node.FindChild(name)!;
            node.GetComponent<Button>()!.IsChosen = index == (int)tab;
            // The selected tab gets no dot, since ShowGoods marks its shop as seen.
            node.Find("redPoint")!.Active = index != (int)tab && DotOf(shop)?.ShowRed == true;
        }
        ShowShop();
    }

    /// <summary>Shows the goods of the selected shop. Until they arrive, the list is empty.</summary>
    private void ShowShop()
    {
        Clear();
        if (Goods is null)
            Shops.OnLogicQueryShop(curShopType);
        else
            ShowGoods();
    }

    /// <summary>
    /// The children of the tipper count from 0 but the shop types from 1, so shop 3 has child 2.
    /// Null if the tipper or the child is missing.
    /// </summary>
    private static ChildShopRedPointTipper? DotOf(ShopType shop) =>
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.ShopRedPointTipper)
            ?.GetChild<ChildShopRedPointTipper>((int)shop - 1);

    /// <summary>
    /// Leaves _requestedItem alone, because ShowGoods still needs it when the goods arrive after
    /// this.
    /// </summary>
    private void Clear()
    {
        _selectedGood = null;
        LoopScrollManager.Clear(Need<RecyclingList>("Scroll View"));
        CountDown.Stop(Need<Text>("Refresh/Time"));
        Need("Refresh").Active = false;
        _detail.ShowNothing("");
        _detail.Clear();
    }

    private void OnGoods(ShopType shop)
    {
        // An answer for a tab that the player has left meanwhile must not be drawn over the
        // current one.
        if (isShowing && shop == curShopType)
            ShowGoods();
    }

    private void OnGoodsChanged(ShopType shop)
    {
        if (!isShowing)
            return;
        // Without this, ShowShop would find the outdated list and draw it instead of asking for
        // the new one.
        Shops.mShopGoods.Remove(shop);
        // For a shop without a tab, Array.Find returns a default tuple whose name is null, so no
        // dot is set.
        if (shop == curShopType)
            ShowShop();
        else if (Array.Find(s_tabs, tab => tab.Shop == shop).Tab is { } tabName)
            Node.FindChild(tabName)!.Find("redPoint")!.Active = true;
    }

    private void OnSold((ShopType Shop, GoodInfo Good) sale)
    {
        if (!isShowing || sale.Shop != curShopType)
            return;
        // The rows read the remaining count when they are drawn, so redrawing is enough and the
        // scroll position needn't start over.
        LoopScrollManager.RefreshData(Need<RecyclingList>("Scroll View"));
        if (sale.Good == _selectedGood)
            ShowGoodInfo(sale.Good);
    }

    private void ShowGoods()
    {
        List<GoodInfo> goods = Goods!;
        DotOf(curShopType)?.MarkSeen();
        UIManager.UpdateMoneyTitle();
        // Takes the first good in stock or, if an item was requested, that item. A requested item
        // that is sold out isn't replaced by another: nothing is selected and the detail view says
        // so.
        _selectedGood = goods.Find(good => good.count > 0 && (_requestedItem.Length == 0 || good.strID == _requestedItem));
        // The row callback compares with the field _selectedGood each time it runs, so Select can
        // move the highlight just by refreshing the list.
        ShowRowsFromStart<ShopGoodRow>(Need<RecyclingList>("Scroll View"), goods.Count,
            (row, index) => row.Show(goods[index], Currency, goods[index] == _selectedGood, Select));
        if (_selectedGood is { } selected)
        {
            Need<RecyclingList>("Scroll View").JumpTo(goods.IndexOf(selected));
            ShowGoodInfo(selected);
        }
        else
        {
            // Only some of the goods are offered at a time.
            _detail.ShowNothing(_requestedItem.Length == 0
                ? TextManager.GetUIString("ShopPanel_Nothing")
                : UtilTools.FormatWith(TextManager.GetUIString("ShopPanel_NotNow"), TextManager.GetNameString(_requestedItem)));
        }
        InitRefresh();
    }

    private void InitRefresh()
    {
        // Below 1, the button's text announces a paid refresh; the button itself sends the same
        // request either way.
        int freeRefreshes = Shops.mShopRefreshCountDic.GetValueOrDefault(curShopType);
        Need("Refresh").Active = true;
        Need<Text>("Refresh/count").Content = $"{freeRefreshes}";
        Need<Text>("btnRefresh/Text").Content = TextManager.GetUIString(
            freeRefreshes < 1 ? "ShopPanel_PayRefresh" : "ShopPanel_FreeRefresh");
        if (NextRefresh(UtilTools.GetLocalTotleSecond()) is { } seconds)
            CountDown.Start(Need<Text>("Refresh/Time"), seconds,
                static seconds => $"{TextManager.GetUIString("ShopPanel_Refresh")}   {UtilTools.ConvertSecsToHours(seconds)}");
    }

    /// <summary>The seconds until the goods change, from a time of day in seconds.</summary>
    private int? NextRefresh(int now)
    {
        const int Hour = 3600, Day = 24 * Hour;
        // Each hour that has passed, or is exactly now, counts for tomorrow. At 20:00 (72,000)
        // with changes at 8 and 18, the differences are -43,200 and -7,200, which become 43,200
        // and 79,200, so 12 hours remain. The cast to int? makes Min return null for an empty list
        // instead of throwing, and InitRefresh then starts no countdown.
        return TemplateManager.GetTemplateData<ResetTimeListData>()?.HoursOf(curShopType)
            .Select(hour => hour * Hour - now).Select(static seconds => seconds > 0 ? seconds : seconds + Day).Cast<int?>().Min();
    }

    private void Select(GoodInfo good)
    {
        // A click on a sold-out row leaves the selection as it is. Otherwise the requested item is
        // dropped, so that a later ShowGoods no longer looks for it.
        if (good.count < 1)
            return;
        (_selectedGood, _requestedItem) = (good, "");
        LoopScrollManager.RefreshData(Need<RecyclingList>("Scroll View"));
        ShowGoodInfo(good);
    }

    private void ShowGoodInfo(GoodInfo good)
    {
        // Reached when OnSold reports that the last piece of the selected good is gone.
        if (good.count < 1)
        {
            _detail.ShowNothing(TextManager.GetUIString("ShopPanel_Nothing"));
            return;
        }
        ItemInfo item = good.ItemInfo!;
        string description = GoodsDetail.DescriptionOf(good.strID);
        if (item.IsEquip)
            description = $"{PartnerPanelLogic.AttributesOf(UtilsProp.GetEquipBasePropPack(item, 0))}\n{description}";
        _detail.Show(item, UtilsProp.GetColorName(item), description,
            item is EquipItemInfo equipment ? DescribeRequirements(equipment) : "");
        _detail.TryOn(null);
        _detail.Offer(Currency, good.costNomal, good.count, UtilTools.FormatWith(TextManager.GetUIString("ShopPanel_BuyNum"), good.count),
            TextManager.GetUIString("PayShoppingPanel_BuyBtn"));
        // Starts again at one piece for each good shown, and also after a purchase of the selected
        // one.
        _detail.Choose(1);
    }

    /// <summary>
    /// The careers and the level for which a piece of equipment is made. As in the bag, a level that the player hasn't reached is red.
    /// </summary>
    private static string DescribeRequirements(EquipItemInfo equipment)
    {
        // Each digit of the limit stands for one career: 13 gives the texts CreateRole_Career_01
        // and CreateRole_Career_03.
        string careers = string.Join(", ",
            $"{equipment.iClasslimit}".Select(static career => TextManager.GetUIString($"CreateRole_Career_0{career}")));
        string requiredCareers = UtilTools.FormatWith(TextManager.GetUIString("ShopPanel_Job"), careers);
        string level = UtilTools.FormatWith(TextManager.GetUIString("ShopPanel_Lv"), equipment.iLimitLevel);
        return $"{requiredCareers}\n{(ObjectManager.mRole!.mLevel < equipment.iLimitLevel ? LabelTool.RedString(level) : level)}";
    }

    private void Buy()
    {
        if (_selectedGood is not { } good || _detail.Count < 1)
            return;
        (ShopType shop, int count) = (curShopType, _detail.Count);
        // The shop and count are copied to locals first because the purse gets Send as a callback,
        // and the player may have changed the tab or number by the time it runs. The cast to long
        // keeps a high price times a large count from overflowing.
        if (ObjectManager.mRole!.Get<Purse>().HaveEnoughMoney(Currency, (long)good.costNomal * count, jumpTo: true, Send, showTip: true))
            Send();

        // After an exchange the goods may have changed.
        void Send()
        {
            // If the list was removed or replaced and no longer contains this good, nothing is
            // sent, as its index could then mean another one.
            if (Shops.mShopGoods.GetValueOrDefault(shop)?.Contains(good) == true)
                CurrencyShops.OnLogicBuyShop(shop, good.index, count);
        }
    }
}

/// <summary>The shops for currencies that are earned in the game, with a button for buying cards.</summary>
public sealed class GoldMallPanel : ShopPanel
{
    /// <summary>
    /// The base sets up the tabs, the detail view and the row pool; this adds only the recharge
    /// button.
    /// </summary>
    protected override void OnInit()
    {
        base.OnInit();
        BindButton(Need<Button>("BtnRecharge"), static () => UIManager.CreatePanel<PayPanel>());
    }
}

/// <summary>
/// One good in the list of ShopPanel. Show fills the row and may run again for another good, so it
/// sets every part anew, including those that are merely switched on or off.
/// </summary>
[Layout("ShopPanel/ShopItem")]
public sealed class ShopGoodRow : SubPanelLogic
{
    /// <summary>
    /// Passed by reference, so that Show can keep the icon between calls and OnClose can give it
    /// back.
    /// </summary>
    private NormalItem? _item;

    public void Show(GoodInfo good, CapitalType currency, bool isChosen, Action<GoodInfo> select)
    {
        Open();
        NormalItem.Show(ref _item, Need("ItemPoint"), new() { itemInfo = good.ItemInfo, num = 1 });
        Need<Text>("textName").Content = UtilsProp.GetColorName(good.ItemInfo!);
        Need<Text>("texLimit").Content = UtilTools.FormatWith(TextManager.GetUIString("ShopPanel_BuyNum"), good.count);
        Need<UISprite>("Consume/Icon").spriteName = Purse.GetCapitalIcon(currency);
        // The invariant culture groups digits the same way on every device: 12345 becomes 12,345.
        Need<Text>("Consume/Num").Content = good.costNomal.ToString("N0", CultureInfo.InvariantCulture);
        Need("Nothing").Active = good.count < 1;
        Need("Selected").Active = isChosen;
        // Bound on each call because the handler captures the good that the row now shows.
        BindButton(Node.GetComponent<Button>(), () => select(good), ButtonAniType.none);
    }

    protected override void OnClose() => NormalItem.Recycle(ref _item);
}
