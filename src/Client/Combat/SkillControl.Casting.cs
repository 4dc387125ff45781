using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;

namespace Orrin.Client.Combat;

public static partial class SkillControl
{
    private const string FromLeap = "02";
    private const int FormAt = 3;

    /// <summary>If a strong enemy is nearer than this, blows that can't pass through him don't move the role forward.</summary>
    private const float TooNear = 2;

    /// <summary>Uses a skill as if the player held its key. This may be the next stroke of a chain, or the attack from the air.</summary>
    public static void PressSkill(string strSkillID)
    {
        // A role that lies on the ground can't attack.
        if (ObjectManager.mRole is not { Dead: false, bHitRecover: false, mDynamicUnit: { } unit } role)
            return;
        if (unit.yMoveControl?.CheckQingGonging() != true)
            role.frameEvt.OrNull()?.ClickNormalAtk(Now);
        else if (unit.yMoveControl.CanAttackDown() && GetbPublicCD() <= 0 && GetSkillInfo(OutOfLeap(strSkillID)) is { } strike)
            CastSkill(strike, null);
    }

    /// <inheritdoc cref="CastSkill(string, SkillInfo)"/>
    public static void CastSkill(string skillID) => CastSkill(skillID, null);

    /// <summary>Casts a skill if the role can do that now.</summary>
    /// <param name="info">Given when the player has pressed a key. Then only dodging works while the role can't use skills.</param>
    public static void CastSkill(string strSkillName, SkillInfo? info)
    {
        if (ObjectManager.mRole is not { Dead: false, mDynamicUnit: not null } role
            || (!role.CanUseSkill && info is { Type: not SkillT.Dodge }))
            return;
        if (role.mDynamicUnit?.underwater == true)
        {
            SystemText.ShowMsgTips(TextManager.GetUIString("CantSkillUnderWater"), PromptType.Style.FAILED);
            return;
        }

        info ??= GetSkillInfo(strSkillName);
        if (info == null)
        {
            MissingSkill.Tell(strSkillName, "has no row");
            return;
        }

        if (role.miSilent == 1 && !info.canUseSkillInSilent)
            return;
        if (strSkillName == CRoleObject.HP_SKILL_ID)
            Drink(role);
        else if (role.mDynamicUnit?.yMoveControl is { } leaps && leaps.CheckQingGonging())
            StrikeDown(role, strSkillName);
        else if (role.CanAttack)
            CastSkill(info, CheckAtkobj(info));
    }

