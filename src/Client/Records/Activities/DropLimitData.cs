namespace Orrin.Client.Records;

/// <summary>What the player killed in scenes where drops are limited, by the kind of limit.</summary>
public sealed class DropLimitData()
    : RowRecordData<int, DropLimitItem>("drop_limit_rec", cols: 3, static row => row.GetInt32(0));

public struct DropLimitItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int type => Values.Int(0);
}
