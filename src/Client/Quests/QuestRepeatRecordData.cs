/*
 * Keys each row by its column 0 and wraps it in a struct whose properties read the five columns on
 * demand.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Quests;

/// <summary>How often the player has done errands, spying and other daily quests today.</summary>
public sealed class QuestRepeatRecordData()
    : RowRecordData<int, TplQuestRecordItem>(DataViewRecordNameDefine.QuestRepeatRecord, cols: 5, static row => row.GetInt32(0))
{
    /// <summary>
    /// Goes by a nonzero tick alone; times and maxTimes aren't compared.
    /// </summary>
    public bool TaskIsComplete(int taskId) => GetValue(taskId).tick != 0;
}

public struct TplQuestRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>
    /// Column 0 is also the key that the table's constructor reads, so both must change together.
    /// </summary>
    public readonly int taskID => Values.Int(0);
    public readonly int type => Values.Int(1);
    public readonly int times => Values.Int(2);
    public readonly int maxTimes => Values.Int(3);
    public readonly long tick => Values.Long(4);
}
