namespace Orrin.Engine.Picking;

/// <summary>The enabled colliders of a world.</summary>
internal sealed class ColliderList
{
    public HashSet<Collider> All { get; } = [];
}
