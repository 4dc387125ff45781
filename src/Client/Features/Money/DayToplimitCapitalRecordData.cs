/*
 * Holds one row per currency type, keyed by column 1, which Purse mirrors when the role enters.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Money;

/// <summary>Rows about the daily limit of each currency. Not used.</summary>
public sealed class DayToplimitCapitalRecordData()
    : RowRecordData<int, DayToplimitCapitalRecordItem>(DataViewRecordNameDefine.dayToplimitCapital, cols: 3, static row => row.GetInt32(1))
{
    /// <summary>
    /// The item is a class here, so a missing row can be null; it counts as 0.
    /// </summary>
    public long GetValueByType(int type) => GetValue(type)?.capitalCount ?? 0;
}

public sealed class DayToplimitCapitalRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public string capitalName => Values.Text(0);
    public int capitalType => Values.Int(1);
    public long capitalCount => Values.Long(2);
}
