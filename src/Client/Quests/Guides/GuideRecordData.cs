/*
 * Mirrors the guide table as rows keyed by column 0, the guide's id, with the current step in
 * column 1 read and written through GuideRecordItem. Listeners hear when the whole table is
 * emptied, by a clear or by unregistering the record.
 */
using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Quests;

/// <summary>The current step of each guide that isn't over.</summary>
public sealed class GuideRecordData()
    : RowRecordData<int, GuideRecordItem>(DataViewRecordNameDefine.GuideRecordId, cols: 2, static row => row.GetInt32(0))
{
    /// <summary>Raised when all rows were removed at once.</summary>
    public readonly Listeners<GuideRecordData> onGuideRecordDataClear = new();

    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        onGuideRecordDataClear.Raise(this);
    }

    public override void OnUnRegist()
    {
        // The rows go first, so listeners don't find old guides.
        Clear();
        onGuideRecordDataClear.Raise(this);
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
