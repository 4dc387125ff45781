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

/// <summary>Prices on heads: those on the board, those that the player has set, and those for which he hunts.</summary>
public sealed class Bounties : RoleFeature
{
    private const string LinkColor = "#0036FF";
    private const string HelpTimer = "HunterCalls";

    public readonly WantedTrackRecordData wantedTrackRecordData = new();

    /// <summary>
    /// Who hunts for a bounty that the player has set, as the server told last. The window of his own bounties can show them.
    /// </summary>
    public IReadOnlyList<CommenTeamParam> commenTeamParamList { get; private set; } = [];

    /// <summary>The orders of others, the highest price first. Each of the three lists is null until the server has told it.</summary>
    public List<WantedItemData>? wantedItemList { get; private set; }

    public List<MyWantedItemData>? myWantedItemList { get; private set; }

    public List<MyRewardItemData>? myRewardItemList { get; private set; }

    /// <summary>Hunters who call for help with a firework.</summary>
    public static List<WantedHelpData> wantedHelpList => Session.Get<Hunters>().Calls;

    /// <summary>Tells that this list has come.</summary>
    public Listeners<Bounties> AcceptListCame { get; } = new();

    /// <summary>Tells that one of the three lists has changed.</summary>
    public Listeners<Bounties> ListsChanged { get; } = new();

    /// <summary>Tells where the hunted one is, or that there is none any more.</summary>
    public Listeners<WantedTrackData?> Tracked { get; } = new();

    /// <summary>Tells that the hunted one strikes back: the moment to call for help.</summary>
    public Listeners<Bounties> HelpOffered { get; } = new();

    /// <summary>Tells that somebody has called for help, or was answered.</summary>
    public Listeners<Bounties> HelpWanted { get; } = new();

    /// <summary>The player whom the role hunts.</summary>
    public string chaseName => Role.TextOf(ObjPropDefine.PropChaseName);

    public int dayChaseNum => Role.IntOf(ObjPropDefine.PropDayChaseNum, 0);

    /// <summary>The bounty that the role is after, and where it was seen.</summary>
    public WantedTrackData? WantedTrackData { get; private set; }

    private static WantedConfigData? Terms => TemplateManager.GetTemplateData<WantedConfigData>();

    public static int Term(string name) => Terms?.GetIntConfig(name, 0) ?? 0;

    /// <summary>Whoever goes through a door can still follow them.</summary>
    private sealed class Hunters
    {
        public List<WantedHelpData> Calls { get; } = [];
    }

    public override void OnEnter()
    {
        Mirror(wantedTrackRecordData);
        wantedTrackRecordData.Changed.Add(this, _ => Follow());
        Hear(CallbackDefine.SERVER_CUSTOMMSG_OFFER_REWARD, OnMsgWantedCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CALLHELP, ShowHelpWantedCallBack);

        // The name of the hunted one is red.
        Follow(ObjPropDefine.PropChaseName, ObjectManager.RefreshName);
    }

    public override void OnReady() => Follow();

    public static void OnLogicWantedPublish(string targetUid, int reward) =>
        Ask(WantedC2SMsg.OFFER_REWARD_CS_ISSUE_REWARD, targetUid, reward);

    public static void OnLogicWantedRequestWantedList() => Ask(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_LIST);

    public static void OnLogicWantedGetTask(string taskUid) => Ask(WantedC2SMsg.OFFER_REWARD_CS_ACCEPT_TASK, taskUid);

    public static void OnLogicWantedRequestMyWantedList() => Ask(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_OFFER_INFO);

    public static void OnLogicWantedRequestMyRewardList() => Ask(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_SEIZE_INFO);

    public static void OnLogicWantedGetReward(string taskUid) => Ask(WantedC2SMsg.OFFER_REWARD_CS_RECEIPT_REWARD, taskUid);

    public static void OnLogicWantedAddReward(string taskUid, int reward) => Ask(WantedC2SMsg.OFFER_REWARD_CS_ADD_REWARD, taskUid, reward);

    public static void OnLogicWantedRequsetTaskAcceptList(string taskUid) => Ask(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_ACCEPT_LIST, taskUid);

    public static void OnLogicWantedGiveUpTask(string taskUid) => Ask(WantedC2SMsg.OFFER_REWARD_CS_GIVE_UP_TASK, taskUid);

