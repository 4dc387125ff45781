using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>How strong a monster is, what it can do and what it leaves behind.</summary>
public sealed class MonsterRow : ITemplate<string>
{
    /// <summary>Its row in the game's table of NPCs, which also holds its level and its model.</summary>
    [KeyOf(typeof(NpcClientData))] public string Id { get; set; } = "";

    public int HP { get; set; }

    public int Attack { get; set; }

    public int Defence { get; set; }

    public int Exp { get; set; }

    public int Copper { get; set; }

    /// <summary>What it may leave: an item, how many, and how often in a hundred times.</summary>
    public Loot[] Loot { get; set; } = [];

    /// <summary>
    /// Rows of <see cref="SkillRules"/>, the strongest last; the first is the common one. Without any, it bears blows and never strikes.
    /// </summary>
    [KeyOf(typeof(SkillRules))] public string[] Skills { get; set; } = [];

    /// <summary>Does its skills in turn, and doesn't wait for others.</summary>
    public bool HasRhythm { get; set; }

    /// <summary>With a rhythm: below half its health it needs only this part of the time for each blow.</summary>
    public float Fury { get; set; } = 1;

    /// <summary>From how many metres it comes for a player who has done it nothing.</summary>
    public float Sight { get; set; } = 8;

    /// <summary>How many metres from its home it turns back.</summary>
    public float Leash { get; set; } = 25;

    /// <summary>A quest: whoever has reached its aim is left in peace, as long as he strikes nobody.</summary>
    public int Spares { get; set; }

    /// <summary>How many metres a second it runs at somebody.</summary>
    public float Chase { get; set; } = 5.5f;

    /// <summary>In percent of its kind's usual size.</summary>
    public int Size { get; set; } = 100;

    /// <summary>Seconds from its death until another one stands there.</summary>
    public float Return { get; set; } = 15;

    public string GetKey() => Id;
}

/// <summary>An item that a monster may leave.</summary>
public sealed class Loot
{
    /// <summary>
    /// Its id; or "Weapon", "Cloth", another slot, or "Piece" for any of them: the best that the monster has and the
    /// one who gets it can wear.
    /// </summary>
    public string Item { get; set; } = "";

    public int Count { get; set; } = 1;

    /// <summary>For equipment; other things have a quality of their own.</summary>
    public int Quality { get; set; }

    public float Percent { get; set; } = 100;
}

/// <summary>The monsters. Only the server reads this table.</summary>
public sealed class Monsters : TemplateDict<string, MonsterRow>;

/// <summary>An enemy of the players.</summary>
public sealed class Monster : Fighter
{
    /// <summary>The level of its kind.</summary>
    private readonly int _usualLevel;

    private int _timesAsMuch = 1;

    internal Monster(GameWorld world, MonsterRow row, NpcClientTpl look, string name) : base(world)
    {
        Row = row;
        _usualLevel = look.Level;
        Set(ObjPropDefine.PropType, BodyKind.Npc);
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

    public override Might Might => Odds.Usual(Level) with
    {
        LeastAttack = Grown(Row.Attack * 9 / 10),
        MostAttack = Grown(Row.Attack * 11 / 10),
        Defence = Row.Defence * Odds.Nature(Level) / Odds.Nature(_usualLevel)
    };

    internal override long Constitution => MaxHP / _timesAsMuch;

    /// <summary>Percent of its speed that it lacks.</summary>
    internal int Slowness { get; set; }

    /// <summary>Whom many fight together isn't well again as soon as the last of them is out for a moment.</summary>
    internal bool KeepsWounds => _timesAsMuch > 1;

    /// <summary>Hears who has struck it.</summary>
    internal Action<Fighter>? Struck { get; set; }

    /// <summary>Makes it one of another level, with the strength that goes with it.</summary>
    /// <param name="health">So many times as much health, for whom many fight together.</param>
    public void Grow(int level, int health = 1)
    {
        _timesAsMuch = health;
        Set(ObjPropDefine.PropLevel, level);
        Set(ObjPropDefine.PropMaxHP, (long)Grown(Row.HP) * health);
        Set(ObjPropDefine.PropHP, MaxHP);
    }

    /// <summary>Whoever lies in wait for somebody is hardly weaker than he is, whenever he comes.</summary>
    public void LieInWaitFor(Player victim) => Grow(Math.Max(Level, victim.Level - 3));

    /// <summary>
    /// A blow has pushed it aside, which whoever struck it shows already. What never strikes stands fast, and swings back.
    /// </summary>
    internal void Push(Player by, float x, float z, float farthest)
    {
        Place there = Place with { X = x, Z = z };
        if (Scene is null || IsDead || there.DistanceTo(Place) > farthest)
            return;
        if (Row.Skills.Length == 0)
        {
            Stand(Place);
            return;
        }
        Head(there, there);
        Scene.TellOthers(by, ServerMessages.Location(this));
    }

    public override bool CanBeStruck => base.CanBeStruck && Get(ObjPropDefine.PropCantBeAttack, 0) == 0;

    private protected override void OnStruck(Fighter by) => Struck?.Invoke(by);

    private int Grown(int value) => (int)(value * StrengthAt(Level) / StrengthAt(_usualLevel));

    /// <summary>Players grow by their levels and by what they find, so monsters grow faster than their level.</summary>
    private static float StrengthAt(int level) => (level + 3) * (level + 12);

    private protected override void OnDied(Fighter? by)
    {
        if (by?.Credited is { Bout: not { IsTale: true } } killer)
            World.Features.Killed(killer, this);
    }
}
