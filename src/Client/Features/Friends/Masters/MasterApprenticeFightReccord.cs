/*
 * Mirrors the rows of trials, whose three columns are the other player's name, the end time and
 * the award state, and finds them by that name.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Friends;

/// <summary>The trials of graduates, by the name of the other player.</summary>
public sealed class MasterApprenticeFightReccord()
    : RowRecordData<string, MAFightRecordItem>(DataViewRecordNameDefine.MasterApprenticeFightReccord,
        cols: 3, static row => row.GetString(0))
{
    public MAFightRecordItem? GetFightRecordItemByName(string name) => GetValue(name);

    public List<MAFightRecordItem> GetValueList() => [.. datas.Values];
}

public sealed class MAFightRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public string apprenticeName => Values.Text(0);

    /// <summary>In seconds.</summary>
    public long testEndTime => Values.Long(1);

    /// <summary>
    /// The red dot only looks at trials where this is 0.
    /// </summary>
    public int bGetAward => Values.Int(2);
}
