using Orrin.Client.Records;

namespace Orrin.Client.Features.Fashion;

/// <summary>The fashions that the player owns or rents. Times are in milliseconds.</summary>
public sealed class FashionUnLockRecordData()
    : RowRecordData<string, FashionUnLockRecordItem>(DataViewRecordNameDefine.FashionUnLockRecord, cols: 2, static row => row.GetString(0))
{
    public bool CheckFashionActive(string id) => HasKey(id);

    public FashionUnLockRecordItem? GetFashionItem(string id) => HasKey(id) ? GetValue(id) : null;
}

public struct FashionUnLockRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly string id => Values.Text(0);
    public readonly int type => Values.Int(1);
    public readonly long buyTime => Values.Long(2);

    /// <summary>How long it lasts from <see cref="buyTime"/> on; 0 for ever.</summary>
    public readonly long activeTime => Values.Long(3);
}
