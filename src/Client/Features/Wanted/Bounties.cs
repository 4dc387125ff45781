using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Social;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Units;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Wanted;

/// <summary>Bounties: those on the board, the player's own, and those that the player hunts.</summary>
public sealed class Bounties : RoleFeature
{
    private const string LinkColor = "#0036FF";
    private const string HelpTimer = "HunterCalls";

    public readonly WantedTrackRecordData wantedTrackRecordData = new();

    /// <summary>The hunters of one of the player's own bounties, as the server sent them last.</summary>
    public IReadOnlyList<CommenTeamParam> commenTeamParamList { get; private set; } = [];

    /// <summary>The bounties of other players, the highest award first. Null until the server has sent it, like the next two.</summary>
    public List<WantedItemData>? wantedItemList { get; private set; }

    public List<MyWantedItemData>? myWantedItemList { get; private set; }

    public List<MyRewardItemData>? myRewardItemList { get; private set; }

    /// <summary>Hunters who call for help with a firework.</summary>
    public static List<WantedHelpData> wantedHelpList => Session.Get<Hunters>().Calls;

    /// <summary>Raised when the list of hunters has arrived.</summary>
    public Listeners<Bounties> AcceptListReceived { get; } = new();

    /// <summary>Raised when one of the three lists of bounties has changed.</summary>
    public Listeners<Bounties> ListsChanged { get; } = new();

    /// <summary>Raised with the target's position, or with null if there is no hunt.</summary>
    public Listeners<WantedTrackData?> Tracked { get; } = new();

    /// <summary>Raised when the player fights the target, and can call for help.</summary>
    public Listeners<Bounties> HelpOffered { get; } = new();

    /// <summary>Raised when a call for help has been added or removed.</summary>
    public Listeners<Bounties> HelpCallsChanged { get; } = new();

    /// <summary>A player whom the role may attack, such as the target of its hunt or its opponent in a duel.</summary>
    public string chaseName => Role.TextOf(ObjPropDefine.PropChaseName);

    public int dayChaseNum => Role.IntOf(ObjPropDefine.PropDayChaseNum, 0);

    /// <summary>The target that the role hunts, and its position as the server sent it last.</summary>
    public WantedTrackData? WantedTrackData { get; private set; }

    private static WantedConfigData? Config => TemplateManager.GetTemplateData<WantedConfigData>();

    public static int GetConfig(string name) => Config?.GetIntConfig(name, 0) ?? 0;

    /// <summary>Kept across scene changes, so that the player can still answer the calls.</summary>
    private sealed class Hunters
    {
        public List<WantedHelpData> Calls { get; } = [];
    }

    public override void OnEnter()
    {
        Mirror(wantedTrackRecordData);
        wantedTrackRecordData.Changed.Add(this, _ => RequestTarget());
        Handle(CallbackDefine.SERVER_CUSTOMMSG_OFFER_REWARD, OnMsgWantedCallBack);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CALLHELP, ShowHelpWantedCallBack);

