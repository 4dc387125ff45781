using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>The goods of the trading shop, and the exchange of currencies.</summary>
public sealed class Shops : RoleFeature
{
    /// <summary>The price changes that the server has set, by the ids of the goods.</summary>
    public readonly Dictionary<string, CommerceInfo> commerceInfos = [];

    /// <summary>Raised with the number of a shop that has new goods.</summary>
    public Listeners<int> ShopGoodsRefresh { get; } = new();

    public readonly CommerceRecordData commerceRecordData = new();

    private string _firstGoodOfPage = "";

    /// <summary>
    /// The <see cref="nextRefreshTime"/> that had expired when a trade requested new prices. If the server sends it again, the prices are
    /// still valid.
    /// </summary>
    private long _expiredRefreshTime = -1;

    /// <summary>When the prices change next, in seconds since 1970.</summary>
    public long nextRefreshTime;

    /// <summary>A good of the trading shop, with the change of its price: 0.05 is 5 percent more.</summary>
    public sealed record CommerceInfo(string id, float rate);

    /// <summary>The current price of a good in the trading shop, and how many the player can still buy.</summary>
    public sealed record CommerceItemInfo(string strId, int price, int count);

    /// <summary>Raised with the currency and the amount that the player got in an exchange.</summary>
    public Listeners<(CapitalType Currency, int Amount)> onExchangeSuccess { get; } = new();

    /// <summary>Raised when all goods are known.</summary>
    public Listeners<Shops> commerceListDataOver { get; } = new();

    /// <summary>Raised with the result of a purchase.</summary>
    public Listeners<EmCommerceResult> onCommerceBuySuccess { get; } = new();

    /// <summary>Raised when the player has sold something.</summary>
    public Listeners<Shops> onCommerceSellSuccess { get; } = new();

