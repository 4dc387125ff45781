using Orrin.Client.Records;

namespace Orrin.Client.Features.Fashion;

/// <summary>The fashions that the player wears, by body slot.</summary>
public sealed class FashionRecordData()
    : RowRecordData<int, FashionRecordItem>(DataViewRecordNameDefine.FashionRecord, cols: 2, static row => row.GetInt32(0))
{
    /// <summary>The fashion in a body slot.</summary>
    public FashionRecordItem GetInfoByType(int type) => GetValue(type);
}

public struct FashionRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int type => Values.Int(0);

    /// <summary>Empty where none is worn.</summary>
    public readonly string id => Values.Text(1);
}
