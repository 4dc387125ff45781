using Orrin.Framework.Tools;

namespace Orrin.Client.Records;

/// <summary>How far the player has come in each guide.</summary>
public sealed class GuideRecordData()
    : RowRecordData<int, GuideRecordItem>("guide_step_rec", cols: 2, static row => row.GetInt32(0))
{
    /// <summary>Called once the guides are forgotten.</summary>
    public readonly UserDelegate onGuideRecordDataClear = new();

    public override void OnRecordClear()
    {
        base.OnRecordClear();
        onGuideRecordDataClear.ExecuteCalls();
    }

    public override void OnUnRegist() => OnRecordClear();
}

public struct GuideRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int guideID => Values.Int(0);
    public readonly int guideStep => Values.Int(1);
}
