using System.Linq;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>
/// The effects of a skill. For most skills of players, the range and the number of targets are in the game's own table of skills.
/// </summary>
public sealed class SkillRule : ITemplate<string>
{
    public string Id { get; set; } = "";

    /// <summary>The cooldown in seconds.</summary>
    public float CoolDown { get; set; }

    /// <summary>The strength of each hit, in percent of the attacker's attack.</summary>
    public int Percent { get; set; } = 100;

    /// <summary>The damage to buildings, in percent of the usual damage.</summary>
    public int Siege { get; set; } = 100;

    /// <summary>For players: the maximum number of hits of one cast.</summary>
    public int Blows { get; set; } = 4;

    /// <summary>For players and their partners: how much it heals the player, in percent of the maximum health.</summary>
    public int Heal { get; set; }

    /// <summary>For players: how much it heals team members near the caster, in percent of their maximum health.</summary>
    public int TeamHeal { get; set; }

    /// <summary>For players: a row of <see cref="BuffRules"/> for the caster.</summary>
    [KeyOf(typeof(BuffRules))] public string Buff { get; set; } = "";

    /// <summary>How long the buff lasts, in seconds; 0 for the time in its row.</summary>
    public int BuffSeconds { get; set; }

    /// <summary>A row of <see cref="BuffRules"/> for each target that is hit.</summary>
    [KeyOf(typeof(BuffRules))] public string Curse { get; set; } = "";

    /// <summary>How long the curse lasts, in seconds; 0 for the time in its row.</summary>
    public int CurseSeconds { get; set; }

    /// <summary>
    /// For skills that can be trained: the meaning of the numbers in the skill's description, in order. The numbers themselves are in the
    /// game's own table of descriptions, one row for each level.
    /// </summary>
    public SkillNumber[] Described { get; set; } = [];

    /// <summary>For players: for how many seconds the caster can't be hit.</summary>
    public float Evades { get; set; }

    /// <summary>For players: an item that each cast uses up.</summary>
    [ItemKey] public string Item { get; set; } = "";

    /// <summary>For fighters steered by the server: the seconds after which the hits land. They must fit the animation.</summary>
    public float[] Times { get; set; } = [];

    /// <summary>For fighters steered by the server: how near the target must be, in metres.</summary>
    public float Reach { get; set; } = 2.5f;

    /// <summary>
    /// For siege weapons and fighters steered by the server: if not 0, the skill hits all enemies within this many metres instead of the
    /// target only. Steered fighters ignore it if the game's table "PlayEffect" has a rectangle or circle for the hit.
    /// </summary>
    public float Radius { get; set; }

    /// <summary>
    /// For fighters steered by the server: seconds until the next skill. At least two, except for monsters with a rhythm: see also
    /// <see cref="MonsterRow.Fury"/>. Doesn't count for roles in a duel.
    /// </summary>
    public float Lasts { get; set; } = 2;

    /// <summary>
    /// For fighters steered by the server: the speed with which they run along the rectangle that the skill hits, in metres per second.
    /// </summary>
    public float Rush { get; set; }

    /// <summary>How many seconds before the first hit the run begins.</summary>
    public float RushBefore { get; set; }

    /// <summary>
    /// For fighters steered by the server: the skill that follows at once if a hit strikes nobody, such as one in which the fighter is out
    /// of breath.
    /// </summary>
    public string Missed { get; set; } = "";

    /// <summary>For fighters steered by the server: while the skill lasts, they take this many percent more damage.</summary>
    public int Opens { get; set; }

    public string GetKey() => Id;

    /// <summary>A copy of the rule for one level of the skill, with the numbers that its description shows.</summary>
    internal SkillRule With(SkillDescPack numbers)
    {
        var copy = (SkillRule)MemberwiseClone();
        foreach ((SkillNumber column, string text) in Described.Zip((string[])[numbers.strA, numbers.strB]))
        {
            int number = TemplateUtilTools.IntParse(text);
            _ = column switch
            {
                SkillNumber.Percent => copy.Percent = number,
                SkillNumber.Heal => copy.Heal = number,
                SkillNumber.TeamHeal => copy.TeamHeal = number,
                SkillNumber.BuffSeconds => copy.BuffSeconds = number,
                _ => copy.CurseSeconds = number,
            };
        }
        return copy;
    }
}

/// <summary>The column of <see cref="SkillRule"/> that a number in a skill's description stands for.</summary>
public enum SkillNumber
{
    Percent,
    Heal,
    TeamHeal,
    BuffSeconds,
    CurseSeconds,
}

/// <summary>The rules of all skills. Only the server reads this table. A skill without a row has the default values.</summary>
public sealed class SkillRules : TemplateDict<string, SkillRule>
{
    private static readonly SkillRule s_default = new();

    public SkillRule Of(string skill) => Find(skill) ?? s_default;

    /// <summary>The rule of a skill at a certain level.</summary>
    /// <param name="descriptions">The table with the numbers of all levels.</param>
    public SkillRule Of(string skill, int level, SkillDescPackData descriptions)
        => Of(skill) is { Described.Length: > 0 } rule && descriptions.Find($"{skill}_{level}") is { } numbers
            ? rule.With(numbers)
            : Of(skill);
}

/// <summary>The effects of a buff, and how long it lasts.</summary>
public sealed class BuffRule : ITemplate<string>
{
    /// <summary>Its row in the game's table of buffs.</summary>
    [KeyOf(typeof(BufferClientData))] public string Id { get; set; } = "";

    public int Seconds { get; set; }

    /// <summary>Health that it takes each second, in thousandths of <see cref="Fighter.BaseMaxHP"/>. Negative values heal.</summary>
    public int Drain { get; set; }

    /// <summary>For players: percent that are added to the attribute.</summary>
    public int AttackRate { get; set; }

    /// <inheritdoc cref="AttackRate"/>
    public int DefendRate { get; set; }

    /// <summary>For players: percentage points that are added to the chance of a critical hit.</summary>
    public int Critical { get; set; }

    /// <summary>By how many percent it slows monsters down.</summary>
    public int Slow { get; set; }

    /// <summary>Whether it stays after a death.</summary>
    public bool OutlastsDeath { get; set; }

    public bool WorksOn(Fighter fighter) => OutlastsDeath || !fighter.IsDead;

    public string GetKey() => Id;
}

/// <summary>A buff or a curse that a fighter has at the moment.</summary>
internal sealed record Buff(BuffRule Rule, Fighter Caster, TimeSpan EndTime);

/// <summary>The rules of buffs. Only the server reads this table.</summary>
public sealed class BuffRules : TemplateDict<string, BuffRule>;
