/*
 * Shows how targets react to a hit and pushes some NPCs back. CalculateDamage and
 * ReportProjectileHits pass the attacker and the targets to PlayObjActionDamage, which pushes
 * first and then calls PlayDamageAction. That method flashes the target, gets a code from
 * ReactionOf, and turns it into an interrupted skill, hit effects, a battle stance and an
 * animation. The push has to happen before SendMsgToServer, which reports the atkRepelDis and
 * mBeReachSpeed that it writes. While bHitRecover is set, a hit with a range only flashes players,
 * battle NPCs, bosses and elites.
 */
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

// The reactions to a hit.
public static partial class SkillProcessControl
{
    private const string CommonHitEffect = "M4100001Hit";
    private const int CommonHitStep = 0;
    private const int PlunderHitStep = 6;
    private const int SceneWithoutPkModeOffer = 613;
    private const double PkModeOfferPauseSeconds = 30;

    /// <summary>While this timer runs, the player isn't asked again to change the fight mode.</summary>
    private const string OfferTimer = "DelayTimeOpenPkModePanel";

    /// <summary>
    /// Hit effects still show for this code, but PlayDamageAction then returns without a stance or
    /// an animation.
    /// </summary>
    private const int NoReaction = -1;
    private const int Knockdown = 2;
    private const int Launch = 3;
    private const int Juggle = 4;

    public static void PlayObjActionDamage(List<CGameObject>? listGo, SkillInfo? skillInfo, SkillRangeInfo? rangeInfo, CGameObject cObj)
    {
        // A null list counts as empty, and NPCs whose miBornState isn't 0 are skipped.
        foreach (var target in listGo ?? [])
            if (target is not CNpcObject { miBornState: not 0 })
                PlayObjActionDamage(cObj, target, rangeInfo);
    }

    /// <summary>Shows the reaction of an object to a hit. It may be pushed back.</summary>
    public static void PlayObjActionDamage(CGameObject cObj, CGameObject? bcObj, SkillRangeInfo? range)
    {
        if (bcObj is not { Dead: false })
            return;
        // Only hits of the player's role push. CanBePushed accepts nothing but a CNpcObject, so
        // the cast can't fail.
        if (range != null && cObj is CRoleObject && CanBePushed(bcObj) && bcObj is { mDynamicUnit: { } unit })
            Push(unit, (CNpcObject)bcObj, cObj, range);
        // The order of the arguments turns round here: PlayDamageAction takes the target first and
        // the attacker second.
        PlayDamageAction(bcObj, cObj, range);
    }

    /// <summary>The position to which an object is pushed, if nothing is in its way.</summary>
    public static Vector3 GetRepelDist(float dist, CGameObject bcObj, CGameObject cObj)
    {
        // With dist 3, an attacker at the origin and a target at (4, 0, 0), the result is (7, 0,
        // 0). A negative dist pulls the target closer. If both stand on the same spot there is no
        // direction to normalize, so the target stays where it is.
        var direction = bcObj.Position - cObj.Position;
        return direction == Vector3.Zero ? bcObj.Position : bcObj.Position + Vector3.Normalize(direction) * dist;
    }

    /// <summary>Shows the effects of a hit.</summary>
    public static void PlayDamageAction(CGameObject? cObj, CGameObject? attackerObj, SkillRangeInfo? rangeInfo)
    {
        if (cObj?.mDynamicUnit is not { } unit)
            return;
        // Comes before the reaction is chosen, so that targets without one still flash.
        Flash(cObj, unit);
        int animation = 0;
        // Without a range there is no code: the target only flashes and takes the battle stance.
        if (rangeInfo != null)
        {
            if (ReactionOf(cObj, attackerObj, rangeInfo) is not { } reaction)
                return;
            if (reaction is { Code: > 0, Interrupts: true })
                cObj.frameEvt.OrNull()?.BreakCurrentSkill();
            int code = reaction.Code;
            if (cObj is CRoleObject role)
            {
                // A skill buff suppresses the role's animation, but the interruption above was
                // already decided from the unchanged code.
                code = Instance.Get<BufferDataView>()!.IsSkillBuff() ? NoReaction : code;
                if (attackerObj is CPlayerObject && CampManager.GetSceneType() == 0)
                    role.StopActions(StopReason.Attack);
                OfferPkMode(role, attackerObj);
            }

            ShowHit(cObj, rangeInfo);
            // Codes 0 to 6 go on. Of these, 0, 1, 5 and 6 have no case of their own in AnimationOf
            // and play AC_DAMAGE.
            if (code is < 0 or > Juggle + 2)
                return;
            animation = AnimationOf(code, cObj);
            // Uses |= so that a light hit doesn't clear the flag that an earlier heavy one has
            // set.
            cObj.bHitRecover |= code is Knockdown or Launch or Juggle;
        }

        if (cObj.runT != RunType.FastRun && !cObj.isOnMount && !cObj.isOnEscort)
            cObj.AnimatorStateChange((int)IdleType.BattleIdle, (int)RunType.BattleRun);
        if (animation != 0)
            cObj.DoAction(animation, 1);
    }

    /// <summary>Whether hits of the player's role can push the object back.</summary>
    private static bool CanBePushed(CGameObject obj) =>
        obj is CNpcObject { miBornState: 0, mNpcInfo.NpcType: (int)CNpcObject.NpcType.NOMAL };

    private static void Push(DynamicUnit unit, CNpcObject target, CGameObject attacker, SkillRangeInfo range)
    {
        unit.Stop();
        // A distance of -6 in 0.5 seconds gives a speed of 12. The sign only matters for the
        // direction, and a time of 0 would divide by zero, hence the default.
        target.mBeReachSpeed = range.time > 0 ? MathF.Abs(range.attackedDistance) / range.time : DefaultPushSpeed;
        unit.MoveToPos(GetRepelDist(range.attackedDistance, target, attacker), target.mBeReachSpeed);

        // Where a wall stops it, others must see it, too.
        target.atkRepelDis = unit.target;

        // Otherwise the server's next order to walk to the old destination would be ignored.
        target.mDestPos = unit.target;
    }

