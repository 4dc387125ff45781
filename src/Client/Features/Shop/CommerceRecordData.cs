using Orrin.Client.Records;

namespace Orrin.Client.Features.Shop;

/// <summary>What the player has bought and sold in the trading shop today, by item.</summary>
public sealed class CommerceRecordData()
    : RowRecordData<string, CommerceRecordItem>(DataViewRecordNameDefine.CommerceRecordData, cols: 3, static row => row.GetString(0));

public struct CommerceRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly string itemId => Values.Text(0);
    public readonly int buyCount => Values.Int(1);
    public readonly int sellCount => Values.Int(2);
}
