/*
 * Turns the server's skill messages into animations and hit results. A begin message stores the
 * cast under its number and, unless the caster is the player's role, turns the caster and plays
 * the skill. A later effect message gives that number again, from which healing gets its healer,
 * while damage and misses name their attacker themselves. Damage is divided into hits: those that
 * the attacker's animation hasn't reached yet are handed to its frame events, and the others go on
 * to PlayEffect. The values are read in sequence, so reads can't be reordered or skipped.
 */
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine.EHIT_TYPE;
using static Orrin.Data.Protocol.MessageDefine.ESkillStageEffectType;

namespace Orrin.Client.Messages;

// The server's messages about skills: the start of a cast, and the results of its hits.
public static partial class MessageHandler
{
    /// <summary>The number of casts that are remembered.</summary>
    private const int MaxCasts = 4096;

    /// <summary>No skill has more hits. Limits how many numbers and effects one message can cause.</summary>
    private const short MaxHits = 32;

    private const float MinDistanceToTurnToTarget = 0.1f;
    private const float MinDistanceToTurnToPosition = 0.3f;

    /// <summary>The numbers of the remembered casts, oldest first.</summary>
    private static readonly Queue<long> s_castOrder = [];

    public static void HandingSkillMessage(int id, ValueList args, object? context)
    {
        // An error in one message is logged here and doesn't reach the caller. Other stages than
        // these two are ignored.
        try
        {
            switch ((MessageDefine.ESkillStageType)args.GetInt32(0))
            {
                case MessageDefine.ESkillStageType.SKILL_STAGE_TYPE_BEGIN:
                    // Starts at 1 because the stage at 0 has been read already.
                    StageBeginHandle(new MessageValues(args, start: 1));
                    break;
                case MessageDefine.ESkillStageType.SKILL_STAGE_TYPE_EFFECT:
                    StageEffectHandle(new MessageValues(args, start: 1));
                    break;
            }
        }
        catch (Exception error)
        {
            LogSystem.LogError("HandingSkillMessage:", error);
        }
    }

    /// <summary>False if this cast is known already.</summary>
    public static bool AddCastSkillInfo(CastSkillInfo cInfo)
    {
        // A known number isn't queued again, and the stored cast is left as it is.
        // StageBeginHandle then replaces it, and the number keeps its old place in the queue.
        if (!mCastSkillDic.TryAdd(cInfo.Uid, cInfo))
            return false;
        s_castOrder.Enqueue(cInfo.Uid);
        // The cast after the 4096th pushes out the oldest one, so the dictionary doesn't grow
        // without end.
        if (s_castOrder.Count > MaxCasts)
            mCastSkillDic.Remove(s_castOrder.Dequeue());
        return true;
    }

    /// <summary>
    /// Null if the number is unknown or its cast has been pushed out.
    /// </summary>
    public static CastSkillInfo? GetCastSkill(long uid) => mCastSkillDic.GetValueOrDefault(uid);

    /// <summary>Shows the result of a hit or a healing.</summary>
    /// <param name="strIdent">The attacker or healer.</param>
    public static void PlayEffect(string strIdent, string bstrIdent, string hurt, MessageDefine.EHIT_TYPE type)
    {
        if (ObjectManager.FindObject(bstrIdent) is not { } target)
            return;
        var attacker = ObjectManager.FindObject(strIdent);
        // A living, normal NPC that isn't a building turns to its attacker. This comes before the
        // check below, so it also happens when no number is shown.
        if (attacker != null && attacker != target
            && target is CNpcObject { Dead: false,
                mNpcInfo: { Script: not ObjPropDefine.ScriptBuildingNpc, NpcType: (int)CNpcObject.NpcType.NOMAL } })
            target.mDynamicUnit?.LookAt(attacker.Position);
        if (!CheckDisplayHP(attacker, target))
            return;
        // The attacker can't be null here, since CheckDisplayHP is false without one.
        attacker!.ShowObjName();
        attacker.ShowObjHP();
        target.ShowObjName();
        target.ShowObjHP();
        target.DisplayInfo(hurt, (int)type, false, false);
    }

    /// <summary>Hits only show numbers if the role, its partner or a ram takes part, or if what the player escorts is the target.</summary>
    public static bool CheckDisplayHP(CGameObject? cobj, CGameObject? bobj) => ObjectManager.mRole != null && cobj != null && bobj != null
        && (IsRoleOrPartner(cobj) || IsRoleOrPartner(bobj) || CNpcObject.bRoleConvoyNpc(bobj) || CNpcObject.bBallisterNpc(cobj)
            || CNpcObject.bBallisterNpc(bobj));

