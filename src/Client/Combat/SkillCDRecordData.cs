using Orrin.Client.Records;

namespace Orrin.Client.Combat;

/// <summary>The player's cooldowns, by type. The record's times are in milliseconds of the server.</summary>
public sealed class SkillCDRecordData()
    : RowRecordData<int, SkillCDRecordItem>(DataViewRecordNameDefine.CoolDownId, cols: 3, static row => row.GetInt32(0))
{
    public SkillCDRecordItem QuerySkillCDID(int iCooldownType) => GetValue(iCooldownType);

    /// <summary>The seconds left; 0 if there is no cooldown, below 0 after its end.</summary>
    public float GetSkillCd(int iCooldownType) => HasKey(iCooldownType) ? GetValue(iCooldownType).GetSkillCd() : 0;

    public float GetSkillTotalCd(int iCooldownType) => GetValue(iCooldownType).GetSkillTotalCd();
}

public struct SkillCDRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int miCooldownType => Values.Int(0);
    public readonly long mlStartTime => Values.Long(1);
    public readonly long mlEndTime => Values.Long(2);

    /// <summary>The seconds left, below 0 once it has ended.</summary>
    public readonly float GetSkillCd() => (mlEndTime - UtilTools.ServerNowTicks()) / 1000f;

    public readonly float GetSkillTotalCd() => (mlEndTime - mlStartTime) / 1000f;
}
