using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Duels;

/// <summary>Which opponents are free for a fight, and strong enough.</summary>
internal static class Opponents
{
    /// <summary>In the ring, travellers get a higher level against players above this one.</summary>
    private const int MaxTravellerLevel = 60;

    /// <summary>
    /// Whether a player can start a duel: alive, not in jail or on a cart, and not busy with another duel, a run, a cutscene or the defence
    /// of a cart. The guild's hall doesn't count as a run.
    /// </summary>
    public static bool IsFree(Player player) =>
        player is { Scene.Run: null or Guilds.Hall, IsDead: false, Duel: null, WatchesCutscene: false }
        && player.Get(ObjPropDefine.CurAction, 0) == 0
            && Escorts.Trip.Of(player) is not { IsAttacked: true } && !Prison.JailTerms.IsJailed(player);

    /// <summary>
    /// The role that fights in the ring. Against players above <see cref="MaxTravellerLevel"/>, a traveller gets a higher level.
    /// </summary>
    public static Player ScaleForRing(Player fighter, Player opponent) =>
        fighter.Traveller is { } row && opponent.Level > MaxTravellerLevel
            ? row.CreateRole(fighter.World, RingLevelOf(fighter, opponent))
            : fighter;

    /// <summary>Whether a traveller accepts a fight. Travellers refuse if they are much weaker.</summary>
    public static bool AcceptsFight(Player traveller, Player other) => IsStrongEnough(traveller.Level, other.Level);

    /// <inheritdoc cref="AcceptsFight(Player, Player)"/>
    public static bool AcceptsRingFight(Player traveller, Player other) => IsStrongEnough(RingLevelOf(traveller, other), other.Level);

    /// <summary>Whether the traveller and the player are about equally strong.</summary>
    public static bool AreEquallyStrong(Player traveller, Player other) => AreEquallyStrong(traveller.Level, other.Level);

    /// <inheritdoc cref="AreEquallyStrong(Player, Player)"/>
    public static bool AreEquallyStrongInRing(Player traveller, Player other) =>
        AreEquallyStrong(RingLevelOf(traveller, other), other.Level);

    private static bool AreEquallyStrong(int first, int second) => IsStrongEnough(first, second) && IsStrongEnough(second, first);

    private static bool IsStrongEnough(int level, int otherLevel) => level * 4 >= otherLevel * 3;

    private static int RingLevelOf(Player traveller, Player other) =>
        traveller.Level * Math.Max(MaxTravellerLevel, other.Level) / MaxTravellerLevel;
}
