/*
 * Keeps the row under the value of its first column and names its five columns;
 * IntimacyOfferOffLinePanel reads the chosen mode through GetUpgradeType.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Team.Offers;

/// <summary>What the role gains while the player is offline. There is at most one row.</summary>
public sealed class IntimacyOfferOffLineRecordData()
    : RowRecordData<int, IntimacyOfferOffLineRecordItem>(
        DataViewRecordNameDefine.IntimacyOfferOffLineRecordName, cols: 5, static row => row.GetInt32(0))
{
    public int GetUpgradeType() => datas.Values.FirstOrDefault().upgradeType;
}

/// <summary>
/// The indexes are column positions, so cols above must stay larger than the highest of them, 4.
/// </summary>
public struct IntimacyOfferOffLineRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int finalLevel => Values.Int(0);
    public readonly int finalTime => Values.Int(1);
    public readonly long exp => Values.Long(2);
    public readonly int upgradeType => Values.Int(3);
    public readonly double offLineTime => Values.Double(4);
}
