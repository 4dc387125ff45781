using Orrin.Client.Records;

namespace Orrin.Client.Quests;

/// <summary>A table of unlocked functions. <see cref="Functions"/> takes them from a property instead.</summary>
public sealed class FunctionUnLockRecordData()
    : RowRecordData<int, FunctionUnLockRecordItem>(DataViewRecordNameDefine.FunctionUnLockID, cols: 1, static row => row.GetInt32(0))
{
    public bool Contains(int value) => HasKey(value);
}

public struct FunctionUnLockRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int value => Values.Int(0);
}
