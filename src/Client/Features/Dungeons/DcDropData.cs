using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The experience and copper from monsters in the night cities today, by the kind of limit.</summary>
public sealed class DcDropData()
    : RowRecordData<int, DcDropData.DcDropItem>(DataViewRecordNameDefine.DcDropData, cols: 1, static row => row.GetInt32(0))
{
    public Action? clearCallBack;

    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        clearCallBack?.Invoke();
    }

    public struct DcDropItem : IRecordItem
    {
        public RecordItem Values { get; set; }

        public readonly int GetValue(int index) => Values.Int(index);
    }
}
