using System.Numerics;
using Orrin.Client.Messages;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;

namespace Orrin.Client.Combat;

/// <summary>
/// Finds the targets of the role's hits and reports them to the server, which decides about the damage. SkillProcessControl.Reactions.cs
/// shows how the targets react.
/// </summary>
public static partial class SkillProcessControl
{
    private const string HitSound = "4100015";

    /// <summary>A hit in a sector or rectangle misses objects that are this many metres higher or lower.</summary>
    private const float MaxHeightDifference = 3.5f;

    /// <summary>In metres per second, for hits that have no speed of their own.</summary>
    private const float DefaultPushSpeed = 15;

    /// <summary>The targets of the last hit. The list is used again for the next one.</summary>
    private static readonly List<CGameObject> s_targets = [];

    /// <summary>The last number that the server has given to a cast of the role.</summary>
    public static long mUid { get; set; }

    /// <summary>Called when a skill of the role or of a ram hits.</summary>
    public static void OnSkillHit(
        CGameObject cobj, CGameObject? targetObj, SkillInfo? skillInfo, int hitIndex, Vector3 destPos,
        PlayEffectInfo info, int playEffectInfoIndex)
    {
        if (info.Effects.ElementAtOrDefault(playEffectInfoIndex)?.skillRange is { } range)
            CalculateDamage(range, hitIndex, cobj, targetObj, destPos, skillInfo);
    }

    /// <summary>Called when a partner's skill hits.</summary>
    public static void OnSkillHit(
        CGameObject cobj, CGameObject? targetObj, int index, int hitIndex, PlayEffectInfo? effectInfo, Vector3 destPos)
    {
        if (effectInfo?.Effects.ElementAtOrDefault(index) is not { } step)
            return;
        var skill = SkillControl.GetSkillInfo(effectInfo.skillId);
        if (skill == null)
            LogSystem.LogErrorFormat("Error:Not Found Skill Asset .skillId:{0}", effectInfo.skillId);
        if (step.skillRange is { } range)
            CalculateDamage(range, hitIndex, cobj, targetObj, destPos, skill);
    }

    public static void CalculateDamage(
        SkillRangeInfo sRangeInfo, int index, CGameObject cobj, CGameObject? targetObj, Vector3 casterPos, SkillInfo? skillInfo)
    {
        if (cobj is CNpcObject && targetObj != null)
        {
            PlayObjActionDamage(cobj, targetObj, sRangeInfo);
            return;
        }

        var hit = sRangeInfo.strHitRangeType == HitRangT.ForSingleTarget
            ? SingleTarget(targetObj, skillInfo)
            : GetSkillTarget(sRangeInfo, casterPos, cobj.Forward, skillInfo, cobj);
        PlayObjActionDamage(hit, skillInfo, sRangeInfo, cobj);
        if (cobj != ObjectManager.mRole || skillInfo == null)
            return;
        SendMsgToServer(skillInfo.ID, mUid, index, hit);
        if (hit.Count == 0)
            return;
        PlayEffectContorl.PlaySound(cobj, HitSound, true);
        Impact.ShowHit(cobj, hit, skillInfo);
    }

    /// <summary>Reports the targets that a projectile has hit.</summary>
    internal static void ReportProjectileHits(CGameObject role, List<CGameObject> hit, SkillInfo? skill, SkillRangeInfo range)
    {
        PlayObjActionDamage(hit, skill, range, role);
        SkillProjectile.hitIndex++;
        if (skill == null)
            return;
        SendMsgToServer(skill.ID, mUid, SkillProjectile.hitIndex, hit);
        PlayEffectContorl.PlaySound(role, HitSound, true);
        Impact.ShowHit(null, hit, skill);
    }

    /// <summary>
    /// The enemies within the range: the first ones, up to as many as the skill can hit. If the player's current target is in the range
    /// but not among these, it replaces the last one.
    /// </summary>
    public static List<CGameObject> GetSkillTarget(
        SkillRangeInfo? sRange, Vector3 casterPos, Vector3 casterForward, SkillInfo? skillInfo, CGameObject cObj)
    {
        s_targets.Clear();
        if (sRange == null || SkillDetermination.FindEnemyList(cObj) is not { } enemies)
            return s_targets;
        foreach (var enemy in enemies)
            if (IsInRange(sRange, casterPos, casterForward, cObj, enemy))
                s_targets.Add(enemy);
        Resources.ListPool<CGameObject>.Recycle(enemies);
        if (skillInfo is not { iHitCount: var max } || s_targets.Count <= max)
            return s_targets;
        if (max > 0 && SkillControl.CurrentLock is { } target && s_targets.IndexOf(target) >= max)
            s_targets[max - 1] = target;
        s_targets.RemoveRange(max, s_targets.Count - max);
        return s_targets;
    }

    /// <summary>Reports the targets to the server, with the positions to which some are pushed.</summary>
    /// <param name="hitNum">The index of the hit within the cast, from 0.</param>
    public static void SendMsgToServer(string skillID, long uid, int hitNum, List<CGameObject> listGo)
    {
        var (hit, pushed) = (ValueList.Get(), ValueList.Get());
        int pushedCount = 0;
        foreach (var target in listGo)
        {
            var ident = ObjectID.FromString(target.mstrIdent);
            if (target is not CNpcObject monster || !CanBePushed(target))
            {
                hit.AddObject(ident);
                continue;
            }

            pushedCount++;
            pushed.AddObject(ident);
            pushed.AddFloat(monster.atkRepelDis.X);
            pushed.AddFloat(monster.atkRepelDis.Z);
            pushed.AddFloat(monster.mBeReachSpeed);
        }

        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT,
            skillID, uid, hitNum + 1, hit.GetCount(), hit, pushedCount, pushed);
        hit.Release();
        pushed.Release();
    }

    private static List<CGameObject> SingleTarget(CGameObject? target, SkillInfo? skill)
    {
        s_targets.Clear();
        if (target is { Dead: false } && skill is not { iHitCount: 0 })
            s_targets.Add(target);
        return s_targets;
    }

    private static bool IsInRange(SkillRangeInfo range, Vector3 position, Vector3 forward, CGameObject caster, CGameObject enemy)
    {
        var enemyPosition = enemy.Position;
        if (range.strHitRangeType == HitRangT.ForCircleRadius)
            return MathUtils.Distance2DLessEqual(enemyPosition, position,
                range.iHitRangePosCylinder + (enemy.mDynamicUnit?.WallRadius ?? 0));
        if (enemy.mDynamicUnit is not { } unit || MathF.Abs(enemyPosition.Y - caster.Position.Y) >= MaxHeightDifference)
            return false;
        if (range.strHitRangeType == HitRangT.ForCircular)
        {
            var ring = range.HitRangeCylinder;
            return ShapeCollision.CheckCricleInSector(position, position + forward * ring.fDistance, forward, enemyPosition,
                unit.collisionSize, ring);
        }

        var box = range.HitRangeRectangular;
        var center = caster.Position + forward * box.fDistance;
        var direction = new Vector2(forward.X, forward.Z);
        return ShapeCollision.CheckCricleInRectangle(
            new(new(enemyPosition.X, enemyPosition.Z), unit.collisionSize),
            new(new Vector2(center.X, center.Z), direction == Vector2.Zero ? direction : Vector2.Normalize(direction), box.iWidth,
                box.iHeight));
    }
}
