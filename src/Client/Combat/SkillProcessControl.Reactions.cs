using System.Numerics;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Partners;
using Orrin.Client.Features.PkModes;
using Orrin.Client.Features.Rivals;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Combat;

// The reactions to a blow.
public static partial class SkillProcessControl
{
    private const string CommonHit = "M4100001Hit";
    private const int CommonStep = 0;
    private const int PlunderStep = 6;
    private const int SceneWithoutOffer = 613;
    private const double OfferPause = 30;

    /// <summary>While this timer runs, the player isn't asked again for his fight mode.</summary>
    private const string OfferTimer = "DelayTimeOpenPkModePanel";

    private const int NoReaction = -1;
    private const int Falls = 2;
    private const int Flies = 3;
    private const int IsJuggled = 4;

    public static void PlayObjActionDamage(List<CGameObject>? listGo, SkillInfo? skillInfo, SkillRangeInfo? rangeInfo, CGameObject cObj)
    {
        foreach (var struck in listGo ?? [])
            if (struck is not CNpcObject { miBornState: not 0 })
                PlayObjActionDamage(cObj, struck, rangeInfo);
    }

    /// <summary>Shows the reaction of an object that was hit. It may be pushed back.</summary>
    public static void PlayObjActionDamage(CGameObject cObj, CGameObject? bcObj, SkillRangeInfo? range)
    {
        if (bcObj is not { Dead: false })
            return;
        if (range != null && cObj is CRoleObject && IsPushed(bcObj) && bcObj is { mDynamicUnit: { } unit })
            Push(unit, (CNpcObject)bcObj, cObj, range);
        PlayDamageAction(bcObj, cObj, range);
    }

    /// <summary>The place to which an object is pushed.</summary>
    public static Vector3 GetRepelDist(float dist, CGameObject bcObj, CGameObject cObj)
    {
        var way = bcObj.Position - cObj.Position;
        return way == Vector3.Zero ? bcObj.Position : bcObj.Position + Vector3.Normalize(way) * dist;
    }

    /// <summary>Shows the effects of a hit.</summary>
    public static void PlayDamageAction(CGameObject? cObj, CGameObject? attackerObj, SkillRangeInfo? rangeInfo)
    {
        if (cObj?.mDynamicUnit is not { } unit)
            return;
        Flash(cObj, unit);
        int animation = 0;
        if (rangeInfo != null)
        {
            if (ReactionOf(cObj, attackerObj, rangeInfo) is not { } reaction)
                return;
            if (reaction is { Code: > 0, BreaksOff: true })
                cObj.frameEvt.OrNull()?.BreakCurrentSkill();
            int code = reaction.Code;
            if (cObj is CRoleObject role)
            {
                code = Instance.Get<BufferDataView>()!.IsSkillBuff() ? NoReaction : code;
                if (attackerObj is CPlayerObject && CampManager.GetSceneType() == 0)
                    role.StopActions(StopReason.Attack);
                OfferToFightBack(role, attackerObj);
            }

            ShowHit(cObj, rangeInfo);
            if (code is < 0 or > IsJuggled + 2)
                return;
            animation = AnimationOf(code, cObj);
            cObj.bHitRecover |= code is Falls or Flies or IsJuggled;
        }

        if (cObj.runT != RunType.FastRun && !cObj.isOnMount && !cObj.isOnEscort)
            cObj.AnimatorStateChange((int)IdleType.BattleIdle, (int)RunType.BattleRun);
        if (animation != 0)
            cObj.DoAction(animation, 1);
    }

    /// <summary>Whether a blow pushes the object back. Only common enemies are pushed, and only once they have fully appeared.</summary>
    private static bool IsPushed(CGameObject obj) => obj is CNpcObject { miBornState: 0, mNpcInfo.NpcType: (int)CNpcObject.NpcType.NOMAL };

    private static void Push(DynamicUnit unit, CNpcObject struck, CGameObject attacker, SkillRangeInfo range)
    {
        unit.Stop();
        struck.mBeReachSpeed = range.time > 0 ? MathF.Abs(range.attackedDistance) / range.time : PushSpeed;
        struck.atkRepelDis = GetRepelDist(range.attackedDistance, struck, attacker);
        unit.MoveToPos(struck.atkRepelDis, struck.mBeReachSpeed);
    }

    private static void Flash(CGameObject struck, DynamicUnit unit)
    {
        if (struck.mFBX.OrNull() is not { } body)
            return;
        if (unit.objectFlash == null)
            unit.objectFlash = body.GetOrAddComponent<ObjectFlash>();
        unit.objectFlash.Flash();
    }

