using Orrin.Client.Records;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>
/// Keeps what depends on a quest in step with its row: the marks over people, the glow of what is to be gathered, whom to steal from.
/// </summary>
public sealed partial class QuestLog
{
    /// <param name="npcID">Empty when nothing is to be stolen any more.</param>
    public void SetStealTarget(string npcID)
    {
        if (npcID == stealTarget)
            return;
        stealTarget = npcID;
        OnStealTargetChange.Raise(npcID);
    }

    private void OnTask(RecordNews<int, TaskRecordItem> news)
    {
        // A removed row of a table that was cleared can't be read any more.
        if (TemplateManager.GetTemplateData<TaskData>()?.Find(news.Key) is not { } quest)
            return;
        MarkNpcs();
        if (news.Mode == RecordMode.REMOVE)
            OnRemoved(quest);
        else
            OnHere(quest, news);
    }

    private void OnHere(Task quest, RecordNews<int, TaskRecordItem> news)
    {
        var row = news.Item;
        bool isDone = row.status == QuestStatusTypes.QUEST_STATUS_CANSUBMIT;
        if (quest.CriteriaType == TaskType.SubType.CRITERIA_TYPE_STEAL_INFO)
            SetStealTarget(isDone ? "" : FindStealTarget(quest, row) ?? stealTarget);
        if (row.taskStage == TaskStages.TASK_STAGE_ACTIVE && !isDone)
            MarkWanted(quest.taskItem);
        else
            UnmarkWanted(quest.taskItem);
        if (news.Mode == RecordMode.UPDATE && isDone)
            Celebrate(quest);
    }

    private void OnRemoved(Task quest)
    {
        UnmarkWanted(quest.taskItem);
        if (quest.CriteriaType == TaskType.SubType.CRITERIA_TYPE_STEAL_INFO)
            SetStealTarget("");
        if (quest.Type is TaskType.Type.QUEST_TYPE_SPY or TaskType.Type.QUEST_TYPE_RECOVER)
            Role.Get<QuestOrders>().OfferNext(quest.Type);
    }

    /// <summary>
    /// Marks who gives or takes back a quest whose present step is done in this scene. Of several quests with one person that counts which
    /// goes on with him now.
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

    private void MarkWanted(string thing)
    {
        if (thing.Length == 0 || collectItem.Contains(thing))
            return;
        collectItem.Add(thing);
        foreach (var npc in NpcsOf(thing))
        {
            npc.SetCollectEff();
            npc.AddObjName();
        }

        ObjectManager.RefreshName();
    }

    private void UnmarkWanted(string thing)
    {
        if (!collectItem.Remove(thing))
            return;
        foreach (var npc in NpcsOf(thing))
        {
            npc.OnCollectOver(hideModel: true);
            npc.RemoveName();
        }

        ObjectManager.RefreshName();
    }

    private static CNpcObject[] NpcsOf(string config) =>
        [.. ObjectManager.mObjects.Values.OfType<CNpcObject>().Where(npc => npc.mNpcInfo?.ID == config && npc.mFBX != null)];

    private void Celebrate(Task quest)
    {
        const double UntilFilm = 0.6;
        if (quest.ExtraCompleteUIEff.Length > 0)
        {
            // The film of the quest is on its way, and comes first.
            TimerManager.AddDelayTimer($"QuestCard{quest.ID}", quest.CG > 0 ? UntilFilm : 0, _ =>
                Interruptions.Open<TaskCompleteEffPanel>(Speech.Window, card => card.Show(quest.ExtraCompleteUIEff)));
        }

        if (quest is { Type: TaskType.Type.QUEST_TYPE_ESCORT, CriteriaType: TaskType.SubType.CRITERIA_TYPE_ESCORT })
            Role.Get<QuestRoad>().WaitForNextEscort(quest.ID);
    }
}
