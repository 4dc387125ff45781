using Orrin.Client.Resources;
using Orrin.Engine;

namespace Orrin.Client.Units;

/// <summary>Merges the parts of a model into one skin on the model's own bones.</summary>
public partial class CharacterCombineCustom : Component
{
    /// <summary>Names of all nodes of the model, as it was authored; <see cref="bones"/> holds the nodes in the same order.</summary>
    public List<string> boneNames { get; set; } = [];

    public List<Node> bones { get; set; } = [];

    public static Action<string, AssetCallBack>? LoadMat { get; set; }

    public static Action<EngineObject?>? DestroyCache { get; set; }
}
