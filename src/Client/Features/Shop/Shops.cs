using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Shop;

/// <summary>What shops offer for the game's own money.</summary>
public sealed class Shops : RoleFeature
{
    /// <summary>Tells that one currency has been exchanged for another.</summary>
    public Listeners<Shops> onExchangeSuccess { get; } = new();

    /// <summary>Tells of the number of a shop that has new goods.</summary>
    public Listeners<int> ShopGoodsRefresh { get; } = new();

    public readonly CommerceRecordData commerceRecordData = new();

    public override void OnEnter()
    {
        Mirror(commerceRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SHOP_INFO, OnMsgShopCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SHOP, OnMsgShoppingCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_BUY_INFO, OnMsgBuyRefreshCountCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CAPITAL_EXCHANGE_SUC, OnMsgExchangeSuccess);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_EXCHANGE, OnExchangeCallBack);
    }

    public override void OnReady() => OnCommerceList(0);

    public static void OnCommerceList(int page) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, MessageDefine.ActivitType.CS_SHOP_COMMERCE_LIST, page);

    private void OnMsgShopCallBack(MessageValues read) => Unbuilt.Here();

    private void OnMsgShoppingCallBack(MessageValues read) => Unbuilt.Here();

    private void OnMsgBuyRefreshCountCallBack(MessageValues read) => Unbuilt.Here();

    private void OnMsgExchangeSuccess(MessageValues read) => Unbuilt.Here();

    private void OnExchangeCallBack(MessageValues read) => Unbuilt.Here();
}
