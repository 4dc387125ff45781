using Orrin.Client.Features;
using Orrin.Client.Movement.Keys;

namespace Orrin.Client.Combat;

/// <summary>
/// The skills of the player's role: what they are and how long they rest. How they are cast is in SkillControl.Casting.cs, at whom in
/// SkillControl.Target.cs.
/// </summary>
public static partial class SkillControl
{
    /// <summary>When the time ends in which no skill may follow the last one.</summary>
    private static double s_publicCD;

    /// <summary>What the role did last.</summary>
    public static SkillInfo? mLastSkillInfo { get; set; }

    private static SkillCDRecordData? CoolDowns => ObjectManager.mRole?.Get<Skills>().skillCDData;

    /// <summary>Null for an unknown skill.</summary>
    public static SkillInfo? GetSkillInfo(string? skillID) =>
        string.IsNullOrEmpty(skillID) ? null : TemplateManager.GetTemplateData<SkillDataDict>()?.Find(skillID);

    /// <summary>Seconds until a skill can be cast again; 0 or less when it is ready.</summary>
    public static float GetSkillCD(string skillID) => GetSkillInfo(skillID) is { } skill ? GetSkillCD(skill.iCoolDownCategory) : 0;

    public static float GetSkillCD(int iCoolDownCategory) => CoolDowns?.GetSkillCd(iCoolDownCategory) ?? 0;

    public static float GetSkillTotalCD(string skillID) =>
        GetSkillInfo(skillID) is { } skill ? GetSkillTotalCD(skill.iCoolDownCategory) : 0;

    public static float GetSkillTotalCD(int iCoolDownCategory) =>
        CoolDowns is { } running && running.HasKey(iCoolDownCategory) ? running.GetSkillTotalCd(iCoolDownCategory) : 0;

    public static int GetCDCategory(string skillID) => GetSkillInfo(skillID)?.iCoolDownCategory ?? -1;

    /// <summary>Seconds until any skill may follow; below 0 once that is over.</summary>
    public static float GetbPublicCD() => s_publicCD <= 0 ? 0 : (float)(s_publicCD - Now);

    public static SkillInfo? GetSkillInfoByPSkillID(int iPassiveSkill) =>
        TemplateManager.GetTemplateData<SkillDataDict>()?.Query(skill => skill.iPassiveSkill == iPassiveSkill);

    /// <summary>The stroke that comes next.</summary>
    public static string GetHitSkillName() => mLastSkillInfo is { HitSkill.Length: > 0 } last ? last.HitSkill : FirstStroke;

    /// <summary>A new role has neither fought nor chosen anybody.</summary>
    internal static void Reset()
    {
        CancelLockTarget();
        Keys.Forget();
        (s_publicCD, mLastSkillInfo, s_markerComesBy) = (0, null, 0);
    }

    internal static double Now => World.Current.Clock.RealTime;

    internal static VirtualKeyControl Keys => Instance.Get<VirtualKeyControl>()!;

    internal static string FirstStroke => Keys.GetSkillNameByKeyCode(CustomKeyCode.Attack1);
}
