namespace Orrin.Engine.Picking;

/// <summary>The shapes of a world that can be hit now.</summary>
internal sealed class ColliderList
{
    public HashSet<Collider> All { get; } = [];
}
