using Orrin.Client.Resources;
using Orrin.Engine;

namespace Orrin.Client.Units;

/// <summary>Has the meshes of many equal things merged into one.</summary>
public sealed class MeshBakerBehavior : Component
{
    public static Action<string, AssetCallBack>? LoadRes { get; set; }

    public static Action<EngineObject?, bool, string>? DestroyObj { get; set; }

    public static void MeshBakerClear() => Unbuilt.Here();
}