    /// <summary>Asks where the hunted one is at this moment.</summary>
    public static void OnLogicWantedRequsetTaskTrackTarget() => Ask(WantedC2SMsg.OFFER_REWARD_CS_TRACK_TARGET);

    private static void Ask(WantedC2SMsg about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, [(int)about, .. values]);

    private static void Tip(string key) => SystemText.ShowMsgTips(TextManager.GetUIString(key));

    private static void Box(string key, params object?[] values) =>
        SystemPrompt.Offer(UtilTools.FormatWith(TextManager.GetUIString(key), values));

    /// <summary>Who hunts wants to know where; without a hunt there is nobody to look for.</summary>
    private void Follow()
    {
        if (wantedTrackRecordData.GetAllData().Count > 0)
            OnLogicWantedRequsetTaskTrackTarget();
        else
            Track(null);
    }

    /// <summary>Only the hunted one has a name of another colour.</summary>
    private void Track(WantedTrackData? target)
    {
        var before = WantedTrackData;
        WantedTrackData = target;
        foreach (var one in (WantedTrackData?[])[before, target])
            if (one != null)
                UIManager.GetPanelScript<PlayerHeadPanel>().OrNull()?.UpdateWantedPinkHead(one.targetName);
        Tracked.Raise(target);
    }

    private void OnMsgWantedCallBack(MessageValues read)
    {
        switch ((OfferRewardS2CMsg)read.Int())
        {
            case OfferRewardS2CMsg.OFFER_REWARD_SC_OR_LIST:
                wantedItemList =
                [
                    .. read.List(() => ReadOrder(read)).Where(order => order.pulisherName != Role.Name)
                        .OrderByDescending(static order => order.award)
                        .ThenBy(static order => order.startTime),
                ];
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_OFFER_INFO:
                myWantedItemList = [.. read.List(() => ReadOwn(read)).Where(static order => order.uID.Length > 0)];
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_SEIZE_INFO:
                myRewardItemList = read.List(() => ReadHunt(read));
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_TASK_COMPLETE:
                OnMsgWantedTaskComplete(read);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_ACCEPT_LIST:
                commenTeamParamList = read.List(
                    () => new CommenTeamParam(read.WideText(), read.Int(), read.Int(), read.Long(), read.Int()));
                AcceptListCame.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_TAKE_REWARD_SUC:
                string collected = read.Text();
                myWantedItemList?.RemoveAll(order => order.uID == collected);
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_REV_TRACK_INFO:
                Track(new(read.Int(), read.WideText(), new Vector3(read.Float(), 0, read.Float())));
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_ISSUE_TASK_SUC:
                Tip("Wanted_Publish_SUS");
                OnLogicWantedRequestMyWantedList();
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_GIVE_UP_TASK_SUC:
                string given = read.Text();
                myRewardItemList?.RemoveAll(hunt => hunt.uid == given);
                Tip("Wanted_Task_Give_SUC");
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_ADD_TASK_REWARD_SUC:
                var (raised, amount) = (read.Text(), read.Int());
                if (myWantedItemList?.Find(order => order.uID == raised) is { } own)
                    own.awardNum += amount;
                Tip("Wanted_Add_Award_SUC");
                ListsChanged.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_TAKE_TASK_SUC:
                Tip("Wanted_Take_Task_SUC");
                OnLogicWantedRequestMyRewardList();
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_NOTICE_ISSUER_TASK_SUC:
                Box("WantedPanel_Completed", Text.Escape(read.WideText()));
                OnLogicWantedRequestMyWantedList();
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_NOTICE_ISSUER_TASK_ACEEPT:
                Box("WantedPanel_BeAccpeted", Text.Escape(read.WideText()));
                OnLogicWantedRequestMyWantedList();
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_OPEN_HELP_FUNC:
                HelpOffered.Raise(this);
                break;
            case OfferRewardS2CMsg.OFFER_REWARD_SC_SUCCEED_BROADCAST:
                OnMsgAwardNoticeToChat(read);
                break;
        }
    }

    private static WantedItemData ReadOrder(MessageValues read) => new()
    {
        uID = read.Text(), targetName = read.WideText(), award = read.Int(), startTime = read.Long(), targetJob = read.Int(),
        colorLevel = read.Int(), sex = read.Int(),
        pulisherName = read.WideText(),
    };