    public override void OnEnter()
    {
        Mirror(commerceRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_COMMERCE_LIST_DATA, OnMsgCommerceListData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_COMMERCE_BUY_RESULT, OnMsgCommerceBuyResult);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_COMMERCE_SELL_RESULT, OnMsgCommerceSellResult);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CAPITAL_EXCHANGE_SUC,
            message => onExchangeSuccess.Raise(((CapitalType)message.Int(), message.Int())));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_EXCHANGE, OnExchangeCallBack);
    }

    public override void OnReady() => OnCommerceList(0);

    public static void OnCommerceList(int page) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_COMMERCE_LIST, page);

    /// <summary>Requests new prices. The known ones are removed, so that the player can't buy at them.</summary>
    public void RequestPrices()
    {
        commerceInfos.Clear();
        _firstGoodOfPage = "";
        OnCommerceList(0);
    }

    /// <summary>Buys for trade silver.</summary>
    public void OnCommerceBuy(string itemId, int count)
    {
        if (ArePricesValid())
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_COMMERCE_BUY, itemId, count);
    }

    /// <summary>Sells an item from the bag.</summary>
    /// <param name="UId">The stack's own id.</param>
    public void OnCommerceSell(string UId, int count)
    {
        if (ArePricesValid())
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_COMMERCE_SELL, UId, count);
    }

    /// <param name="id">A row of the exchange.</param>
    /// <param name="count">How much to pay.</param>
    public static void OnLogicExchange(int id, int count) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_CAPITAL, id, count);

    /// <summary>The current price of a good, and how many the player can still buy; zeros if it isn't sold.</summary>
    public (long Price, int Count) GetCommerceInfo(string itemId)
        => commerceInfos.TryGetValue(itemId, out CommerceInfo? info)
            && TemplateManager.GetTemplateData<CommerceItemData>()?.Find(itemId) is { } good
            ? (good.PriceAt(info.rate), good.SaleAbleNum - commerceRecordData.GetValue(itemId).buyCount)
            : (0, 0);

    /// <summary>The goods of one kind, such as gems.</summary>
    /// <param name="limitLevel">Gems are only included below this level.</param>
    public List<CommerceItemInfo> GetCommerceInfoByType(int iItemType, int limitLevel) =>
    [
        .. commerceInfos.Keys
            .Where(id => UtilsProp.GetItemInfo(id, 0) is { } item && item.iItemType == iItemType
                && ((item as JewelItemInfo)?.iLevel is not { } level || level < limitLevel))
            .Select(id => (Id: id, Info: GetCommerceInfo(id)))
            .Where(static good => good.Info != (0, 0))
            .Select(static good => new CommerceItemInfo(good.Id, (int)good.Info.Price, good.Info.Count)),
    ];

    /// <summary>
    /// Whether the prices that the player has seen are still valid. Otherwise new ones are requested. The two clocks may differ by a
    /// second.
    /// </summary>
    private bool ArePricesValid()
    {
        if (nextRefreshTime - 1 > UtilTools.GetUTCTime())
            return true;
        if (nextRefreshTime == _expiredRefreshTime)
            return commerceInfos.Count > 0; // the new ones may not have arrived yet
        _expiredRefreshTime = nextRefreshTime;
        SystemText.ShowMsgTips(TextManager.GetUIString("Commerce_NewPrices"));
        RequestPrices();
        return false;
    }

    /// <summary>The goods come in pages. After a full page, the next one is requested.</summary>
    private void OnMsgCommerceListData(MessageValues message)
    {
        long previousRefreshTime = nextRefreshTime;
        nextRefreshTime = message.Long();

        // The prices have changed between two pages.
        if (commerceInfos.Count > 0 && nextRefreshTime > previousRefreshTime + 1)
        {
            RequestPrices();
            return;
        }

        List<CommerceInfo> page = message.List(() => new CommerceInfo(message.Text(), message.Float()));
        page.ForEach(good => commerceInfos[good.id] = good);
        int size = GameConfigManager.GetIntVal("CommerceItemPerPage");

        // A server that always sends the same page must not be asked for ever.
        bool isNew = page.Count > 0 && page[0].id != _firstGoodOfPage;
        _firstGoodOfPage = page.Count == size && isNew ? page[0].id : "";
        if (size > 0 && page.Count == size && isNew)
            OnCommerceList(commerceInfos.Count / size);
        else
            commerceListDataOver.Raise(this);
    }

    private void OnMsgCommerceBuyResult(MessageValues message)
    {
        var result = (EmCommerceResult)message.Int();
        onCommerceBuySuccess.Raise(result);
        if (result == EmCommerceResult.EM_COMMERCE_RESULT_SUCCEED)
            ShowPurchase(message.Text(), message.Int());
        else if (result != EmCommerceResult.EM_COMMERCE_RESULT_LACK_MONEY)
            SystemText.ShowMsgTips(TextManager.GetUIString($"CommerceResult{(int)result}"), PromptType.Style.OK);
    }

    private void OnMsgCommerceSellResult(MessageValues message)
    {
        var result = (EmCommerceResult)message.Int();
        bool isSold = result == EmCommerceResult.EM_COMMERCE_RESULT_SUCCEED;
        if (isSold)
            onCommerceSellSuccess.Raise(this);
        if (result != EmCommerceResult.EM_COMMERCE_RESULT_LACK_MONEY)
            SystemText.ShowMsgTips(
                TextManager.GetUIString(isSold ? "CommerceResult0_2" : $"CommerceResult{(int)result}"), PromptType.Style.OK);
    }

    /// <summary>Shows a purchase in the list of gained items.</summary>
    internal static void ShowPurchase(string item, int count)
    {
        if (ObjectManager.mRole?.mItemPickPanel.OrNull() is { } notices && UtilsProp.GetItemInfo(item, 0) is not null)
            notices.AddItem(item, count, -1);
    }

    private static void OnExchangeCallBack(MessageValues message)
        => SystemText.ShowNoneSystemText(TextManager.GetSysString($"{(EmExchangeResult)message.Skip().Int()}"), isSystem: true);
}
