namespace Orrin.Data.Tables;

/// <summary>The order of quests in the tracker, by type.</summary>
public class TaskSortWeightTpl : ITemplate<int>
{
    /// <summary>A <see cref="TaskType.Type"/>.</summary>
    public byte ID { get; set; }
    public byte Weight { get; set; }

    public int GetKey() => ID;
}

[Asset("TaskSortWeight")]
public class TaskSortWeightData : TemplateDict<int, TaskSortWeightTpl>;
