using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using GoodInfo = Orrin.Client.Messages.MessageDefine.GoodInfo;

namespace Orrin.Client.Features.Shop;

/// <summary>The shops for currencies that are earned in the game, and offers to buy more of something with a daily limit.</summary>
public sealed class CurrencyShops : RoleFeature
{
    /// <summary>The goods of the shops that the player has looked at since the window opened.</summary>
    public readonly Dictionary<ShopType, List<GoodInfo>> mShopGoods = [];

    /// <summary>The remaining free refreshes of the goods, by shop.</summary>
    public readonly Dictionary<ShopType, int> mShopRefreshCountDic = [];

    public readonly Dictionary<ShopType, CapitalType> mShopCapitalTypeDic = [];

    /// <summary>The shops whose goods were requested since the window opened. Answers for others come too late and are ignored.</summary>
    private readonly HashSet<ShopType> _requestedShops = [];

    /// <summary>Raised when the goods of a shop have arrived.</summary>
    public Listeners<ShopType> GoodsShown { get; } = new();

    /// <summary>Raised when the player has bought something.</summary>
    public Listeners<(ShopType Shop, GoodInfo Good)> GoodSold { get; } = new();

    /// <summary>Raised when a shop has new goods, which have to be requested.</summary>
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
        _requestedShops.Add(shop);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, CLIENT_SUB_MSG.CS_SUB_SHOP_RETRIEVE, shop);
    }

    /// <summary>Requests new goods.</summary>
    public static void OnLogicRefreshShop(ShopType shop) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, CLIENT_SUB_MSG.CS_SUB_SHOP_REFRESH, shop);

    public static void OnLogicBuyShop(ShopType shop, int index, int count) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP_MANAGER, CLIENT_SUB_MSG.CS_SUB_SHOP_BUY, shop, index, count);

    /// <summary>Accepts an offer to buy more of something with a daily limit.</summary>
    /// <param name="cusList">Further values that came with the offer. They are sent back.</param>
    public static void OnLogicBuyRefreshCount(int offerType, ValueList cusList) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BUY_INFO, offerType, cusList);

    /// <summary>Forgets the goods, so that they are requested again the next time.</summary>
    public void ClearGoods()
    {
        mShopGoods.Clear();
        _requestedShops.Clear();
    }

    private void OnMsgShowGoods(MessageValues message)
    {
        var shop = (ShopType)message.Int();
        (CapitalType currency, int freeRefreshes) = ((CapitalType)message.Int(), message.Int());
        List<GoodInfo> goods = message.Skip().List(() => ReadGood(message));
        if (!_requestedShops.Contains(shop))
            return;
        foreach (GoodInfo unknown in goods.Where(static good => good.ItemInfo is null))
            LogSystem.LogWarning($"Shop get itemId:{unknown.strID} is error");
        mShopGoods[shop] = goods.FindAll(static good => good.ItemInfo is not null);
        (mShopCapitalTypeDic[shop], mShopRefreshCountDic[shop]) = (currency, freeRefreshes);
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
        (int index, string id, int remaining, int bought) = (message.Int(), message.Text(), message.Int(), message.Int());
        if (mShopGoods.GetValueOrDefault(shop)?.Find(good => good.strID == id && good.index == index) is not { } good)
            return;
        good.count = remaining;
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
        (int offerType, int price, int bought, int max) = (message.Int(), message.Int(), message.Int(), message.Int());
        var offerValues = ValueList.Get();
        offerValues.Copy(message.All, 4, message.All.GetCount() - 4);
        bool canBuy = bought < max;
        string question = $"{(canBuy ? FormatText($"ShopPanel_Tip{offerType}", price) : FormatText("ShopPanel_NoNum"))}\n{FormatText("ShopPanel_BuyNum1", bought)}\n{FormatText("ShopPanel_Vip", Role.VipLevel, max)}";
        SystemPrompt.ShowMsgBox("", question,
            canBuy ? PromptType.Style.CANCEL_OK : PromptType.Style.OK, canBuy ? _ => OnLogicBuyRefreshCount(offerType, offerValues) : null);

        static string FormatText(string key, params object?[] values) => UtilTools.FormatWith(TextManager.GetUIString(key), values);
    }
}