        // The colours of names depend on it.
        Observe(ObjPropDefine.PropChaseName, ObjectManager.RefreshName);
    }

    public override void OnReady() => RequestTarget();

    public static void OnLogicWantedPublish(string targetUid, int reward) =>
        Send(WantedC2SMsg.OFFER_REWARD_CS_ISSUE_REWARD, targetUid, reward);

    public static void OnLogicWantedRequestWantedList() => Send(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_LIST);

    public static void OnLogicWantedGetTask(string taskUid) => Send(WantedC2SMsg.OFFER_REWARD_CS_ACCEPT_TASK, taskUid);

    public static void OnLogicWantedRequestMyWantedList() => Send(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_OFFER_INFO);

    public static void OnLogicWantedRequestMyRewardList() => Send(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_SEIZE_INFO);

    public static void OnLogicWantedGetReward(string taskUid) => Send(WantedC2SMsg.OFFER_REWARD_CS_RECEIPT_REWARD, taskUid);

    public static void OnLogicWantedAddReward(string taskUid, int reward) => Send(WantedC2SMsg.OFFER_REWARD_CS_ADD_REWARD, taskUid, reward);

    public static void OnLogicWantedRequsetTaskAcceptList(string taskUid) =>
        Send(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_ACCEPT_LIST, taskUid);

    public static void OnLogicWantedGiveUpTask(string taskUid) => Send(WantedC2SMsg.OFFER_REWARD_CS_GIVE_UP_TASK, taskUid);

    /// <summary>Requests the target's current position.</summary>
    public static void OnLogicWantedRequsetTaskTrackTarget() => Send(WantedC2SMsg.OFFER_REWARD_CS_TRACK_TARGET);

    private static void Send(WantedC2SMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, [(int)message, .. values]);

    private static void Tip(string key) => SystemText.ShowMsgTips(TextManager.GetUIString(key));

    private static void ShowPrompt(string key, params object?[] values) =>
        SystemPrompt.ShowOffer(UtilTools.FormatWith(TextManager.GetUIString(key), values));

    /// <summary>During a hunt, requests the target's position. Otherwise there is no target.</summary>
    private void RequestTarget()
    {
        if (wantedTrackRecordData.GetAllData().Count > 0)
            OnLogicWantedRequsetTaskTrackTarget();
        else
            SetTarget(null);
    }

    /// <summary>Refreshes the names of the old and the new target, because their colours may change.</summary>
    private void SetTarget(WantedTrackData? target)
    {
        var before = WantedTrackData;
        WantedTrackData = target;
        foreach (var changed in (WantedTrackData?[])[before, target])
            if (changed != null)
                UIManager.GetPanelScript<PlayerHeadPanel>().OrNull()?.UpdateWantedPinkHead(changed.targetName);
        Tracked.Raise(target);
    }

    private void OnMsgWantedCallBack(MessageValues message)
    {
        switch ((OfferRewardS2CMsg)message.Int())
        {
            case OfferRewardS2CMsg.OFFER_REWARD_SC_OR_LIST:
                wantedItemList =
                [
                    .. message.List(() => ReadBounty(message)).Where(bounty => bounty.pulisherName != Role.Name)
                        .OrderByDescending(static bounty => bounty.award)
                        .ThenBy(static bounty => bounty.startTime),
                ];
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_OFFER_INFO:
                myWantedItemList = [.. message.List(() => ReadOwnBounty(message)).Where(static bounty => bounty.uID.Length > 0)];
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_SEIZE_INFO:
                myRewardItemList = message.List(() => ReadHunt(message));
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_TASK_COMPLETE:
                OnMsgWantedTaskComplete(message);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_ACCEPT_LIST:
                commenTeamParamList = message.List(
                    () => new CommenTeamParam(message.WideText(), message.Int(), message.Int(), message.Long(), message.Int()));
                AcceptListReceived.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_TAKE_REWARD_SUC:
                string collected = message.Text();
                myWantedItemList?.RemoveAll(bounty => bounty.uID == collected);
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_REV_TRACK_INFO:
                SetTarget(new(message.Int(), message.WideText(), new Vector3(message.Float(), 0, message.Float())));
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_ISSUE_TASK_SUC:
                Tip("Wanted_Publish_SUS");
                OnLogicWantedRequestMyWantedList();
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_GIVE_UP_TASK_SUC:
                string given = message.Text();
                myRewardItemList?.RemoveAll(hunt => hunt.uid == given);
                Tip("Wanted_Task_Give_SUC");
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_ADD_TASK_REWARD_SUC:
                var (raised, amount) = (message.Text(), message.Int());
                if (myWantedItemList?.Find(bounty => bounty.uID == raised) is { } own)
                    own.awardNum += amount;
                Tip("Wanted_Add_Award_SUC");
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_TAKE_TASK_SUC:
                Tip("Wanted_Take_Task_SUC");
                OnLogicWantedRequestMyRewardList();
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_NOTICE_ISSUER_TASK_SUC:
                ShowPrompt("WantedPanel_Completed", Text.Escape(message.WideText()));
                OnLogicWantedRequestMyWantedList();
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_NOTICE_ISSUER_TASK_ACEEPT:
                ShowPrompt("WantedPanel_BeAccpeted", Text.Escape(message.WideText()));
                OnLogicWantedRequestMyWantedList();
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_OPEN_HELP_FUNC:
                HelpOffered.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_SUCCEED_BROADCAST:
                OnMsgAwardNoticeToChat(message);
                break;
        }
    }

    private static WantedItemData ReadBounty(MessageValues message) => new()
    {
        uID = message.Text(), targetName = message.WideText(), award = message.Int(), startTime = message.Long(), targetJob = message.Int(),
        colorLevel = message.Int(), sex = message.Int(),
        pulisherName = message.WideText(),
    };

    private static MyWantedItemData ReadOwnBounty(MessageValues message) => new()
    {
        uID = message.Text(), targetName = message.WideText(), receiveNum = message.Int(), awardNum = message.Int(),
        startTime = message.Long(),
        state = message.Int(), job = message.Int(), sex = message.Int(),
    };

    private static MyRewardItemData ReadHunt(MessageValues message) => new()
    {
        uid = message.Text(), publisherName = message.WideText(), targetName = message.WideText(), award = message.Int(),
        startTime = message.Long(),
        targetJob = message.Int(), colorLevel = message.Int(),
        publisherJob = message.Int(), reciveNum = message.Int(), publisherLevel = message.Int(), publisherSex = message.Int(),
        targetSex = message.Int(),
    };

    private void OnMsgWantedTaskComplete(MessageValues message)
    {
        Tip("WantedPanel_TaskComplete");
        switch ((ORTaskResult)message.Int())
        {
            case ORTaskResult.OFFER_REWARD_TASK_COMPLETE:
                TaskAwardPanel.Show(AwardManager.ConvertToList($"CapitalSilver:{message.Int()}"), TaskAwardPanel.AwardType.taskAward);
                break;
            case ORTaskResult.OFFER_REWARD_OTHER_COMPLETE:
                ShowPrompt("WantedPanel_CompleteByOthers");
                break;
            case ORTaskResult.OFFER_REWARD_ISSUE_EXPIRE:
                ShowPrompt("WantedPanel_CompleteByIssueExpire");
                break;
            case ORTaskResult.OFFER_REWARD_ACCEPT_EXPIRE:
                ShowPrompt("WantedPanel_CompleteByAcceptExpire");
                break;
        }

        OnLogicWantedRequestMyRewardList();
    }

    /// <summary>Announces in the guild's and the world's chat that a hunter has earned a bounty, with a link to the board.</summary>
    private static void OnMsgAwardNoticeToChat(MessageValues message)
    {
        string name = message.Skip().WideText(), hunter = ChatModule.GenerateVipName(message.Int(), Text.Escape(name));
        int amount = message.Int();
        string hunted = ChatModule.GenerateVipName(message.Skip().Int(), Text.Escape(message.WideText()));
        string line = UtilTools.FormatWith(TextManager.GetUIString("ChatPanelNotic_Award"), hunter, hunted, amount);
        foreach (ChatType channel in (ChatType[])[ChatType.Guild, ChatType.World])
            ChatModule.AddUrl(UrlAddWay.AddToChatPanel, UrlType.Link, line + "{0}", "4,WantedPanel:0",
                TextManager.GetUIString("ChatPanelUrl_Award"), LinkColor, channel);
    }

    private void ShowHelpWantedCallBack(MessageValues message)
    {
        var (name, scene, type, uid) = (message.Text(), message.Skip().Skip().Skip().Int(), (CallTypeDefine)message.Int(), message.Long());
        if (type != CallTypeDefine.CALL_TYPE_ITEM || name == Role.Name)
            return;
        wantedHelpList.RemoveAll(known => known.uid == uid);
        var call = new WantedHelpData(uid, name, scene, type);
        wantedHelpList.Add(call);
        HelpCallsChanged.Raise(this);
        TimerManager.AddDelayTimer($"{HelpTimer}{uid}", HelpCalls.HelperSeconds, _ => EndHelp(call, accepts: false));
    }

    /// <summary>Removes a call for help. If the player accepts it, the role joins the caller.</summary>
    public static void EndHelp(WantedHelpData call, bool accepts)
    {
        TimerManager.Destroy($"{HelpTimer}{call.uid}");
        wantedHelpList.Remove(call);
        if (ObjectManager.mRole?.Get<Bounties>() is { } bounties)
            bounties.HelpCallsChanged.Raise(bounties);
        if (accepts)
            HelpCalls.OnLogicResponseCallHelp(call.uid);
    }
}

/// <summary>The position of a hunted player.</summary>
/// <param name="sceneId">−1 while the player is offline, or in a place such as a dungeon.</param>
public sealed record WantedTrackData(int sceneId, string targetName, Vector3 pos);

/// <summary>A player's call for help.</summary>
public sealed record WantedHelpData(long uid, string name, int sceneID, CallTypeDefine type);
