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
    private readonly HashSet<string> _tables = [];

    /// <summary>The tables of all events are merged into these two.</summary>
    public readonly OpActivityCompleteRecordData opActivityCompleteRecordData = new();
    public readonly OpActivityDoingRecordData opActivityDoingRecordData = new();

    public Dictionary<int, OpActivityTab> OpActivityTabDic { get; } = [];

    /// <summary>Sorted by index.</summary>
    public List<OpActivityTab> OpActivityTabList { get; private set; } = [];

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
        Hear(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_LIST, OnMsgOpActivityList);
        Hear(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_INFO, read => IfSucceeded(read, OnMsgOpActivityInfo));
        Hear(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_DETAIL, read => IfSucceeded(read, OnMsgOpActivityDetailInfo));
        Hear(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_GET_AWARD, read => IfSucceeded(read, OnMsgGetOpActivityAward));
        Hear(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_GET_MYSELF_RANK,
            read => opActivitySelfRankCallBack.Raise((read.Int(), read.Int())));
        Hear(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_OPENED, static _ => OnLogicQueryOpActivity());
        Hear(Message, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_CLOSED, read =>
        {
            OnLogicQueryOpActivity();
            OpActivityInfoDic.Remove(read.Int());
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

    private static void Send(C2S_OperateActivity about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY_EX, [about, .. values]);

    private static void IfSucceeded(MessageValues read, Action<MessageValues> handle)
    {
        if ((EmActivityExResult)read.Int() == EmActivityExResult.EM_ACTIVITY_EX_RESULT_SUCEED)
            handle(read);
    }

    private static OpActivityTab ReadTab(MessageValues read)
    {
        var tab = new OpActivityTab { id = read.Int(), tabName = read.WideText(), type = (EmActivityExType)read.Int(), index = read.Int() };
        string table = read.Text();
        (tab.processRec, tab.completeRec) = ($"{table}_ongoing", $"{table}_completed");
        return tab;
    }

    private static OpActivityChildInfo ReadChild(MessageValues read) => new()
    {
        id = read.Int(), desc = read.Text(), awardId = read.Text(),
        conditionList = read.List(() => new OpActivityTarget { desc = read.Text(), targetValue = read.Int() }),
    };

    private void OnMsgOpActivityList(MessageValues read)
    {
        OpActivityTabDic.Clear();
        foreach (var tab in read.List(() => ReadTab(read)))
        {
            OpActivityTabDic[tab.id] = tab;
            if (_tables.Add(tab.processRec))
                Role.JoinTable(tab.processRec, opActivityDoingRecordData);
            if (_tables.Add(tab.completeRec))
                Role.JoinTable(tab.completeRec, opActivityCompleteRecordData);
        }
        OpActivityTabList = [.. OpActivityTabDic.Values.OrderBy(static tab => tab.index)];
        opActivityTabCallBack.Raise(this);
    }

    private OpActivityInfo GetOrAdd(int id)
    {
        if (!OpActivityInfoDic.TryGetValue(id, out var info))
            OpActivityInfoDic.Add(id, info = new() { id = id });
        return info;
    }

    private void OnMsgOpActivityInfo(MessageValues read)
    {
        var info = GetOrAdd(read.Int());
        (info.actName, info.actDesc, info.icon) = (read.WideText(), read.WideText(), read.Text());
        (info.type, info.version) = ((EmActivityExType)read.Int(), read.Int());
        long open = read.Skip().Long();
        info.closeTimeSec = read.Long();
        (info.openTime, info.closeTime) = (UtilTools.ConvertSecsToDateTime(open), UtilTools.ConvertSecsToDateTime(info.closeTimeSec));
        opActivityInfoCallBack.Raise(info);
    }

    private void OnMsgOpActivityDetailInfo(MessageValues read)
    {
        var info = GetOrAdd(read.Int());
        info.childActivity = read.List(() => ReadChild(read)).DistinctBy(static goal => goal.id).ToDictionary(static goal => goal.id);
        opActivityDetailInfoCallBack.Raise(info);
    }

    private void OnMsgGetOpActivityAward(MessageValues read)
    {
        if (OpActivityInfoDic.GetValueOrDefault(read.Int())?.childActivity.GetValueOrDefault(read.Int()) is { } goal)
            TaskAwardPanel.Show(AwardManager.ConvertToList(goal.awardId), TaskAwardPanel.AwardType.getAward);
    }
}
