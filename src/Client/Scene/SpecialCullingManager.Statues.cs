using Orrin.Framework.Values;

namespace Orrin.Client.Scene;

public static partial class SpecialCullingManager
{
    /// <summary>The server tells whose statues stand in the scene.</summary>
    public static void AddForceVisualObj(int id, ValueList args, object? context) => Unbuilt.Here();
}
