using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features.Battles;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Movement.AutoPlay;

/// <summary>Finds the next enemy for auto combat.</summary>
public sealed class HangUpFinding
{
    private const int Friend = (int)MessageDefine.CampRela.NATION_BATTLE_FRIEND;
    private const int Enemy = (int)MessageDefine.CampRela.NATION_BATTLE_ENEMY;

    /// <summary>Whether an object is present, alive and not a friend. With a battering ram, only towers and other rams count.</summary>
    public bool Exist(CGameObject? obj) => obj is { Dead: false, mDynamicUnit: not null } && obj.mFBX != null && obj.mFBX.ActiveInTree
        && ObjectManager.mObjects.ContainsKey(obj.mstrIdent) && SkillDetermination.CheckIsEnemy(obj) != Friend
        && ObjectManager.mRole is { } role && SkillDetermination.CanTarget(role, obj);

    /// <summary>
    /// Keeps a valid target within the distance, and drops it beyond that. Without a valid target, takes the nearest enemy.
    /// </summary>
    /// <returns>-1 for no target, 0 for the same one as before, 1 for a new one.</returns>
    public int FindTarget(float searchDistance, CGameObject.OBJECT_TYPES_ENUM type, HangUpMachine.HangUpTargetUnit targetUnit)
    {
        if (Exist(targetUnit.target))
        {
            if (MathUtils.Distance2D(targetUnit.position, targetUnit.target!.Position) <= searchDistance)
                return 0;
            targetUnit.target = null;
            return -1;
        }

        targetUnit.target = FindNearest(type, targetUnit.position, searchDistance);
        return targetUnit.target == null ? -1 : 1;
    }

    /// <summary>Whether there is an enemy within a distance of a point.</summary>
    public bool HasEnemyNear(Vector3 centre, float distance)
        => FindNearest(CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC, centre, distance) != null
            || FindNearest(CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, centre, distance) != null;

    private CGameObject? FindNearest(CGameObject.OBJECT_TYPES_ENUM type, Vector3 centre, float distance)
    {
        CGameObject? nearest = null;
        foreach (var candidate in ObjectManager.CanBeAttackObjects)
        {
            if (candidate.miType != type || !CanAttack(candidate) || !Exist(candidate))
                continue;
            float candidateDistance = MathUtils.Distance2D(centre, candidate.Position);
            if (candidateDistance < distance)
                (nearest, distance) = (candidate, candidateDistance);
        }

        return nearest;
    }

    private static bool CanAttack(CGameObject target) => target.CantBeAttack && SkillDetermination.CheckIsEnemy(target) == Enemy
        && ObjectManager.mRole is { } role && (CampManager.bChase(role, target) || !role.IsFightForbiddenAt(target.Position));
}
