using Orrin.Engine.Drawing;

namespace Orrin.Engine.Picking;

public static class RayPicking
{
    /// <summary>Everything on the layers that the ray meets, nearest first.</summary>
    public static List<RayHit> PickAll(this World world, Ray ray, int layers = Camera.AllLayers, float furthest = float.PositiveInfinity)
    {
        var hits = new List<RayHit>();
        foreach (var collider in world.Service<ColliderList>(static _ => new()).All)
            if ((layers >> collider.Node.Layer & 1) != 0 && collider.Hit(ray) is { } distance && distance <= furthest)
                hits.Add(new(collider, distance, ray.At(distance)));
        hits.Sort(static (one, other) => one.Distance.CompareTo(other.Distance));
        return hits;
    }

    /// <summary>The nearest of them, or null.</summary>
    public static RayHit? Pick(this World world, Ray ray, int layers = Camera.AllLayers, float furthest = float.PositiveInfinity) =>
        world.PickAll(ray, layers, furthest) is [var nearest, ..] ? nearest : null;
}