    private static bool IsRoleOrPartner(CGameObject obj) => obj is CRoleObject || CNpcObject.bIsPetAndOfRole(obj);

    private static void StageBeginHandle(MessageValues message)
    {
        MathUtils.SplitByte((uint)message.Int(), out sbyte targetType, out sbyte sprint, out _, out _);
        // Initialisers run in the order in which they are written, so the cast number is read
        // before the skill. Swapping them would misread the message.
        var cast = new CastSkillInfo { iSprint = sprint, Uid = message.Long(), SkillID = message.Text() };
        var caster = message.Identity();
        if (caster.IsNull())
            return;
        cast.StrIdent = caster.ToString();

        // A number may come again, since each server counts its own casts, and starts anew when it is restarted.
        if (!AddCastSkillInfo(cast))
            mCastSkillDic[cast.Uid] = cast;
        // For the role, only the number is noted. Playing the skill here would start it a second
        // time.
        if (ObjectManager.mRole?.mstrIdent == cast.StrIdent)
        {
            // The skill is playing already. Its hits are reported with this number.
            SkillProcessControl.mUid = cast.Uid;
            return;
        }

        if (ObjectManager.FindObject(cast.StrIdent) is { mDynamicUnit: { } unit } casterObject)
            Begin(casterObject, unit, cast, (MessageDefine.ESkillStageTargetType)targetType, message);
    }

    private static void Begin(
        CGameObject caster, DynamicUnit unit, CastSkillInfo cast, MessageDefine.ESkillStageTargetType kind, MessageValues message)
    {
        // Applies to turning towards a target or a position. An angle from the server is used for
        // every caster.
        bool canTurn = caster is not CNpcObject { mNpcInfo.bAttackDontRotation: true };
        switch (kind)
        {
            case MessageDefine.ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_NONE:
                unit.RotaionY(message.Float(), immediately: true);
                caster.PlaySkill(cast.SkillID, null, caster.Position);
                break;
            case MessageDefine.ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_TARGET:
                // Without an identity the skill isn't played. If there is one but its object isn't
                // found, the skill plays with no target and the caster doesn't turn.
                var ident = message.Identity();
                if (ident.IsNull())
                    break;
                var target = ObjectManager.FindObject(ident.ToString());
                if (canTurn && target != null)
                    TurnTo(caster, unit, target.Position, MinDistanceToTurnToTarget);
                caster.PlaySkill(cast.SkillID, target, caster.Position);
                break;
            case MessageDefine.ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_POSITION:
                // Both coordinates come in one value, as tenths: 125 and -40 mean 12.5 and -4. The
                // height isn't sent, so it is taken from the ground at that point.
                MathUtils.SplitShort((uint)message.Int(), out short x, out short z);
                var position = new Vector3(x / 10f, 0, z / 10f);
                cast.TarPos = position with { Y = UtilTools.GetGroundHeightAt(position) };
                if (canTurn)
                    TurnTo(caster, unit, cast.TarPos, MinDistanceToTurnToPosition);
                caster.PlaySkill(cast.SkillID, null, cast.TarPos);
                break;
            default:
                LogSystem.Log(kind, " no define type");
                break;
        }
    }

    private static void TurnTo(CGameObject caster, DynamicUnit unit, Vector3 position, float minDistance)
    {
        // So close to the position, there is hardly a direction to look in, so the caster keeps
        // its own.
        if (MathUtils.Distance2DLessEqual(caster.Position, position, minDistance))
            return;
        unit.LookAt(position);
        if (unit.ins != null)
            unit.ins.Rotation = unit.rotation;
    }

