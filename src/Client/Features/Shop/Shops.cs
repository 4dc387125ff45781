using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>What shops offer for the game's own money: the goods of the trading shop, and the exchange of currencies.</summary>
public sealed class Shops : RoleFeature
{
    /// <summary>By how much the server changes the prices of goods, by their ids.</summary>
    public readonly Dictionary<string, CommerceInfo> commerceInfos = [];

    /// <summary>Tells of the number of a shop that has new goods.</summary>
    public Listeners<int> ShopGoodsRefresh { get; } = new();

    public readonly CommerceRecordData commerceRecordData = new();

    private string _firstOfPage = "";

    /// <summary>Whoever names no later time has no other prices.</summary>
    private long _askedAnew = -1;

    /// <summary>When the prices change next, in seconds.</summary>
    public long nextRefreshTime;

    /// <summary>A good of the trading shop. The share comes on top of its price.</summary>
    public sealed record CommerceInfo(string id, float rate);

    /// <summary>What a good of the trading shop costs now, and how many the player can still buy.</summary>
    public sealed record CommerceItemInfo(string strId, int price, int count);

    /// <summary>Tells which currency has been gained, and how much of it.</summary>
    public Listeners<(CapitalType Gained, int Amount)> onExchangeSuccess { get; } = new();

    /// <summary>Tells that all goods are known.</summary>
    public Listeners<Shops> commerceListDataOver { get; } = new();

    /// <summary>Tells what came of a purchase.</summary>
    public Listeners<EmCommerceResult> onCommerceBuySuccess { get; } = new();

    /// <summary>Tells that the player has sold something.</summary>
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

    /// <summary>New prices: those that are known are forgotten, so that nobody buys by them.</summary>
    public void AskPrices()
    {
        commerceInfos.Clear();
        _firstOfPage = "";
        OnCommerceList(0);
    }

    /// <summary>Buys for trade silver.</summary>
    public void OnCommerceBuy(string itemId, int count)
    {
        if (ArePricesNew())
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_COMMERCE_BUY, itemId, count);
    }

    /// <summary>Sells something out of the bag.</summary>
    /// <param name="UId">The stack's own id.</param>
    public void OnCommerceSell(string UId, int count)
    {
        if (ArePricesNew())
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_COMMERCE_SELL, UId, count);
    }

    /// <param name="id">A row of the exchange.</param>
    /// <param name="count">How much to pay.</param>
    public static void OnLogicExchange(int id, int count) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_CAPITAL, id, count);

    /// <summary>What one of a good costs now, and how many the player may still buy; zeros for what isn't sold.</summary>
    public (long Price, int Count) GetCommerceInfo(string itemId)
        => commerceInfos.TryGetValue(itemId, out CommerceInfo? info)
            && TemplateManager.GetTemplateData<CommerceItemData>()?.Find(itemId) is { } good
            ? (good.PriceAt(info.rate), good.SaleAbleNum - commerceRecordData.GetValue(itemId).buyCount)
            : (0, 0);

    /// <summary>The goods of one kind, such as gems.</summary>
    /// <param name="limitLevel">Of gems only those below this level.</param>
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
    /// Whether the prices that the player has read still hold; otherwise he gets the new ones first. The two clocks may differ by a second.
    /// </summary>
    private bool ArePricesNew()
    {
        if (nextRefreshTime - 1 > UtilTools.GetUTCTime() || nextRefreshTime == _askedAnew)
            return true;
        _askedAnew = nextRefreshTime;
        SystemText.ShowMsgTips(TextManager.GetUIString("Commerce_NewPrices"));
        AskPrices();
        return false;
    }

    /// <summary>The goods come page by page; a full page has another one behind it.</summary>
    private void OnMsgCommerceListData(MessageValues message)
    {
        long before = nextRefreshTime;
        nextRefreshTime = message.Long();

        // The prices have changed between two pages.
        if (commerceInfos.Count > 0 && nextRefreshTime > before + 1)
        {
            AskPrices();
            return;
        }

        List<CommerceInfo> page = message.List(() => new CommerceInfo(message.Text(), message.Float()));
        page.ForEach(good => commerceInfos[good.id] = good);
        int size = GameConfigManager.GetIntVal("CommerceItemPerPage");

        // Whoever always answers with the same page would be asked for ever.
        bool isNew = page.Count > 0 && page[0].id != _firstOfPage;
        _firstOfPage = page.Count == size && isNew ? page[0].id : "";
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
            ShowGain(message.Text(), message.Int());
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

    /// <summary>Shows what was bought among the player's gains.</summary>
    internal static void ShowGain(string item, int count)
    {
        if (ObjectManager.mRole?.mItemPickPanel.OrNull() is { } notices && UtilsProp.GetItemInfo(item, 0) is not null)
            notices.AddItem(item, count, -1);
    }

    private static void OnExchangeCallBack(MessageValues message)
        => SystemText.ShowNoneSystemText(TextManager.GetSysString($"{(EmExchangeResult)message.Skip().Int()}"), isSystem: true);
}
