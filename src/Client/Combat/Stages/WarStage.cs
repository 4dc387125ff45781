/*
 * Simulates a battle of many players by sending the client a steady stream of server messages.
 * Gather places the fighters and adds a War component, which calls SendAttacks in each frame once
 * the models are loaded. SendAttack derives attacker, target, skill, runner and deaths from a
 * running number, so the order of events is repeatable. Both sides share one list, in which even
 * and odd indexes are the two camps.
 */
using System.Numerics;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Client.Units.Stages;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Combat.Stages;

/// <summary>Two camps of players fight each other in the role's view.</summary>
public sealed class WarStage : FightStage
{
    private const int HitsPerSkill = 2;
    private static readonly string[] s_models = ["11", "12", "21", "22", "31", "32"];
    private static readonly string[][] s_skillsByCareer =
        [["60301", "60302"], ["11101", "11201", "12201"], ["21101", "21201", "22201"], ["31101", "31201", "32201"]];

    /// <summary>
    /// The role is at index 0. The camps must alternate, because SendAttack finds an opponent by
    /// changing from even to odd or back.
    /// </summary>
    private readonly List<Fighter> _fighters = [];
    /// <summary>
    /// Those who lie dead, the longest first.
    /// </summary>
    private readonly Queue<Fighter> _fallen = [];
    private long _casts = 1_000_000;
    private int _attackCount;
    private double _pendingAttacks;

    public int Count { get; set; } = 50;

    public bool IsPaused { get; set; }

    /// <summary>The attacks per second and player, at 60 frames per second.</summary>
    public double Rate { get; set; } = 1.2;

    public long Messages { get; private set; }

    /// <summary>Whether all models that the settings allow are loaded, and the detailed ones are dressed.</summary>
    public bool IsLoaded => _fighters.Count > 0 && !World.Current.Bundles.IsLoading
        && _fighters.Count(static fighter => fighter.Body.mFBX != null) >= Math.Min(_fighters.Count, ObjectManager.maxPlayerNum)
        && _fighters.Count(static fighter => fighter.Body.mFBX != null
            && fighter.Body.mFBX.GetComponent<CharacterCombineCustom>()?.CombineSmr != null)
            >= Math.Min(_fighters.Count, ObjectManager.maxHDPlayerNum);

    protected override int Career => 3;

    protected override Vector3[] EnemyPositions => [];

    protected override (float, Action)[] Script => [(0.2f, Gather)];

    public void SendAttacks()
    {
        // Fractions are carried over to later frames. 50 fighters at rate 1.2 make one attack per
        // frame; 20 make 0.4, so the first comes in the third frame and 0.2 remains.
        for (_pendingAttacks += _fighters.Count * Rate / 60; _pendingAttacks >= 1; _pendingAttacks--)
            SendAttack();
    }

