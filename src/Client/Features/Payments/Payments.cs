using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features;

/// <summary>The player's payments with real money, and the awards for them.</summary>
public sealed class Payments : RoleFeature
{
    // Not used.
    public static string mCurChargeOrder = "";
    public static string mCurOrderId = "";
    public static Action<int, int>? buySuccessCallBack;

    public readonly PayRecordData payRecordData = new();

    private static readonly string[] s_giftTips = ["LimitGiftSuccess", "LimitGift_Tip02", "LimitGift_Tip03", "LimitGift_Tip01"];
    private static readonly string[] s_cardTips = ["TextPickCardSucceed", "TextPickNoCard", "TextPickCardPicked", "TextPickCardFailed"];

    /// <summary>The gold that is paid back for a payment.</summary>
    public static int backGoldNums
    {
        get => Session.Get<Offers>().BackGold;
        set => Session.Get<Offers>().BackGold = value;
    }

    public static PayRebateType payRebateType
    {
        get => Session.Get<Offers>().Rebate;
        set => Session.Get<Offers>().Rebate = value;
    }

    /// <summary>The number of the day in <see cref="LimitGiftData"/> whose gifts are sold for a short time.</summary>
    public static int day
    {
        get => Session.Get<Offers>().Day;
        set => Session.Get<Offers>().Day = value;
    }

    /// <summary>The end of the sale of these gifts, in seconds of the server's time.</summary>
    public static long saleEnd
    {
        get => Session.Get<Offers>().SaleEnd;
        set => Session.Get<Offers>().SaleEnd = value;
    }

    /// <summary>The version of the <see cref="Mall"/>'s goods that the role knows.</summary>
    public long payShopVersion;

    public int curFillCheck => Role.IntOf(ObjPropDefine.PropFillCheckTimes, 0);

    public long BoughtVipItem => Role.LongOf(ObjPropDefine.PropBoughtVipItem);

    public int CumulativeDay => Role.IntOf(ObjPropDefine.PropCumulativeDay, 0);

    public int CumulativeAwardsTimes => Role.IntOf(ObjPropDefine.PropCumulativeAwardsTimes, 0);

    public int VipExp => Role.IntOf(ObjPropDefine.PropVipExp, 0);

    /// <summary>A bit for each VIP level whose gift was taken.</summary>
    public long vipPickItem => Role.LongOf(ObjPropDefine.PropPickedVipItem);

    public int vipPickFlag => Role.IntOf(ObjPropDefine.PropVipPickedFlag, 0);

    public long limitGiftData => Role.LongOf(ObjPropDefine.LimitGiftData);

    public long PlayerFundFlag => Role.LongOf(ObjPropDefine.PlayerFundFlag);

