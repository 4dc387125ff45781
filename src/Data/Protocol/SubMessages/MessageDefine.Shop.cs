/*
 * Holds the protocol numbers for shops, commerce, welfare cards, payment orders and gifts.
 * ActivitType numbers the client's shop requests and ActivityMessage the server's side, whatever
 * their names suggest. CLIENT_SUB_MSG and SERVER_SUB_MSG form a second, smaller pair for refresh,
 * buy and retrieve, and the remaining enums number results, card types and shop kinds.
 */
namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    public enum ActivitType
    {
        CS_SHOP_BUY_ITEM = 0,
        CS_SHOP_BUY_VIP_ITEM = 1,
        CS_SHOP_REQUEST_PLUS_ITEM = 2,
        CS_SHOP_BUY_PLUS_ITEM = 3,
        CS_SHOP_REQUEST_GIFT = 4,
        CS_SHOP_PICK_VIP_GIFT = 5,
        CS_SHOP_PAYED = 6,
        CS_SHOP_PEEK_PAYED_REWARD = 7,
        CS_SHOP_LEVELING_LIST = 8,
        CS_SHOP_LEVELING_PICK = 9,
        CS_SHOP_PICK_WELFARE_CARD = 10,
        CS_SHOP_COMMERCE_LIST = 11,
        CS_SHOP_COMMERCE_BUY = 12,
        CS_SHOP_COMMERCE_SELL = 13,
        CS_SHOP_PICK_VIP_DAY_AWARD = 14,
        CS_SHOP_PAY_PRODUCTS_REQ = 15,
        CS_SHOP_PAY_PRODUCT_ORDER_REQ = 16,
    }

    /// <summary>
    /// Numbers drift from the requests: BUY_PLUS_ITEM is 3 there and 2 here, and PAY_PRODUCTS is 15
    /// there and 10 here.
    /// </summary>
    public enum ActivityMessage
    {
        SC_SHOP_BUY_ITEM_SUCCEED = 0,
        SC_SHOP_UPDATE_PLUS_ITEM = 1,
        SC_BUY_PLUS_ITEM_SUCCEED = 2,
        SC_SHOP_RET_PAYED_REWARD = 3,
        SC_SHOP_RET_LEVELING_LIST = 4,
        SC_SHOP_RET_LEVELING_PICK = 5,
        SC_SHOP_RET_PICK_WELFARE_CARD = 6,
        SC_SHOP_COMMERCE_LIST_DATA = 7,
        SC_SHOP_COMMERCE_BUY_RESULT = 8,
        SC_SHOP_COMMERCE_SELL_RESULT = 9,
        SC_SHOP_PAY_PRODUCTS_RSP = 10,
        SC_SHOP_PAY_PRODUCT_ORDER_RSP = 11,
        SC_SHOP_PAY_PRODUCT_RECIVE_NOT = 12,
    }

    public enum CLIENT_SUB_MSG
    {
        CS_SUB_SHOP_REFRESH = 1,
        CS_SUB_SHOP_BUY = 2,
        CS_SUB_SHOP_RETRIEVE = 3,
    }

    /// <summary>
    /// No number matches its request: refresh goes from 1 to 3, buy from 2 to 1 and retrieve from 3
    /// to 2.
    /// </summary>
    public enum SERVER_SUB_MSG
    {
        SC_SUB_SHOP_BUY_SUC = 1,
        SC_SUB_SHOP_RETRIEVE = 2,
        SC_SUB_SHOP_REFRESH_STAT = 3,
    }

    public enum EmCommerceResult
    {
        EM_COMMERCE_RESULT_SUCCEED = 0,
        EM_COMMERCE_RESULT_INVAILD_ID = 1,
        EM_COMMERCE_RESULT_PURCHASE_OVER = 2,
        EM_COMMERCE_RESULT_SALE_OVER = 3,
        EM_COMMERCE_RESULT_LACK_MONEY = 4,
        EM_COMMERCE_RESULT_LACK_ITEM = 5,
        EM_COMMERCE_RESULT_BAG_FULL = 6,
        EM_COMMERCE_RESULT_NOT_OPEN_LEVEL = 7,
    }

    /// <summary>
    /// Real cards are 1 to 5; EM_CARD_MAX is an exclusive bound.
    /// </summary>
    public enum EmCardType
    {
        EM_CARD_NONE = 0,
        EM_CARD_WEEK = 1,
        EM_CARD_MONTH = 2,
        EM_CARD_QUARTER = 3,
        EM_CARD_YEAR = 4,
        EM_CARD_FORERVER = 5,
        EM_CARD_MAX = 6,
    }

    public enum EmLevelingResult
    {
        EM_LEVELING_RESULT_SUCCEED = 0,
        EM_LEVELING_RESULT_NOT_NUM = 1,
        EM_LEVELING_RESULT_NOT_EXISTS = 2,
        EM_LEVELING_RESULT_CONFIG_ERR = 3,
        EM_LEVELING_RESULT_BAG_FULL = 4,
    }

    public enum EmPayOrderResult
    {
        EM_PAY_ORDER_RESULT_SUCEED = 0,
        EM_PAY_ORDER_RESULT_ORDING = 1,
        EM_PAY_ORDER_RESULT_PURCHASED = 2,
        EM_PAY_ORDER_RESULT_DISCARD = 3,
        EM_PAY_ORDER_RESULT_PAYED = 4,
    }

    /// <summary>
    /// Resembles EmCardType but must not be cast to it: 1 is a day here and a week there, though
    /// year and forever agree at 4 and 5.
    /// </summary>
    public enum EmPayProductRule
    {
        EM_PAY_PRODUCT_NORMAL = 0,
        EM_PAY_PRODUCT_DAY = 1,
        EM_PAY_PRODUCT_WEEK = 2,
        EM_PAY_PRODUCT_MONTH = 3,
        EM_PAY_PRODUCT_YEAR = 4,
        EM_PAY_PRODUCT_FOREVER = 5,
    }

    public enum EmPickWelfareResult
    {
        EM_PICK_WELFARE_RESULT_SUCCEED = 0,
        EM_PICK_WELFARE_RESULT_NO_CARD = 1,
        EM_PICK_WELFARE_RESULT_PICKED = 2,
        EM_PICK_WELFARE_RESULT_FAILED = 3,
    }

    /// <summary>
    /// Numbered by position from DEVELOP at 0 to SAMSUNG at 7, so new types belong at the end.
    /// </summary>
    public enum PayType { DEVELOP, IAP, THIRDPARTY, WECHAT, ALIPAY, GOOGLEPLAY, ONESTORE, SAMSUNG }

    public enum S2C_BUY_RESULT
    {
        CAN_BUY = 1,
    }

    /// <summary>
    /// Values are sparse and unordered (7, 10, 11, 15), so use them as keys and not as array
    /// positions.
    /// </summary>
    public enum ShopBuyCountType
    {
        VIP_BUY_FUSIONSHOP_REFRESH = 10,
        VIP_BUY_EXPLOITSHOP_REFRESH = 11,
        VIP_BUY_ARENA_REFRESH = 15,
        VIP_BUY_CHALLENGE = 7,
    }

    public enum ShopType
    {
        SHOP_TYPE_Coin = 1,
        SHOP_TYPE_EXPLOIT = 2,
        SHOP_TYPE_ACHIETICS = 3,
        SHOP_TYPE_CAMPVALUE = 4,
        SHOP_TYPE_CHIVALRY = 5,
        MAX = 6,
    }

    public enum C2S_Gift_SubMsg
    {
        C2S_BUY_GIFT = 1,
    }

    public enum S2C_Gift_SubMsg
    {
        S2C_BUY_GIFT = 1,
    }

    public enum GiftType { None, LevelGift }

    /// <summary>
    /// YES is 0 and NO is 1, so a flag that uses 1 for true would select NO.
    /// </summary>
    public enum ShowGiftIcon { SHOW_GIFT_ICON_YES, SHOW_GIFT_ICON_NO }
}
