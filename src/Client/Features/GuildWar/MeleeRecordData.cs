/*
 * Keys each melee row by the integer at its index 0 and exposes the row's counters through an
 * item.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The player's score in the melee, in row 0.</summary>
public sealed class MeleeRecordData()
    : RowRecordData<int, MeleeRecordItem>(DataViewRecordNameDefine.MeleeRecordName, cols: 1, static row => row.GetInt32(0));

public sealed class MeleeRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>
    /// Read from Values at each access, so the numbers follow the record last assigned.
    /// </summary>
    public int score => Values.Int(1);
    public int kill => Values.Int(2);
    public int dead => Values.Int(3);
    public int assist => Values.Int(4);
}
