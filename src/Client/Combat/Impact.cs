using System.Numerics;
using Orrin.Client.Movement;

namespace Orrin.Client.Combat;

/// <summary>
/// Gives the blows of the player's role weight: who strikes and who is struck stand still for a moment. The last stroke of a row, a
/// critical blow and a death last longer, shake the picture, and sound of their own.
/// </summary>
internal static class Impact
{
    /// <summary>After so many seconds a death has nothing to do with the role's last blow.</summary>
    private const double Memory = 0.7;

    private static readonly Weight s_stroke = new(0.05, 0, "");
    private static readonly Weight s_skill = new(0.09, 0.03f, "");
    private static readonly Weight s_last = new(0.13, 0.05f, "hit_last");
    private static readonly Weight s_critical = new(0.17, 0.08f, "hit_critical");
    private static readonly Weight s_death = new(0.28, 0.12f, "hit_death");

    private static readonly List<CGameObject> s_struck = [];
    private static double s_time;

    /// <param name="Hold">Seconds.</param>
    /// <param name="Shake">How far the picture swings.</param>
    private sealed record Weight(double Hold, float Shake, string Sound);

    /// <summary>A blow reaches those whom it hits. What it does to them is known a little later.</summary>
    public static void Of(CGameObject? caster, List<CGameObject> struck, SkillInfo skill)
    {
        s_struck.Clear();
        s_struck.AddRange(struck);
        s_time = SkillControl.Now;
        Let(skill.Type != SkillT.NormalAttack ? s_skill : skill.HitSkill == SkillControl.FirstStroke ? s_last : s_stroke, caster, struck);
    }

    public static void OfCritical(CGameObject struck) => Let(s_critical, ObjectManager.mRole, [struck]);

    /// <summary>Somebody has died, perhaps of the role's last blow.</summary>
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
