namespace Orrin.LocalServer.World;

/// <summary>Steers a traveller who fights another fighter. When the fight is over, he returns to his usual way.</summary>
internal sealed class Rival(Player role, Fighter foe) : Warrior(role)
{
    /// <summary>An enemy who is this far away has escaped.</summary>
    private const float TooFar = 45;

    public static void Begin(Player role, Fighter foe) => new Rival(role, foe).Begin();

    protected override Fighter? FindFoe() => foe.CanBeStruck && foe.Scene == Role.Scene && foe.Place.DistanceTo(Role.Place) < TooFar
        && Features.Fights.Sides.AreEnemies(Role, foe) ? foe : null;

    protected override void Act()
    {
        // If a duel has been agreed on, he waits here for it to start.
        if (Role.Bout is null)
            Role.Wander();
    }
}
