using Orrin.Client.Records;
using Orrin.Framework.Values;

namespace Orrin.Client.Features;

/// <summary>The player's orders for real money. Orders with the same id are all kept.</summary>
public sealed class PayRecordData()
    : RowRecordData<ValueList, PayRecordItem>(DataViewRecordNameDefine.PayReccord, cols: 7, static row => row)
{
    /// <summary>Whether the player hasn't bought this product before.</summary>
    public bool IsFirstPay(string productId) => !datas.Values.Any(order => order.ProductId == productId);
}

public struct PayRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly string OrderId => Values.Text(0);
    public readonly string CDateStr => Values.Text(1);
    public readonly string UDateStr => Values.Text(2);
    public readonly string ProductId => Values.Text(3);
    public readonly string Items => Values.Text(4);
    public readonly string Rewards => Values.Text(5);
    public readonly float Amount => Values.Float(6);
}
