using Orrin.Client.Records;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>Updates what depends on the rows of quests, such as the marks above NPCs and the glow of objects to gather.</summary>
public sealed partial class QuestLog
{
    /// <param name="npcID">Empty for none.</param>
    public void SetStealTarget(string npcID)
    {
        if (npcID == stealTarget)
            return;
        stealTarget = npcID;
        OnStealTargetChange.Raise(npcID);
    }

    private void OnTask(RecordChange<int, TaskRecordItem> news)
    {
        // The quest is found by its key, because the row itself can't be read any more when the table was cleared.
        if (TemplateManager.GetTemplateData<TaskData>()?.Find(news.Key) is not { } quest)
            return;
        MarkNpcs();
        if (news.Mode == RecordMode.REMOVE)
            OnRemoved(quest);
        else
            OnUpdated(quest, news);
    }

    private void OnUpdated(Task quest, RecordChange<int, TaskRecordItem> news)
    {
        var row = news.Item;
        bool isDone = row.status == QuestStatusTypes.QUEST_STATUS_CANSUBMIT;
        if (quest.CriteriaType == TaskType.SubType.CRITERIA_TYPE_STEAL_INFO)
            SetStealTarget(isDone ? "" : FindStealTarget(quest, row) ?? stealTarget);
        if (IsInProgress(row))
            MarkCollectible(quest.taskItem);
        else
            UnmarkCollectible(quest.taskItem);
        if (news.Mode == RecordMode.UPDATE && isDone)
            ShowCompletion(quest);
    }

    private static bool IsInProgress(TaskRecordItem row) =>
        row is { taskStage: TaskStages.TASK_STAGE_ACTIVE, status: not QuestStatusTypes.QUEST_STATUS_CANSUBMIT };

    private void OnRemoved(Task quest)
    {
        UnmarkCollectible(quest.taskItem);
        if (quest.CriteriaType == TaskType.SubType.CRITERIA_TYPE_STEAL_INFO)
            SetStealTarget("");
        if (quest.Type is TaskType.Type.QUEST_TYPE_SPY or TaskType.Type.QUEST_TYPE_RECOVER)
            Role.Get<QuestOrders>().OfferNext(quest.Type);
    }

    /// <summary>
    /// Marks the NPCs who give or take back a quest whose current step is in this scene. If an NPC has several quests, one to hand in
    /// counts first, and then one to accept.
    /// </summary>
    private void MarkNpcs()
    {
        Dictionary<string, TaskStages> marks = [];
        foreach (var row in taskRecordData.GetAllData().Values.OrderBy(static row => row.taskStage))
        {
            if (row.Template is { } quest
                && (row.taskStage == TaskStages.TASK_STAGE_LOCK ? quest.ActiveTaskNpc : quest.SubmitTaskNpc) is { Length: > 0 } npc
                && GetDistPos(row, out int scene, out _) && scene == GameSceneManager.sceneID)
                marks[npc] = row.taskStage;
        }

        if (marks.Count == npcsHeadState.Count && !marks.Except(npcsHeadState).Any())
            return;
        npcsHeadState = marks;
        ObjectManager.RefreshName();
    }

    private static string? FindStealTarget(Task quest, TaskRecordItem row) =>
        UtilTools.GetUrlValue(TaskManager.GetString(quest.SimpleDesc)).Split(',').ElementAtOrDefault(UtilTools.IntParse(row.curProgress));

    private void MarkCollectible(string config)
    {
        if (config.Length == 0 || collectItem.Contains(config))
            return;
        collectItem.Add(config);
        foreach (var npc in NpcsOf(config))
        {
            npc.SetCollectEff();
            npc.AddObjName();
        }

        ObjectManager.RefreshName();
    }

    private void UnmarkCollectible(string config)
    {
        if (taskRecordData.GetAllData().Values.Any(row => row.Template?.taskItem == config && IsInProgress(row))
            || !collectItem.Remove(config))
            return;
        foreach (var npc in NpcsOf(config))
        {
            npc.OnCollectOver(hideModel: true);
            npc.RemoveName();
        }

        ObjectManager.RefreshName();
    }

    private static CNpcObject[] NpcsOf(string config) =>
        [.. ObjectManager.mObjects.Values.OfType<CNpcObject>().Where(npc => npc.mNpcInfo?.ID == config && npc.mFBX != null)];

    private void ShowCompletion(Task quest)
    {
        const double CardDelaySeconds = 0.6;
        if (quest.ExtraCompleteUIEff.Length > 0)
        {
            // The quest's cutscene comes first.
            TimerManager.AddDelayTimer($"QuestCard{quest.ID}", quest.CG > 0 ? CardDelaySeconds : 0, _ =>
                Interruptions.Open<TaskCompleteEffPanel>(Speech.Window, card => card.Show(quest.ExtraCompleteUIEff)));
        }

        if (quest is { Type: TaskType.Type.QUEST_TYPE_ESCORT, CriteriaType: TaskType.SubType.CRITERIA_TYPE_ESCORT })
            Role.Get<QuestRoad>().WaitForNextEscort(quest.ID);
    }
}
