using System.Linq;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// The attackers of one fighter. Each gets a place of his own around him. Only two attack at a time, while the others circle farther away
/// until it is their turn.
/// </summary>
internal sealed class Attackers(Fighter target)
{
    private const int AtOnce = 2;

    /// <summary>After this many blows, an attacker lets the next one have his turn.</summary>
    private const int Turn = 2;

    /// <summary>The least distance between two attackers, in metres.</summary>
    private const float Room = 1.5f;

    private const float Step = MathF.PI / 12;
    private const float Neighbourhood = 12;

    private static readonly TimeSpan s_memory = TimeSpan.FromSeconds(4);

    /// <summary>Ordered by turn: the first two attack.</summary>
    private readonly List<Attacker> _attackers = [];

    /// <summary>Whether a fighter may attack now. Attackers must ask regularly, or they lose their place.</summary>
    /// <param name="hasPriority">He never has to wait.</param>
    public bool MayAttack(Fighter one, bool hasPriority)
    {
        _attackers.RemoveAll(other => !other.Who.CanBeAttacked || other.Who.Scene != target.Scene
            || other.Seen + s_memory < ServerLoop.Now);
        Attacker? known = _attackers.Find(other => other.Who == one);
        if (known is null)
            _attackers.Insert(hasPriority ? 0 : _attackers.Count, known = new Attacker(one));
        known.Seen = ServerLoop.Now;
        return _attackers.IndexOf(known) < AtOnce;
    }

    /// <summary>Counts a blow. After every second one, the attacker goes to the end of the line.</summary>
    public void CountAttack(Fighter one, bool hasPriority)
    {
        if (hasPriority || _attackers.Find(other => other.Who == one) is not { } known || ++known.Blows % Turn != 0)
            return;
        _attackers.Remove(known);
        _attackers.Add(known);
    }

    /// <summary>The free place around the middle that is nearest to a fighter.</summary>
    /// <param name="angleOffset">Moves that place around the middle by this angle, in radians.</param>
    public Position FindPosition(Fighter one, float radius, float angleOffset = 0)
    {
        Position at = target.Position;
        float wanted = at.Towards(one.Position).Facing + angleOffset;
        Position[] taken =
        [
            .. target.Scene!.Entities
                .Where(other => other is Fighter { IsDead: false } && other != one && other != target
                    && other.Position.DistanceTo(at) < Neighbourhood)
                .Select(static other => other.Destination),
        ];
        Position first = On(wanted);
        for (int step = 1; step * Step < MathF.PI; step++)
        {
            if (IsFree(first))
                return first;
            first = IsFree(On(wanted + (step * Step))) ? On(wanted + (step * Step)) : On(wanted - (step * Step));
        }
        return first;

        bool IsFree(Position position) => taken.All(other => other.DistanceTo(position) >= Room);

        Position On(float angle) =>
            new Position(at.X + (radius * MathF.Sin(angle)), at.Y, at.Z + (radius * MathF.Cos(angle)), 0).Towards(at);
    }

    private sealed class Attacker(Fighter who)
    {
        public Fighter Who => who;

        public TimeSpan Seen { get; set; }

        public int Blows { get; set; }
    }
}
