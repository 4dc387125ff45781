/*
 * Sends two shop requests under the same custom header; the number after it tells them apart, and
 * only the commerce list adds a page.
 */
namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    public static void OnCommerceList(int page) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)MessageDefine.ActivitType.CS_SHOP_COMMERCE_LIST, page);

    /// <summary>Asks for what real money can buy.</summary>
    public static void OnLogicGetShopList() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)MessageDefine.ActivitType.CS_SHOP_PAY_PRODUCTS_REQ);
}
