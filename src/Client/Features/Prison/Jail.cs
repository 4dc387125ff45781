/*
 * Handles the server's messages about jail and prisoners, and sends the player's requests. OnEnter
 * registers the handlers: gamble results, release and the reason for jail go straight to a window
 * or prompt, while the prisoner list, pleas and insults are raised to listeners. Times and counts
 * are read from role properties, and the reasons for the sentence are mirrored into a record. Each
 * handler reads its message field by field, so the order of the reads must match the order in
 * which the server writes them.
 */
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Prison;

/// <summary>The role's own time in jail, and the prisoners for whom it can plead.</summary>
public sealed class Jail : RoleFeature
{
    private const float WardenDistance = 2;

    /// <summary>
    /// Filled through the Mirror call in OnEnter; JailPunishPanel takes its rows from here.
    /// </summary>
    public readonly JailPunishRecordData jailPunishRecrod = new();

    /// <summary>Raised with the list of prisoners, the highest officials first.</summary>
    public Listeners<List<PrisonerData>> PrisonersArrived { get; } = new();

    /// <summary>Raised after the role has pleaded for a prisoner, with the seconds that this takes off the sentence.</summary>
    public Listeners<(string Name, int Seconds)> Pleaded { get; } = new();

    /// <summary>
    /// Raised with the text that comes with the server's notice of a successful insult.
    /// </summary>
    public Listeners<string> Insulted { get; } = new();

    /// <summary>Milliseconds until the role is free, at the moment when the server sent them. They aren't counted down.</summary>
    public int inJailTime => Role.IntOf(ObjPropDefine.InJailTime, 0);

    public int pleadNum => Role.IntOf(ObjPropDefine.PropPleadNum, 0);

    public int insultNum => Role.IntOf(ObjPropDefine.PropInsultNum, 0);

    public sealed class PrisonerData
    {
        public string Name = "";
        public int job;
        public int sex;
        public int level;
        public int officialPosition;
        public int killCount;

        /// <summary>The end of the sentence, in Unix seconds.</summary>
        public long leftTime;
    }

    public override void OnEnter()
    {
        Mirror(jailPunishRecrod);
        // The message holds the guess before the result, while EndEffect takes the result first.
        // Without a gamble window the answer is dropped.
        Handle(CallbackDefine.SERVER_CUSTOMMSG_JAIL, JailS2CMsg.JAIL_S2C_GAMBLE_RESULT, static message =>
        {
            (int select, int result, int time) = (message.Int(), message.Int(), message.Int());
            UIManager.GetPanelScript<GamblePanel>().OrNull()?.EndEffect(result, select, time);
        });
        // The message gives milliseconds and the prompt takes seconds: 30000 becomes 30.
        Handle(CallbackDefine.SERVER_CUSTOMMSG_JAIL, JailS2CMsg.JAIL_S2C_LEAVE_JAIL, static message => OfferRelease(message.Int() / 1000));
        // A reason outside the three cases still opens the box, with empty text.
        Handle(CallbackDefine.SERVER_CUSTOMMSG_JAIL, JailS2CMsg.JAIL_S2C_START_BE_JAIL,
            static message => SystemPrompt.ShowMsgBox(strContent: (JailReason)message.Int() switch
            {
                JailReason.JR_DEAD_JAIL => TextManager.GetUIString("JailReason01"),
                JailReason.JR_FORCE_JAIL => TextManager.GetUIString("JailReason02"),
                JailReason.JR_OFFER_REWARD_JAIL => TextManager.GetUIString("JailReason03"),
                _ => "",
            }));
        // The assignments run in the order written and each one reads the next field, so
        // reordering them would mix up the values. Kills only decide between equal positions:
        // position 3 with no kills comes before position 0 with 4.
        Handle(CallbackDefine.SERVER_CUSTOMMSG_PRISONER, PrisonerS2CMsg.PRISONER_REV_PRISONER_LIST,
            message => PrisonersArrived.Raise([.. message.List(() => new PrisonerData
            {
                Name = message.WideText(), job = message.Int(), sex = message.Int(), level = message.Int(),
                officialPosition = message.Int(),
                killCount = message.Int(), leftTime = message.Long(),
            }).OrderByDescending(static prisoner => prisoner.officialPosition).ThenByDescending(static prisoner => prisoner.killCount)]));
        // Tuple elements are evaluated from left to right, so the name is read before the seconds.
        Handle(CallbackDefine.SERVER_CUSTOMMSG_PRISONER, PrisonerS2CMsg.PRISONER_PLEAD_SUC_REV,
            message => Pleaded.Raise((message.WideText(), message.Int())));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_PRISONER, PrisonerS2CMsg.PRISONER_INSULT_SUC_REV,
            message => Insulted.Raise(message.WideText()));
    }

    /// <param name="selectType">1 for big, 0 for small.</param>
    public static void BeginGamble(int selectType) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_JAIL, JailC2SMsg.JAIL_C2S_BEGIN_GAMBLE, 0, selectType);

    public static void ConfirmLeaveJail() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_JAIL, JailC2SMsg.JAIL_C2S_CONFIRM_LEAVE_JAIL);

    /// <summary>
    /// An empty name is left out of the message altogether; any other follows the message number as
    /// a wide string.
    /// </summary>
    public static void SendPrisonerRequest(PrisonerC2SMsg message, string name = "") =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PRISONER, name.Length == 0 ? [message] : [message, WideStr.Make(name)]);

    /// <summary>
    /// WardenPos is taken as a place in the current scene, so this is meant to be called in jail
    /// only.
    /// </summary>
    public static void WalkToWarden() => FindRoadTool.FindPath(
        $"{GameSceneManager.sceneID}", UtilTools.ParseVector3(GameConfigManager.GetStrVal("WardenPos")),
        WardenDistance, null, null, WardenDistance, true);

    private static void OfferRelease(int seconds)
    {
        // The dice game is hidden first, which leaves the release prompt without a game behind it.
        if (UIManager.GetPanelScript<GamblePanel>() is { } gamble)
            gamble.HideSelf();
        // Consent and the end of the time limit are given the same confirmation, so the player
        // also leaves without pressing anything.
        SystemPrompt.ShowMsgBox(
            strContent: TextManager.GetUIString("JailPanel_Exit"), funOk: static _ => ConfirmLeaveJail(),
            limitTimeToSure: seconds, limitTimeCallBack: ConfirmLeaveJail);
    }
}
