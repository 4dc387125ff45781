using Orrin.Client.Resources;
using Orrin.Engine;
using Orrin.Framework;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Whose body it is: the player's own shows through what hides it.</summary>
public enum RoleTypeForCombine
{
    MainRole = 0,
    Other = 1,
}

/// <summary>Merges the parts of a model into one skin on the model's own bones.</summary>
public partial class CharacterCombineCustom : Component
{
    /// <summary>Names of all nodes of the model, as it was authored; <see cref="bones"/> holds the nodes in the same order.</summary>
    public List<string> boneNames { get; set; } = [];

    public List<Node> bones { get; set; } = [];

    public static Action<string, AssetCallBack>? LoadMat { get; set; }

    public static Action<EngineObject?>? DestroyCache { get; set; }

    /// <summary>The merged skin, once there is one.</summary>
    [NotStored]
    public SkinnedMeshRenderer? CombineSmr { get; private set; }

    /// <summary>The parts one by one.</summary>
    [NotStored]
    public SkinnedMeshRenderer[] OriSmrs { get; private set; } = [];

    /// <summary>Merges the parts that the model has now. While an earlier result stands, nothing happens.</summary>
    public void Combine(RoleTypeForCombine type, Action? callback) => Unbuilt.Here();

    /// <summary>Drops the merged skin.</summary>
    /// <param name="real">Also forgets the parts, and shows the model's own ones again.</param>
    public void DeleteCombine(bool real) => Unbuilt.Here();

    /// <summary>Lets the body become transparent, or solid again. The answer's "_Alpha" says how much is left.</summary>
    public Material? ChangeToFadeMat(bool real) => Unbuilt.Here<Material?>(null);
}
