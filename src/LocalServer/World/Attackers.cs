using System.Linq;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>
/// Coordinates the attackers of one target, and spreads them around it. Only two monsters attack at a time, while the others circle
/// farther away until it is their turn.
/// </summary>
internal sealed class Attackers(Fighter target)
{
    private const int MaxActive = 2;
    private const int AttacksPerTurn = 2;

    /// <summary>The minimum distance to other fighters, in metres.</summary>
    private const float MinSpacing = 1.5f;

    private const float AngleStep = MathF.PI / 12;
    private const float NeighbourRadius = 12;

    private static readonly TimeSpan s_requestTimeout = TimeSpan.FromSeconds(4);

    /// <summary>Ordered by turn: the first two attack.</summary>
    private readonly List<Attacker> _attackers = [];

    /// <summary>Whether an attacker may attack now. It must ask every few seconds, or it loses its turn.</summary>
    /// <param name="hasPriority">Whether a new attacker comes first in the queue.</param>
    public bool MayAttack(Fighter attacker, bool hasPriority)
    {
        _attackers.RemoveAll(other => !other.Fighter.CanBeAttacked || other.Fighter.Scene != target.Scene
            || other.LastRequest + s_requestTimeout < ServerLoop.Now);
        Attacker? entry = _attackers.Find(other => other.Fighter == attacker);
        if (entry is null)
            _attackers.Insert(hasPriority ? 0 : _attackers.Count, entry = new Attacker(attacker));
        entry.LastRequest = ServerLoop.Now;
        return _attackers.IndexOf(entry) < MaxActive;
    }

    /// <summary>Counts an attack. After every second one, an attacker without priority goes to the end of the queue.</summary>
    public void CountAttack(Fighter attacker, bool hasPriority)
    {
        if (hasPriority || _attackers.Find(other => other.Fighter == attacker) is not { } entry
            || ++entry.AttackCount % AttacksPerTurn != 0)
            return;
        _attackers.Remove(entry);
        _attackers.Add(entry);
    }

    /// <summary>A position around the target, near the attacker and free if possible.</summary>
    /// <param name="angleOffset">Moves that position around the target by this angle, in radians.</param>
    public Position FindPosition(Fighter attacker, float radius, float angleOffset = 0)
    {
        Position centre = target.Position;
        float angle = centre.Towards(attacker.Position).Facing + angleOffset;
        Position[] occupied =
        [
            .. target.Scene!.Entities
                .Where(other => other is Fighter { IsDead: false } && other != attacker && other != target
                    && other.Position.DistanceTo(centre) < NeighbourRadius)
                .Select(static other => other.Destination),
        ];
        Position candidate = PositionAt(angle);
        for (int step = 1; step * AngleStep < MathF.PI; step++)
        {
            if (IsFree(candidate))
                return candidate;
            candidate = IsFree(PositionAt(angle + (step * AngleStep))) ? PositionAt(angle + (step * AngleStep))
                : PositionAt(angle - (step * AngleStep));
        }
        return candidate;

        bool IsFree(Position position) => occupied.All(other => other.DistanceTo(position) >= MinSpacing);

        Position PositionAt(float angle) =>
            new Position(centre.X + (radius * MathF.Sin(angle)), centre.Y, centre.Z + (radius * MathF.Cos(angle)), 0).Towards(centre);
    }

    private sealed class Attacker(Fighter fighter)
    {
        public Fighter Fighter => fighter;

        public TimeSpan LastRequest { get; set; }

        public int AttackCount { get; set; }
    }
}