    private static void ShowHit(CGameObject struck, SkillRangeInfo range)
    {
        if (SequenceControl.isTotlePlaying)
            return;
        bool isPlundered = struck is CNpcObject { mNpcInfo: { } row } && row.ID == GameConfigManager.GetStrVal("PlunderNpcID");
        PlayEffectContorl.OnPlayEffect(isPlundered ? PlunderStep : CommonStep, PlayEffectContorl.GetEffectInfo(CommonHit), struck, null);
        if (range.effectId.Length == 0)
            return;
        EffectControl.PlayEffect(range.effectId, struck, 1, 1, 0, null);
        PlayEffectContorl.PlaySound(struck, range.effectId, true);
    }

    private static int AnimationOf(int code, CGameObject struck) => code switch
    {
        Falls => ActionName.AC_Down,
        Flies when struck is CNpcObject { mNpcInfo.Script: ObjPropDefine.ScriptConvoyNpc } => ActionName.AC_DAMAGE,
        Flies => ActionName.AC_Fly,
        IsJuggled => ActionName.AC_Float,
        _ => ActionName.AC_DAMAGE,
    };

    /// <summary>The reaction to a blow, and whether it interrupts the skill of the one who was hit. Null for no reaction.</summary>
    private static (int Code, bool BreaksOff)? ReactionOf(CGameObject struck, CGameObject? attacker, SkillRangeInfo range) => struck switch
    {
        _ when IsLikePlayer(struck) => ReactionOfPlayer(struck, attacker, range),
        CNpcObject when CNpcObject.bBossNpc(struck) || CNpcObject.bCheckElite(struck) => struck.bHitRecover ? null : (NoReaction, false),
        CNpcObject { bFloat: true } when struck.IsPlayingAnimState("Fly") || struck.IsPlayingAnimState("Float") => (IsJuggled, true),
        _ => (range.attackedT, true),
    };

    private static (int, bool)? ReactionOfPlayer(CGameObject struck, CGameObject? attacker, SkillRangeInfo range)
    {
        if (struck.bHitRecover || (attacker != null && (struck as CRoleObject)?.Get<Companions>().mPartner == attacker))
            return null;
        int code = range.attackedT;
        if (!range.bForcePlayEffect)
        {
            (struck as CRoleObject)?.BreakCaiJi(isStruck: true);
            code = IsBusy(struck) ? NoReaction : 0;
        }

        if (attacker == null || !IsLikePlayer(attacker))
            return (code, true);
        // While the guard still holds, blows don't interrupt.
        if (struck.IntOf(ObjPropDefine.PropGaintVal, 0) >= 1)
            return (NoReaction, false);
        return code < 1 ? (code, false) : (range.attackedT, true);
    }

    private static bool IsLikePlayer(CGameObject obj) => obj is CRoleObject or CPlayerObject || CNpcObject.bBattleNpc(obj);

    private static bool IsBusy(CGameObject obj) => obj is not CNpcObject
        && (obj.IsPlaySkill || obj.bJumpFly || HangUpManager.Hangup || obj.isOnMount || obj.isOnEscort
            || obj.ap?.IsPlayingAnimTag(ActionName.ANIMTAG_MOVE) == true);

    /// <summary>
    /// If another player attacks a peaceful one, offers him to change his fight mode. Against enemies he can defend himself anyway.
    /// </summary>
    private static void OfferToFightBack(CRoleObject role, CGameObject? attacker)
    {
        if (TimerManager.IsHaveTimer(OfferTimer) || attacker is not CPlayerObject || role is not { Dead: false, pkModel: 0 }
            || role.Get<Duels>().AllowsDuelHits
            || SkillDetermination.CheckIsEnemy(attacker) == (int)MessageDefine.CampRela.NATION_BATTLE_ENEMY
            || CampManager.bChase(role, attacker)
            || CampManager.GetSceneType() != 0 || GameSceneManager.sceneID == SceneWithoutOffer || UIManager.HasPanel<PKModeSelectPanel>())
            return;
        Interruptions.Open<PKModeSelectPanel>(Speech.Must, static choice => choice.SetPkMode(PkT.PT_ATT_CRIME),
            () => role is { Dead: false, pkModel: 0 } && ObjectManager.FindObject(attacker.mstrIdent) != null);
        TimerManager.AddDelayTimer(OfferTimer, OfferPause, null);
    }
}
