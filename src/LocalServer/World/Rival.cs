namespace Orrin.LocalServer.World;

/// <summary>A traveller who fights somebody, until one of them has had enough. Then he goes his own ways again.</summary>
internal sealed class Rival(Player role, Fighter foe) : Warrior(role)
{
    /// <summary>Whoever runs so far away has got away.</summary>
    private const float TooFar = 45;

    public static void Begin(Player role, Fighter foe) => new Rival(role, foe).Begin();

    protected override Fighter? FindFoe() => foe.CanBeStruck && foe.Scene == Role.Scene && foe.Place.DistanceTo(Role.Place) < TooFar
        && Features.Fights.Sides.AreEnemies(Role, foe) ? foe : null;

    protected override void Act()
    {
        // Before a duel he waits for the signal.
        if (Role.Bout is null)
            Role.Wander();
    }
}
