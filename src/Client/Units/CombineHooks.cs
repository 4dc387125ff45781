using Orrin.Client.Resources;
using Orrin.Engine;

namespace Orrin.Client.Units;

/// <summary>Merges the parts of a model into one skin.</summary>
public static class CharacterCombineControl
{
    public static Action<EngineObject?>? DestroyCache { get; set; }

    /// <summary>Forgets the models that wait.</summary>
    public static void Clear() => Unbuilt.Here();
}

/// <summary>Bakes the meshes of a model.</summary>
public static class MeshBakerBehavior
{
    public static Action<string, AssetCallBack>? LoadRes { get; set; }

    public static Action<EngineObject?, bool, string>? DestroyObj { get; set; }

    public static void MeshBakerClear() => Unbuilt.Here();
}
