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
    private const string PlungingDigits = "02";
    private const int PlungingDigitsIndex = 3;

    /// <summary>If an elite or boss is nearer than this, most attacks don't move the role forward.</summary>
    private const float MinStepDistance = 2;

    /// <summary>Acts as if the key for basic attacks was held: continues the combo or, in a leap, starts a plunging attack.</summary>
    public static void PressSkill(string strSkillID)
    {
        // A role that was knocked down or thrown up can't attack yet.
        if (ObjectManager.mRole is not { Dead: false, bHitRecover: false, mDynamicUnit: { } unit } role)
            return;
        if (unit.yMoveControl?.CheckQingGonging() != true)
            role.frameEvt.OrNull()?.ClickNormalAtk(Now);
        else if (unit.yMoveControl.CanAttackDown() && GetbPublicCD() <= 0 && GetSkillInfo(PlungingSkillOf(strSkillID)) is { } plungingSkill)
            CastSkill(plungingSkill, null);
    }

    /// <inheritdoc cref="CastSkill(string, SkillInfo)"/>
    public static void CastSkill(string skillID) => CastSkill(skillID, null);

    /// <summary>Casts a skill if the role can do that now.</summary>
    /// <param name="info">Given when the player has pressed a skill's key. Then only dodging works while the role can't use skills.</param>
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
            MissingSkill.Log(strSkillName, "has no row");
            return;
        }

        if (role.miSilent == 1 && !info.canUseSkillInSilent)
            return;
        if (strSkillName == CRoleObject.HP_SKILL_ID)
            DrinkPotion(role);
        else if (role.mDynamicUnit?.yMoveControl is { } leaps && leaps.CheckQingGonging())
            CastPlungingAttack(role, strSkillName);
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
        var targetPosition = target?.Position ?? role.Position;
        if (target != null)
            TurnTo(role, targetPosition);
        role.SetAttackMove(!isRooted && (target == null || CanStepForward(role, info, target)));
        role.CaseSkill();

        bool isFollowUp = false;
        var destination = info.SprintDis > 0 ? PrepareDash(role, ref info, isRooted, cg, out isFollowUp) : role.Position;
        role.IsPlaySkill = true;
        PlaySkill(info, role, target, destination);
        mLastSkillInfo = info;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL,
            info.ID, destination.X, destination.Y, destination.Z, targetPosition.X, targetPosition.Z,
            ObjectID.FromString(target?.mstrIdent), isFollowUp ? 1 : 0);
        role.Get<Skills>().battleFlag = -1;
        return true;
    }

    /// <summary>Casts a skill in auto combat. False if that isn't possible now.</summary>
    public static bool HangUpCastSkill(string strSkillName, CGameObject? target) =>
        target != null && GetbPublicCD() <= 0 && GetSkillCD(strSkillName) <= 0
        && GetSkillInfo(strSkillName) is { } skill && CastSkill(skill, target);

    /// <summary>Plays a skill of any caster.</summary>
    public static void PlaySkill(string strSkillName, CGameObject cObj, CGameObject? target, Vector3 dest)
    {
        if (GetSkillInfo(strSkillName) is { } skill)
            PlaySkill(skill, cObj, target, dest);
        else
            MissingSkill.Log(strSkillName, "has no row");
    }

    public static void PlaySkill(SkillInfo? info, CGameObject? cObj, CGameObject? target, Vector3 dest)
    {
        if (info == null || cObj == null)
            return;
        string effect = info.Effect;
        cObj.IsPlaySkill = true;
        if (cObj is not CRoleObject && target != null)
            cObj.mDynamicUnit?.LookAt(target.Position);
        if (cObj is CRoleObject && info.Type == SkillT.Skill)
        {
            float publicCooldown = PlayEffectContorl.GetEffectPublicCD(effect);
            Keys.FreezePublicCDKey(publicCooldown, info.ID);
            s_publicCooldownEnd = Now + publicCooldown;
        }

        if (info.Type == SkillT.Dodge && cObj.bHitRecover && int.TryParse(effect, out int effectNumber))
            effect = $"{effectNumber + 1}";
        PlayEffectContorl.PlayEffect(effect, cObj, target, dest, info);
    }

    /// <summary>
    /// Finds the end of a dash, at a distance from its goal. True if an obstacle stops it, or if the role is that near already.
    /// </summary>
    public static bool GetDisplacePoint3(CRoleObject? mRole, Vector3 pos, float dis, out Vector3 point)
    {
        point = mRole?.Position ?? default;
        if (mRole?.mDynamicUnit is not { } unit)
            return false;
        float distance = MathUtils.Distance2D(point, pos) - dis;
        if (distance <= 0)
            return true;
        point = unit.TryMove(point + Vector3.Normalize(pos - point) * distance, out bool isBlocked, out _, doneAvoid: true,
            isAttacked: false);
        return isBlocked;
    }

    /// <summary>The id of the plunging attack that belongs to a skill. It has 02 after the first three digits.</summary>
    internal static string PlungingSkillOf(string skill) => skill.Length >= PlungingDigitsIndex + PlungingDigits.Length
        ? string.Concat(skill.AsSpan(0, PlungingDigitsIndex), PlungingDigits, skill.AsSpan(PlungingDigitsIndex + PlungingDigits.Length))
        : skill;

    /// <summary>The number of potions in the bag; unlimited if the settings name no potion.</summary>
    public static int RemainingPotions => GameConfigManager.GetStrVal("PotionItem") is { Length: > 0 } potion
        ? Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(potion)
        : int.MaxValue;

    private static void DrinkPotion(CRoleObject role)
    {
        if (RemainingPotions == 0)
        {
            SystemText.ShowNoneSystemText(TextManager.GetUIString("Potion_None"), isSystem: true);
            return;
        }

        if (role.mHp >= role.mMaxHP)
            return;
        const int DrinkSound = 151;
        SoundControl.PlayUIAudio(DrinkSound);
        var position = role.Position;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL,
            CRoleObject.HP_SKILL_ID, position.X, position.Y, position.Z, position.X, position.Z,
            ObjectID.FromString(role.mstrIdent), 0, -1);
    }

    private static void CastPlungingAttack(CRoleObject role, string skill)
    {
        if (role.mDynamicUnit?.yMoveControl?.CanAttackDown() != true)
            return;
        if (skill.Contains("Mark"))
            skill = role.currentData?.skillList.FirstOrDefault() ?? skill;
        if (GetSkillInfo(PlungingSkillOf(skill)) is { } plungingSkill)
            CastSkill(plungingSkill, null);
    }

    private static void TurnTo(CRoleObject role, Vector3 targetPosition)
    {
        if (role.mDynamicUnit is not { } unit)
            return;
        unit.LookAt(targetPosition);
        if (unit.ins != null)
            unit.ins.Rotation = unit.rotation;
    }

    private static bool CanStepForward(CRoleObject role, SkillInfo info, CGameObject target) =>
        info.AttackMove || !(CNpcObject.bCheckElite(target) || CNpcObject.bCheckBoss(target))
        || !MathUtils.Distance2DLessEqual(role.Position, target.Position, MinStepDistance);

    /// <summary>Sets the end of the role's dash. If it dashes to a target, another skill may replace this one.</summary>
    private static Vector3 PrepareDash(CRoleObject role, ref SkillInfo info, bool isRooted, CGameObject? target, out bool isFollowUp)
    {
        isFollowUp = false;
        var dashEnd = role.telporationPos = role.Position;
        if (isRooted)
            return dashEnd;
        if (target == null)
        {
            role.telporationPos = dashEnd + role.Forward * info.SprintDis;
            return dashEnd;
        }

        if (MathUtils.Distance2DLessEqual(dashEnd, target.Position, info.AtkDistance))
            return dashEnd;
        GetDisplacePoint3(role, target.Position, info.SprintSpacing, out dashEnd);
        role.telporationPos = dashEnd;
        if (info.AddEffect.Length > 0 && GetSkillCD(info.AddEffect) <= 0 && GetSkillInfo(info.AddEffect) is { } next)
        {
            (info, isFollowUp) = (next, true);
            if (HangUpManager.Hangup)
            {
                HangUpManager.Skill!.Reset(false);
                HangUpManager.Machine!.target.skillID = next.ID;
            }
        }

        return dashEnd;
    }
}
