using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Combat;

public static partial class SkillControl
{
    private const string MarkerEffect = "EModel_Locking";
    private const float FrontHalfAngleDegrees = 90;

    /// <summary>If the marker hasn't loaded after this time, the next attack requests it again.</summary>
    private const double MarkerTimeoutSeconds = 5;

    private static double s_markerDeadline;

    /// <summary>The marker on the target; null if it isn't loaded.</summary>
    public static Node? targetEffect { get; set; }

    /// <summary>The role's current target.</summary>
    public static CGameObject? CurrentLock => s_target;

    private static CGameObject? s_target;

    private static int LockDistance => GameConfigManager.GetIntVal("LockDistance");

    /// <summary>
    /// Finds a target for a skill that needs an enemy: the selected one or, if it is out of reach, the best one in reach. If no enemy is in
    /// reach, the selected one stays the target.
    /// </summary>
    public static CGameObject? CheckAtkobj(SkillInfo info)
    {
        float reach = info.SprintDis > 0 ? info.SprintDis : info.AtkDistance;
        if (info.TargetType != EnumTargetType.Enemy)
            return null;
        return s_target != null && ObjectManager.mRole is { } role
            && MathUtils.Distance2DLessEqual(s_target.Position, role.Position, reach)
            ? s_target
            : SkillDetermination.FindCanAttackObj(reach) ?? s_target;
    }

    /// <summary>Selects an enemy and marks it.</summary>
    /// <param name="usePriority">Keep the current target if it can still be attacked and is at least as dangerous.</param>
    public static CGameObject? FindLockTarget(CGameObject cObj, CGameObject cg, bool usePriority)
    {
        if (!usePriority || s_target == null || !CanStayTarget(s_target, cObj)
            || SkillDetermination.GetPriority(cg) > SkillDetermination.GetPriority(s_target))
            s_target = cg;
        ShowMarker();
        if (HangUpManager.Hangup)
            HangUpManager.Machine!.target.target = s_target;
        return s_target;
    }

    /// <summary>Selects the next enemy near by.</summary>
    public static void ChangeSkillTarget()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        if (FindNextTarget() is not { } next)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("ChangeSkillTarget_NoEnemyForChange"), true);
        else if (next == s_target)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("ChangeSkillTarget_OnlyOneEnemy"), true);
        else
            FindLockTarget(role, next, false);
    }

    public static void SetLockEffect()
    {
        if (targetEffect == null)
            return;
        if (s_target?.mFBX.OrNull() is { } body)
            targetEffect.SetParent(body, keepWorldPlacement: false);
        targetEffect.Active = true;
        targetEffect.ResetLocal();
    }

    public static void CancelLockTarget()
    {
        s_target = null;
        if (targetEffect == null)
            return;
        // The model of the last target returns to its pool, so the marker must be removed from it.
        targetEffect.SetParent(null, keepWorldPlacement: false);
        targetEffect.Active = false;
    }

    /// <summary>Destroys the marker.</summary>
    public static void DestroyLockEffect()
    {
        EffectControl.DestroyEffect(targetEffect);
        targetEffect = null;
    }

    /// <summary>Called every frame. Drops a target that can't be attacked any more.</summary>
    internal static void DropLostTarget()
    {
        if (s_target != null
            && (ObjectManager.mRole is not { Dead: false } role || s_target.avoidPvp == 1 || !CanStayTarget(s_target, role)))
            CancelLockTarget();
    }

    private static bool CanStayTarget(CGameObject target, CGameObject role) =>
        !target.Dead && target.mFBX != null && MathUtils.Distance2DLessEqual(target.Position, role.Position, LockDistance);

    private static void ShowMarker()
    {
        if (s_target == null || s_target.mFBX == null)
            return;
        if (targetEffect != null)
        {
            SetLockEffect();
            return;
        }

        if (Now < s_markerDeadline)
            return;
        s_markerDeadline = Now + MarkerTimeoutSeconds;
        EffectControl.PlayPosEffect(MarkerEffect, default, call: static marker =>
        {
            s_markerDeadline = 0;
            if (targetEffect != null)
                EffectControl.DestroyEffect(targetEffect);
            targetEffect = marker;
            if (s_target == null)
                CancelLockTarget();
            else
                SetLockEffect();
        });
    }

    private static CGameObject? FindNextTarget()
    {
        if (s_target == null)
            return SkillDetermination.FindCanAttackObj(LockDistance);
        var enemies = SkillDetermination.FindEnemyListByDisAndAngle(LockDistance, FrontHalfAngleDegrees);
        if (enemies is [var only] && only == s_target)
        {
            // The next target may also be behind the role.
            ListPool<CGameObject>.Recycle(enemies);
            enemies = SkillDetermination.FindEnemyList(ObjectManager.mRole)!;
            SkillDetermination.DistanceFilter(ref enemies, LockDistance);
        }
        int index = enemies.IndexOf(s_target);
        var next = index < 0 ? null : enemies[(index + 1) % enemies.Count];
        ListPool<CGameObject>.Recycle(enemies);
        return next ?? SkillDetermination.FindCanAttackObj(LockDistance);
    }
}
