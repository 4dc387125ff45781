using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>A traveller who goes with a player's team, and fights at its side.</summary>
internal sealed class Comrade : Fighter
{
    private const float Share = 0.6f;

    private readonly Func<Player?> captain;

    /// <param name="captain">The player with whom he goes, or null while there is none.</param>
    internal Comrade(GameWorld world, Traveller row, Func<Player?> captain) : base(world)
    {
        this.captain = captain;
        row.Dress(world, this);
        Set(ObjPropDefine.PropDead, 0);
        Set(ObjPropDefine.PropFightState, 0);
    }

    public Player? Captain => captain();

    /// <summary>He is a help, and leaves the glory to the player.</summary>
    public override Might Might => Captain?.Might is { } might
        ? might with { LeastAttack = (int)(might.LeastAttack * Share), MostAttack = (int)(might.MostAttack * Share) }
        : default;

    /// <summary>He gets up again, well, where his friends are.</summary>
    internal void Rise(Place place)
    {
        Set(ObjPropDefine.PropDead, 0);
        Heal(MaxHP);
        Stand(place);
    }

    private protected override void OnDied(Fighter? by)
    {
    }
}