    private static MyWantedItemData ReadOwn(MessageValues read) => new()
    {
        uID = read.Text(), targetName = read.WideText(), receiveNum = read.Int(), awardNum = read.Int(), startTime = read.Long(),
        state = read.Int(), job = read.Int(), sex = read.Int(),
    };

    private static MyRewardItemData ReadHunt(MessageValues read) => new()
    {
        uid = read.Text(), publisherName = read.WideText(), targetName = read.WideText(), award = read.Int(), startTime = read.Long(),
        targetJob = read.Int(), colorLevel = read.Int(),
        publisherJob = read.Int(), reciveNum = read.Int(), publisherLevel = read.Int(), publisherSex = read.Int(), targetSex = read.Int(),
    };

    private void OnMsgWantedTaskComplete(MessageValues read)
    {
        Tip("WantedPanel_TaskComplete");
        switch ((ORTaskResult)read.Int())
        {
            case ORTaskResult.OFFER_REWARD_TASK_COMPLETE:
                TaskAwardPanel.Show(AwardManager.ConvertToList($"CapitalSilver:{read.Int()}"), TaskAwardPanel.AwardType.taskAward);
                break;
            case ORTaskResult.OFFER_REWARD_OTHER_COMPLETE:
                Box("WantedPanel_CompleteByOthers");
                break;
            case ORTaskResult.OFFER_REWARD_ISSUE_EXPIRE:
                Box("WantedPanel_CompleteByIssueExpire");
                break;
            case ORTaskResult.OFFER_REWARD_ACCEPT_EXPIRE:
                Box("WantedPanel_CompleteByAcceptExpire");
                break;
        }

        OnLogicWantedRequestMyRewardList();
    }

    /// <summary>Guild and world hear who has earned what, with a link to the board.</summary>
    private static void OnMsgAwardNoticeToChat(MessageValues read)
    {
        string name = read.Skip().WideText(), hunter = ChatModule.GenerateVipName(read.Int(), Text.Escape(name));
        int amount = read.Int();
        string hunted = ChatModule.GenerateVipName(read.Skip().Int(), Text.Escape(read.WideText()));
        string line = UtilTools.FormatWith(TextManager.GetUIString("ChatPanelNotic_Award"), hunter, hunted, amount);
        foreach (ChatType channel in (ChatType[])[ChatType.Guild, ChatType.World])
            ChatModule.AddUrl(UrlAddWay.AddToChatPanel, UrlType.Link, line + "{0}", "4,WantedPanel:0",
                TextManager.GetUIString("ChatPanelUrl_Award"), LinkColor, channel);
    }

    private void ShowHelpWantedCallBack(MessageValues read)
    {
        var (name, scene, type, uid) = (read.Text(), read.Skip().Skip().Skip().Int(), (CallTypeDefine)read.Int(), read.Long());
        if (type != CallTypeDefine.CALL_TYPE_ITEM || name == Role.Name)
            return;
        wantedHelpList.RemoveAll(known => known.uid == uid);
        var call = new WantedHelpData(uid, name, scene, type);
        wantedHelpList.Add(call);
        HelpWanted.Raise(this);
        TimerManager.AddDelayTimer($"{HelpTimer}{uid}", HelpCalls.HelperSeconds, _ => EndHelp(call, goes: false));
    }

    /// <summary>Answers a call for help, or forgets it.</summary>
    public static void EndHelp(WantedHelpData call, bool goes)
    {
        TimerManager.Destroy($"{HelpTimer}{call.uid}");
        wantedHelpList.Remove(call);
        if (ObjectManager.mRole?.Get<Bounties>() is { } bounties)
            bounties.HelpWanted.Raise(bounties);
        if (goes)
            HelpCalls.OnLogicResponseCallHelp(call.uid);
    }
}

/// <summary>Where the hunted one is.</summary>
/// <param name="sceneId">−1 while he is away.</param>
public sealed record WantedTrackData(int sceneId, string targetName, Vector3 pos);

/// <summary>Somebody calls for help.</summary>
public sealed record WantedHelpData(long uid, string name, int sceneID, CallTypeDefine type);
