using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Social;

/// <summary>Calls for help: those of others, which expire after a minute, and the player's own.</summary>
public sealed class HelpCalls : RoleFeature
{
    public const int CampCooldownId = 219;
    public const int GuildCooldownId = 220;
    public const int MasterCooldownId = 221;
    public const int SwornCooldownId = 222;
    public const int FriendCooldownId = 223;
    public const int StationCooldownId = 225;

    private const string CallsButton = "HelperTip";
    private const string HelperTimer = "DelHelperTip";

    /// <summary>How long a call can be answered.</summary>
    internal const double HelperSeconds = 60;

    /// <summary>The id of the guild's hall in calls to an activity.</summary>
    private const int AcGuildStation = 0;

    /// <summary>Kept when the scene changes.</summary>
    private sealed class ReceivedCalls
    {
        public bool AreShown { get; set; } = true;

        public List<HelperData> Callers { get; } = [];
    }

    /// <summary>Whether the player wants to see calls.</summary>
    public bool ShowHelpTip
    {
        get => Session.Get<ReceivedCalls>().AreShown;
        set => Session.Get<ReceivedCalls>().AreShown = value;
    }

    /// <summary>The received calls, the latest last.</summary>
    public List<HelperData> HelperDatas => Session.Get<ReceivedCalls>().Callers;

