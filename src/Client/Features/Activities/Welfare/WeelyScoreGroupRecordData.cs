/*
 * Holds the weekly points by group, one row per group number from column 0. The item reads its
 * columns by position, so the indexes must match the server's layout; WeeklyScorePage hides groups
 * without a row.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Activities;

/// <summary>The player's weekly points in each group.</summary>
public sealed class WeelyScoreGroupRecordData()
    : RowRecordData<int, WeeklyScoreGroupRecordItem>(DataViewRecordNameDefine.WeeklyScoreGroupRec, cols: 2, static row => row.GetInt32(0))
{
    public WeeklyScoreGroupRecordItem? GetRecordItem(int type) => GetValue(type);

    public WeeklyScoreGroupRecordItem[] GetRecordItems() => [.. datas.Values];
}

public sealed class WeeklyScoreGroupRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public int type => Values.Int(0);
    public float totalValue => Values.Float(1);
}
