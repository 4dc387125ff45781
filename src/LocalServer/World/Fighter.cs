using System.Linq;
using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>
/// The attributes of a fighter, as blows use them. <see cref="Features.Fights.CombatFormulas"/> turns them into chances and damage.
/// </summary>
/// <param name="Accuracy">Works against the <paramref name="Evasion"/> of the other one.</param>
/// <param name="Critical">Works against the <paramref name="Toughness"/> of the other one.</param>
public readonly record struct CombatStats(int Level, int MinAttack, int MaxAttack, int Defence, int Accuracy, int Evasion, int Critical,
    int Toughness)
{
    /// <summary>Percent that are added to the chance of a critical blow, whatever the other one's attributes.</summary>
    public int CriticalChance { get; init; }

    /// <summary>Percent of the damage he does that heal him.</summary>
    public int LifeSteal { get; init; }

    /// <summary>Percent that are added to the damage he does. <see cref="CriticalDamage"/> is added to critical blows besides.</summary>
    public int DamageBonus { get; init; }
    public int CriticalDamage { get; init; }

    /// <summary>Percent by which the damage he takes is reduced.</summary>
    public int DamageReduction { get; init; }

    /// <summary>Percent of the damage he takes that the attacker takes as well.</summary>
    public int Thorns { get; init; }

    /// <summary>Percent that are added to any healing he gets.</summary>
    public int HealingBonus { get; init; }
}

/// <summary>Anybody who can attack, be attacked and die: a role, a monster, a companion or a building.</summary>
public abstract class Fighter : Entity
{
    private readonly Dictionary<Fighter, long> _wounds = [];

    internal Fighter(GameWorld world) : base(world.Descriptions, world.NewId()) => (World, Attackers) = (world, new Attackers(this));

    public GameWorld World { get; }

    public int Level => Get(ObjPropDefine.PropLevel, 1);

    public long HP => Get(ObjPropDefine.PropHP, 0L);

    public long MaxHP => Get(ObjPropDefine.PropMaxHP, 0L);

    /// <summary>
    /// The health to which effects in percent refer. A monster that many players fight together has several times the health of its kind,
    /// but a poison takes no more from it.
    /// </summary>
    internal virtual long BaseMaxHP => MaxHP;

    public bool IsDead => Get(ObjPropDefine.PropDead, 0) != 0;

    public abstract CombatStats Stats { get; }

    /// <summary>The radius of a building. Attackers stand outside it.</summary>
    internal virtual float WallRadius => 0;

    /// <summary>Whether he can be attacked: he is alive and in a scene.</summary>
    public virtual bool CanBeAttacked => Scene is not null && !IsDead;

    /// <summary>
    /// The player who gets the credit for this fighter's blows: the role itself, or the player for whom it fights; null for monsters.
    /// </summary>
    internal virtual Player? CreditedPlayer => null;

    /// <summary>Whoever hit him last, or was hit by him.</summary>
    internal Fighter? LastOpponent { get; private set; }

    /// <summary>The duel in which he takes part, in which nobody dies; null outside duels.</summary>
    internal IDuel? Duel { get; set; }

    /// <summary>The fighters who attack him.</summary>
    internal Attackers Attackers { get; }

    /// <summary>Until this time he takes so many percent more damage.</summary>
    internal (TimeSpan End, int Percent) Vulnerability { get; set; }

    /// <summary>The temporary effects on him.</summary>
    internal List<Buff> Buffs { get; } = [];

    /// <summary>Takes health away. He dies when none is left. <paramref name="attacker"/> is the attacker, or null.</summary>
    public void TakeDamage(long amount, Fighter? attacker)
    {
        if (IsDead)
            return;
        if (attacker is Player)
            _wounds[attacker] = DamageFrom(attacker) + Math.Min(amount, HP);
        bool isBeaten = amount >= HP;
        Set(ObjPropDefine.PropHP, Math.Max(Duel is null ? 0 : 1, HP - amount));
        if (attacker is not null)
        {
            (LastOpponent, attacker.LastOpponent) = (attacker, this);
            OnAttacked(attacker);
        }
        if (!isBeaten)
            return;
        if (Duel is { } bout)
        {
            bout.Lose(this);
            return;
        }
        // Clients end his walk themselves, where they show him. If they were told a place here, he would jump there while he falls.
        SetMovement(Position, Position);
        Set(ObjPropDefine.PropDead, 1);
        OnDied(attacker);
        Scene?.Run?.HandleDeath(this, attacker);
    }

    /// <summary>The damage that a player or traveller has done to him since he last rose.</summary>
    public long DamageFrom(Fighter other) => _wounds.GetValueOrDefault(other);

    /// <summary>All players and travellers who have damaged him since he last rose.</summary>
    internal IEnumerable<Player> DamagingPlayers => _wounds.Keys.OfType<Player>();

    /// <summary>Brings him back to life with full health.</summary>
    public void Revive()
    {
        _wounds.Clear();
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
