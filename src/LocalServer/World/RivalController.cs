namespace Orrin.LocalServer.World;

/// <summary>Steers a traveller who fights one opponent, until the fight is over.</summary>
internal sealed class RivalController(Player role, Fighter opponent) : CombatController(role)
{
    /// <summary>An enemy who is this far away has escaped.</summary>
    private const float EscapeDistance = 45;

    public static void TakeOver(Player role, Fighter opponent) => new RivalController(role, opponent).TakeOver();

    protected override Fighter? FindTarget() => opponent.CanBeAttacked && opponent.Scene == Role.Scene
        && opponent.Position.DistanceTo(Role.Position) < EscapeDistance
        && Features.Fights.Sides.AreEnemies(Role, opponent) ? opponent : null;

    protected override void Act()
    {
        // If a duel has been agreed on, the traveller waits here for it to start.
        if (Role.Duel is null)
            Role.ReturnToRoute();
    }
}
