/*
 * Holds the player's current quests by quest number and answers queries by type, criteria and
 * state. When rows come, change or go, it keeps CheckPosManager in step, and for main quests the
 * arrow as well. TaskRecordItem reads its columns on demand and takes the quest's type from the
 * TaskData template, not from the record.
 */
using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Quests;

/// <summary>The player's quests. Those in <see cref="TaskStages.TASK_STAGE_LOCK"/> are still to be accepted.</summary>
public sealed class TaskRecordData()
    : RowRecordData<int, TaskRecordItem>(DataViewRecordNameDefine.TaskRecordId, cols: 8, static row => row.GetInt32(0))
{
    /// <summary>
    /// Without a role the comparison with null gives false.
    /// </summary>
    public static bool HaveMainTask() =>
        ObjectManager.mRole?.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_MAIN).Count > 0;

    public TaskRecordItem GetTaskById(int taskId) => GetValue(taskId);

    /// <summary>
    /// Returns a new list, so callers can keep or walk it while the records change.
    /// </summary>
    public List<TaskRecordItem> GetTaskList(TaskType.Type type) => [.. datas.Values.Where(quest => quest.Type == type)];

    public List<TaskRecordItem> GetCriteriaTypeTasks(TaskType.SubType type) =>
        [.. datas.Values.Where(quest => quest.Template?.CriteriaType == type)];

    /// <summary>How many quests of a type the player has taken.</summary>
    public int GetDoingTaskCount(TaskType.Type type) => GetTaskList(type).Count(quest => quest.taskStage != TaskStages.TASK_STAGE_LOCK);

    /// <summary>
    /// Without a main quest this is a default item, not null, since the item is a struct;
    /// HaveMainTask tells the cases apart.
    /// </summary>
    public TaskRecordItem GetMainTask() => GetTaskList(TaskType.Type.QUEST_TYPE_MAIN).FirstOrDefault();

    public bool CheckFinished(string taskId) => GetTaskById(UtilTools.IntParse(taskId)).isFinished;

    public override void OnRecordClear(GameTable table)
    {
        // Runs before the base handles the clear, while the keys are still there to remove the
        // positions by.
        foreach (int key in datas.Keys)
            CheckPosManager.Remove(key);
        base.OnRecordClear(table);
    }

    protected override void OnItemAdded(int key, TaskRecordItem item)
    {
        base.OnItemAdded(key, item);
        CheckPosManager.CheckIsAdd(key, item.taskStage, false);
        if (item.IsMain)
            UpdateTaskArrow();
    }

    protected override void OnItemRemoved(int key, TaskRecordItem item)
    {
        CheckPosManager.Remove(key);
        base.OnItemRemoved(key, item);
        // Other quests need no more than the removal of their position; a main quest also affects
        // names, offers and the arrow.
        if (!item.IsMain)
            return;
        ObjectManager.RefreshName();
        CheckPosManager.OnCheckRefresh();
        UpdateTaskArrow();
    }

    protected override void OnItemChanged(int key, TaskRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        // Runs for a change in any column, as nCol isn't checked. The last argument is true here
        // and false for a new row.
        CheckPosManager.CheckIsAdd(key, item.taskStage, true);
        if (item.IsMain)
            UpdateTaskArrow();
    }

    private static void UpdateTaskArrow()
    {
        ObjectManager.mRole?.Get<QuestLog>().ShowTaskArrow();
    }
}

/// <summary>
/// The status column is cast straight to these values, so the numbers must match those in the
/// record.
/// </summary>
public enum QuestStatusTypes
{
    QUEST_STATUS_NONE = 0,
    QUEST_STATUS_DOING = 1,
    QUEST_STATUS_CANSUBMIT = 2,
    QUEST_STATUS_FAILED = 3,
    QUEST_STATUS_REWARDED = 4,
    QUEST_STATUS_CLONE_DOING = 5,
    QUEST_STATUS_MAX = 6,
}

public struct TaskRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int taskNo => Values.Int(0);
    public readonly QuestStatusTypes status => (QuestStatusTypes)Values.Int(1);
    public readonly string curProgress => Values.Text(2);
    public readonly string totalProgress => Values.Text(3);
    public readonly TaskStages taskStage => (TaskStages)Values.Int(4);
    public readonly string partnerName => Values.Text(6);
    public readonly string param => Values.Text(7);

    /// <summary>
    /// A failed quest still counts as running, while one with QUEST_STATUS_NONE is neither running
    /// nor finished.
    /// </summary>
    public readonly bool isRuning
        => status is QuestStatusTypes.QUEST_STATUS_DOING or QuestStatusTypes.QUEST_STATUS_FAILED
            or QuestStatusTypes.QUEST_STATUS_CLONE_DOING;

    /// <summary>
    /// True as soon as the quest can be handed in, not only after the reward.
    /// </summary>
    public readonly bool isFinished => status is QuestStatusTypes.QUEST_STATUS_CANSUBMIT or QuestStatusTypes.QUEST_STATUS_REWARDED;

    /// <summary>
    /// Looked up at each access. If the table or row is missing, Type falls back to QUEST_TYPE_NONE
    /// and IsMain is false.
    /// </summary>
    public readonly Task? Template => TemplateManager.GetTemplateData<TaskData>()?.Find(taskNo);

    public readonly TaskType.Type Type => Template?.Type ?? TaskType.Type.QUEST_TYPE_NONE;

    public readonly bool IsMain => Type == TaskType.Type.QUEST_TYPE_MAIN;
}
