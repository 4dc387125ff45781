using Orrin.Client.Features.Character;
using Orrin.Client.Features.Fashion;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using PayGoodInfo = Orrin.Client.Messages.MessageDefine.PayGoodInfo;

namespace Orrin.Client.Features.Shop;

/// <summary>The goods that are sold for gold, in categories that the server names.</summary>
public sealed class Mall : RoleFeature
{
    public readonly Dictionary<string, List<PayGoodInfo>> payGoodInfoDic = [];

    /// <summary>The names of the categories by their numbers.</summary>
    public readonly Dictionary<int, string> shopTypeDic = [];

    /// <summary>Raised when the server has sent the goods, or that they haven't changed.</summary>
    public Listeners<Mall> payShoppingCallBack { get; } = new();

    /// <summary>Raised when the player has bought something.</summary>
    public Listeners<Mall> onMallBuySuccess { get; } = new();

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_SHOP_UPDATE_PLUS_ITEM, OnMsgShopping);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_BUY_PLUS_ITEM_SUCCEED, OnMsgBuySuccess);
    }

    /// <summary>Requests the goods. If the role already knows their version, the server doesn't send them again.</summary>
    public void OnQueryShops() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_REQUEST_PLUS_ITEM,
        Role.Get<Payments>().payShopVersion);

    /// <summary>Buys for gold.</summary>
    public static void OnLogicShopping(string strId, int amount) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_BUY_PLUS_ITEM, strId, amount);

    /// <summary>The good with that id, or null.</summary>
    public PayGoodInfo? Find(string strId) =>
        payGoodInfoDic.Values.SelectMany(static goods => goods).FirstOrDefault(good => good.strId == strId);

    /// <summary>Whether a good has a known item. If it unlocks fashion items, one must fit the role's career and sex.</summary>
    public bool IsGoodsMatch(PayGoodInfo info) =>
        UtilsProp.GetItemInfo(info.strId, 0) is not null && (FashionsOf(info.strId) is [] || FashionOf(info.strId) is not null);

    /// <summary>The first fashion item that a good unlocks for the role; null if there is none.</summary>
    public FashionMainTpl? FashionOf(string strId) => FashionsOf(strId).Find(IsFitting);

    /// <summary>Whether the role already owns all fitting fashion items that a good unlocks, and without a time limit.</summary>
    public bool IsInWardrobe(string strId) => FashionsOf(strId).FindAll(IsFitting) is { Count: > 0 } fashions
        && fashions.TrueForAll(
            fashion => Role.Get<Wardrobe>().fashionUnLockRecordData.GetFashionItem(fashion.ConfigID) is { activeTime: <= 0 });

    private static List<FashionMainTpl> FashionsOf(string item) => TemplateManager.GetTemplateData<FashionMainData>()?.GetAll()
        .Where(fashion => fashion.UnlockItems.Contains(item, StringComparison.Ordinal)
            || fashion.TUnlockItems.Contains(item, StringComparison.Ordinal)).ToList() ?? [];

    private bool IsFitting(FashionMainTpl fashion) => IsAllowed(fashion.ClassLimit, Role.job) && IsAllowed(fashion.SexLimit, Role.sex);

    /// <summary>A limit has a digit for each career or sex that is allowed: 123 allows every career, 12 both sexes.</summary>
    private static bool IsAllowed(int limit, int own) => UtilsProp.CheckSuitEquip(own, limit);

    private void OnMsgShopping(MessageValues message)
    {
        long version = message.Long();

        // An answer without goods can come after the role has forgotten them, as after a scene change.
        if (version != Role.Get<Payments>().payShopVersion && message.HasMore)
            ReadGoods(version, message);
        payShoppingCallBack.Raise(this);
    }

    private void ReadGoods(long version, MessageValues message)
    {
        Role.Get<Payments>().payShopVersion = version;
        payGoodInfoDic.Clear();
        shopTypeDic.Clear();
        foreach (var (type, name) in message.List(() => (message.Int(), message.WideText())))
        {
            shopTypeDic[type] = name;
            payGoodInfoDic[name] = [];
        }
        foreach (PayGoodInfo good in message.List(() => ReadGood(message)))
        {
            if (good.offTime >= UtilTools.GetSconds() && IsGoodsMatch(good) && shopTypeDic.TryGetValue(good.type, out string? category))
                payGoodInfoDic[category].Add(good);
        }
    }

    private static PayGoodInfo ReadGood(MessageValues message) => new()
    {
        strId = message.Text(),
        name = message.WideText(),
        introduce = message.WideText(),
        goods = message.Text(),
        color = message.Int(),
        price = message.Int(),
        count = message.Int(),
        sold = message.Int(),
        dailyBuy = message.Int(),
        level = message.Int(),
        vip = message.Int(),
        discount = message.Int(),
        type = message.Int(),
        onTime = message.Long(),
        offTime = message.Long(),
        newGoods = message.Int(),
        myNum = message.Int(),
    };

    private void OnMsgBuySuccess(MessageValues message)
    {
        (string id, int amount) = (message.Text(), message.Int());
        foreach (PayGoodInfo good in payGoodInfoDic.Values.SelectMany(static goods => goods).Where(good => good.strId == id))
        {
            good.myNum += amount;
            good.sold += amount;
        }
        Shops.ShowPurchase(id, amount);
        onMallBuySuccess.Raise(this);
    }
}
