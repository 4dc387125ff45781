using System.Numerics;
using Orrin.Client.Movement;

namespace Orrin.Client.Combat;

/// <summary>
/// Emphasises the hits of the player's role. The targets freeze for a moment, and often the attacker too. The
/// last attack of a combo, critical hits and deaths have a longer freeze, a camera shake and a sound of their own.
/// </summary>
internal static class Impact
{
    /// <summary>A death that is reported later than this after the role's last hit isn't counted as its result.</summary>
    private const double MaxDeathDelaySeconds = 0.7;

    private static readonly Feedback s_basicAttack = new(0.05, 0, "");
    private static readonly Feedback s_skill = new(0.09, 0.03f, "");
    private static readonly Feedback s_comboEnd = new(0.13, 0.05f, "hit_last");
    private static readonly Feedback s_critical = new(0.17, 0.08f, "hit_critical");
    private static readonly Feedback s_death = new(0.28, 0.12f, "hit_death");

    private static readonly List<CGameObject> s_lastTargets = [];
    private static double s_lastHitTime;

    /// <param name="FreezeSeconds">For how long the animations of the attacker and the targets stop.</param>
    /// <param name="ShakeDistance">How far the camera shakes.</param>
    private sealed record Feedback(double FreezeSeconds, float ShakeDistance, string Sound);

    /// <summary>Called when the role hits targets. The server reports the damage a little later.</summary>
    public static void ShowHit(CGameObject? caster, List<CGameObject> targets, SkillInfo skill)
    {
        s_lastTargets.Clear();
        s_lastTargets.AddRange(targets);
        s_lastHitTime = SkillControl.Now;
        Apply(skill.Type != SkillT.NormalAttack ? s_skill : skill.HitSkill == SkillControl.FirstBasicAttack ? s_comboEnd : s_basicAttack,
            caster, targets);
    }

    public static void ShowCriticalHit(CGameObject target) => Apply(s_critical, ObjectManager.mRole, [target]);

    /// <summary>Called when an NPC dies, which may be the result of the role's last hit.</summary>
    public static void ShowDeath(CGameObject dead)
    {
        if (SkillControl.Now - s_lastHitTime < MaxDeathDelaySeconds && s_lastTargets.Remove(dead))
            Apply(s_death, ObjectManager.mRole, [dead]);
    }

    private static void Apply(Feedback feedback, CGameObject? caster, List<CGameObject> targets)
    {
        caster?.mAnimator?.Hold(feedback.FreezeSeconds);
        foreach (var target in targets)
            target.mAnimator?.Hold(feedback.FreezeSeconds);
        if (feedback.Sound.Length > 0)
            PlayEffectContorl.PlaySound(targets.FirstOrDefault(), feedback.Sound, true);
        if (feedback.ShakeDistance > 0)
            Instance.Get<FirstPersonCameraControl>().OrNull()?.StartShakeCamera(
                2, new Vector3(0.3f, 1, 0) * feedback.ShakeDistance, default, 1, 45, 0.5f, shakeUI: false,
                guiShakeModifier: 1, multiplyByTimeScale: false);
    }
}
