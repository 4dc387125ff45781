using System.Numerics;
using Orrin.Engine;

namespace Orrin.Client.Resources;

/// <summary>Counts who uses which loaded asset.</summary>
public static class CacheObjects
{
    /// <summary>An active copy of a template at a place; null when the object is none.</summary>
    public static Node? Instantiate(EngineObject? source, Vector3 position, Quaternion rotation) => Unbuilt.Here<Node?>(null);
}
