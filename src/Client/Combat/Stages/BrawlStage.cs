using System.Numerics;
using Orrin.Client.Objects.Stages;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Combat.Stages;

/// <summary>Twenty players, the role among them, and thirty bandits who all fight at once. The benchmark measures it.</summary>
public sealed class BrawlStage : FightStage
{
    private const int Players = 20;
    private const int Monsters = 30;
    private const int BlowsOfSkill = 2;

    private static readonly string[] s_models = ["11", "12", "21", "22", "31", "32"];

    /// <summary>By the first digit of a model.</summary>
    private static readonly string[][] s_skills =
        [["60301"], ["11101", "11201", "12201"], ["21101", "21201", "22201"], ["31101", "31201", "32201"]];

    private readonly List<Fighter> _players = [];
    private readonly List<Fighter> _monsters = [];
    private long _casts = 1_000_000;
    private int _turn;

    /// <summary>Nobody strikes by himself.</summary>
    public bool IsCalm { get; set; }

    /// <summary>Everybody has a body.</summary>
    public bool IsOpen => _monsters.Count > 0 && !World.Current.Bundles.IsLoading
        && _players.TrueForAll(static one => one.Body.mFBX != null) && _monsters.TrueForAll(static one => one.Body.mFBX != null);

    protected override int Career => 3;

    protected override (float, Action)[] Script => [(0.2f, Gather)];

    /// <summary>The next one strikes at somebody of the other side, as the server tells it. The role is struck as the others are.</summary>
    public void Strike()
    {
        int turn = _turn++;
        bool isMonster = turn % 5 < 3;
        var (own, others) = isMonster ? (_monsters, _players) : (_players, _monsters);
        // The role comes first, and strikes only when its player says so.
        int place = turn / 5 * (isMonster ? 3 : 2) + (isMonster ? turn % 5 : turn % 5 - 3);
        var striker = own[isMonster ? place % Monsters : 1 + place % (Players - 1)];
        var struck = others[place % others.Count];
        string skill = striker.Skills[turn / (Players + Monsters) % striker.Skills.Length];
        SampleServer.Say(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_BEGIN,
            (int)MathUtils.SpellInt((int)ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_TARGET, 0, 0, 0),
            ++_casts, skill, striker.Id, struck.Id);
        for (int blow = 0; blow < BlowsOfSkill; blow++)
            SampleServer.Say(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
                (int)MathUtils.SpellInt((int)ESkillEventType.SKILL_HIT_DAMAGE,
                    (int)ESkillStageEffectType.eSkillStageEffectType_DecHP, 0, 0),
                _casts, struck.Id, 300 + turn % 90, striker.Id, blow << 16 | 1);
    }

    /// <summary>Lets all in, in rows that face each other around the role.</summary>
    private void Gather()
    {
        Men.Clear();
        _players.Clear();
        _monsters.Clear();
        Begin();
        var role = ObjectManager.mRole!;
        _players.Add(new(role, s_skills[Career]));
        for (int i = 1; i < Players; i++)
        {
            string model = s_models[i % s_models.Length];
            var player = SampleServer.AddPlayer(model, role.Position + new Vector3(1.5f + i % 2 * 4, 0, (i - Players / 2) * 1.2f),
                (ObjPropDefine.PropHP, 100000L), (ObjPropDefine.PropMaxHP, 100000L));
            _players.Add(new(player, s_skills[model[0] - '0']));
        }
        for (int i = Men.Count; i < Monsters; i++)
            Men.Add(SampleServer.AddNpc("MonsterNpc", "bandit",
                role.Position + new Vector3(-3.5f - i % 3 * 2, 0, (i - Monsters / 2) * 0.8f),
                (ObjPropDefine.PropHP, 100000L), (ObjPropDefine.PropMaxHP, 100000L)));
        _monsters.AddRange(Men.Select(static man => new Fighter(man, s_skills[0])));
        new Node("brawl").AddComponent<Brawl>().Stage = this;
    }

    private sealed class Fighter(CGameObject body, string[] skills)
    {
        public CGameObject Body { get; } = body;

        public string[] Skills { get; } = skills;

        public ObjectID Id { get; } = SampleServer.IdOf(body);
    }

    private sealed class Brawl : Component
    {
        public BrawlStage Stage { get; set; } = null!;

        protected override void OnFrame()
        {
            if (!Stage.IsCalm && Stage.IsOpen)
                Stage.Strike();
        }
    }
}
