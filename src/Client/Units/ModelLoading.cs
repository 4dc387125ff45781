using Orrin.Client.Resources;

namespace Orrin.Client.Units;

public partial class GameObjectUnit
{
    /// <summary>The loader of assets; null while they don't come from bundles. Nothing reads it.</summary>
    public static Action<string, AssetCallBack, LoadedWeight, TYPERES>? thridPardResourManager { get; set; }
}
