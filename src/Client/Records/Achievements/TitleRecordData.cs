/*
 * Rows of title_rec are keyed by their first column, and the item reads columns by position, the
 * two times as Long and the rest as Int.
 */
namespace Orrin.Client.Records;

/// <summary>The player's titles.</summary>
public sealed class TitleRecordData()
    : RowRecordData<int, TitleRecordItem>("title_rec", cols: 4, static row => row.GetInt32(0));

public sealed class TitleRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public int uid => Values.Int(0);

    /// <summary>1 is new.</summary>
    public int stateTitle => Values.Int(1);

    public long timeTitle => Values.Long(2);
    public long timeGetTitle => Values.Long(3);
}
