namespace Orrin.Client.Presentation;

/// <summary>Loads effects and keeps them in pools.</summary>
public static partial class EffectLoader
{
    /// <summary>Empties the pools.</summary>
    public static void Clear() => Unbuilt.Here();
}
