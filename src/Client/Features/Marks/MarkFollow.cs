using Orrin.Engine;

namespace Orrin.Client.Features.Marks;

/// <summary>Lets a mark float after its owner.</summary>
public sealed class MarkFollow : Component
{
    /// <summary>Follows a node from now on; null stays where it is.</summary>
    public void Reset(Node? target) => Unbuilt.Here();
}