    private static double Now => World.Current.Clock.RealTime;

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CALLHELP, CallHelp);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ACTIVITY_CALL, OnMessageActivityCall);
    }

    public override void OnLeave() => HideTip();

    /// <summary>Adds a call. It replaces an earlier one of the same player.</summary>
    public void AddHelper(HelperData caller)
    {
        HelperDatas.RemoveAll(known => known.name == caller.name);
        HelperDatas.Add(caller);
    }

    /// <summary>The calls of the last minute.</summary>
    public List<HelperData> GetHelperInfo()
    {
        HelperDatas.RemoveAll(static caller => Now - caller.time >= HelperSeconds);
        return HelperDatas;
    }

    public void ClearAllHelperInfo() => HelperDatas.Clear();

    public void OnCallFriendHelp() => Call(CallTypeDefine.CALL_TYPE_FRIEND, FriendCooldownId, "Friend");

    /// <summary>The king's call to the nation.</summary>
    public void OnCallCampHelp()
    {
        if (Role.IntOf("NationCallLeftNum", 0) < 1)
            ShowNoneLeft();
        else
            Call(CallTypeDefine.CALL_TYPE_NATION_OFFICE, CampCooldownId, "Camp");
    }

    /// <summary>A guild master's call.</summary>
    public void OnCallGuildHelp()
    {
        if (GameConfigManager.GetIntVal("GuildHelpCampTotleChance") - Role.IntOf("GuildCallNum", 0) < 1)
            ShowNoneLeft();
        else
            Call(CallTypeDefine.CALL_TYPE_GUILD_OFFICE, GuildCooldownId, "Guild");
    }

    /// <summary>Calls the guild to its hall.</summary>
    public void OnCallActivityCall()
    {
        if (SecondsLeft(StationCooldownId) is > 0 and var left)
            SystemText.ShowMsgTips(UtilTools.FormatWith(TextManager.GetUIString("CallHelp_CD"), (int)left));
        else
            Confirm(TextManager.GetUIString("CallHelp_GuildCost"),
                static () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ACTIVITY_CALL, AcGuildStation));
    }

    /// <summary>Sends a call, unless the other players couldn't reach this position. Returns whether it was sent.</summary>
    public static bool OnLogicRequestCallHelp(CallTypeDefine type) =>
        SendFromOpenGround(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, type);

    /// <summary>Pays for the end of a call's cooldown, unless the other players couldn't reach this position.</summary>
    public static bool OnLogicRequestClearCallCD(CallTypeDefine type) =>
        SendFromOpenGround(CustomHeader.CLIENT_CUSTOMMSG_CLEAR_CALL_HELP_CD, type);

    /// <summary>
    /// Goes to a caller. The call stays in the list until the role is in the caller's scene or the call expires, so that the player can
    /// try again.
    /// </summary>
    public void GoTo(HelperData caller)
    {
        caller.isFollowed = true;
        RemoveReachedCallers();
        OnLogicResponseCallHelp(caller.uid);
    }

    /// <summary>Shows the button of the calls until the last one expires.</summary>
    public void ShowTip()
    {
        RemoveReachedCallers();
        double last = GetHelperInfo().Select(static caller => (double)caller.time).DefaultIfEmpty(double.NegativeInfinity).Max();
        double left = last + HelperSeconds - Now;
        if (!ShowHelpTip || left <= 0 || PlayerMainPanel.Get<NpcButtons>() is not { } buttons)
        {
            HideTip();
            return;
        }
        buttons.SetFastBtnState(CallsButton, true);
        TimerManager.AddDelayTimer(HelperTimer, left, static _ => HideTip());
    }

    /// <summary>Asks the server to bring the role to a caller.</summary>
    public static void OnLogicResponseCallHelp(long uid) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RESPONSE_CALLHELP, uid);

    private static bool SendFromOpenGround(CustomHeader request, CallTypeDefine type)
    {
        if (ObjectManager.mRole is not { } role || GameSceneManager.scene?.isValidWalkForStaticGrid(role.Position, 1) != true)
        {
            SystemText.ShowNoneSystemText(TextManager.GetUIString("CallHelp_Tip"), true);
            return false;
        }

        return GameCommand.SendCustom(request, (int)type);
    }

    private void RemoveReachedCallers() =>
        HelperDatas.RemoveAll(static caller => caller.isFollowed && caller.sceneId == GameSceneManager.sceneID);

    private static void ShowNoneLeft() => SystemText.ShowMsgTips(TextManager.GetUIString("CallHelp_NoChance"));

    private static void Confirm(string question, Action action) =>
        SystemPrompt.ShowMsgBox(strContent: question, style: PromptType.Style.CANCEL_OK, funOk: _ => action());

    private static void HideTip()
    {
        TimerManager.Destroy(HelperTimer);
        PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState(CallsButton, false);
    }

    private float SecondsLeft(int cooldown) => Role.Get<Skills>().skillCDData.GetSkillCd(cooldown);

    /// <summary>Calls after a confirmation. During the cooldown the player can pay for its end instead.</summary>
    /// <param name="keyPart">The part of the keys that names this call's texts and price.</param>
    private void Call(CallTypeDefine type, int cooldown, string keyPart)
    {
        if (SecondsLeft(cooldown) is not (> 0 and var left))
        {
            Confirm(TextManager.GetUIString($"CallHelp_{keyPart}Cost"), () => OnLogicRequestCallHelp(type));
            return;
        }

        int price = GameConfigManager.GetIntVal($"CallClear{keyPart}HelpCost");
        Confirm(UtilTools.FormatWith(
            TextManager.GetUIString($"CallHelp_{keyPart}CostClear"), UtilTools.ConvertSecsToTime((int)left), price), () =>
        {
            if (Role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, price, jumpTo: true, showTip: true))
                OnLogicRequestClearCallCD(type);
        });
    }

    /// <summary>Another player calls for help.</summary>
    private void CallHelp(MessageValues message)
    {
        if (Role.mLevel < Limits.HelperMinLevel || !ShowHelpTip)
            return;
        var caller = new HelperData
        {
            name = message.Text(),
            sex = message.Int(),
            job = message.Int(),
            level = message.Int(),
            sceneId = message.Int(),
            type = message.Int(),
            uid = message.Long(),
            time = (float)Now,
        };

        // Hunters who call with a firework have a button and a list of their own.
        if (caller.name == Role.Name || caller.type == (int)CallTypeDefine.CALL_TYPE_ITEM)
            return;
        AddHelper(caller);
        ShowTip();
    }

    private void OnMessageActivityCall(MessageValues message)
    {
        if (message.Int() != AcGuildStation || GameSceneManager.bStationScene)
            return;
        SystemPrompt.ShowPlayerQuestion(
            "guild station", TextManager.GetUIString("GuildInformationPanel_ZJContent") ?? "", GuildLife.OnLogicEnterGuildStation,
            title: "GuildInformationPanel_ZhaoJiBtn", isNeeded: static () => !GameSceneManager.bStationScene);
    }
}
