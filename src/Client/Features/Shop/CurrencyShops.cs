using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using GoodInfo = Orrin.Client.Messages.MessageDefine.GoodInfo;

namespace Orrin.Client.Features.Shop;

/// <summary>The shops that sell for currencies earned in the game, and the offers to buy extra turns of what is limited each day.</summary>
public sealed class CurrencyShops : RoleFeature
{
    /// <summary>The goods of each shop that the player has opened.</summary>
    public readonly Dictionary<ShopType, List<GoodInfo>> mShopGoods = [];

    /// <summary>How often the player can still draw new goods for free, by shop.</summary>
    public readonly Dictionary<ShopType, int> mShopRefreshCountDic = [];

    public readonly Dictionary<ShopType, CapitalType> mShopCapitalTypeDic = [];

    /// <summary>Shops whose answer is still expected. Other answers are ignored, since they would be out of date.</summary>
    private readonly HashSet<ShopType> _asked = [];

    /// <summary>Called when the goods of a shop have arrived.</summary>
    public Listeners<ShopType> GoodsShown { get; } = new();

    /// <summary>Called when the player has bought something.</summary>
    public Listeners<(ShopType Shop, GoodInfo Good)> GoodSold { get; } = new();

    /// <summary>Called when the goods of a shop are about to change.</summary>
    public Listeners<ShopType> GoodsChanged { get; } = new();

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO, SERVER_SUB_MSG.SC_SUB_SHOP_RETRIEVE, OnMsgShowGoods);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO, SERVER_SUB_MSG.SC_SUB_SHOP_BUY_SUC, OnMsgUpdateGood);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO, SERVER_SUB_MSG.SC_SUB_SHOP_REFRESH_STAT, OnMsgResetFree);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_BUY_INFO, OnMsgBuyRefreshCount);
    }

    /// <summary>Requests the goods of a shop.</summary>
    public void OnLogicQueryShop(ShopType shop)
    {
        _asked.Add(shop);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, CLIENT_SUB_MSG.CS_SUB_SHOP_RETRIEVE, shop);
    }

    /// <summary>Requests new goods.</summary>
    public static void OnLogicRefreshShop(ShopType shop) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, CLIENT_SUB_MSG.CS_SUB_SHOP_REFRESH, shop);

    public static void OnLogicBuyShop(ShopType shop, int index, int count) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, CLIENT_SUB_MSG.CS_SUB_SHOP_BUY, shop, index, count);

    /// <summary>Buys an extra turn.</summary>
    /// <param name="cusList">The values that came with the offer. The server expects them back.</param>
    public static void OnLogicBuyRefreshCount(int kind, ValueList cusList) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BUY_INFO, kind, cusList);

    /// <summary>Called when the player closes the shops, so that the goods are requested again the next time.</summary>
    public void Forget()
    {
        mShopGoods.Clear();
        _asked.Clear();
    }

    private void OnMsgShowGoods(MessageValues message)
    {
        var shop = (ShopType)message.Int();
        (CapitalType currency, int free) = ((CapitalType)message.Int(), message.Int());
        List<GoodInfo> goods = message.Skip().List(() => ReadGood(message));
        if (!_asked.Contains(shop))
            return;
        foreach (GoodInfo unknown in goods.Where(static good => good.ItemInfo is null))
            LogSystem.LogWarning($"Shop get itemId:{unknown.strID} is error");
        mShopGoods[shop] = goods.FindAll(static good => good.ItemInfo is not null);
        (mShopCapitalTypeDic[shop], mShopRefreshCountDic[shop]) = (currency, free);
        GoodsShown.Raise(shop);
    }

    private static GoodInfo ReadGood(MessageValues message)
    {
        (int index, string id, int quality) = (message.Int(), message.Text(), message.Int());
        ItemInfo? item = UtilsProp.GetItemInfo(id, quality);
        if (item is { IsEquip: true })
            item.iColorLevel = quality;
        return new()
        {
            index = index,
            strID = id,
            ItemInfo = item,
            count = message.Int(),
            costNomal = message.Int(),
            costDiamond = message.Int(),
            discount = message.Float(),
            buyFlag = message.Int(),
            showState = message.Int(),
        };
    }

    private void OnMsgUpdateGood(MessageValues message)
    {
        var shop = (ShopType)message.Int();
        (int index, string id, int left, int bought) = (message.Int(), message.Text(), message.Int(), message.Int());
        if (mShopGoods.GetValueOrDefault(shop)?.Find(good => good.strID == id && good.index == index) is not { } good)
            return;
        good.count = left;
        SystemText.ShowNoneSystemText(
            UtilTools.FormatWith(TextManager.GetUIString("ShopPanel_BuySuccess"), UtilsProp.GetColorName(good.ItemInfo!), bought),
            isSystem: true);
        GoodSold.Raise((shop, good));
    }

    private void OnMsgResetFree(MessageValues message)
    {
        var shop = (ShopType)message.Int();
        mShopRefreshCountDic[shop] = message.Int();
        Role.Get<Shops>().ShopGoodsRefresh.Raise((int)shop);
        GoodsChanged.Raise(shop);
    }

    private void OnMsgBuyRefreshCount(MessageValues message)
    {
        (int kind, int price, int bought, int most) = (message.Int(), message.Int(), message.Int(), message.Int());
        var about = ValueList.Get();
        about.Copy(message.All, 4, message.All.GetCount() - 4);
        bool isLeft = bought < most;
        string question = $"{(isLeft ? Words($"ShopPanel_Tip{kind}", price) : Words("ShopPanel_NoNum"))}\n{Words("ShopPanel_BuyNum1", bought)}\n{Words("ShopPanel_Vip", Role.VipLevel, most)}";
        SystemPrompt.ShowMsgBox("", question,
            isLeft ? PromptType.Style.CANCEL_OK : PromptType.Style.OK, isLeft ? _ => OnLogicBuyRefreshCount(kind, about) : null);

        static string Words(string key, params object?[] values) => UtilTools.FormatWith(TextManager.GetUIString(key), values);
    }
}
