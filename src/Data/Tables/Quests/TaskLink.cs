namespace Orrin.Data.Tables;

/// <summary>The link for quests with one kind of goal.</summary>
public class TaskLink : ITemplate<int>
{
    /// <summary>The kind of goal, a <see cref="TaskType.SubType"/>.</summary>
    public int ID { get; set; }
    [KeyOf(typeof(LinkData))] public string LinkID { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("TaskLink")]
public class TaskLinkData : TemplateDict<int, TaskLink>;
