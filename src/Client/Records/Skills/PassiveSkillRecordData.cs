namespace Orrin.Client.Records;

/// <summary>The skills that work by themselves: the role's own, those of its mounts, and those of its guild.</summary>
public sealed class PassiveSkillRecordData()
    : RowRecordData<int, PassiveSkillRecordItem>("passive_skill_rec", cols: 3, static row => row.GetInt32(0));

public struct PassiveSkillRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int passiveSkillID => Values.Int(0);
    public readonly int level => Values.Int(1);
    public readonly int source => Values.Int(2);
}
