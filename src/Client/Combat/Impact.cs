using System.Numerics;
using Orrin.Client.Movement;

namespace Orrin.Client.Combat;

/// <summary>
/// Makes the blows of the player's role feel strong. The attacker and the target stop for a moment. The last stroke of a chain, critical
/// blows and deaths have a longer stop, a shaking camera and a sound of their own.
/// </summary>
internal static class Impact
{
    /// <summary>A death that comes later than this many seconds after the role's last blow isn't counted as its result.</summary>
    private const double Memory = 0.7;

    private static readonly Weight s_stroke = new(0.05, 0, "");
    private static readonly Weight s_skill = new(0.09, 0.03f, "");
    private static readonly Weight s_last = new(0.13, 0.05f, "hit_last");
    private static readonly Weight s_critical = new(0.17, 0.08f, "hit_critical");
    private static readonly Weight s_death = new(0.28, 0.12f, "hit_death");

    private static readonly List<CGameObject> s_struck = [];
    private static double s_time;

    /// <param name="Hold">The length of the stop in seconds.</param>
    /// <param name="Shake">How far the camera shakes.</param>
    private sealed record Weight(double Hold, float Shake, string Sound);

    /// <summary>Called when a blow lands. The server reports the damage a little later.</summary>
    public static void Of(CGameObject? caster, List<CGameObject> struck, SkillInfo skill)
    {
        s_struck.Clear();
        s_struck.AddRange(struck);
        s_time = SkillControl.Now;
        Let(skill.Type != SkillT.NormalAttack ? s_skill : skill.HitSkill == SkillControl.FirstStroke ? s_last : s_stroke, caster, struck);
    }

    public static void OfCritical(CGameObject struck) => Let(s_critical, ObjectManager.mRole, [struck]);

    /// <summary>Called when somebody has died, perhaps from the role's last blow.</summary>
    public static void OfDeath(CGameObject dead)
    {
        if (SkillControl.Now - s_time < Memory && s_struck.Remove(dead))
            Let(s_death, ObjectManager.mRole, [dead]);
    }

    private static void Let(Weight weight, CGameObject? caster, List<CGameObject> struck)
    {
        caster?.mAnimator?.Hold(weight.Hold);
        foreach (var one in struck)
            one.mAnimator?.Hold(weight.Hold);
        if (weight.Sound.Length > 0)
            PlayEffectContorl.PlaySound(struck.FirstOrDefault(), weight.Sound, true);
        if (weight.Shake > 0)
            Instance.Get<FirstPersonCameraControl>().OrNull()?.StartShakeCamera(
                2, new Vector3(0.3f, 1, 0) * weight.Shake, default, 1, 45, 0.5f, shakeUI: false,
                guiShakeModifier: 1, multiplyByTimeScale: false);
    }
}
