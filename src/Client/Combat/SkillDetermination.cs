using System.Numerics;
using Orrin.Client.Features.Battles;
using Orrin.Client.Resources;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Combat;

/// <summary>Decides who can be attacked, and who first. The lists come from a pool, and the caller has to return them.</summary>
public static class SkillDetermination
{
    private const int Enemy = (int)MessageDefine.CampRela.NATION_BATTLE_ENEMY;

    /// <summary>In degrees, to either side of the direction in which the role looks.</summary>
    private const float FrontAngle = 90;

    /// <summary>The highest level at which a player's name can show as protected.</summary>
    public static int PlayersProtectionRating => GameConfigManager.GetIntVal("PlayersProtectionRating");

    /// <summary>The relation of an object to the player's role, as a value of MessageDefine.CampRela.</summary>
    public static int CheckIsEnemy(CGameObject? bObj) =>
        bObj != null && ObjectManager.mRole is { } role ? (int)role.Get<Camps>().GetRelationShip(bObj) : 0;

    /// <summary>Those in a list whom an object can attack, and to whom it has a certain relation.</summary>
    /// <param name="rela">A value of MessageDefine.CampRela.</param>
    public static List<CGameObject>? GetEnemyList(List<CGameObject>? list, int rela, CGameObject? cObj)
    {
        if (list == null || cObj == null)
            return null;
        var found = ListPool<CGameObject>.Get();
        foreach (var other in list)
            if (other != cObj && !other.Dead && CanTarget(cObj, other) && CanBeFought(other)
                && (int)CampManager.GetNationRelaByScene(cObj, other) == rela)
                found.Add(other);
        return found;
    }

    /// <summary>Players who drive a ram have the state 1, like towers, and can only attack objects with this state.</summary>
    public static bool CanTarget(CGameObject attacker, CGameObject target) =>
        attacker.IntOf(FrontierState, 0) != 1 || target.IntOf(FrontierState, 0) == 1;

    public static List<CGameObject>? FindEnemyList(CGameObject? cObj) => GetEnemyList(ObjectManager.CanBeAttackObjects, Enemy, cObj);

    public static void DistanceFilter(ref List<CGameObject> list, float distance)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var rolePosition = role.Position;
        for (int i = list.Count - 1; i >= 0; i--)
            if (list[i] == role || !(role.mbCantAttackNpc || CNpcObject.bBattleNpc(list[i]))
                || !MathUtils.Distance2DLessEqual(list[i].Position, rolePosition, distance))
                list.RemoveAt(i);
    }

    /// <summary>Keeps the objects in front of the role. If there are none, keeps all.</summary>
    public static void MinimumAngleFilter(ref List<CGameObject> list, float minAngle)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        if (!list.Exists(found => IsInFront(role, found, minAngle)))
            return;
        for (int i = list.Count - 1; i >= 0; i--)
            if (!IsInFront(role, list[i], minAngle))
                list.RemoveAt(i);
    }

    /// <summary>Keeps only the most dangerous kind of enemy.</summary>
    public static void PriorityFilter(ref List<CGameObject> list)
    {
        int highest = 0;
        foreach (var found in list)
            highest = Math.Max(highest, GetPriority(found));
        for (int i = list.Count - 1; i >= 0; i--)
            if (GetPriority(list[i]) < highest)
                list.RemoveAt(i);
    }

    public static CGameObject? ShortestDistanceFilter(List<CGameObject>? list)
    {
        CGameObject? nearest = null;
        float minDistance = float.MaxValue;
        var rolePosition = ObjectManager.mRole?.Position ?? default;
        foreach (var found in list ?? [])
        {
            float distance = MathUtils.Distance2D2(found.Position.X, found.Position.Z, rolePosition.X, rolePosition.Z);
            if (distance < minDistance)
                (nearest, minDistance) = (found, distance);
        }
        return nearest;
    }

    /// <summary>The best target within a distance; null if there is none.</summary>
    public static CGameObject? FindCanAttackObj(float distance)
    {
        if (FindEnemyList(ObjectManager.mRole) is not { } list)
            return null;
        DistanceFilter(ref list, distance);
        MinimumAngleFilter(ref list, FrontAngle);
        PriorityFilter(ref list);
        var target = ShortestDistanceFilter(list);
        ListPool<CGameObject>.Recycle(list);
        return target;
    }

    public static List<CGameObject> FindEnemyListByDisAndAngle(float dis, float angle)
    {
        var list = FindEnemyList(ObjectManager.mRole) ?? ListPool<CGameObject>.Get();
        DistanceFilter(ref list, dis);
        MinimumAngleFilter(ref list, angle);
        return list;
    }

    /// <summary>Not used.</summary>
    public static List<CGameObject>? FindProjectileLocalTargets(float distance) => null;

    public static int GetPriority(CGameObject obj) => obj switch
    {
        CPlayerObject => 5,
        _ when CNpcObject.bBattleNpc(obj) => 4,
        _ when CNpcObject.bCheckBoss(obj) => 3,
        _ when CNpcObject.bCheckElite(obj) => 2,
        _ => 1,
    };

    private const string FrontierState = "FrontierTransState";

    private static bool CanBeFought(CGameObject obj) => obj.avoidPvp == 0 || (obj.avoidPvp == 1 && CampManager.GetSceneType() != 0);

    private static bool IsInFront(CGameObject role, CGameObject other, float angle)
    {
        var direction = other.Position - role.Position;
        return !other.Dead
            && (direction == Vector3.Zero
                || Vector3.Dot(Vector3.Normalize(direction), role.Forward) > MathF.Cos(angle * Angles.DegreesToRadians));
    }
}
