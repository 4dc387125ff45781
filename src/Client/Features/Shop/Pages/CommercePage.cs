using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>The trading shop, which buys and sells common goods for trade silver. Its prices change at certain hours.</summary>
[Page(typeof(PayShoppingPanel), ShopPanelTab.Commerce, "PayShopping_Market", TabName = "CommerceTab", NodePath = "CommerceMiddle")]
public sealed class CommercePage : Page
{
    private const string BagCellPool = PoolManagerUtils.PoolKey.Prefab_NormalItem;

    private FoldingList<string> _groups = null!;
    private GoodsDetail _detail = null!;
    private bool _isSelling;
    private string _selectedGood = "";
    private string _selectedStack = "";
    private string _selectedItem = "";
    private List<string> _goods = [];
    private List<PackDataViewBaseItem> _owned = [];

    private static Shops Shops => ObjectManager.mRole!.Get<Shops>();

    private static CommerceItemData Table => TemplateManager.GetTemplateData<CommerceItemData>()!;

    /// <summary>Selects a good that the shop sells.</summary>
    public void SelectItem(string itemID)
    {
        SetMode(isSelling: false);
        _selectedGood = itemID;
        if (Groups().LastOrDefault(group => group.Goods.Contains(itemID)) is { Id: { } id })
            _groups.Choose(id);
    }

    protected override void OnInit()
    {
        _groups = new(this, Need<ScrollView>("LeftTabRoot"), ShowGroup);
        _detail = Need("ItemDitials").GetOrAddComponent<GoodsDetail>();
        _detail.Init(Trade);
        BindButton(Need<Button>("BuyTab"), () => SetMode(isSelling: false), soundIndex: TabSound);
        BindButton(Need<Button>("SellTab"), () => SetMode(isSelling: true), soundIndex: TabSound);
        CreateRowPool<CommerceRow>(Need("CommerceItem"));
        Instance.Get<PackageDataView>()!.Changed.Add(this, Repaint);
    }

    /// <summary>The shop's goods only change with a message from the server, but the player's items may change at any time.</summary>
    public override void Paint()
    {
        if (_isSelling)
            SetOwnItem();
    }

