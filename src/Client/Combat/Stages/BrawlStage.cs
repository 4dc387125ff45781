/*
 * Keeps a crowd fighting by sending the client the messages that a server would send. Gather runs
 * once from the script, sets up both sides and adds a Brawl component, which calls SendAttack in
 * each frame unless the stage is paused or models are still loading. The running attack number
 * alone decides who attacks whom and with which skill, so the sequence is the same in each run.
 */
using System.Numerics;
using Orrin.Client.Objects.Stages;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Combat.Stages;

/// <summary>
/// Twenty players and thirty bandits fight each other. The role is among the players, but doesn't attack. A benchmark uses this stage.
/// </summary>
public sealed class BrawlStage : FightStage
{
    private const int Players = 20;
    private const int Monsters = 30;
    private const int HitsPerSkill = 2;

    private static readonly string[] s_models = ["11", "12", "21", "22", "31", "32"];

    /// <summary>By the first digit of a player's model. The first entry is for the bandits.</summary>
    private static readonly string[][] s_skills =
        [["60301"], ["11101", "11201", "12201"], ["21101", "21201", "22201"], ["31101", "31201", "32201"]];

    /// <summary>
    /// The role is at index 0, and SendAttack relies on that to leave it out as an attacker.
    /// </summary>
    private readonly List<Fighter> _players = [];
    private readonly List<Fighter> _monsters = [];
    /// <summary>
    /// Starts far above the cast numbers that FightStage counts up from 1, so that the two kinds
    /// stay apart.
    /// </summary>
    private long _casts = 1_000_000;
    private int _attackCount;

    public bool IsPaused { get; set; }

    /// <summary>Whether the models of all fighters are loaded.</summary>
    public bool IsLoaded => _monsters.Count > 0 && !World.Current.Bundles.IsLoading
        && _players.TrueForAll(static fighter => fighter.Body.mFBX != null)
        && _monsters.TrueForAll(static fighter => fighter.Body.mFBX != null);

    protected override int Career => 3;

    protected override (float, Action)[] Script => [(0.2f, Gather)];

    /// <summary>
    /// Sends the server's messages for the next attack, on a fighter of the other side. The role is attacked like the others.
    /// </summary>
    public void SendAttack()
    {
        int attack = _attackCount++;
        // Of five attacks in a row, the bandits make three and the players two. Attack 7 is the
        // bandits' with index 5, so bandit 5 strikes player 5. Attack 8 is the players' with index
        // 2, so player 3 strikes bandit 2.
        bool isMonster = attack % 5 < 3;
        var (attackers, targets) = isMonster ? (_monsters, _players) : (_players, _monsters);
        // The first player is the role, which doesn't attack.
        int index = attack / 5 * (isMonster ? 3 : 2) + (isMonster ? attack % 5 : attack % 5 - 3);
        var attacker = attackers[isMonster ? index % Monsters : 1 + index % (Players - 1)];
        var target = targets[index % targets.Count];
        // The skill changes after every 50 attacks, and starts again at the end of the attacker's
        // list.
        string skill = attacker.Skills[attack / (Players + Monsters) % attacker.Skills.Length];
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_BEGIN,
            (int)MathUtils.SpellInt((int)ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_TARGET, 0, 0, 0),
            ++_casts, skill, attacker.Id, target.Id);
        // Both hits carry the number of the cast just begun. The hit's index is in the upper 16
        // bits of the last value: 1 for the first hit and 65537 for the second.
        for (int hit = 0; hit < HitsPerSkill; hit++)
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_EFFECT,
                (int)MathUtils.SpellInt((int)ESkillEventType.SKILL_HIT_DAMAGE,
                    (int)ESkillStageEffectType.eSkillStageEffectType_DecHP, 0, 0),
                _casts, target.Id, 300 + attack % 90, attacker.Id, hit << 16 | 1);
    }

    private void Gather()
    {
        // The lists are emptied before Begin, because Begin itself adds enemies.
        Enemies.Clear();
        _players.Clear();
        _monsters.Clear();
        Begin();
        var role = ObjectManager.mRole!;
        _players.Add(new(role, s_skills[Career]));
        // The players stand in two columns, 1.5 and 5.5 from the role, spread from -10.8 to 10.8
        // along z.
        for (int i = 1; i < Players; i++)
        {
            string model = s_models[i % s_models.Length];
            var player = SampleServer.AddPlayer(model, role.Position + new Vector3(1.5f + i % 2 * 4, 0, (i - Players / 2) * 1.2f),
                (ObjPropDefine.PropHP, 100000L), (ObjPropDefine.PropMaxHP, 100000L));
            _players.Add(new(player, s_skills[model[0] - '0']));
        }
        // Begin has placed an enemy at each of the four default positions, so this adds the 26
        // that are missing.
        for (int i = Enemies.Count; i < Monsters; i++)
            Enemies.Add(SampleServer.AddNpc("MonsterNpc", "bandit",
                role.Position + new Vector3(-3.5f - i % 3 * 2, 0, (i - Monsters / 2) * 0.8f),
                (ObjPropDefine.PropHP, 100000L), (ObjPropDefine.PropMaxHP, 100000L)));
        _monsters.AddRange(Enemies.Select(static npc => new Fighter(npc, s_skills[0])));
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
            // The attack rate follows the frame rate: one attack for each frame.
            if (!Stage.IsPaused && Stage.IsLoaded)
                Stage.SendAttack();
        }
    }
}
