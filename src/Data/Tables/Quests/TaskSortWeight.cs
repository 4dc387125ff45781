namespace Orrin.Data.Tables;

/// <summary>The order of the types of quests in the list.</summary>
public class TaskSortWeightTpl : ITemplate<int>
{
    /// <summary>A <see cref="TaskType.Type"/>.</summary>
    public byte ID { get; set; }
    public byte Weight { get; set; }

    public int GetKey() => ID;
}

[Asset("TaskSortWeight")]
public class TaskSortWeightData : TemplateDict<int, TaskSortWeightTpl>;
