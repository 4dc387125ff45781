using Orrin.Client.Records;

namespace Orrin.Client.Features.Fashion;

/// <summary>The fashion that the player wears, by its place on the body.</summary>
public sealed class FashionRecordData()
    : RowRecordData<int, FashionRecordItem>(DataViewRecordNameDefine.FashionRecord, cols: 2, static row => row.GetInt32(0))
{
    /// <summary>What the player wears at a place of the body.</summary>
    public FashionRecordItem GetInfoByType(int type) => GetValue(type);
}

public struct FashionRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int type => Values.Int(0);

    /// <summary>Empty where none is worn.</summary>
    public readonly string id => Values.Text(1);
}
