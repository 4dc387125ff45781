/*
 * Exchanges messages with the server about timed fights and passes what arrives to the main
 * window. OnEnter mirrors the offline record and registers the handler; OnReady then sends a leave
 * request, in case a fight is still running. Requests go out through Send as a sub message
 * followed by its values, and replies are read in the same shape. A countdown starts the OfferRun
 * block, an end message stops it, and a result opens TeamWantedResultPanel. A failure also stops
 * the block, whereas a success leaves that to the end message or to a change of TeamOfferID.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team.Offers;

/// <summary>Timed fights, alone or with the team, ordered in chapters.</summary>
public sealed class IntimacyOffers : RoleFeature
{
    private const int Succeeded = 1;
    private const double ResultDelaySeconds = 4;
    private const string ResultTimer = "IntimacyOfferResult";

    public readonly IntimacyOfferOffLineRecordData intimacyOfferOffLineRecordData = new();

    /// <summary>The highest quest that the role has finished; 0 for none.</summary>
    public int IntimacyOfferLevel => Role.IntOf(ObjPropDefine.IntimacyOfferLevel, 0);

    /// <summary>
    /// False while the quest table is missing. Reaching the highest level is enough: with a maximum
    /// of 60, level 60 gives true and 59 gives false.
    /// </summary>
    public bool IsMaxIntimacyOfferLevel =>
        TemplateManager.GetTemplateData<IntimacyOfferData>() is { } offers && IntimacyOfferLevel >= offers.GetMaxLevel();

    /// <summary>The quest on which the role's rate of experience while offline depends; 0 for none.</summary>
    public int OffLineLevel => intimacyOfferOffLineRecordData.GetAllData().Values.FirstOrDefault().finalLevel;

    public string IntimacyOfferLastLevelStr => FormatQuest("IntimacyOfferOffLinePanel_LastLevel_Text", OffLineLevel);

    public string IntimacyOfferExpRateStr =>
        UtilTools.FormatWith(TextManager.GetUIString("IntimacyOfferOffLinePanel_ExpRatio_Text"),
            intimacyOfferOffLineRecordData.GetAllData().Values.FirstOrDefault().exp);

    public override void OnEnter()
    {
        Mirror(intimacyOfferOffLineRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_TEAMOFFER, OnMsgIntimacyOfferCallBack);
    }

    public override void OnReady() => OnLogicIntimacyOfferLeave();

    /// <summary>Leaves the running fight, if there is one.</summary>
    public static void OnLogicIntimacyOfferLeave() => Send(MessageDefine.C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_LEAVE);

    public static void OnLogicIntimacyOfferRequest(int level) =>
        Send(MessageDefine.C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_LAUNCH, level);

    public static void OnLogicIntimacyOfferContinue(bool continues) =>
        Send(MessageDefine.C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_CONTINUE, continues ? 1 : 0);

    public static void OnLogicIntimacyOfferOffLineType(int mode) =>
        Send(MessageDefine.C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_OFFLINETYPE, mode);

    /// <summary>Formats a quest's chapter and number. For 0, returns a text that says that none is done yet.</summary>
    public static string FormatQuest(string format, int level) =>
        TemplateManager.GetTemplateData<IntimacyOfferData>()?.Find(level) is { } row
        ? UtilTools.FormatWith(TextManager.GetUIString(format), row.Chapter, row.Level)
        : TextManager.GetUIString("IntimacyOfferOffLinePanel_NoLastLevel_Text");

    /// <summary>
    /// Puts the sub message in front of the values, because it decides how the rest is read. A
    /// launch of quest 7 goes out as the launch code followed by 7.
    /// </summary>
    private static void Send(MessageDefine.C2SIntimacyOfferSubMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, [message, .. values]);

    /// <summary>
    /// Values are read by position, and each read moves on to the next one, so the order of the
    /// reads is part of the protocol. A sub message without a case is ignored.
    /// </summary>
    private static void OnMsgIntimacyOfferCallBack(MessageValues message)
    {
        switch ((MessageDefine.S2CIntimacyOfferSubMsg)message.Int())
        {
            case MessageDefine.S2CIntimacyOfferSubMsg.S2C_INTIMACYOFFER_SUB_MSG_COUNTDOWN:
                ObjectManager.mRole?.Get<Zones.TeamZones>().EndReadyCheck();
                // Has to be read before the quest number that follows it. The whole-number
                // division drops the remainder: 90500 milliseconds become 90 seconds.
                int milliseconds = message.Int();
                PlayerMainPanel.Get<OfferRun>()?.StartWantedTask(milliseconds / 1000, message.Int());
                break;
            case MessageDefine.S2CIntimacyOfferSubMsg.S2C_INTIMACYOFFER_SUB_MSG_RESULT:
                ShowResult(message, message.Int());
                break;
            case MessageDefine.S2CIntimacyOfferSubMsg.S2C_INTIMACYOFFER_SUB_MSG_END:
                PlayerMainPanel.Get<OfferRun>()?.EndWantedTask();
                break;
        }
    }

    /// <summary>After a success the awards appear first, the result window later.</summary>
    private static void ShowResult(MessageValues message, int result)
    {
        // Any other code counts as a failure, for which no further values are read.
        if (result != Succeeded)
        {
            UIManager.CreatePanel<TeamWantedResultPanel>(static window => window.ShowFailure());
            PlayerMainPanel.Get<OfferRun>()?.EndWantedTask();
            return;
        }

        // Tuple parts are evaluated from left to right, so the seconds are read before the
        // experience. The award text comes last and may be absent, hence the test of HasMore.
        var (seconds, experience) = (message.Int(), message.Long());
        List<PackDataViewBaseItem> awards = AwardManager.ConvertToList(message.HasMore ? message.Text() : "");
        ItemPickUp.AddItemInfo(awards);
        TimerManager.AddDelayTimer(ResultTimer, ResultDelaySeconds,
            _ => UIManager.CreatePanel<TeamWantedResultPanel>(window => window.ShowSuccess(seconds, experience, awards)));
    }
}