    protected override void OnRole(CRoleObject role)
    {
        var shops = role.Get<Shops>();
        shops.commerceListDataOver.Add(this, OnPrices);
        shops.onCommerceBuySuccess.Add(this, _ => OnTraded(Shops));
        shops.onCommerceSellSuccess.Add(this, OnTraded);
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_TRADE_SILVER).Add(this, OnMoney);
        if (shops.nextRefreshTime > UtilTools.GetUTCTime())
            OnPrices(shops);
        else
            shops.RequestPrices();
    }

    protected override void OnHide()
    {
        CountDown.Stop(Need<Text>("Refresh"));
        LoopScrollManager.Clear(Need<RecyclingList>("ResultScroll"));
        LoopScrollManager.Clear(Need<RecyclingList>("BagItemScroll"));
        _detail.Clear();
    }

    protected override void OnClose() => OnHide();

    private static IEnumerable<(string Id, string Category, string Name, string[] Goods)> Groups() =>
        from category in TemplateManager.GetTemplateData<CommerceClientData>()?.GetAll() ?? []
        from goods in category.Value.Split(';').Take(category.LevelCount).Index()
        select ($"{category.ID}_{goods.Index}", $"{category.ID}", $"{category.LevelCountStr}{goods.Index:00}", goods.Item.Split(','));

    private void OnPrices(Shops shops)
    {
        if (!IsOpened)
            return;
        if (shops.nextRefreshTime > UtilTools.GetUTCTime())
            CountDown.Until(Need<Text>("Refresh"), shops.nextRefreshTime,
                static remaining => UtilTools.FormatWith(TextManager.GetUIString("Commerce_Refresh"), MallCell.GetShopLeft(remaining)),
                static () => Shops.RequestPrices());
        _groups.Show(TemplateManager.GetTemplateData<CommerceClientData>()!.GetAll().Select(static category => new FoldingEntry<string>(
            $"{category.ID}", TextManager.GetString(category.LevelCountStr),
            [.. Groups()
                .Where(group => group.Category == $"{category.ID}")
                .Select(static group => new FoldingEntry<string>(group.Id, TextManager.GetString(group.Name)))])));
        if (_groups.Chosen is null)
            _groups.Choose(Groups().First().Id);
        SetMode(_isSelling);
    }

    private void SetMode(bool isSelling)
    {
        _isSelling = isSelling;
        (Need<Button>("BuyTab").IsChosen, Need<Button>("SellTab").IsChosen) = (!isSelling, isSelling);
        (Need("LeftTabRoot").Active, Need("ResultScroll").Active, Need("Bag").Active) = (!isSelling, !isSelling, isSelling);
        if (isSelling)
            SetOwnItem();
        else if (_groups.Chosen is { } group)
            ShowGroup(group);
    }

    private void ShowGroup(string id)
    {
        _goods = [.. Groups().FirstOrDefault(group => group.Id == id).Goods?.Where(static good => Shops.commerceInfos.ContainsKey(good))
            ?? []];

        // Until the prices arrive, the good that a link names stays selected.
        if (Shops.commerceInfos.Count > 0 && !_goods.Contains(_selectedGood))
            _selectedGood = _goods.FirstOrDefault("");
        ShowRowsFromStart<CommerceRow>(Need<RecyclingList>("ResultScroll"), _goods.Count,
            (row, index) => row.Show(_goods[index], _goods[index] == _selectedGood, Select));
        ShowDetail();
    }

    private void Select(string good)
    {
        _selectedGood = good;
        RefreshBuyItems();
        ShowDetail();
        _detail.Choose(1);
    }

    private void RefreshBuyItems() => LoopScrollManager.RefreshData(Need<RecyclingList>("ResultScroll"));

    private void SetOwnItem()
    {
        _owned = [.. ObjectManager.mRole!.Get<Bag>().GetPackageItemData().mPackItems.Values
            .Where(static item => item.itemInfo is { } info && Table.Find(info.strID) is not null)];
        if ((_owned.Find(item => item.uniqueId == _selectedStack) ?? _owned.Find(item => item.itemInfo!.strID == _selectedItem)
            ?? _owned.FirstOrDefault()) is { } chosen)
            (_selectedStack, _selectedItem) = (chosen.uniqueId, chosen.itemInfo!.strID);
        LoopScrollManager.Show<NormalItem>(Need<RecyclingList>("BagItemScroll"), _owned.Count, BagCellPool, (cell, index) =>
        {
            PackDataViewBaseItem item = _owned[index];
            cell.Open(new NormalItem.NormalItemParam
            {
                itemInfo = item.itemInfo,
                num = item.StackNumber,
                bTrade = item.bTrade,
                showToggle = item.uniqueId == _selectedStack,
                isChoosedToggle = true,
                btnAction = () =>
                {
                    _selectedStack = item.uniqueId;
                    SetOwnItem();
                    _detail.Choose(1);
                },
            });
        });
        ShowDetail();
    }

    private void ShowDetail()
    {
        PackDataViewBaseItem? stack = _isSelling ? _owned.Find(item => item.uniqueId == _selectedStack) : null;
        string id = _isSelling ? stack?.itemInfo!.strID ?? "" : _selectedGood;
        if (!Shops.commerceInfos.TryGetValue(id, out Shops.CommerceInfo? price) || Table.Find(id) is not { } good
            || UtilsProp.GetItemInfo(id, 0) is not { } item)
        {
            _detail.ShowNothing(_isSelling ? TextManager.GetUIString("Commerce_NothingToSell") : "");
            return;
        }
        _detail.Show(item, UtilsProp.GetColorName(item), GoodsDetail.DescriptionOf(id),
            $"{TextManager.GetUIString("Commerce_Rate")} {CommerceRow.RateText(price.rate)}");
        _detail.TryOn(null);
        int demand = good.PurchaseAbleNum - Shops.commerceRecordData.GetValue(id).sellCount;
        if (_isSelling)
            _detail.OfferSale(good.PriceAt(price.rate, UtilTools.FloatParse(GameConfigManager.GetStrVal("CommerceSellRate") ?? "")),
                Math.Min(stack!.StackNumber, demand),
                UtilTools.FormatWith(TextManager.GetUIString("Commerce_Wanted"), Math.Max(0, demand)),
                TextManager.GetUIString("Commerce_Sell"));
        else
            _detail.Offer(CapitalType.CAPITAL_TRADE_SILVER, good.PriceAt(price.rate), Shops.GetCommerceInfo(id).Count,
                UtilTools.FormatWith(TextManager.GetUIString("ShopPanel_BuyNum"), Math.Max(0, Shops.GetCommerceInfo(id).Count)),
                TextManager.GetUIString("PayShoppingPanel_BuyBtn"),
                Shops.GetCommerceInfo(id).Count < 1 ? TextManager.GetUIString("ShopPanel_Nothing") : null);
    }

    private void Trade()
    {
        int count = _detail.Count;
        if (count < 1)
            return;
        if (_isSelling)
        {
            Shops.OnCommerceSell(_selectedStack, count);
            return;
        }
        string good = _selectedGood;
        if (ObjectManager.mRole!.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_TRADE_SILVER, Shops.GetCommerceInfo(good).Price * count,
            jumpTo: true, () => Shops.OnCommerceBuy(good, count), showTip: true))
            Shops.OnCommerceBuy(good, count);
    }

    private void OnTraded(Shops shops)
    {
        if (!IsOpened)
            return;
        if (_isSelling)
        {
            SetOwnItem();
        }
        else
        {
            RefreshBuyItems();
            ShowDetail();
        }
        _detail.Choose(1);
    }

    private void OnMoney(long amount)
    {
        if (IsOpened && !_isSelling)
            RefreshBuyItems();
    }
}

