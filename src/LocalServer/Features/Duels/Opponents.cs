using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Duels;

/// <summary>Which opponents are free for a fight, and strong enough.</summary>
internal static class Opponents
{
    /// <summary>The highest level for which there are travellers of the same strength.</summary>
    private const int MaxTravellerLevel = 60;

    /// <summary>
    /// Whether a player is alive and not busy with a fight, run, cutscene or cart. The guild's hall doesn't count as a run.
    /// </summary>
    public static bool IsFree(Player player) =>
        player is { Scene.Run: null or Guilds.Hall, IsDead: false, Duel: null, WatchesCutscene: false }
        && player.Get(ObjPropDefine.CurAction, 0) == 0
            && Escorts.Trip.Of(player) is not { IsAttacked: true } && !Prison.JailTerms.IsJailed(player);

    /// <summary>Against players above <see cref="MaxTravellerLevel"/>, travellers fight with a higher level.</summary>
    public static Player InRing(Player fighter, Player opponent) =>
        fighter.Traveller is { } row && opponent.Level > MaxTravellerLevel
            ? row.CreateRole(fighter.World, LevelInRing(fighter, opponent))
            : fighter;

    /// <summary>Whether a traveller accepts a fight. Travellers refuse if they are much weaker.</summary>
    public static bool Dares(Player traveller, Player other) => Dares(traveller.Level, other);

    /// <inheritdoc cref="Dares(Player, Player)"/>
    public static bool DaresInRing(Player traveller, Player other) => Dares(LevelInRing(traveller, other), other);

    /// <summary>Whether two are about equally strong. Travellers only challenge such players.</summary>
    public static bool AreMatched(Player traveller, Player other) => Dares(traveller, other) && Dares(other, traveller);

    private static bool Dares(int level, Player other) => level * 4 >= other.Level * 3;

    private static int LevelInRing(Player traveller, Player other) =>
        traveller.Level * Math.Max(MaxTravellerLevel, other.Level) / MaxTravellerLevel;
}