    private static void Flash(CGameObject target, DynamicUnit unit)
    {
        if (target.mFBX.OrNull() is not { } body)
            return;
        // The component is kept on the unit, so later hits don't have to look it up again.
        if (unit.objectFlash == null)
            unit.objectFlash = body.GetOrAddComponent<ObjectFlash>();
        unit.objectFlash.Flash();
    }

    private static void ShowHit(CGameObject target, SkillRangeInfo range)
    {
        if (SequenceControl.isTotlePlaying)
            return;
        bool isPlundered = target is CNpcObject { mNpcInfo: { } row } && row.ID == GameConfigManager.GetStrVal("PlunderNpcID");
        PlayEffectContorl.OnPlayEffect(isPlundered ? PlunderHitStep : CommonHitStep, PlayEffectContorl.GetEffectInfo(CommonHitEffect),
            target, null);
        // Without an effect of its own, the hit shows just the common one.
        if (range.effectId.Length == 0)
            return;
        EffectControl.PlayEffect(range.effectId, target, 1, 1, 0, null);
        PlayEffectContorl.PlaySound(target, range.effectId, true);
    }

    /// <summary>
    /// A convoy NPC isn't thrown into the air. Its case must stay above the plain Launch case,
    /// which would otherwise catch it.
    /// </summary>
    private static int AnimationOf(int code, CGameObject target) => code switch
    {
        Knockdown => ActionName.AC_Down,
        Launch when target is CNpcObject { mNpcInfo.Script: ObjPropDefine.ScriptConvoyNpc } => ActionName.AC_DAMAGE,
        Launch => ActionName.AC_Fly,
        Juggle => ActionName.AC_Float,
        _ => ActionName.AC_DAMAGE,
    };

    /// <summary>The reaction to a hit, and whether it can interrupt the target's skill. Null if the target only flashes.</summary>
    private static (int Code, bool Interrupts)? ReactionOf(CGameObject target, CGameObject? attacker, SkillRangeInfo range) => target switch
    {
        _ when IsLikePlayer(target) => ReactionOfPlayer(target, attacker, range),
        CNpcObject when CNpcObject.bBossNpc(target) || CNpcObject.bCheckElite(target) => target.bHitRecover ? null : (NoReaction, false),
        CNpcObject { bFloat: true } when target.IsPlayingAnimState("Fly") || target.IsPlayingAnimState("Float") => (Juggle, true),
        _ => (range.attackedT, true),
    };

    private static (int, bool)? ReactionOfPlayer(CGameObject target, CGameObject? attacker, SkillRangeInfo range)
    {
        if (target.bHitRecover || (attacker != null && (target as CRoleObject)?.Get<Companions>().mPartner == attacker))
            return null;
        int code = range.attackedT;
        // Unless the range forces its effect, its own code is dropped: a launch (3) becomes 0 for
        // an idle target, which plays AC_DAMAGE, and -1 for a busy one.
        if (!range.bForcePlayEffect)
        {
            (target as CRoleObject)?.BreakCaiJi(isHit: true);
            code = IsBusy(target) ? NoReaction : 0;
        }

        if (attacker == null || !IsLikePlayer(attacker))
            return (code, true);
        // While the guard holds, hits of players don't interrupt.
        if (target.IntOf(ObjPropDefine.PropGaintVal, 0) >= 1)
            return (NoReaction, false);
        // Between players, only a forced code of 1 or more can interrupt a skill.
        return code < 1 ? (code, false) : (range.attackedT, true);
    }

    private static bool IsLikePlayer(CGameObject obj) => obj is CRoleObject or CPlayerObject || CNpcObject.bBattleNpc(obj);

    /// <summary>
    /// NPCs never count as busy, so battle NPCs flinch even in the middle of a skill.
    /// </summary>
    private static bool IsBusy(CGameObject obj) => obj is not CNpcObject
        && (obj.IsPlaySkill || obj.bJumpFly || HangUpManager.Hangup || obj.isOnMount || obj.isOnEscort
            || obj.ap?.IsPlayingAnimTag(ActionName.ANIMTAG_MOVE) == true);

    /// <summary>
    /// Offers to change the fight mode when another player attacks the role in peaceful mode. Enemies can be attacked in any mode.
    /// </summary>
    private static void OfferPkMode(CRoleObject role, CGameObject? attacker)
    {
        if (TimerManager.IsHaveTimer(OfferTimer) || attacker is not CPlayerObject || role is not { Dead: false, pkModel: 0 }
            || role.Get<Duels>().AllowsDuelHits
            || SkillDetermination.CheckIsEnemy(attacker) == (int)MessageDefine.CampRela.NATION_BATTLE_ENEMY
            || CampManager.bChase(role, attacker)
            || CampManager.GetSceneType() != 0 || GameSceneManager.sceneID == SceneWithoutPkModeOffer
            || UIManager.HasPanel<PKModeSelectPanel>())
            return;
        Interruptions.Open<PKModeSelectPanel>(Speech.Must, static panel => panel.SetPkMode(PkT.PT_ATT_CRIME),
            () => role is { Dead: false, pkModel: 0 } && ObjectManager.FindObject(attacker.mstrIdent) != null);
        // The timer has no callback; its existence alone blocks further offers for 30 seconds.
        TimerManager.AddDelayTimer(OfferTimer, PkModeOfferPauseSeconds, null);
    }
}
