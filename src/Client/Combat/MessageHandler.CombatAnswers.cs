using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine.EHIT_TYPE;
using static Orrin.Data.Protocol.MessageDefine.ESkillStageEffectType;

namespace Orrin.Client.Messages;

/// <summary>Handles the server's messages about skills: who begins one, and what its blows have done.</summary>
public static partial class MessageHandler
{
    /// <summary>
    /// The number of casts that are remembered. Even in a large battle these are about ten seconds, and no skill lasts longer.
    /// </summary>
    private const int MostCasts = 4096;

    /// <summary>No skill has more blows. Limits how many numbers and effects one message can cause.</summary>
    private const short MostBlows = 32;

    private const float SamePlace = 0.1f;
    private const float SameTarget = 0.3f;

    /// <summary>The remembered casts, oldest first.</summary>
    private static readonly Queue<long> s_casts = [];

    public static void HandingSkillMessage(int id, ValueList args, object? context)
    {
        try
        {
            switch ((MessageDefine.ESkillStageType)args.GetInt32(0))
            {
                case MessageDefine.ESkillStageType.SKILL_STAGE_TYPE_BEGIN:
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
        if (!mCastSkillDic.TryAdd(cInfo.Uid, cInfo))
            return false;
        s_casts.Enqueue(cInfo.Uid);
        if (s_casts.Count > MostCasts)
            mCastSkillDic.Remove(s_casts.Dequeue());
        return true;
    }

    public static CastSkillInfo? GetCastSkill(long uid) => mCastSkillDic.GetValueOrDefault(uid);

    /// <summary>Shows the result of a blow or a healing.</summary>
    /// <param name="strIdent">The attacker or healer.</param>
    public static void PlayEffect(string strIdent, string bstrIdent, string hurt, MessageDefine.EHIT_TYPE type)
    {
        if (ObjectManager.FindObject(bstrIdent) is not { } struck)
            return;
        var attacker = ObjectManager.FindObject(strIdent);
        if (attacker != null && attacker != struck
            && struck is CNpcObject { Dead: false,
                mNpcInfo: { Script: not ObjPropDefine.ScriptBuildingNpc, NpcType: (int)CNpcObject.NpcType.NOMAL } })
            struck.mDynamicUnit?.LookAt(attacker.Position);
        if (!CheckDisplayHP(attacker, struck))
            return;
        attacker!.ShowObjName();
        attacker.ShowObjHP();
        struck.ShowObjName();
        struck.ShowObjHP();
        struck.DisplayInfo(hurt, (int)type, false, false);
    }

    /// <summary>Numbers are only shown for the player, his partner and their targets.</summary>
    public static bool CheckDisplayHP(CGameObject? cobj, CGameObject? bobj) => ObjectManager.mRole != null && cobj != null && bobj != null
        && (Concerns(cobj) || Concerns(bobj) || CNpcObject.bRoleConvoyNpc(bobj) || CNpcObject.bBallisterNpc(cobj)
            || CNpcObject.bBallisterNpc(bobj));

    private static bool Concerns(CGameObject obj) => obj is CRoleObject || CNpcObject.bIsPetAndOfRole(obj);

    private static void StageBeginHandle(MessageValues message)
    {
        MathUtils.SplitByte((uint)message.Int(), out sbyte target, out sbyte sprint, out _, out _);
        var cast = new CastSkillInfo { iSprint = sprint, Uid = message.Long(), SkillID = message.Text() };
        var caster = message.Identity();
        if (caster.IsNull())
            return;
        cast.StrIdent = caster.ToString();

        // After a change or restart of the server, the numbers of casts begin again.
        if (!AddCastSkillInfo(cast))
            mCastSkillDic[cast.Uid] = cast;
        if (ObjectManager.mRole?.mstrIdent == cast.StrIdent)
        {
            // The skill is playing already. Its blows are reported with this number.
            SkillProcessControl.mUid = cast.Uid;
            return;
        }

        if (ObjectManager.FindObject(cast.StrIdent) is { mDynamicUnit: { } unit } player)
            Begin(player, unit, cast, (MessageDefine.ESkillStageTargetType)target, message);
    }

    private static void Begin(
        CGameObject caster, DynamicUnit unit, CastSkillInfo cast, MessageDefine.ESkillStageTargetType kind, MessageValues message)
    {
        bool turns = caster is not CNpcObject { mNpcInfo.bAttackDontRotation: true };
        switch (kind)
        {
            case MessageDefine.ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_NONE:
                unit.RotaionY(message.Float(), immediately: true);
                caster.PlaySkill(cast.SkillID, null, caster.Position);
                break;
            case MessageDefine.ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_TARGET:
                var ident = message.Identity();
                if (ident.IsNull())
                    break;
                var target = ObjectManager.FindObject(ident.ToString());
                if (turns && target != null)
                    TurnTo(caster, unit, target.Position, SamePlace);
                caster.PlaySkill(cast.SkillID, target, caster.Position);
                break;
            case MessageDefine.ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_POSITION:
                MathUtils.SplitShort((uint)message.Int(), out short x, out short z);
                var place = new Vector3(x / 10f, 0, z / 10f);
                cast.TarPos = place with { Y = UtilTools.GetGroundHeightAt(place) };
                if (turns)
                    TurnTo(caster, unit, cast.TarPos, SameTarget);
                caster.PlaySkill(cast.SkillID, null, cast.TarPos);
                break;
            default:
                LogSystem.Log(kind, " no define type");
                break;
        }
    }

    private static void TurnTo(CGameObject caster, DynamicUnit unit, Vector3 place, float near)
    {
        if (MathUtils.Distance2DLessEqual(caster.Position, place, near))
            return;
        unit.LookAt(place);
        if (unit.ins != null)
            unit.ins.Rotation = unit.rotation;
    }

    private static void StageEffectHandle(MessageValues message)
    {
        MathUtils.SplitByte((uint)message.Int(), out sbyte happened, out sbyte effect, out _, out _);
        if ((MessageDefine.ESkillEventType)happened is not (MessageDefine.ESkillEventType.SKILL_AFTER_PREPARE
            or MessageDefine.ESkillEventType.SKILL_HIT_DAMAGE or MessageDefine.ESkillEventType.SKILL_AFTER_HIT))
        {
            LogSystem.Log(happened, " no define type");
            return;
        }

        string caster = GetCastSkill(message.Long())?.StrIdent ?? "";
        string struck = NameOf(message.Identity());
        switch ((MessageDefine.ESkillStageEffectType)effect)
        {
            case eSkillStageEffectType_DecHP:
                TakeDamage(message, struck, PHY_HIT_TYPE_NORMAL);
                break;
            case eSkillStageEffectType_VA:
                TakeDamage(message, struck, PHY_HIT_TYPE_VA);
                break;
            case eSkillStageEffectType_Miss:
                PlayEffect(NameOf(message.Identity()), struck, "0", PHY_HIT_TYPE_MISS);
                break;
            case eSkillStageEffectType_AddHP:
                PlayEffect(caster, struck, $"{message.Int()}", PHY_HIT_TYPE_ADDHP);
                break;
            case eSkillStageEffectType_Gaint:
                PlayEffect(caster, struck, "", PHY_HIT_TYPE_GAINT);
                break;
            case eSkillStageEffectType_PlayEffect:
                // "1" and an effect shows this effect on the target. Other kinds aren't used.
                if (message.Text().Split(',') is ["1", var shown] && ObjectManager.FindObject(struck) is { } one)
                    PlayEffectContorl.PlayEffect(shown, one, null, default, null);
                break;
        }
    }

    /// <summary>Divides the damage among the blows of the animation. A critical hit shows its full damage each time.</summary>
    private static void TakeDamage(MessageValues message, string struck, MessageDefine.EHIT_TYPE type)
    {
        int damage = message.Int();
        var attacker = message.Identity();
        if (attacker.IsNull())
            return;
        MathUtils.SplitShort((uint)message.Int(), out short first, out short count);
        count = Math.Min(count, MostBlows);
        if (type == PHY_HIT_TYPE_NORMAL)
            damage = Math.Max(damage / Math.Max((int)count, 1), 1);
        PushAttackedData(count, first, $"{damage}", attacker.ToString(), struck, type);
    }

    private static void PushAttackedData(
        int hitCount, int hitIndex, string hurt, string cobjId, string targetId, MessageDefine.EHIT_TYPE type)
    {
        if (ObjectManager.FindObject(cobjId) is not { } attacker)
            return;
        for (int blow = hitIndex; blow < hitIndex + hitCount; blow++)
        {
            var events = attacker.frameEvt.OrNull();
            if (events != null && attacker is not CRoleObject && events.CurrentHitIndex < blow)
            {
                events.PushHitSkillRangeInfo(blow, new() { objectId = cobjId, targetObjId = targetId, hurt = hurt, type = type });
                continue;
            }

            // For the player's own blows, the targets have already reacted.
            if (attacker is not CRoleObject)
                SkillProcessControl.PlayDamageAction(ObjectManager.FindObject(targetId), attacker,
                    events == null ? null : events.CurSkillRangeInfo);
            else if (type == PHY_HIT_TYPE_VA && ObjectManager.FindObject(targetId) is { } struck)
                Impact.OfCritical(struck);
            PlayEffect(cobjId, targetId, hurt, type);
        }
    }

    private static string NameOf(ObjectID ident) => ident.IsNull() ? "" : ident.ToString();
}
