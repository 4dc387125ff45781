/*
 * Runs a fight without a real server: the role uses skills through the normal client code, and the
 * stage answers through SampleServer. Begin must come first in a script, since it connects the
 * server, registers OnCast and OnHit and adds the enemies. A cast then reaches OnCast, which
 * numbers it and sends its start; the client reports its targets to OnHit, which sends back damage
 * under the same number. Derived stages choose a career and may replace the script or the enemies'
 * positions.
 */
using System.Numerics;
using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Movement.Stages;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Combat.Stages;

/// <summary>
/// A fight in which the stage answers like a server. By default, the role uses a combo and then five skills of its career, and the enemies
/// are passive.
/// </summary>
public abstract class FightStage : RoleStage
{
    private const int AverageDamage = 1234;
    private const int EnemyNation = 9;

    private long _casts;

    protected override Vector3 StartPosition => new(100, 0, 84);

    protected override float Yaw => -90;

    protected abstract int Career { get; }

    /// <summary>The offsets of the enemies from the role's position.</summary>
    protected virtual Vector3[] EnemyPositions => [new(-2.4f, 0, 0.3f), new(-2.2f, 0, 1.7f), new(-2.3f, 0, -1.2f), new(3, 0, 0)];

    protected List<CGameObject> Enemies { get; } = [];

    /// <summary>
    /// Career 2 uses model "22"; the others end in 1, such as "31" for career 3.
    /// </summary>
    protected override string Model => $"{Career}{(Career == 2 ? 2 : 1)}";

    /// <summary>
    /// Each entry is a time in seconds and what happens then.
    /// </summary>
    protected override (float, Action)[] Script =>
    [
        (0.2f, Begin), (1, UseBasicAttack), (1.3f, UseBasicAttack), (1.9f, UseBasicAttack), (3.4f, () => Cast(1)), (5, () => Cast(2)),
        (7, () => Cast(3)),
        (9, () => Cast(4)),
        (11.5f, () => Cast(5)),
    ];

    protected void Begin()
    {
        GameSceneManager.mScene = Instance.Get<Game>()!.GetCore().GetCurrentScene();
        GameSceneManager.mScene?.SetPropInt("AttackType", 0);
        SampleServer.Connect();
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, OnCast);
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL_BY_CLIENT, OnHit);
        Node timers = World.Current.Find("Timers")!;
        timers.AddComponent<FightControl>();
        timers.AddComponent<Fading>();
        timers.AddComponent<SoundControl>();
        SkillControl.Keys.OnKeyCodeBinding(CustomKeyCode.Attack1, new($"{Career}1101"));
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TextManager.Init(null);
        UIManager.Init();
        UIManager.CreatePanel<HurtTextPanel>();
        // The enemies are added in the order of EnemyPositions, so a derived stage can match them
        // by index. Their health isn't lowered by SendDamage, which only sends the hits.
        foreach (var position in EnemyPositions)
            Enemies.Add(SampleServer.AddNpc("MonsterNpc", "bandit", ObjectManager.mRole!.Position + position,
                (ObjPropDefine.PropNation, EnemyNation), (ObjPropDefine.PropHP, 100000L), (ObjPropDefine.PropMaxHP, 100000L)));
    }

    protected void UseBasicAttack() => SkillControl.PressSkill($"{Career}1101");

    /// <summary>
    /// For career 3, Cast(2) uses skill "32201".
    /// </summary>
    protected void Cast(int skill) => SkillControl.CastSkill($"{Career}2{skill}01");

    /// <summary>Gives the cast a number, with which its hits are reported.</summary>
    private void OnCast(MessageValues message)
    {
        // The id has the career first, then 2 for the skills of Cast, then the skill's number. So
        // the skill of Cast(4), such as "32401", also heals the role by 800.
        string skill = message.Text();
        ObjectID self = SampleServer.IdOf(ObjectManager.mRole!);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_BEGIN, 0, ++_casts, skill, self, 0f);
        if (skill[1] == '2' && skill[2] == '4')
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_DISPLAY, CustomDisplayType.CUSTOM_ADD_HP, self, 800);
    }

    /// <summary>Accepts the targets that the client reports.</summary>
    private void OnHit(MessageValues message)
    {
        message.Skip();
        long cast = message.Long();
        // The client counts hits from 1, but SendDamage needs them from 0: the client's hit 2
        // becomes 1 and is sent as 65537.
        int hit = message.Int() - 1;
        foreach (var target in message.List(message.Identity))
            SendDamage(cast, hit, target);
        // The second list has a position and a speed with each target. Only the target is used,
        // but all four values must be read to get to the next entry.
        foreach (var pushed in message.List(() => (Target: message.Identity(), X: message.Float(), Z: message.Float(),
            Speed: message.Float())))
            SendDamage(cast, hit, pushed.Target);
    }

    private static void SendDamage(long cast, int hit, ObjectID target)
    {
        // One hit in four is critical on average. A normal hit does 1084 to 1383 damage, and a
        // critical one twice such an amount.
        bool isCritical = Random.Shared.Next(4) == 0;
        var effect = isCritical ? ESkillStageEffectType.eSkillStageEffectType_VA : ESkillStageEffectType.eSkillStageEffectType_DecHP;
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
            (int)MathUtils.SpellInt((int)ESkillEventType.SKILL_HIT_DAMAGE, (int)effect, 0, 0), cast, target,
            (isCritical ? 2 : 1) * (AverageDamage + Random.Shared.Next(-150, 150)), SampleServer.IdOf(ObjectManager.mRole!), hit << 16 | 1);
    }
}

/// <summary>Updates the after-images, as the game does.</summary>
internal sealed class Fading : Component
{
    protected override void OnLateFrame() => ModelBlurEffect.MineUpdate();
}

/// <summary>
/// Uses model "11", the basic attack "11101" and the skills "12101" to "12501".
/// </summary>
public sealed class SpearFightStage : FightStage
{
    protected override int Career => 1;
}

/// <summary>
/// Uses model "22", the basic attack "21101" and the skills "22101" to "22501".
/// </summary>
public sealed class FanFightStage : FightStage
{
    protected override int Career => 2;
}

/// <summary>
/// Uses model "31", the basic attack "31101" and the skills "32101" to "32501".
/// </summary>
public sealed class SabreFightStage : FightStage
{
    protected override int Career => 3;
}
