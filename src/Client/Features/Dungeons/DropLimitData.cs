using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The number of kills that have brought the player something today, by the kind of limit.</summary>
public sealed class DropLimitData()
    : RowRecordData<int, DropLimitData.DropLimitItem>(DataViewRecordNameDefine.DropLimit, cols: 1, static row => row.GetInt32(0))
{
    public Action? clearCallBack;

    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        clearCallBack?.Invoke();
    }

    public struct DropLimitItem : IRecordItem
    {
        public RecordItem Values { get; set; }

        public readonly int GetValue(int index) => Values.Int(index);
    }
}
