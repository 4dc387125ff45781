using Orrin.Client.Records;

namespace Orrin.Client.Quests;

/// <summary>The quests that the player has finished, except for those with a limit per day.</summary>
public sealed class TaskCompleteRecordData()
    : RowRecordData<int, TaskCompleteRecordItem>(DataViewRecordNameDefine.TaskCompleteRecordId, cols: 1, static row => row.GetInt32(0))
{
    public bool CheckTaskComplete(int taskId) => HasKey(taskId);
}

public struct TaskCompleteRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int taskId => Values.Int(0);
}
