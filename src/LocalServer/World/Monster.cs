using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>The strength, skills and loot of a kind of monster.</summary>
public sealed class MonsterRow : ITemplate<string>
{
    /// <summary>Its row in the game's table of NPCs, which also holds its level and its model.</summary>
    [KeyOf(typeof(NpcClientData))] public string Id { get; set; } = "";

    public int HP { get; set; }

    public int Attack { get; set; }

    public int Defence { get; set; }

    public int Exp { get; set; }

    public int Copper { get; set; }

    public Loot[] Loot { get; set; } = [];

    /// <summary>
    /// Rows of <see cref="SkillRules"/>, the common skill first and the strongest last; with <see cref="HasRhythm"/>, in the order in which
    /// it uses them. A monster without skills never attacks.
    /// </summary>
    [KeyOf(typeof(SkillRules))] public string[] Skills { get; set; } = [];

    /// <summary>Uses its skills in a fixed order, and goes first when several monsters attack.</summary>
    public bool HasRhythm { get; set; }

    /// <summary>
    /// Below half of its health, <see cref="SkillRule.Lasts"/> of its attacks is multiplied by this. Only with <see cref="HasRhythm"/>.
    /// </summary>
    public float Fury { get; set; } = 1;

    /// <summary>How far it sees enemies, in metres.</summary>
    public float Sight { get; set; } = 8;

    /// <summary>
    /// The whole angle in front of it in which it sees enemies, in degrees. A monster without a path sees them on all sides.
    /// </summary>
    public float SightAngle { get; set; } = 360;

    /// <summary>It gives up and returns when it is this many metres from its home.</summary>
    public float Leash { get; set; } = 25;

    /// <summary>
    /// The number of a quest. In the scene of this quest, the monster starts no fight with players who have reached the quest's goal.
    /// </summary>
    public int Spares { get; set; }

    /// <summary>Its speed towards an enemy and on the way home, in metres per second.</summary>
    public float Chase { get; set; } = 5.5f;

    /// <summary>Its size in percent of the usual one.</summary>
    public int Size { get; set; } = 100;

    /// <summary>Seconds from its death until a new one appears.</summary>
    public float Return { get; set; } = 15;

    public string GetKey() => Id;
}

/// <summary>An item that a monster may drop.</summary>
public sealed class Loot
{
    /// <summary>
    /// The id of an item. Or a slot such as "Weapon", or "Piece" for any slot: then the player gets equipment for this slot that suits the
    /// levels of player and monster.
    /// </summary>
    public string Item { get; set; } = "";

    public int Count { get; set; } = 1;

    /// <summary>The quality of equipment. Other items have a fixed one.</summary>
    public int Quality { get; set; }

    public float Percent { get; set; } = 100;
}

/// <summary>The monsters. Only the server reads this table.</summary>
public sealed class Monsters : TemplateDict<string, MonsterRow>;

/// <summary>A fighter with a row in <see cref="Monsters"/>.</summary>
public sealed class Monster : Fighter
{
    /// <summary>The level in the game's table of NPCs.</summary>
    private readonly int _tableLevel;

    private int _healthFactor = 1;

    internal Monster(GameWorld world, MonsterRow row, NpcClientTpl look, string name) : base(world)
    {
        Row = row;
        _tableLevel = look.Level;
        Set(ObjPropDefine.PropType, EntityKind.Npc);
        Set(ObjPropDefine.PropName, name);
        Set(ObjPropDefine.PropConfig, look.ID);
        Set(ObjPropDefine.PropScript, look.Script);
        Set(ObjPropDefine.PropLevel, look.Level);
        Set(ObjPropDefine.PropHP, row.HP);
        Set(ObjPropDefine.PropMaxHP, row.HP);
        Set(ObjPropDefine.PropDead, 0);
        Set(ObjPropDefine.PropScaleMode, row.Size);
    }

    public MonsterRow Row { get; }

    public override CombatStats Stats => StatsAt(Level);

    /// <summary>
    /// Returns the highest level with which it attacks a player of the given level, so that it hits weaker players less hard. Null if it
    /// attacks all with its own level.
    /// </summary>
    internal Func<int, int>? LevelAgainst { get; set; }

    internal override long BaseMaxHP => MaxHP / _healthFactor;

    /// <summary>By how many percent it is slowed down.</summary>
    internal int SlowPercent { get; set; }

    /// <summary>
    /// Whether it stays damaged when it returns home. Monsters with multiplied health do, so that they don't heal at once when the last
    /// attacker is defeated for a moment.
    /// </summary>
    internal bool KeepsDamage => _healthFactor > 1;

    /// <summary>Called with each attacker that damages it.</summary>
    internal Action<Fighter>? Attacked { get; set; }

    /// <summary>Changes the level, and with it health, attack and defence.</summary>
    /// <param name="healthFactor">Multiplies the health, for a monster that many players fight together.</param>
    public void SetLevel(int level, int healthFactor = 1)
    {
        _healthFactor = healthFactor;
        Set(ObjPropDefine.PropLevel, level);
        Set(ObjPropDefine.PropMaxHP, (long)Scale(Row.HP, level) * healthFactor);
        Set(ObjPropDefine.PropHP, MaxHP);
    }

    /// <summary>Sets its level to <see cref="LevelAgainst"/> a player of this level, unless it is damaged.</summary>
    internal void ScaleTo(int playerLevel)
    {
        if (LevelAgainst is { } level && HP == MaxHP)
            SetLevel(level(playerLevel), _healthFactor);
    }

    /// <summary>Raises its level to three below that of the player, if it is lower.</summary>
    public void RaiseLevelFor(Player player) => SetLevel(Math.Max(Level, player.Level - 3));

    /// <summary>
    /// Moves it to where a player's hit has pushed it, unless that is too far. The attacker's client shows this already, so only the others
    /// are told. Monsters that never attack stay where they are.
    /// </summary>
    internal void Push(Player attacker, float x, float z, float maxDistance)
    {
        Position target = Position with { X = x, Z = z };
        if (Scene is null || IsDead || Row.Skills.Length == 0 || target.DistanceTo(Position) > maxDistance)
            return;
        SetMovement(target, target);
        Scene.BroadcastExcept(attacker, ServerMessages.Location(this));
    }

    public override bool CanBeAttacked => base.CanBeAttacked && Get(ObjPropDefine.PropCantBeAttack, 0) == 0;

    public override CombatStats StatsAgainst(Fighter target) =>
        StatsAt(target.CreditedPlayer is { } player && LevelAgainst is { } level ? Math.Min(Level, level(player.Level)) : Level);

    private protected override void OnAttacked(Fighter attacker) => Attacked?.Invoke(attacker);

    private CombatStats StatsAt(int level) => CombatFormulas.BaseStats(level) with
    {
        MinAttack = Scale(Row.Attack * 9 / 10, level),
        MaxAttack = Scale(Row.Attack * 11 / 10, level),
        Defence = Row.Defence * CombatFormulas.BasePoints(level) / CombatFormulas.BasePoints(_tableLevel)
    };

    private int Scale(int value, int level) => (int)(value * StrengthAt(level) / StrengthAt(_tableLevel));

    /// <summary>
    /// Players get stronger by their level and by their equipment, so monsters have to gain more than a player gains by level alone.
    /// </summary>
    private static float StrengthAt(int level) => (level + 3) * (level + 12);

    private protected override void OnDied(Fighter? attacker)
    {
        if (attacker?.CreditedPlayer is { Duel: not { IsStory: true } } killer)
            World.Features.MonsterKilled(killer, this);
    }
}
