using Orrin.Client.Features;
using Orrin.Client.Movement.Keys;

namespace Orrin.Client.Combat;

/// <summary>
/// The skills of the player's role and their cooldowns. SkillControl.Casting.cs casts them, and SkillControl.Target.cs chooses their
/// targets.
/// </summary>
public static partial class SkillControl
{
    /// <summary>The end of the pause before the next skill.</summary>
    private static double s_publicCooldownEnd;

    /// <summary>The last skill that the role has used; null once it stands or runs again.</summary>
    public static SkillInfo? mLastSkillInfo { get; set; }

    private static SkillCDRecordData? Cooldowns => ObjectManager.mRole?.Get<Skills>().skillCDData;

    /// <summary>Null for an unknown skill.</summary>
    public static SkillInfo? GetSkillInfo(string? skillID) =>
        string.IsNullOrEmpty(skillID) ? null : TemplateManager.GetTemplateData<SkillDataDict>()?.Find(skillID);

    /// <summary>Seconds until a skill can be cast again; 0 or less when it is ready.</summary>
    public static float GetSkillCD(string skillID) => GetSkillInfo(skillID) is { } skill ? GetSkillCD(skill.iCoolDownCategory) : 0;

    public static float GetSkillCD(int iCoolDownCategory) => Cooldowns?.GetSkillCd(iCoolDownCategory) ?? 0;

    public static float GetSkillTotalCD(string skillID) =>
        GetSkillInfo(skillID) is { } skill ? GetSkillTotalCD(skill.iCoolDownCategory) : 0;

    public static float GetSkillTotalCD(int iCoolDownCategory) =>
        Cooldowns is { } cooldowns && cooldowns.HasKey(iCoolDownCategory) ? cooldowns.GetSkillTotalCd(iCoolDownCategory) : 0;

    public static int GetCDCategory(string skillID) => GetSkillInfo(skillID)?.iCoolDownCategory ?? -1;

    /// <summary>The remaining seconds of the pause before the next skill; 0 or less when it is over.</summary>
    public static float GetbPublicCD() => s_publicCooldownEnd <= 0 ? 0 : (float)(s_publicCooldownEnd - Now);

    public static SkillInfo? GetSkillInfoByPSkillID(int iPassiveSkill) =>
        TemplateManager.GetTemplateData<SkillDataDict>()?.Query(skill => skill.iPassiveSkill == iPassiveSkill);

    /// <summary>The next basic attack of the combo.</summary>
    public static string GetHitSkillName() => mLastSkillInfo is { HitSkill.Length: > 0 } last ? last.HitSkill : FirstBasicAttack;

    /// <summary>Called when the role is ready in a scene, where it has no target yet.</summary>
    internal static void Reset()
    {
        CancelLockTarget();
        Keys.ClearQueuedKey();
        (s_publicCooldownEnd, mLastSkillInfo, s_markerDeadline) = (0, null, 0);
    }

    internal static double Now => World.Current.Clock.RealTime;

    internal static VirtualKeyControl Keys => Instance.Get<VirtualKeyControl>()!;

    internal static string FirstBasicAttack => Keys.GetSkillNameByKeyCode(CustomKeyCode.Attack1);
}