    private void SendAttack()
    {
        int attack = _attackCount++;
        int half = _fighters.Count / 2;
        // The attackers come from both sides in turn. The role itself never attacks.
        int index = attack / 2 % half;
        // With 50 fighters, attack 7 has index 3 and comes from fighter 7. The target's index is
        // moved on by 0, 1 or 2, changing after every seven attacks; here it is 4 on the even
        // side, which is fighter 8.
        var attacker = _fighters[index * 2 + attack % 2];
        // A skipped attack still uses up its number, so the next call goes on to another fighter.
        if (attacker.Body == ObjectManager.mRole || _fallen.Contains(attacker))
            return;
        var target = _fighters[(index + attack / 7 % 3) % half * 2 + 1 - attack % 2];
        string skill = attacker.Skills[attack / _fighters.Count % attacker.Skills.Length];
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_BEGIN,
            (int)MathUtils.SpellInt((int)ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_TARGET, 0, 0, 0),
            ++_casts, skill, attacker.Id, target.Id);
        for (int hit = 0; hit < HitsPerSkill; hit++)
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
                (int)MathUtils.SpellInt((int)ESkillEventType.SKILL_HIT_DAMAGE,
                    (int)ESkillStageEffectType.eSkillStageEffectType_DecHP, 0, 0),
                _casts, target.Id, 300 + attack % 90, attacker.Id, hit << 16 | 1);
        // This value follows the attack number and not the damage sent. It stays between 100000
        // and 50010, so it never reaches zero; deaths are set separately below.
        SampleServer.Set(target.Body, ObjPropDefine.PropHP, 100000L - attack % 5000 * 10);
        // The start of the skill, its two hits and the change of health make four.
        Messages += 2 + HitsPerSkill;

        // After about every third attack a player runs to another position. About every 25th kills its target, which revives later.
        var runner = _fighters[1 + attack * 7 % (_fighters.Count - 1)];
        // The runner's index starts at 1, so the role is never moved. With 50 fighters, attack 3
        // picks fighter 22.
        if (attack % 3 == 0 && !_fallen.Contains(runner))
        {
            // The goal is on a circle of 2.5 around the fighter's home, so repeated runs don't
            // carry anyone away from the camp.
            var (x, z) = MathF.SinCos(attack);
            SampleServer.Move(runner.Body, runner.Home + new Vector3(x * 2.5f, 0, z * 2.5f), 5);
            Messages++;
        }
        if (attack % 25 == 24 && attacker != target && !_fallen.Contains(target) && target.Body != ObjectManager.mRole)
        {
            SampleServer.Set(target.Body, ObjPropDefine.PropDead, 1);
            _fallen.Enqueue(target);
            // At most a tenth may lie dead: with 50 fighters, the sixth death revives the one that
            // fell first.
            if (_fallen.Count > _fighters.Count / 10)
                SampleServer.Set(_fallen.Dequeue().Body, ObjPropDefine.PropDead, 0);
            Messages += 2;
        }
    }

    private void Gather()
    {
        _fighters.Clear();
        _fallen.Clear();
        if (Instance.Get<CharacterCombineControl>() == null)
            new Node("combining").AddComponent<CharacterCombineControl>();
        Begin();
        UIManager.CreatePanel<PlayerHeadPanel>();
        // Must follow Begin, which sets the same property to 0.
        GameSceneManager.mScene?.SetPropInt("AttackType", 2);
        // IsLoaded compares with this limit too, so it now waits for the models of all fighters.
        ObjectManager.maxPlayerNum = Count;
        var role = ObjectManager.mRole!;
        _fighters.Add(new(role, s_skillsByCareer[Career]));
        for (int i = 1; i < Count; i++)
        {
            // Fighters 2 and 3 get the same model, and so does each later pair, which gives both
            // camps the same mix.
            string model = s_models[i / 2 % s_models.Length];
            // Each camp has rows of ten, 1.4 apart. With 50 fighters, the first camp's rows begin
            // at x = -5 from the role and the second's at -10.7, behind the first camp's last row
            // at -7.8.
            int camp = i % 2, index = i / 2, row = index / 10;
            var position = role.Position
                + new Vector3(-5 - (camp == 0 ? 0 : 1.5f + (Count + 19) / 20 * 1.4f) - row * 1.4f, 0, (index % 10 - 4.5f) * 1.3f);
            position.Y = SceneHeight(position);
            var player = SampleServer.AddPlayer(model, position,
                [.. CrowdStage.Person.LooksOf(i, model).Where(static property => property.Item1 != ObjPropDefine.PropActivatedRide),
                (ObjPropDefine.PropName, $"{(camp == 0 ? "Heron" : "Tiger")} {index}"), (ObjPropDefine.PropCamp, camp + 1),
                (ObjPropDefine.PropLevel, 40),
                (ObjPropDefine.PropDead, 0), (ObjPropDefine.PropHP, 100000L), (ObjPropDefine.PropMaxHP, 100000L)]);
            _fighters.Add(new(player, s_skillsByCareer[model[0] - '0']));
        }
        new Node("war").AddComponent<War>().Stage = this;
    }

    /// <summary>
    /// Without a main scene, the given height is kept.
    /// </summary>
    private static float SceneHeight(Vector3 position) =>
        GameScene.mainScene is { } scene ? scene.SampleHeight(position, interpolation: true) : position.Y;

    private sealed class Fighter(CGameObject body, string[] skills)
    {
        public CGameObject Body { get; } = body;

        public string[] Skills { get; } = skills;

        public ObjectID Id { get; } = SampleServer.IdOf(body);

        /// <summary>
        /// Taken once when the fighter is created, before any run moves the body.
        /// </summary>
        public Vector3 Home { get; } = body.Position;
    }

    private sealed class War : Component
    {
        public WarStage Stage { get; set; } = null!;

        protected override void OnFrame()
        {
            if (!Stage.IsPaused && Stage.IsLoaded)
                Stage.SendAttacks();
        }
    }
}
