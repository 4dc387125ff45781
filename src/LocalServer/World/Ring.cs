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

    private static readonly TimeSpan s_memory = TimeSpan.FromSeconds(4);

    /// <summary>In the order of their turns.</summary>
    private readonly List<Attacker> _attackers = [];

    /// <summary>Whether somebody may strike now. He asks in each of his thoughts, or is forgotten.</summary>
    /// <param name="leads">He never waits.</param>
    public bool IsInTurn(Fighter one, bool leads)
    {
        _attackers.RemoveAll(other => !other.Who.CanBeStruck || other.Who.Scene != middle.Scene || other.Seen + s_memory < ServerLoop.Now);
        Attacker? known = _attackers.Find(other => other.Who == one);
        if (known is null)
            _attackers.Insert(leads ? 0 : _attackers.Count, known = new Attacker(one));
        known.Seen = ServerLoop.Now;
        return _attackers.IndexOf(known) < AtOnce;
    }

    /// <summary>Counts a blow. After some of them another one has his turn.</summary>
    public void Count(Fighter one, bool leads)
    {
        if (leads || _attackers.Find(other => other.Who == one) is not { } known || ++known.Blows % Turn != 0)
            return;
        _attackers.Remove(known);
        _attackers.Add(known);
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
