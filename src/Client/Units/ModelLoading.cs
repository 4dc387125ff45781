using Orrin.Client.Resources;

namespace Orrin.Client.Units;

/// <summary>An object of the scene.</summary>
public partial class GameObjectUnit
{
    /// <summary>Loads what units need; null while assets don't come from bundles.</summary>
    public static Action<string, AssetCallBack, LoadedWeight, TYPERES>? thridPardResourManager { get; set; }
}
