using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Picking;

/// <summary>A shape that rays hit. It moves, turns and grows with its node; nothing collides with it.</summary>
public abstract class Collider : Component
{
    /// <summary>In the node's own space.</summary>
    public Vector3 Centre { get; set; }

    /// <summary>How far along the ray the shape begins, or null when the ray misses. A ray from inside doesn't hit.</summary>
    public float? Hit(Ray ray)
    {
        if (!Matrix4x4.Invert(Node.WorldMatrix, out var toLocal))
            return null;
        // Lengths along the ray stay those of the world, since the direction isn't made shorter again.
        var origin = Vector3.Transform(ray.Origin, toLocal) - Centre;
        return HitLocal(origin, Vector3.TransformNormal(ray.Direction, toLocal));
    }

    /// <param name="origin">Seen from the centre.</param>
    /// <param name="direction">Of any length, which is the unit of the result.</param>
    protected abstract float? HitLocal(Vector3 origin, Vector3 direction);

    protected internal override void OnEnabled() => World.Service<ColliderList>(static _ => new()).All.Add(this);

    protected internal override void OnDisabled() => World.Service<ColliderList>(static _ => new()).All.Remove(this);
}
