using System.Linq;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>What a skill does. Whom it reaches, and how many, stands in the game's own table of skills.</summary>
public sealed class SkillRule : ITemplate<string>
{
    public string Id { get; set; } = "";

    /// <summary>Seconds until it can be used again.</summary>
    public float CoolDown { get; set; }

    /// <summary>Of the caster's attack, how much each blow does.</summary>
    public int Percent { get; set; } = 100;

    /// <summary>In a hundred, how much more it does to what a side holds.</summary>
    public int Siege { get; set; } = 100;

    /// <summary>For players: the most blows that one cast can have.</summary>
    public int Blows { get; set; } = 4;

    /// <summary>How much of his full health it gives back to the caster.</summary>
    public int Heal { get; set; }

    /// <summary>The same for those of his team who are near.</summary>
    public int TeamHeal { get; set; }

    /// <summary>A row of <see cref="BuffRules"/> that the caster gets.</summary>
    [KeyOf(typeof(BuffRules))] public string Buff { get; set; } = "";

    /// <summary>For how long he has it; 0 for as long as that row says.</summary>
    public int BuffSeconds { get; set; }

    /// <summary>A row of <see cref="BuffRules"/> that those get whom it hits.</summary>
    [KeyOf(typeof(BuffRules))] public string Curse { get; set; } = "";

    /// <inheritdoc cref="BuffSeconds"/>
    public int CurseSeconds { get; set; }

    /// <summary>
    /// For a skill that is trained: what the numbers in its description are, in their order. They stand in the game's own table of
    /// descriptions, level by level, and nowhere else.
    /// </summary>
    public SkillNumber[] Described { get; set; } = [];

    /// <summary>For how many seconds nothing hits the caster.</summary>
    public float Evades { get; set; }

    /// <summary>An item that it uses up.</summary>
    [ItemKey] public string Item { get; set; } = "";

    /// <summary>For those whom the server steers: the seconds after which its blows land, as in its clip.</summary>
    public float[] Times { get; set; } = [];

    /// <summary>For those whom the server steers: how near the target must be.</summary>
    public float Reach { get; set; } = 2.5f;

    /// <summary>For those whom the server steers: it hits everybody so near, and not only the target.</summary>
    public float Radius { get; set; }

    /// <summary>For those whom the server steers: seconds until the next blow, never below two but for those with a rhythm.</summary>
    public float Lasts { get; set; } = 2;

    /// <summary>For those whom the server steers: how many metres a second he runs along the ground that the skill marks.</summary>
    public float Rush { get; set; }

    /// <summary>So many seconds before the blow lands he sets out.</summary>
    public float RushBefore { get; set; }

    /// <summary>
    /// For those whom the server steers: what becomes of him when he hits nobody, such as a skill in which he gasps for air.
    /// </summary>
    public string Missed { get; set; } = "";

    /// <summary>For those whom the server steers: percent that blows do more to him as long as this lasts.</summary>
    public int Opens { get; set; }

    public string GetKey() => Id;

    /// <summary>The same skill with the numbers of a description.</summary>
    internal SkillRule With(SkillDescPack numbers)
    {
        var other = (SkillRule)MemberwiseClone();
        foreach ((SkillNumber what, string text) in Described.Zip((string[])[numbers.strA, numbers.strB]))
        {
            int number = TemplateUtilTools.IntParse(text);
            _ = what switch
            {
                SkillNumber.Percent => other.Percent = number,
                SkillNumber.Heal => other.Heal = number,
                SkillNumber.TeamHeal => other.TeamHeal = number,
                SkillNumber.BuffSeconds => other.BuffSeconds = number,
                _ => other.CurseSeconds = number,
            };
        }
        return other;
    }
}

/// <summary>What a number in a skill's description can be: a column of <see cref="SkillRule"/>.</summary>
public enum SkillNumber
{
    Percent,
    Heal,
    TeamHeal,
    BuffSeconds,
    CurseSeconds,
}

/// <summary>The rules of skills. Only the server reads this table; a skill without a row does what a plain stroke does.</summary>
public sealed class SkillRules : TemplateDict<string, SkillRule>
{
    private static readonly SkillRule s_plain = new();

    public SkillRule Of(string skill) => Find(skill) ?? s_plain;

    /// <summary>What a skill does once somebody has learned it so well.</summary>
    /// <param name="descriptions">The numbers of all skills.</param>
    public SkillRule Of(string skill, int level, SkillDescPackData descriptions)
        => Of(skill) is { Described.Length: > 0 } rule && descriptions.Find($"{skill}_{level}") is { } numbers
            ? rule.With(numbers)
            : Of(skill);
}

/// <summary>What a buff does, and for how long.</summary>
public sealed class BuffRule : ITemplate<string>
{
    /// <summary>Its row in the game's table of buffs.</summary>
    [KeyOf(typeof(BufferClientData))] public string Id { get; set; } = "";

    public int Seconds { get; set; }

    /// <summary>Of the health of one such fighter, how many thousandths it takes or, below 0, gives each second.</summary>
    public int Drain { get; set; }

    /// <summary>Percent more of the attribute.</summary>
    public int AttackRate { get; set; }

    /// <inheritdoc cref="AttackRate"/>
    public int DefendRate { get; set; }

    /// <summary>So many more blows in a hundred are critical.</summary>
    public int Critical { get; set; }

    /// <summary>Percent by which monsters go slower.</summary>
    public int Slow { get; set; }

    /// <summary>Whoever rises again still has it.</summary>
    public bool OutlastsDeath { get; set; }

    public bool WorksOn(Fighter fighter) => OutlastsDeath || !fighter.IsDead;

    public string GetKey() => Id;
}

/// <summary>A blessing or a curse that somebody has.</summary>
internal sealed record Buff(BuffRule Rule, Fighter By, TimeSpan End);

/// <summary>The rules of buffs. Only the server reads this table.</summary>
public sealed class BuffRules : TemplateDict<string, BuffRule>;
