using System.Linq;
using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>The attributes of a fighter that decide a hit: see <see cref="Features.Fights.CombatActions.Hit"/>.</summary>
/// <param name="Accuracy">Works against the <paramref name="Evasion"/> of the target.</param>
/// <param name="Critical">Works against the <paramref name="Toughness"/> of the target.</param>
public readonly record struct CombatStats(int Level, int MinAttack, int MaxAttack, int Defence, int Accuracy, int Evasion, int Critical,
    int Toughness)
{
    /// <summary>Percentage points that are added to the chance of a critical hit.</summary>
    public int CriticalChance { get; init; }

    /// <summary>Percent of the damage of its hits that heal the fighter.</summary>
    public int LifeSteal { get; init; }

    /// <summary>Percent that are added to the damage of its hits.</summary>
    public int DamageBonus { get; init; }

    /// <summary>Percent of a common hit's damage that are added to critical hits.</summary>
    public int CriticalDamage { get; init; }

    /// <summary>Percent by which the damage of hits on the fighter is reduced.</summary>
    public int DamageReduction { get; init; }

    /// <summary>Percent of the damage of hits on the fighter that the attacker takes as well.</summary>
    public int Thorns { get; init; }

    /// <summary>Percent that <see cref="Features.Fights.CombatActions.Heal"/> adds to the healing of the fighter.</summary>
    public int HealingBonus { get; init; }
}

/// <summary>Anything that can be attacked and die: a role, a monster, a partner, an escorted NPC or a building.</summary>
public abstract class Fighter : Entity
{
    private readonly Dictionary<Fighter, long> _damageByAttacker = [];

    internal Fighter(GameWorld world) : base(world.Descriptions, world.NewId()) => (World, Attackers) = (world, new Attackers(this));

    public GameWorld World { get; }

    public int Level => Get(ObjPropDefine.PropLevel, 1);

    public long HP => Get(ObjPropDefine.PropHP, 0L);

    public long MaxHP => Get(ObjPropDefine.PropMaxHP, 0L);

    /// <summary>
    /// The health to which the drain of a buff refers. A monster that many players fight together has several times the health of its kind,
    /// but a poison takes no more from it.
    /// </summary>
    internal virtual long BaseMaxHP => MaxHP;

    public bool IsDead => Get(ObjPropDefine.PropDead, 0) != 0;

    public abstract CombatStats Stats { get; }

    /// <summary>The attributes with which it attacks this target.</summary>
    public virtual CombatStats StatsAgainst(Fighter target) => Stats;

    /// <summary>The radius of a building. Attackers stand outside it.</summary>
    internal virtual float WallRadius => 0;

    /// <summary>Whether the fighter can be attacked: never while it is dead or in no scene.</summary>
    public virtual bool CanBeAttacked => Scene is not null && !IsDead;

    /// <summary>
    /// The player who gets the credit for this fighter's attacks: the role itself, or the player for whom it fights; null for all others.
    /// </summary>
    internal virtual Player? CreditedPlayer => null;

    /// <summary>The fighter that last damaged this one or was damaged by it.</summary>
    internal Fighter? LastOpponent { get; private set; }

    /// <summary>The current duel, in which the fighter can't die; null outside duels.</summary>
    internal IDuel? Duel { get; set; }

    /// <summary>Coordinates those who attack this fighter.</summary>
    internal Attackers Attackers { get; }

    /// <summary>Until the end time, the damage of hits on the fighter is raised by this percentage.</summary>
    internal (TimeSpan End, int Percent) Vulnerability { get; set; }

    /// <summary>The temporary effects on the fighter.</summary>
    internal List<Buff> Buffs { get; } = [];

    /// <summary>Takes health away. When none is left, the fighter dies, except in a <see cref="Duel"/>.</summary>
    public void TakeDamage(long amount, Fighter? attacker)
    {
        if (IsDead)
            return;
        if (attacker is Player)
            _damageByAttacker[attacker] = DamageFrom(attacker) + Math.Min(amount, HP);
        bool isDefeated = amount >= HP;
        Set(ObjPropDefine.PropHP, Math.Max(Duel is null ? 0 : 1, HP - amount));
        if (attacker is not null)
        {
            (LastOpponent, attacker.LastOpponent) = (attacker, this);
            OnAttacked(attacker);
        }
        if (!isDefeated)
            return;
        if (Duel is { } duel)
        {
            duel.Lose(this);
            return;
        }
        // Clients end the walk themselves, at the position that they show. If they got a position here, the model would jump there while it
        // falls.
        SetMovement(Position, Position);
        Set(ObjPropDefine.PropDead, 1);
        OnDied(attacker);
        Scene?.Run?.HandleDeath(this, attacker);
    }

    /// <summary>The damage that a role has dealt to this fighter since it was last revived.</summary>
    public long DamageFrom(Fighter other) => _damageByAttacker.GetValueOrDefault(other);

    /// <summary>All roles that have damaged this fighter since it was last revived.</summary>
    internal IEnumerable<Player> DamagingPlayers => _damageByAttacker.Keys.OfType<Player>();

    /// <summary>Brings the fighter back to life with full health.</summary>
    public void Revive()
    {
        _damageByAttacker.Clear();
        Set(ObjPropDefine.PropDead, 0);
        Heal(MaxHP);
    }

    public void Heal(long amount)
    {
        if (!IsDead)
            Set(ObjPropDefine.PropHP, Math.Min(MaxHP, HP + amount));
    }

    private protected virtual void OnAttacked(Fighter attacker)
    {
    }

    private protected abstract void OnDied(Fighter? attacker);
}
