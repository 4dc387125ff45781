using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Duels;

/// <summary>Whom one can call out.</summary>
internal static class Company
{
    /// <summary>The best of the travellers are a match for somebody of this level.</summary>
    private const int Outgrown = 60;

    /// <summary>
    /// Whether somebody is there, and in the middle of nothing: no fight, run, film or cart. His guild's home is a place like others.
    /// </summary>
    public static bool IsFree(Player one) =>
        one is { Scene.Run: null or Guilds.Hall, IsDead: false, Bout: null, WatchesFilm: false } && one.Get(ObjPropDefine.CurAction, 0) == 0
            && Escorts.Trip.Of(one) is not { IsAttacked: true } && !Prison.Yard.Holds(one);

    /// <summary>Somebody as he comes into the ring: travellers have practised there in step with whoever has outgrown them all.</summary>
    public static Player InRing(Player one, Player other) =>
        one.Traveller is { } row && other.Level > Outgrown ? row.CreateRole(one.World, LevelInRing(one, other)) : one;

    /// <summary>Whether a traveller dares to fight somebody. Nobody fights who is much weaker.</summary>
    public static bool Dares(Player traveller, Player other) => Dares(traveller.Level, other);

    /// <inheritdoc cref="Dares(Player, Player)"/>
    public static bool DaresInRing(Player traveller, Player other) => Dares(LevelInRing(traveller, other), other);

    /// <summary>Whether two may as well fight each other: travellers call nobody out who is much weaker, or stronger.</summary>
    public static bool AreMatched(Player traveller, Player other) => Dares(traveller, other) && Dares(other, traveller);

    private static bool Dares(int level, Player other) => level * 4 >= other.Level * 3;

    private static int LevelInRing(Player traveller, Player other) => traveller.Level * Math.Max(Outgrown, other.Level) / Outgrown;
}
