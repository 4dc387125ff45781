using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Combat;

public static partial class SkillControl
{
    private const string Marker = "EModel_Locking";
    private const float Ahead = 90;

    /// <summary>If the mark hasn't loaded after this many seconds, it is requested again.</summary>
    private const double MarkerPatience = 5;

    private static double s_markerComesBy;

    /// <summary>The mark on the target; null until the first one.</summary>
    public static Node? targetEffect { get; set; }

    /// <summary>Whom the role aims at.</summary>
    public static CGameObject? CurrentLock => s_currentLock;

    private static CGameObject? s_currentLock;

    private static int LockDistance => GameConfigManager.GetIntVal("LockDistance");

    /// <summary>Finds a target for a skill: the selected one or, if it is out of reach, the best one in reach.</summary>
    public static CGameObject? CheckAtkobj(SkillInfo info)
    {
        float reach = info.SprintDis > 0 ? info.SprintDis : info.AtkDistance;
        if (info.TargetType != EnumTargetType.Enemy)
            return null;
        return s_currentLock != null && ObjectManager.mRole is { } role
            && MathUtils.Distance2DLessEqual(s_currentLock.Position, role.Position, reach)
            ? s_currentLock
            : SkillDetermination.FindCanAttackObj(reach) ?? s_currentLock;
    }

    /// <summary>Selects an enemy and marks him.</summary>
    /// <param name="usePriority">Only select him if he is more dangerous than the current target.</param>
    public static CGameObject? FindLockTarget(CGameObject cObj, CGameObject cg, bool usePriority)
    {
        if (!usePriority || s_currentLock == null || !CanStay(s_currentLock, cObj)
            || SkillDetermination.GetPriority(cg) > SkillDetermination.GetPriority(s_currentLock))
            s_currentLock = cg;
        MarkTarget();
        if (HangUpManager.Hangup)
            HangUpManager.Machine!.target.target = s_currentLock;
        return s_currentLock;
    }

    /// <summary>Selects the next enemy near by.</summary>
    public static void ChangeSkillTarget()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        if (NextTarget() is not { } next)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("ChangeSkillTarget_NoEnemyForChange"), true);
        else if (next == s_currentLock)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("ChangeSkillTarget_OnlyOneEnemy"), true);
        else
            FindLockTarget(role, next, false);
    }

    public static void SetLockEffect()
    {
        if (targetEffect == null)
            return;
        if (s_currentLock?.mFBX.OrNull() is { } body)
            targetEffect.SetParent(body, keepWorldPlacement: false);
        targetEffect.Active = true;
        targetEffect.ResetLocal();
    }

    public static void CancelLockTarget()
    {
        s_currentLock = null;
        if (targetEffect == null)
            return;
        // The body of the last target returns to its pool, so the mark must be removed from it.
        targetEffect.SetParent(null, keepWorldPlacement: false);
        targetEffect.Active = false;
    }

    /// <summary>Takes the mark off the target.</summary>
    public static void DestroyLockEffect()
    {
        EffectControl.DestroyEffect(targetEffect);
        targetEffect = null;
    }

    /// <summary>Called every frame. Drops a target that has died, left or is too far away.</summary>
    internal static void KeepTarget()
    {
        if (s_currentLock != null
            && (ObjectManager.mRole is not { Dead: false } role || s_currentLock.avoidPvp == 1 || !CanStay(s_currentLock, role)))
            CancelLockTarget();
    }

    private static bool CanStay(CGameObject target, CGameObject role) =>
        !target.Dead && target.mFBX != null && MathUtils.Distance2DLessEqual(target.Position, role.Position, LockDistance);

    private static void MarkTarget()
    {
        if (s_currentLock == null || s_currentLock.mFBX == null)
            return;
        if (targetEffect != null)
        {
            SetLockEffect();
            return;
        }

        if (Now < s_markerComesBy)
            return;
        s_markerComesBy = Now + MarkerPatience;
        EffectControl.PlayPosEffect(Marker, default, call: static marker =>
        {
            s_markerComesBy = 0;
            if (targetEffect != null)
                EffectControl.DestroyEffect(targetEffect);
            targetEffect = marker;
            if (s_currentLock == null)
                CancelLockTarget();
            else
                SetLockEffect();
        });
    }

    private static CGameObject? NextTarget()
    {
        if (s_currentLock == null)
            return SkillDetermination.FindCanAttackObj(LockDistance);
        var around = SkillDetermination.FindEnemyListByDisAndAngle(LockDistance, Ahead);
        if (around is [var only] && only == s_currentLock)
        {
            // The next target may also be behind the role.
            ListPool<CGameObject>.Recycle(around);
            around = SkillDetermination.FindEnemyList(ObjectManager.mRole)!;
            SkillDetermination.DistanceFilter(ref around, LockDistance);
        }
        int place = around.IndexOf(s_currentLock);
        var next = place < 0 ? null : around[(place + 1) % around.Count];
        ListPool<CGameObject>.Recycle(around);
        return next ?? SkillDetermination.FindCanAttackObj(LockDistance);
    }
}