    public override void OnEnter()
    {
        Mirror(payRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP, MessageDefine.ActivityMessage.SC_SHOP_RET_PAYED_REWARD, OnMsgGetFirstPayRewardResult);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP,
            MessageDefine.ActivityMessage.SC_SHOP_RET_PICK_WELFARE_CARD, OnMsgReceivePickWelfareCardBack);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOP, MessageDefine.ActivityMessage.SC_SHOP_RET_LEVELING_PICK, OnMsgReceiveLevelingBack);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_LIMIT_GIFT, OnLimitGiftCallBack);
        Observe(ObjPropDefine.PropTotalPay, OnPlayerTotalPayReal);
        Observe(ObjPropDefine.PropPlayerGlobalFlag, OnPlayerTotalPayReal);
        Observe(ObjPropDefine.PropVipLevel, () => payShopVersion = 0);
    }

    /// <summary>Whole units of the money that the player has paid so far.</summary>
    public int TotalPay => (int)Paid;

    /// <summary>Whether the daily gift of the VIP level can be taken.</summary>
    public bool vipDayPickItem => vipPickFlag == 0 && Role.VipLevel != 0;

    /// <summary>Whether the gift for the first payment can be taken.</summary>
    public bool HasFirstGift => (Role.LongOf(ObjPropDefine.PropPlayerGlobalFlag) & 1) != 0;

    private float Paid => Role.FloatOf(ObjPropDefine.PropTotalPay);

    public override void OnReady() => OnLogicGetShopList();

    /// <summary>The state of a card. Players can only own the monthly and the permanent one.</summary>
    public CardState GetCardState(MessageDefine.EmCardType card)
    {
        bool isOwn = card switch
        {
            MessageDefine.EmCardType.EM_CARD_MONTH => UtilTools.GetUTCTime() < Role.LongOf(ObjPropDefine.MonthCardEndDate),
            MessageDefine.EmCardType.EM_CARD_FORERVER => Role.IntOf(ObjPropDefine.ForeverCardState, 0) > 0,
            _ => false,
        };
        return !isOwn ? CardState.NoBuy
            : (Role.IntOf(ObjPropDefine.CardPickedFlag, 0) >> (int)card & 1) != 0 ? CardState.Get
            : CardState.NoGet;
    }

    /// <summary>Requests the products for real money.</summary>
    public static void OnLogicGetShopList() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, MessageDefine.ActivitType.CS_SHOP_PAY_PRODUCTS_REQ);

    /// <summary>Shows the button for the first payment before that payment, and while its gift can be taken.</summary>
    public void OnPlayerTotalPayReal() =>
        PlayerMainPanel.Get<GiftButtons>()?.SetFirstPayBtn(Paid <= 0 || HasFirstGift);

    /// <summary>Starts to pay for a product.</summary>
    public static void OnLogicShopOrder(string product) => PayProducts.OnLogicPayOrder(product, MessageDefine.PayType.IAP);

    /// <summary>Takes the gift for the first payment.</summary>
    public static void OnFirstPayAward() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, MessageDefine.ActivitType.CS_SHOP_PEEK_PAYED_REWARD);

    /// <summary>Takes today's award of a card.</summary>
    public static void OnPickWelfare(MessageDefine.EmCardType card) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, MessageDefine.ActivitType.CS_SHOP_PICK_WELFARE_CARD, card);

    /// <summary>Requests the gifts for players who have to catch up with others.</summary>
    public static void OnQueryLeveling() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, MessageDefine.ActivitType.CS_SHOP_LEVELING_LIST);

    public static void OnReceiveLeveling(int level) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, MessageDefine.ActivitType.CS_SHOP_LEVELING_PICK, level);

    public bool IsHaveCard(MessageDefine.EmCardType card) =>
        card == MessageDefine.EmCardType.EM_CARD_MONTH && GetCardState(card) != CardState.NoBuy;

    /// <summary>Handles the offer of gifts that are sold for a short time, and the result of a purchase.</summary>
    private static void OnLimitGiftCallBack(MessageValues message)
    {
        switch (message.Int())
        {
            case 1:
                ShowPurchase(result: message.Int(), giftDay: message.Int(), index: message.Int());
                break;
            case 2:
                (day, int seconds) = (message.Int(), message.Int());
                saleEnd = UtilTools.GetUTCTime() + seconds;
                PlayerMainPanel.Get<GiftButtons>()?.SetLimitGiftBtnState(seconds);
                break;
        }
    }

    private static void ShowPurchase(int result, int giftDay, int index)
    {
        if (TemplateManager.GetTemplateData<LimitGiftData>()?.GetLimitData(giftDay, index) is not { } gift
            || result < 0 || result >= s_giftTips.Length)
            return;
        SystemText.ShowNoneSystemText(TextManager.GetUIString(s_giftTips[result]), isSystem: true);
        if (result != 0)
            return;
        Gains.ShowPickedUp(AwardManager.ActivityToAward(gift.Items));
        UIManager.GetPanelScript<TimeLimitGiftPanel>()?.RefreshItemState(giftDay, index);
    }

    private static void OnMsgGetFirstPayRewardResult(MessageValues message)
    {
        if (message.Int() == 1)
            SystemPrompt.ShowMsgBox("", TextManager.GetString("FirstPayPanel_PopupDesc01"), PromptType.Style.OK);
    }

    private static void OnMsgReceivePickWelfareCardBack(MessageValues message)
    {
        if (s_cardTips.ElementAtOrDefault(message.Int()) is { } tip)
            SystemText.ShowMsgTips(TextManager.GetUIString(tip), PromptType.Style.OK);
    }

    private static void OnMsgReceiveLevelingBack(MessageValues message)
    {
        if (message.Int() == (int)MessageDefine.EmLevelingResult.EM_LEVELING_RESULT_SUCCEED)
            OnQueryLeveling();
    }

    private sealed class Offers
    {
        public int BackGold { get; set; }

        public PayRebateType Rebate { get; set; }

        public int Day { get; set; }

        public long SaleEnd { get; set; }
    }
}
