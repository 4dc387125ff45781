namespace Orrin.Client.Records;

/// <summary>The running cool-downs by their types. Server times are in milliseconds.</summary>
public sealed class SkillCDRecordData()
    : RowRecordData<int, SkillCDRecordItem>("cooldown_rec", cols: 3, static row => row.GetInt32(0));

public struct SkillCDRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int miCooldownType => Values.Int(0);
    public readonly long mlStartTime => Values.Long(1);
    public readonly long mlEndTime => Values.Long(2);
}
