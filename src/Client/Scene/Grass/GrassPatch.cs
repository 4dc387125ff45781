using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Grass;

/// <summary>The plants of a patch as they are shown. Those that somebody has touched sway up, stay bent for a moment and come back slowly.</summary>
internal sealed class GrassPatch(Mesh mesh, Node node)
{
    private const float RiseSpeed = 3;
    private const float FallSpeed = 0.6f;
    private const float HoldSeconds = 0.5f;

    /// <summary>Who is so much higher flies over the grass.</summary>
    private const float FlyingHeight = 5;

    /// <summary>What a bend of 1 adds to how a plant sways.</summary>
    private const float SwayOfBend = 0.25f;

    private readonly Dictionary<int, Movement> _moving = [];

    private enum Phase
    {
        Rising,
        Holding,
        Falling,
    }

    private readonly record struct Movement(Phase Phase, float From, float To, float Time)
    {
        public float Bend => Phase switch
        {
            Phase.Rising => float.Lerp(From, To, Math.Min(1, Time * RiseSpeed)),
            Phase.Holding => To,
            _ => float.Lerp(To, 0, Math.Min(1, Time * FallSpeed)),
        };

        public Movement Advance(float seconds)
        {
            float time = Time + seconds;
            float length = Phase switch { Phase.Rising => 1 / RiseSpeed, Phase.Holding => HoldSeconds, _ => 1 / FallSpeed };
            return time < length ? this with { Time = time } : this with { Phase = Phase + 1, Time = 0 };
        }
    }

    public void Bend(Vector3 position, float radius, float scale)
    {
        if (node == null || !IsNear(position, radius))
            return;
        var local = position - node.Position;
        for (int plant = 0; plant < mesh.Positions.Length / 4; plant++)
        {
            var way = local - mesh.Positions[plant * 4];
            float distance = new Vector2(way.X, way.Z).Length();
            if (distance > radius || way.Y > FlyingHeight)
                continue;
            float bend = (scale - 1) * (1 - distance / radius);
            float now = _moving.TryGetValue(plant, out var movement) ? movement.Bend : 0;
            if (bend > now)
                _moving[plant] = new(Phase.Rising, now, bend, 0);
        }
    }

    public void Update(float seconds)
    {
        if (_moving.Count == 0)
            return;
        var tangents = mesh.Tangents!;
        foreach (var (plant, movement) in _moving)
        {
            var next = movement.Advance(seconds);
            bool isOver = next.Phase > Phase.Falling;
            tangents[plant * 4 + 1].Z = tangents[plant * 4 + 2].Z = 1 + (isOver ? 0 : next.Bend * SwayOfBend);
            if (isOver)
                _moving.Remove(plant);
            else
                _moving[plant] = next;
        }
        mesh.Tangents = tangents;
    }

    /// <summary>Shows the plants only while somebody may see them.</summary>
    public void ShowWithin(Vector3 viewer, float distance)
    {
        bool isNear = IsNear(viewer, distance);
        if (node.Active != isNear)
            node.Active = isNear;
    }

    public void Destroy()
    {
        node.OrNull()?.Destroy();
        mesh.Release();
    }

    private bool IsNear(Vector3 position, float radius)
    {
        var away = Vector3.Abs(position - node.Position - mesh.Bounds.Centre) - mesh.Bounds.Extents;
        return away.X < radius && away.Z < radius;
    }
}
