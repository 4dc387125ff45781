using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Duels;

/// <summary>Whom one can call out.</summary>
internal static class Company
{
    /// <summary>
    /// Whether somebody is there, and in the middle of nothing: no fight, run, film or cart. His guild's home is a place like others.
    /// </summary>
    public static bool IsFree(Player one) =>
        one is { Scene.Run: null or Guilds.Hall, IsDead: false, Bout: null, WatchesFilm: false } && one.Get(ObjPropDefine.CurAction, 0) == 0
            && Escorts.Trip.Of(one) is not { IsAttacked: true } && !Prison.Yard.Holds(one);

    /// <summary>Whether a traveller dares to fight somebody. Nobody fights who is much weaker.</summary>
    public static bool Dares(Player traveller, Player other) => traveller.Level * 4 >= other.Level * 3;

    /// <summary>Whether two may as well fight each other: travellers call nobody out who is much weaker, or stronger.</summary>
    public static bool AreMatched(Player traveller, Player other) => Dares(traveller, other) && Dares(other, traveller);
}
