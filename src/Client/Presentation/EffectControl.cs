using Orrin.Engine;

namespace Orrin.Client.Presentation;

/// <summary>The effects of the scene and their budget.</summary>
public static class EffectControl
{
    /// <summary>Gives a running effect back to its cache; other nodes stay as they are.</summary>
    public static void DestroyEffect(Node? node) => Unbuilt.Here();

    /// <summary>Ends all effects that have a name.</summary>
    public static void Clear() => Unbuilt.Here();
}