    /// <summary>Turns to the target, plays the skill and reports it to the server.</summary>
    public static bool CastSkill(SkillInfo info, CGameObject? cg)
    {
        if (ObjectManager.mRole is not { } role)
            return false;
        role.StopMove();
        bool isRooted = role.mDataObject?.QueryPropFloat(ObjPropDefine.PropMoveSpeed, out float speed) == true && speed <= 0;
        var target = isRooted || cg == null ? null : FindLockTarget(role, cg, false);
        var aim = target?.Position ?? role.Position;
        if (target != null)
            Face(role, aim);
        role.SetAttackMove(!isRooted && (target == null || MayStepForward(role, info, target)));
        role.CaseSkill();

        bool isFollowUp = false;
        var destination = info.SprintDis > 0 ? SprintTo(role, ref info, isRooted, cg, out isFollowUp) : role.Position;
        role.IsPlaySkill = true;
        PlaySkill(info, role, target, destination);
        mLastSkillInfo = info;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL,
            info.ID, destination.X, destination.Y, destination.Z, aim.X, aim.Z, ObjectID.FromString(target?.mstrIdent), isFollowUp ? 1 : 0);
        role.Get<Skills>().battleFlag = -1;
        return true;
    }

    /// <summary>Casts a skill in an automatic fight. False if it isn't ready.</summary>
    public static bool HangUpCastSkill(string strSkillName, CGameObject? target) =>
        target != null && GetbPublicCD() <= 0 && GetSkillCD(strSkillName) <= 0
        && GetSkillInfo(strSkillName) is { } skill && CastSkill(skill, target);

    /// <summary>Plays a skill of any caster.</summary>
    public static void PlaySkill(string strSkillName, CGameObject cObj, CGameObject? target, Vector3 dest)
    {
        if (GetSkillInfo(strSkillName) is { } skill)
            PlaySkill(skill, cObj, target, dest);
        else
            MissingSkill.Tell(strSkillName, "has no row");
    }

    public static void PlaySkill(SkillInfo? info, CGameObject? cObj, CGameObject? target, Vector3 dest)
    {
        if (info == null || cObj == null)
            return;
        string shown = info.Effect;
        cObj.IsPlaySkill = true;
        if (cObj is not CRoleObject && target != null)
            cObj.mDynamicUnit?.LookAt(target.Position);
        if (cObj is CRoleObject && info.Type == SkillT.Skill)
        {
            float rest = PlayEffectContorl.GetEffectPublicCD(shown);
            Keys.FreezePublicCDKey(rest, info.ID);
            s_publicCD = Now + rest;
        }

        if (info.Type == SkillT.Dodge && cObj.bHitRecover && int.TryParse(shown, out int number))
            shown = $"{number + 1}";
        PlayEffectContorl.PlayEffect(shown, cObj, target, dest, info);
    }

    /// <summary>Finds where a dash ends, this far from its goal. True if something stops it, or if it is that near already.</summary>
    public static bool GetDisplacePoint3(CRoleObject? mRole, Vector3 pos, float dis, out Vector3 point)
    {
        point = mRole?.Position ?? default;
        if (mRole?.mDynamicUnit is not { } unit)
            return false;
        float way = MathUtils.Distance2D(point, pos) - dis;
        if (way <= 0)
            return true;
        point = unit.TryMove(point + Vector3.Normalize(pos - point) * way, out bool isBlocked, out _, doneAvoid: true, isAttacked: false);
        return isBlocked;
    }

    /// <summary>The id of the skill's form that is used in the air. It has 02 after the first three digits.</summary>
    internal static string OutOfLeap(string skill) => skill.Length >= FormAt + FromLeap.Length
        ? string.Concat(skill.AsSpan(0, FormAt), FromLeap, skill.AsSpan(FormAt + FromLeap.Length))
        : skill;

    /// <summary>The number of potions left; if there are none, the key has no effect.</summary>
    public static int PotionsLeft => GameConfigManager.GetStrVal("PotionItem") is { Length: > 0 } potion
        ? Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(potion)
        : int.MaxValue;

    private static void Drink(CRoleObject role)
    {
        if (PotionsLeft == 0)
        {
            SystemText.ShowNoneSystemText(TextManager.GetUIString("Potion_None"), isSystem: true);
            return;
        }

        if (role.mHp >= role.mMaxHP)
            return;
        const int Drinks = 151;
        SoundControl.PlayUIAudio(Drinks);
        var place = role.Position;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL,
            CRoleObject.HP_SKILL_ID, place.X, place.Y, place.Z, place.X, place.Z, ObjectID.FromString(role.mstrIdent), 0, -1);
    }

    private static void StrikeDown(CRoleObject role, string skill)
    {
        if (role.mDynamicUnit?.yMoveControl?.CanAttackDown() != true)
            return;
        if (skill.Contains("Mark"))
            skill = role.currentData?.skillList.FirstOrDefault() ?? skill;
        if (GetSkillInfo(OutOfLeap(skill)) is { } strike)
            CastSkill(strike, null);
    }

    private static void Face(CRoleObject role, Vector3 aim)
    {
        if (role.mDynamicUnit is not { } unit)
            return;
        unit.LookAt(aim);
        if (unit.ins != null)
            unit.ins.Rotation = unit.rotation;
    }

    private static bool MayStepForward(CRoleObject role, SkillInfo info, CGameObject target) =>
        info.AttackMove || !(CNpcObject.bCheckElite(target) || CNpcObject.bCheckBoss(target))
        || !MathUtils.Distance2DLessEqual(role.Position, target.Position, TooNear);

    /// <summary>Finds the place at which the role's dash ends. If it dashes to a target, another skill may replace this one.</summary>
    private static Vector3 SprintTo(CRoleObject role, ref SkillInfo info, bool isRooted, CGameObject? target, out bool isFollowUp)
    {
        isFollowUp = false;
        var place = role.telporationPos = role.Position;
        if (isRooted)
            return place;
        if (target == null)
        {
            role.telporationPos = place + role.Forward * info.SprintDis;
            return place;
        }

        if (MathUtils.Distance2DLessEqual(place, target.Position, info.AtkDistance))
            return place;
        GetDisplacePoint3(role, target.Position, info.SprintSpacing, out place);
        role.telporationPos = place;
        if (info.AddEffect.Length > 0 && GetSkillCD(info.AddEffect) <= 0 && GetSkillInfo(info.AddEffect) is { } next)
        {
            (info, isFollowUp) = (next, true);
            if (HangUpManager.Hangup)
            {
                HangUpManager.Skill!.Reset(false);
                HangUpManager.Machine!.target.skillID = next.ID;
            }
        }

        return place;
    }
}
