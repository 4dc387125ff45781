using System.Numerics;
using Orrin.Client.Messages;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;

namespace Orrin.Client.Combat;

/// <summary>
/// Finds the targets of the role's blows and reports them to the server, which decides about the damage. SkillProcessControl.Reactions.cs
/// shows how the targets react.
/// </summary>
public static partial class SkillProcessControl
{
    private const string HitSound = "4100015";

    /// <summary>Objects that are this many metres higher or lower aren't hit.</summary>
    private const float Reach = 3.5f;

    /// <summary>The speed at which objects are pushed back, if the blow has none of its own.</summary>
    private const float PushSpeed = 15;

    /// <summary>The targets of the last blow. The list is used again for the next one.</summary>
    private static readonly List<CGameObject> s_targetList = [];

    /// <summary>The server's number of the role's current cast.</summary>
    public static long mUid { get; set; }

    /// <summary>Called when a blow of the role lands.</summary>
    public static void OnSkillHit(
        CGameObject cobj, CGameObject? targetObj, SkillInfo? skillInfo, int hitIndex, Vector3 destPos,
        PlayEffectInfo info, int playEffectInfoIndex)
    {
        if (info.Effects.ElementAtOrDefault(playEffectInfoIndex)?.skillRange is { } range)
            CalculateDamage(range, hitIndex, cobj, targetObj, destPos, skillInfo);
    }

    /// <summary>Called when a blow by a companion or mark lands.</summary>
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
            ? OnlyTarget(targetObj, skillInfo)
            : GetSkillTarget(sRangeInfo, casterPos, cobj.Forward, skillInfo, cobj);
        PlayObjActionDamage(hit, skillInfo, sRangeInfo, cobj);
        if (cobj != ObjectManager.mRole || skillInfo == null)
            return;
        SendMsgToServer(skillInfo.ID, mUid, index, hit);
        if (hit.Count == 0)
            return;
        PlayEffectContorl.PlaySound(cobj, HitSound, true);
        Impact.Of(cobj, hit, skillInfo);
    }

    /// <summary>Reports the targets that a projectile has hit.</summary>
    internal static void ReportProjectile(CGameObject role, List<CGameObject> hit, SkillInfo? skill, SkillRangeInfo range)
    {
        PlayObjActionDamage(hit, skill, range, role);
        SkillProjectile.hitIndex++;
        if (skill == null)
            return;
        SendMsgToServer(skill.ID, mUid, SkillProjectile.hitIndex, hit);
        PlayEffectContorl.PlaySound(role, HitSound, true);
        Impact.Of(null, hit, skill);
    }

    /// <summary>Whoever is within the range, at most as many as the skill can hit. Whom the player aims at is never one too many.</summary>
    public static List<CGameObject> GetSkillTarget(
        SkillRangeInfo? sRange, Vector3 casterPos, Vector3 casterForward, SkillInfo? skillInfo, CGameObject cObj)
    {
        s_targetList.Clear();
        if (sRange == null || SkillDetermination.FindEnemyList(cObj) is not { } enemies)
            return s_targetList;
        foreach (var enemy in enemies)
            if (IsWithin(sRange, casterPos, casterForward, cObj, enemy))
                s_targetList.Insert(enemy == SkillControl.CurrentLock ? 0 : s_targetList.Count, enemy);
        Resources.ListPool<CGameObject>.Recycle(enemies);
        if (skillInfo != null && s_targetList.Count > skillInfo.iHitCount)
            s_targetList.RemoveRange(skillInfo.iHitCount, s_targetList.Count - skillInfo.iHitCount);
        return s_targetList;
    }

    /// <summary>Reports the targets to the server, with the places to which some were pushed.</summary>
    /// <param name="hitNum">The number of the blow within the cast, from 0.</param>
    public static void SendMsgToServer(string skillID, long uid, int hitNum, List<CGameObject> listGo)
    {
        var (struck, pushed) = (ValueList.Get(), ValueList.Get());
        int moved = 0;
        foreach (var one in listGo)
        {
            var ident = ObjectID.FromString(one.mstrIdent);
            if (one is not CNpcObject common || !IsPushed(one))
            {
                struck.AddObject(ident);
                continue;
            }

            moved++;
            pushed.AddObject(ident);
            pushed.AddFloat(common.atkRepelDis.X);
            pushed.AddFloat(common.atkRepelDis.Z);
            pushed.AddFloat(common.mBeReachSpeed);
        }

        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT,
            skillID, uid, hitNum + 1, struck.GetCount(), struck, moved, pushed);
        struck.Release();
        pushed.Release();
    }

    private static List<CGameObject> OnlyTarget(CGameObject? target, SkillInfo? skill)
    {
        s_targetList.Clear();
        if (target is { Dead: false } && skill is not { iHitCount: 0 })
            s_targetList.Add(target);
        return s_targetList;
    }

    private static bool IsWithin(SkillRangeInfo range, Vector3 place, Vector3 forward, CGameObject caster, CGameObject enemy)
    {
        var at = enemy.Position;
        if (range.strHitRangeType == HitRangT.ForCircleRadius)
            return MathUtils.Distance2DLessEqual(at, place, range.iHitRangePosCylinder + (enemy.mDynamicUnit?.WallRadius ?? 0));
        if (enemy.mDynamicUnit is not { } unit || MathF.Abs(at.Y - caster.Position.Y) >= Reach)
            return false;
        if (range.strHitRangeType == HitRangT.ForCircular)
        {
            var ring = range.HitRangeCylinder;
            return ShapeCollision.CheckCricleInSector(place, place + forward * ring.fDistance, forward, at, unit.collisionSize, ring);
        }

        var box = range.HitRangeRectangular;
        var middle = caster.Position + forward * box.fDistance;
        var along = new Vector2(forward.X, forward.Z);
        return ShapeCollision.CheckCricleInRectangle(
            new(new(at.X, at.Z), unit.collisionSize),
            new(new Vector2(middle.X, middle.Z), along == Vector2.Zero ? along : Vector2.Normalize(along), box.iWidth, box.iHeight));
    }
}
