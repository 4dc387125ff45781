using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.SevenDayMsg;

namespace Orrin.Client.Features.Activities;

/// <summary>The goals and gifts of the role's first seven days.</summary>
public sealed class SevenDays : RoleFeature
{
    /// <summary>Earned awards can still be taken afterwards.</summary>
    private const int DurationDays = 7;

    public readonly SevenDayRecordData sevenDayRecordData = new();

    /// <summary>Raised with the result of a purchase, and with the day of the gift or 0 if the purchase failed.</summary>
    public Listeners<(EmSevenGiftResult Result, int Gift)> PurchaseSevenDayCallBack { get; } = new();

    /// <summary>The stars from goals whose awards the player has taken. A goal that is only reached gives none yet.</summary>
    public int SevenDayObjStarNum => Role.IntOf(ObjPropDefine.SevenDayObjStarNum, 0);

    /// <summary>A bit for each chest that was opened.</summary>
    public int SevenDayObjStarAward => Role.IntOf(ObjPropDefine.SevenDayObjStarAward, 0);

    /// <summary>A bit for each bought gift. The lowest stands for the first day's.</summary>
    public int SevenDayGiftAward => Role.IntOf(ObjPropDefine.SevenDayGiftAward, 0);

    /// <summary>Whether the time for the goals is over.</summary>
    public bool IsOver => Role.OnCreateDay > DurationDays;

    /// <summary>True for the first seven days, and after that while the player can still get awards.</summary>
    public bool IsOn => !IsOver || sevenDayRecordData.SevenDayRedPoint()
        || Role.Get<Welfare>().dynamicActivityRecordData
            .GetLeftState((int)MessageDefine.DynamicActType.DYNAMIC_ACT_TYPE_LOGIN_DAY_TOTAL) == 1;

    public override void OnEnter()
    {
        const int Message = CallbackDefine.SERVER_CUSTOMMSG_SEVEN_DAY_OBJ;
        Mirror(sevenDayRecordData);
        Handle(Message, S2CMsgDefine.S2C_SEVEN_DAY_OBJ_GET_OBJ_AWARD, static message =>
            ShowAward(TemplateManager.GetTemplateData<SevenDayData>()?.Find($"{message.Int()}_{message.Int()}")?.AwardItem));
        Handle(Message, S2CMsgDefine.S2C_SEVEN_DAY_OBJ_GET_STAR_AWARD,
            static message => ShowAward(TemplateManager.GetTemplateData<SevenDayAwardData>()?.Find(message.Int())?.ItemList));
        Handle(Message, S2CMsgDefine.S2C_SERVEN_DAY_BUY_GIFT_RSP, message =>
        {
            var result = (EmSevenGiftResult)message.Int();
            PurchaseSevenDayCallBack.Raise((result, result == EmSevenGiftResult.EM_SEVEN_GIFT_SUCCEED ? message.Int() : 0));
        });
    }

    public static void TakeAward(TplSevenDay goal) => Send(C2SMsgDefine.C2S_SEVEN_DAY_OBJ_GET_OBJ_AWARD, goal.IndexDay, goal.Type);

    public static void OpenChest(TplSevenDayAward chest) => Send(C2SMsgDefine.C2S_SEVEN_DAY_OBJ_GET_STAR_AWARD, chest.ID);

    public static void BuyGift(TplSevenDayGiftItem gift) => Send(C2SMsgDefine.C2S_SERVEN_DAY_BUY_GIFT_REQ, gift.ID);

    private static void Send(C2SMsgDefine subMessage, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, [subMessage, .. values]);

    private static void ShowAward(string? award)
    {
        if (award is not null)
            TaskAwardPanel.Show(AwardManager.ConvertToList(award), TaskAwardPanel.AwardType.activity);
    }
}
