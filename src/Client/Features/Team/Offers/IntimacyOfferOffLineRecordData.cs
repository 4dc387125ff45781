using Orrin.Client.Records;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team.Offers;

/// <summary>What the intimacy offer brought while the player was away. There is at most one row.</summary>
public sealed class IntimacyOfferOffLineRecordData()
    : RowRecordData<int, IntimacyOfferOffLineRecordItem>(
        DataViewRecordNameDefine.IntimacyOfferOffLineRecordName, cols: 5, static row => row.GetInt32(0))
{
    /// <summary>Called with <see cref="RecordMode.UPDATE"/> and the column that has changed.</summary>
    public Action<int, int>? OnOffLineRecChangeCallBack;

    public ValueList? GetIntimacyOfferOffLineItem() => datas.Values.FirstOrDefault().Values.m_pValues;

    public int GetUpgradeType() => datas.Values.FirstOrDefault().upgradeType;

    protected override void OnItemChanged(int key, IntimacyOfferOffLineRecordItem item, int nCol)
        => OnOffLineRecChangeCallBack?.Invoke((int)RecordMode.UPDATE, nCol);
}

public struct IntimacyOfferOffLineRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int finalLevel => Values.Int(0);
    public readonly int finalTime => Values.Int(1);
    public readonly long exp => Values.Long(2);
    public readonly int upgradeType => Values.Int(3);
    public readonly double offLineTime => Values.Double(4);
}
