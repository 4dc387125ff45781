using Orrin.Client.Records;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Battles;

/// <summary>The player's score in the asura battle. The newest row counts.</summary>
public sealed class AsuraFightRecordData()
    : RowRecordData<ValueList, AsuraFightRecordItem>(DataViewRecordNameDefine.AsuraFightRec, cols: 4, static row => row)
{
    /// <summary>Raised with a new item or, when any item has changed, with the newest one.</summary>
    public Listeners<(AsuraFightRecordItem Item, bool HasChanged)> OnRecordValueChange { get; } = new();

    public AsuraFightRecordItem GetCurItem() => datas.Values.LastOrDefault();

    protected override void OnItemAdded(ValueList key, AsuraFightRecordItem item) => OnRecordValueChange.Raise((item, false));

    protected override void OnItemChanged(ValueList key, AsuraFightRecordItem item, int nCol) =>
        OnRecordValueChange.Raise((GetCurItem(), true));
}

public struct AsuraFightRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int score => Values.Int(0);
    public readonly int kill => Values.Int(1);
    public readonly int dead => Values.Int(2);
    public readonly int assist => Values.Int(3);
}
