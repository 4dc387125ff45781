using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.SevenDayMsg;

namespace Orrin.Client.Features.Activities;

/// <summary>The aims and gifts of the role's first seven days.</summary>
public sealed class SevenDays : RoleFeature
{
    /// <summary>Days on which it goes on. After these, what was earned can still be taken.</summary>
    private const int Length = 7;

    public readonly SevenDayRecordData sevenDayRecordData = new();

    /// <summary>What came of buying a gift, and of which day it was.</summary>
    public Listeners<(EmSevenGiftResult Result, int Gift)> PurchaseSevenDayCallBack { get; } = new();

    /// <summary>The stars that the player has earned.</summary>
    public int SevenDayObjStarNum => Role.IntOf(ObjPropDefine.SevenDayObjStarNum, 0);

    /// <summary>A bit for each chest that was opened.</summary>
    public int SevenDayObjStarAward => Role.IntOf(ObjPropDefine.SevenDayObjStarAward, 0);

    /// <summary>A bit for each gift that was bought, from the lowest on.</summary>
    public int SevenDayGiftAward => Role.IntOf(ObjPropDefine.SevenDayGiftAward, 0);

    /// <summary>Nothing counts for the aims any more.</summary>
    public bool IsOver => Role.OnCreateDay > Length;

    /// <summary>The player still has something to do or to take there.</summary>
    public bool IsOn => !IsOver || sevenDayRecordData.SevenDayRedPoint()
        || Role.Get<Welfare>().dynamicActivityRecordData
            .GetLeftState((int)MessageDefine.DynamicActType.DYNAMIC_ACT_TYPE_LOGIN_DAY_TOTAL) == 1;

    public override void OnEnter()
    {
        const int Message = CallbackDefine.SERVER_CUSTOMMSG_SEVEN_DAY_OBJ;
        Mirror(sevenDayRecordData);
        Hear(Message, S2CMsgDefine.S2C_SEVEN_DAY_OBJ_GET_OBJ_AWARD, static read =>
            ShowAward(TemplateManager.GetTemplateData<SevenDayData>()?.Find($"{read.Int()}_{read.Int()}")?.AwardItem));
        Hear(Message, S2CMsgDefine.S2C_SEVEN_DAY_OBJ_GET_STAR_AWARD,
            static read => ShowAward(TemplateManager.GetTemplateData<SevenDayAwardData>()?.Find(read.Int())?.ItemList));
        Hear(Message, S2CMsgDefine.S2C_SERVEN_DAY_BUY_GIFT_RSP, read =>
        {
            var result = (EmSevenGiftResult)read.Int();
            PurchaseSevenDayCallBack.Raise((result, result == EmSevenGiftResult.EM_SEVEN_GIFT_SUCCEED ? read.Int() : 0));
        });
    }

    public static void TakeAward(TplSevenDay aim) => Send(C2SMsgDefine.C2S_SEVEN_DAY_OBJ_GET_OBJ_AWARD, aim.IndexDay, aim.Type);

    public static void OpenChest(TplSevenDayAward chest) => Send(C2SMsgDefine.C2S_SEVEN_DAY_OBJ_GET_STAR_AWARD, chest.ID);

    public static void BuyGift(TplSevenDayGiftItem gift) => Send(C2SMsgDefine.C2S_SERVEN_DAY_BUY_GIFT_REQ, gift.ID);

    private static void Send(C2SMsgDefine about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, [about, .. values]);

    private static void ShowAward(string? award)
    {
        if (award is not null)
            TaskAwardPanel.Show(AwardManager.ConvertToList(award), TaskAwardPanel.AwardType.activity);
    }
}
