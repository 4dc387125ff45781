/*
 * Mirrors the player's guide steps by guide id and tells listeners when they are all dropped, be
 * it because the table is cleared or because the view is unregistered.
 */
using Orrin.Data.Protocol;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;

namespace Orrin.Client.Records;

/// <summary>How far the player has come in each guide.</summary>
public sealed class GuideRecordData()
    : RowRecordData<int, GuideRecordItem>(DataViewRecordNameDefine.GuideRecordId, cols: 2, static row => row.GetInt32(0))
{
    /// <summary>Called once the guides are forgotten.</summary>
    public readonly UserDelegate onGuideRecordDataClear = new();

    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        onGuideRecordDataClear.ExecuteCalls();
    }

    public override void OnUnRegist()
    {
        // No table is at hand for OnRecordClear, so its two steps are done here. The data goes
        // first, so listeners find no guides left.
        Clear();
        onGuideRecordDataClear.ExecuteCalls();
    }
}

public struct GuideRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int guideID => Values.Int(0);

    public readonly int guideStep
    {
        get => Values.Int(1);
        set => Values.Set(1, value);
    }
}