    private static void StageEffectHandle(MessageValues message)
    {
        MathUtils.SplitByte((uint)message.Int(), out sbyte eventType, out sbyte effectType, out _, out _);
        // The three accepted events are treated alike. What is shown depends only on the effect
        // type.
        if ((MessageDefine.ESkillEventType)eventType is not (MessageDefine.ESkillEventType.SKILL_AFTER_PREPARE
            or MessageDefine.ESkillEventType.SKILL_HIT_DAMAGE or MessageDefine.ESkillEventType.SKILL_AFTER_HIT))
        {
            LogSystem.Log(eventType, " no define type");
            return;
        }

        // Read for each effect type, even those that don't use the caster, because the target's
        // identity follows it. An unknown cast gives an empty text.
        string casterId = GetCastSkill(message.Long())?.StrIdent ?? "";
        string targetId = IdOf(message.Identity());
        switch ((MessageDefine.ESkillStageEffectType)effectType)
        {
            case eSkillStageEffectType_DecHP:
                HandleDamage(message, targetId, PHY_HIT_TYPE_NORMAL);
                break;
            case eSkillStageEffectType_VA:
                HandleDamage(message, targetId, PHY_HIT_TYPE_VA);
                break;
            case eSkillStageEffectType_Miss:
                // A miss has its attacker as a further value, so the remembered caster isn't used.
                PlayEffect(IdOf(message.Identity()), targetId, "0", PHY_HIT_TYPE_MISS);
                break;
            case eSkillStageEffectType_AddHP:
                PlayEffect(casterId, targetId, $"{message.Int()}", PHY_HIT_TYPE_ADDHP);
                break;
            case eSkillStageEffectType_Gaint:
                PlayEffect(casterId, targetId, "", PHY_HIT_TYPE_GAINT);
                break;
            // The text must have exactly two parts. "1,spark" plays "spark", while "1" or
            // "1,spark,2" does nothing.
            case eSkillStageEffectType_PlayEffect:
                // "1" and an effect shows this effect on the target. Other kinds aren't used.
                if (message.Text().Split(',') is ["1", var effectName] && ObjectManager.FindObject(targetId) is { } target)
                    PlayEffectContorl.PlayEffect(effectName, target, null, default, null);
                break;
        }
    }

    /// <summary>Divides the damage among the hits of the animation. A critical hit shows its full damage each time.</summary>
    private static void HandleDamage(MessageValues message, string targetId, MessageDefine.EHIT_TYPE type)
    {
        int damage = message.Int();
        var attacker = message.Identity();
        if (attacker.IsNull())
            return;
        MathUtils.SplitShort((uint)message.Int(), out short firstHit, out short hitCount);
        // Limited before the division, so that the damage is divided by the number of hits that
        // are really shown.
        hitCount = Math.Min(hitCount, MaxHits);
        // Damage of 100 in 3 hits shows 33 each time, and the remainder is lost. Damage of 2 in 5
        // hits would give 0 and is raised to 1. The inner maximum prevents a division by zero, and
        // with no hits the loop in PushAttackedData doesn't run.
        if (type == PHY_HIT_TYPE_NORMAL)
            damage = Math.Max(damage / Math.Max((int)hitCount, 1), 1);
        PushAttackedData(hitCount, firstHit, $"{damage}", attacker.ToString(), targetId, type);
    }

    private static void PushAttackedData(
        int hitCount, int hitIndex, string hurt, string cobjId, string targetId, MessageDefine.EHIT_TYPE type)
    {
        if (ObjectManager.FindObject(cobjId) is not { } attacker)
            return;
        // A first hit of 2 and a count of 3 cover the hits 2, 3 and 4.
        for (int index = hitIndex; index < hitIndex + hitCount; index++)
        {
            var events = attacker.frameEvt.OrNull();
            // If the animation of another attacker is at hit 2, hit 3 is stored with all it needs
            // to be shown later, and hits up to 2 are shown now. Hits of the player's role never
            // wait, nor do those of an attacker without frame events.
            if (events != null && attacker is not CRoleObject && events.CurrentHitIndex < index)
            {
                events.PushHitSkillRangeInfo(index, new() { objectId = cobjId, targetObjId = targetId, hurt = hurt, type = type });
                continue;
            }

            // The targets of the player's own hits have already reacted.
            if (attacker is not CRoleObject)
                SkillProcessControl.PlayDamageAction(ObjectManager.FindObject(targetId), attacker,
                    events == null ? null : events.CurSkillRangeInfo);
            else if (type == PHY_HIT_TYPE_VA && ObjectManager.FindObject(targetId) is { } target)
                Impact.ShowCriticalHit(target);
            // Shows the number for hits that are due now. A stored hit has left the loop body
            // before this.
            PlayEffect(cobjId, targetId, hurt, type);
        }
    }

    private static string IdOf(ObjectID ident) => ident.IsNull() ? "" : ident.ToString();
}
