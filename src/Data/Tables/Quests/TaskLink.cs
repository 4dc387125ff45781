namespace Orrin.Data.Tables;

/// <summary>The link that a task follows.</summary>
public class TaskLink : ITemplate<int>
{
    /// <summary>What completes the task, a <see cref="TaskType.SubType"/>.</summary>
    public int ID { get; set; }
    [KeyOf(typeof(LinkData))] public string LinkID { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("TaskLink")]
public class TaskLinkData : TemplateDict<int, TaskLink>;
