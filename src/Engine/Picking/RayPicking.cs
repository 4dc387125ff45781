/*
 * Tests a ray against the world's ColliderList; Pick has PickAll build and sort the full list,
 * then takes its first element.
 */
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Picking;

public static class RayPicking
{
    /// <summary>Everything on the layers that the ray hits, nearest first.</summary>
    public static List<RayHit> PickAll(this World world, Ray ray, int layers = Camera.AllLayers, float maxDistance = float.PositiveInfinity)
    {
        var hits = new List<RayHit>();
        // Bit n of the mask admits layer n, so 5 admits layers 0 and 2. Colliders on other layers
        // skip the ray test.
        foreach (var collider in world.Service<ColliderList>(static _ => new()).All)
            if ((layers >> collider.Node.Layer & 1) != 0 && collider.Hit(ray) is { } distance && distance <= maxDistance)
                hits.Add(new(collider, distance, ray.At(distance)));
        // The sort is unstable: hits at equal distance come in no fixed order, so Pick may return
        // either.
        hits.Sort(static (one, other) => one.Distance.CompareTo(other.Distance));
        return hits;
    }

    /// <summary>The nearest hit, or null.</summary>
    public static RayHit? Pick(this World world, Ray ray, int layers = Camera.AllLayers, float maxDistance = float.PositiveInfinity) =>
        world.PickAll(ray, layers, maxDistance) is [var nearest, ..] ? nearest : null;
}
