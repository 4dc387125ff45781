/*
 * Requests operator events from the server and keeps the list, details and goals for the pages.
 * OnEnter registers the handlers and OnReady asks for the list; details and goals are requested
 * for one event at a time and gathered in one shared OpActivityInfo. Progress and completion don't
 * come in these messages but through tables that the list names. Values are read from a message in
 * sequence, so the order of the reads in a handler must match the order in which the server writes
 * them.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>Operator events, which the server describes itself: the list of events, their goals, and the player's progress.</summary>
public sealed class OpActivities : RoleFeature
{
    /// <summary>
    /// Names of the tables that are already observed. The list arrives again whenever an event
    /// opens or closes, and without this set the same tables would be observed again.
    /// </summary>
    private readonly HashSet<string> _tables = [];

    /// <summary>The tables of all events are merged into these two.</summary>
    public readonly OpActivityCompleteRecordData opActivityCompleteRecordData = new();
    public readonly OpActivityDoingRecordData opActivityDoingRecordData = new();

    /// <summary>
    /// Keyed by event id and rebuilt from each list.
    /// </summary>
    public Dictionary<int, OpActivityTab> OpActivityTabDic { get; } = [];

    /// <summary>Sorted by index.</summary>
    public List<OpActivityTab> OpActivityTabList { get; private set; } = [];

    /// <summary>
    /// Filled by details or by goals, whichever comes first. A new list doesn't clear it; an entry
    /// goes only when the server reports that its event has closed.
    /// </summary>
    public Dictionary<int, OpActivityInfo> OpActivityInfoDic { get; } = [];

    public Listeners<OpActivities> opActivityTabCallBack { get; } = new();

    /// <summary>Raised with new details of an event.</summary>
    public Listeners<OpActivityInfo> opActivityInfoCallBack { get; } = new();

    /// <summary>Raised with the goals of an event.</summary>
    public Listeners<OpActivityInfo> opActivityDetailInfoCallBack { get; } = new();

    /// <summary>Raised with the player's rank; 0 for none.</summary>
    public Listeners<(int Activity, int Rank)> opActivitySelfRankCallBack { get; } = new();

    public override void OnEnter()
    {
        const int Message = CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY_EX;
        Handle(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_LIST, OnMsgOpActivityList);
        Handle(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_INFO, message => IfSucceeded(message, OnMsgOpActivityInfo));
        Handle(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_DETAIL, message => IfSucceeded(message, OnMsgOpActivityDetailInfo));
        Handle(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_GET_AWARD, message => IfSucceeded(message, OnMsgGetOpActivityAward));
        Handle(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_GET_MYSELF_RANK,
            message => opActivitySelfRankCallBack.Raise((message.Int(), message.Int())));
        Handle(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_OPENED, static _ => OnLogicQueryOpActivity());
        // The tab of the closed event stays until the requested list arrives, but its details are
        // dropped at once.
        Handle(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_CLOSED, message =>
        {
            OnLogicQueryOpActivity();
            OpActivityInfoDic.Remove(message.Int());
        });
    }

    public override void OnReady() => OnLogicQueryOpActivity();

    /// <summary>Requests the current events.</summary>
    public static void OnLogicQueryOpActivity(EmActivityExType type = EmActivityExType.EM_ACTIVITY_EX_NONE) =>
        Send(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_LIST, (int)type);

    public static void OnLogicQuerySingleOpActivity(int activity) => Send(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_INFO, activity);

    public static void OnLogicQueryDetailOpActivity(int activity) => Send(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_DETAIL, activity);

    public static void OnLogicAcceptOpActAward(int activity, int goal) =>
        Send(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_GET_AWARD, activity, goal);

    public static void OnLogicOpActSelfRank(int activity) => Send(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_GET_MYSELF_RANK, activity);

    /// <summary>Whether an award of the event can be taken.</summary>
    public bool HasAward(int activity) => opActivityCompleteRecordData.GetAllData()
        .Any(goal => goal.Key.StartsWith($"{activity}_", StringComparison.Ordinal) && goal.Value.GetState() == 0);

    private static void Send(C2S_OperateActivity subMessage, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY_EX, [subMessage, .. values]);

    /// <summary>
    /// Reads the result code first, so the handler starts at the value after it. With another code
    /// the message is dropped and no listener is raised.
    /// </summary>
    private static void IfSucceeded(MessageValues message, Action<MessageValues> handle)
    {
        if ((EmActivityExResult)message.Int() == EmActivityExResult.EM_ACTIVITY_EX_RESULT_SUCEED)
            handle(message);
    }

    private static OpActivityTab ReadTab(MessageValues message)
    {
        // Initializers run in the order they are written, so rearranging these would put values
        // into the wrong properties.
        var tab = new OpActivityTab { id = message.Int(), tabName = message.WideText(), type = (EmActivityExType)message.Int(),
            index = message.Int() };
        // One name yields two tables: "abc" gives "abc_ongoing" and "abc_completed".
        string table = message.Text();
        (tab.processRec, tab.completeRec) = ($"{table}_ongoing", $"{table}_completed");
        return tab;
    }

    /// <summary>
    /// The order of the conditions must be kept, because the player's progress refers to them by
    /// position.
    /// </summary>
    private static OpActivityChildInfo ReadChild(MessageValues message) => new()
    {
        id = message.Int(), desc = message.Text(), awardId = message.Text(),
        conditionList = message.List(() => new OpActivityTarget { desc = message.Text(), targetValue = message.Int() }),
    };

    private void OnMsgOpActivityList(MessageValues message)
    {
        // Events that are missing from the new list lose their tab. If an id occurs twice, the
        // later tab wins.
        OpActivityTabDic.Clear();
        foreach (var tab in message.List(() => ReadTab(message)))
        {
            OpActivityTabDic[tab.id] = tab;
            if (_tables.Add(tab.processRec))
                Role.ObserveTable(tab.processRec, opActivityDoingRecordData);
            if (_tables.Add(tab.completeRec))
                Role.ObserveTable(tab.completeRec, opActivityCompleteRecordData);
        }
        OpActivityTabList = [.. OpActivityTabDic.Values.OrderBy(static tab => tab.index)];
        opActivityTabCallBack.Raise(this);
    }

    /// <summary>
    /// Lets the two handlers fill the same object in either order, so goals that arrive before the
    /// details aren't lost.
    /// </summary>
    private OpActivityInfo GetOrAdd(int id)
    {
        if (!OpActivityInfoDic.TryGetValue(id, out var info))
            OpActivityInfoDic.Add(id, info = new() { id = id });
        return info;
    }

    private void OnMsgOpActivityInfo(MessageValues message)
    {
        var info = GetOrAdd(message.Int());
        (info.actName, info.actDesc, info.icon) = (message.WideText(), message.WideText(), message.Text());
        (info.type, info.version) = ((EmActivityExType)message.Int(), message.Int());
        // Skip passes over content that isn't used here, so that the next two reads give the
        // opening and closing times.
        long open = message.Skip().Long();
        info.closeTimeSec = message.Long();
        (info.openTime, info.closeTime) = (UtilTools.ConvertSecsToDateTime(open), UtilTools.ConvertSecsToDateTime(info.closeTimeSec));
        opActivityInfoCallBack.Raise(info);
    }

    private void OnMsgOpActivityDetailInfo(MessageValues message)
    {
        var info = GetOrAdd(message.Int());
        // The whole set of goals is replaced. DistinctBy keeps the first goal of an id, as
        // ToDictionary throws on a repeated key.
        info.childActivity = message.List(() => ReadChild(message)).DistinctBy(static goal => goal.id).ToDictionary(static goal => goal.id);
        opActivityDetailInfoCallBack.Raise(info);
    }

    /// <summary>
    /// Only shows what was received; the goal's state changes through the completion table. The
    /// message names the event and the goal, and the award comes from the goals kept earlier, so
    /// nothing is shown if they were never requested.
    /// </summary>
    private void OnMsgGetOpActivityAward(MessageValues message)
    {
        if (OpActivityInfoDic.GetValueOrDefault(message.Int())?.childActivity.GetValueOrDefault(message.Int()) is { } goal)
            TaskAwardPanel.Show(AwardManager.ConvertToList(goal.awardId), TaskAwardPanel.AwardType.getAward);
    }
}