[Layout("CommercePage/CommerceItem")]
public sealed class CommerceRow : SubPanelLogic
{
    private NormalItem? _item;

    /// <summary>The difference from the normal price, in percent.</summary>
    internal static string RateText(float rate) => rate == 0 ? "0%"
        : rate > 0 ? LabelTool.GreenString(string.Create(CultureInfo.InvariantCulture, $"+{rate * 100:0.00}%"))
        : LabelTool.RedString(string.Create(CultureInfo.InvariantCulture, $"{rate * 100:0.00}%"));

    public void Show(string good, bool isChosen, Action<string> select)
    {
        Open();
        var shops = ObjectManager.mRole!.Get<Shops>();
        ItemInfo? item = UtilsProp.GetItemInfo(good, 0);
        (long price, int remaining) = shops.GetCommerceInfo(good);
        NormalItem.Show(ref _item, Need("NormalItemRoot"), new() { itemInfo = item, showTip = true });
        Need<Text>("Name").Content = item is null ? good : UtilsProp.GetColorName(item);
        Need<Text>("NumText").Content = UtilTools.FormatWith(TextManager.GetUIString("ShopPanel_BuyNum"), Math.Max(0, remaining));
        Need<Text>("MoneyText").Content = ObjectManager.mRole.Get<Purse>().moneyData.MCTradeSilver < price
            ? LabelTool.RedString($"{price}")
            : $"{price}";
        Need<Text>("RateText").Content = RateText(shops.commerceInfos.GetValueOrDefault(good)?.rate ?? 0);
        Need("SelecteItem").Active = isChosen;
        BindButton(Node.GetComponent<Button>(), () => select(good), ButtonAniType.none);
    }

    protected override void OnClose() => NormalItem.Recycle(ref _item);
}
