using Orrin.Client.Records;

namespace Orrin.Client.Features.Guild;

/// <summary>Rows about help among guild members. No window shows them.</summary>
public sealed class GuildMutualRecordData()
    : RowRecordData<int, GuildMutualRecordItem>(DataViewRecordNameDefine.GuildMutualRecord, cols: 1, static row => row.GetInt32(0));

public struct GuildMutualRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int index => Values.Int(0);
}
