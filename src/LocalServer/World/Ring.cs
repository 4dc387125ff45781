using System.Linq;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// Those who fight somebody stand around him, each at a place of his own. Of his enemies two strike at a time; the others wait farther off,
/// go about him, and get their turn.
/// </summary>
internal sealed class Ring(Fighter middle)
{
    private const int AtOnce = 2;

    /// <summary>So many blows make a turn.</summary>
    private const int Turn = 2;

    /// <summary>Metres between two who stand.</summary>
    private const float Room = 1.5f;

    private const float Step = MathF.PI / 12;
    private const float Neighbourhood = 12;

    private static readonly TimeSpan Memory = TimeSpan.FromSeconds(4);

    /// <summary>In the order of their turns.</summary>
    private readonly List<Attacker> attackers = [];

    /// <summary>Whether somebody may strike now. He asks in each of his thoughts, or is forgotten.</summary>
    /// <param name="leads">He never waits.</param>
    public bool IsInTurn(Fighter one, bool leads)
    {
        attackers.RemoveAll(other => !other.Who.CanBeStruck || other.Who.Scene != middle.Scene || other.Seen + Memory < ServerLoop.Now);
        Attacker? known = attackers.Find(other => other.Who == one);
        if (known is null)
            attackers.Insert(leads ? 0 : attackers.Count, known = new Attacker(one));
        known.Seen = ServerLoop.Now;
        return attackers.IndexOf(known) < AtOnce;
    }

    /// <summary>Counts a blow. After some of them another one has his turn.</summary>
    public void Count(Fighter one, bool leads)
    {
        if (leads || attackers.Find(other => other.Who == one) is not { } known || ++known.Blows % Turn != 0)
            return;
        attackers.Remove(known);
        attackers.Add(known);
    }

    /// <summary>The free place nearest to where somebody comes from.</summary>
    /// <param name="turn">How far he goes round, in radians.</param>
    public Place PlaceFor(Fighter one, float radius, float turn = 0)
    {
        Place at = middle.Place;
        float wanted = at.Towards(one.Place).Facing + turn;
        Place[] taken =
        [
            .. middle.Scene!.Bodies
                .Where(other => other is Fighter { IsDead: false } && other != one && other != middle
                    && other.Place.DistanceTo(at) < Neighbourhood)
                .Select(static other => other.Destination),
        ];
        Place first = On(wanted);
        for (int step = 1; step * Step < MathF.PI; step++)
        {
            if (IsFree(first))
                return first;
            first = IsFree(On(wanted + (step * Step))) ? On(wanted + (step * Step)) : On(wanted - (step * Step));
        }
        return first;

        bool IsFree(Place place) => taken.All(other => other.DistanceTo(place) >= Room);

        Place On(float angle) => new Place(at.X + (radius * MathF.Sin(angle)), at.Y, at.Z + (radius * MathF.Cos(angle)), 0).Towards(at);
    }

    private sealed class Attacker(Fighter who)
    {
        public Fighter Who => who;

        public TimeSpan Seen { get; set; }

        public int Blows { get; set; }
    }
}
