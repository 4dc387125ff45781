using Orrin.Client.Records;

namespace Orrin.Client.Features;

/// <summary>The skins of marks that the player owns.</summary>
public sealed class MarkAppearanceRecordData()
    : RowRecordData<string, MarkAppearanceRecordItem>(DataViewRecordNameDefine.markAppearance, cols: 2, static row => row.GetString(1))
{
    /// <summary>Raised for each skin that is added to the table.</summary>
    public Listeners<MarkAppearanceRecordData> AddMarkAppearanceCallBack { get; } = new();

    protected override void OnItemAdded(string key, MarkAppearanceRecordItem item)
    {
        base.OnItemAdded(key, item);
        AddMarkAppearanceCallBack.Raise(this);
    }
}

public struct MarkAppearanceRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int id => Values.Int(0);
    public readonly string skinID => Values.Text(1);
}
