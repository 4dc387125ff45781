using System.Linq;
using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>How well somebody strikes and bears blows. <see cref="Features.Fights.Odds"/> says what the points are worth.</summary>
/// <param name="Hit">Against the other's <paramref name="Miss"/>.</param>
/// <param name="Critical">Against the other's <paramref name="Toughness"/>.</param>
public readonly record struct Might(int Level, int LeastAttack, int MostAttack, int Defence, int Hit, int Miss, int Critical, int Toughness)
{
    /// <summary>So many more of his blows in a hundred are critical, whoever it is whom they hit.</summary>
    public int Luck { get; init; }

    /// <summary>Percent of what his blows take that he gets himself.</summary>
    public int LifeTheft { get; init; }

    /// <summary>Percent more that his blows take, and his critical ones besides.</summary>
    public int MoreDamage { get; init; }
    public int CriticalDamage { get; init; }

    /// <summary>Percent less that blows take from him.</summary>
    public int LessDamage { get; init; }

    /// <summary>Percent of what a blow takes from him that whoever struck it loses, too.</summary>
    public int Thorns { get; init; }

    /// <summary>Percent more that healing does for him.</summary>
    public int MoreHealing { get; init; }
}

/// <summary>Somebody who strikes, is struck and can die: a role, a monster or a companion.</summary>
public abstract class Fighter : Body
{
    private readonly Dictionary<Fighter, long> _wounds = [];

    internal Fighter(GameWorld world) : base(world.Descriptions, world.NewId()) => (World, Ring) = (world, new Ring(this));

    public GameWorld World { get; }

    public int Level => Get(ObjPropDefine.PropLevel, 1);

    public long HP => Get(ObjPropDefine.PropHP, 0L);

    public long MaxHP => Get(ObjPropDefine.PropMaxHP, 0L);

    /// <summary>
    /// The full health of one such fighter. Whom many fight together has it several times over, but doesn't bleed for it.
    /// </summary>
    internal virtual long Constitution => MaxHP;

    public bool IsDead => Get(ObjPropDefine.PropDead, 0) != 0;

    public abstract Might Might { get; }

    /// <summary>So far from the middle a building has walls, before which those stand who strike it.</summary>
    internal virtual float Walls => 0;

    /// <summary>Whether somebody can be struck: he lives, and is in the scene.</summary>
    public virtual bool CanBeStruck => Scene is not null && !IsDead;

    /// <summary>Who has the credit for what he does: himself, or the player for whom he fights; null for monsters.</summary>
    internal virtual Player? Credited => null;

    /// <summary>With whom he has exchanged a blow last.</summary>
    internal Fighter? Foe { get; private set; }

    /// <summary>The fight to which he has agreed, and of which he doesn't die; null for all others.</summary>
    internal IBout? Bout { get; set; }

    /// <summary>Those who fight him.</summary>
    internal Ring Ring { get; }

    /// <summary>Until then he stands open, and blows do so many percent more.</summary>
    internal (TimeSpan End, int Percent) Opening { get; set; }

    /// <summary>What lasts on him for a while.</summary>
    internal List<Buff> Buffs { get; } = [];

    /// <summary>Takes health, and with the last of it the life. <paramref name="by"/> is who did it, or null.</summary>
    public void Hurt(long amount, Fighter? by)
    {
        if (IsDead)
            return;
        if (by is Player)
            _wounds[by] = WoundsBy(by) + Math.Min(amount, HP);
        bool isBeaten = amount >= HP;
        Set(ObjPropDefine.PropHP, Math.Max(Bout is null ? 0 : 1, HP - amount));
        if (by is not null)
        {
            (Foe, by.Foe) = (by, this);
            OnStruck(by);
        }
        if (!isBeaten)
            return;
        if (Bout is { } bout)
        {
            bout.Lose(this);
            return;
        }
        // Clients end his way, and the blow that pushes him, where they show him: to be told a place, he would jump there as he falls.
        Head(Place, Place);
        Set(ObjPropDefine.PropDead, 1);
        OnDied(by);
        Scene?.Run?.Fall(this, by);
    }

    /// <summary>How much health a player, or a traveller, has taken from him in all.</summary>
    public long WoundsBy(Fighter other) => _wounds.GetValueOrDefault(other);

    /// <summary>All players and travellers who have taken health from him.</summary>
    internal IEnumerable<Player> WoundedBy => _wounds.Keys.OfType<Player>();

    /// <summary>He lives again, and is well.</summary>
    public void Rise()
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

    private protected virtual void OnStruck(Fighter by)
    {
    }

    private protected abstract void OnDied(Fighter? by);
}
