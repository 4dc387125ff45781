/*
 * Mirrors the table QuestRecord as items that read straight from their rows, keyed by the number
 * in column 0. Rows with fewer than 8 columns are skipped, and column 5 has no property.
 */
namespace Orrin.Client.Records;

/// <summary>The quests that the player has taken.</summary>
public sealed class TaskRecordData()
    : RowRecordData<int, TaskRecordItem>("QuestRecord", cols: 8, static row => row.GetInt32(0));

public struct TaskRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int taskNo => Values.Int(0);
    public readonly int status => Values.Int(1);
    public readonly string curProgress => Values.Text(2);
    public readonly string totalProgress => Values.Text(3);
    public readonly int taskStage => Values.Int(4);
    public readonly string partnerName => Values.Text(6);
    public readonly string param => Values.Text(7);
}
