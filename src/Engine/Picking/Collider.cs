using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Picking;

/// <summary>
/// A shape that can be hit by rays. It follows the position, rotation and scale of its node. Colliders don't collide with each other.
/// </summary>
public abstract class Collider : Component
{
    /// <summary>In the node's own space.</summary>
    public Vector3 Centre { get; set; }

    /// <summary>
    /// The distance along the ray at which it enters the shape, or null if it misses. A ray that starts inside doesn't hit.
    /// </summary>
    public float? Hit(Ray ray)
    {
        if (!Matrix4x4.Invert(Node.WorldMatrix, out var toLocal))
            return null;
        // The direction isn't normalised, so distances along the ray are those of the world.
        var origin = Vector3.Transform(ray.Origin, toLocal) - Centre;
        return HitLocal(origin, Vector3.TransformNormal(ray.Direction, toLocal));
    }

    /// <param name="origin">Relative to the centre.</param>
    /// <param name="direction">Of any length. The result is a multiple of it.</param>
    protected abstract float? HitLocal(Vector3 origin, Vector3 direction);

    protected internal override void OnEnabled() => World.Service<ColliderList>(static _ => new()).All.Add(this);

    protected internal override void OnDisabled() => World.Service<ColliderList>(static _ => new()).All.Remove(this);
}
