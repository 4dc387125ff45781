using Orrin.Client.Objects;
using Orrin.Engine;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units;

/// <summary>Mounts, marks, and the sack in which somebody is carried off.</summary>
public static partial class ModelLoader
{
    /// <summary>Puts the object on the mount that it has called, or takes it off.</summary>
    /// <param name="immediately">Without the rider climbing on.</param>
    /// <returns>Whether a mount is on its way.</returns>
    public static bool AssembleMount(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj, bool immediately) => Unbuilt.Here(false);

    /// <summary>Gives the object the mark that it wears, or takes it off.</summary>
    public static void AssembleMarker(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj) => Unbuilt.Here();

    public static void AssembleKidnap(Node? root, CGameObject? DataObj) => Unbuilt.Here();

    public static void DestroyAssembleKidnap(Node? root, CGameObject? DataObj) => Unbuilt.Here();

    /// <summary>Hangs something at the first point of a slot, in the size that it has. False when there is no such point.</summary>
    public static bool AttachmentPointObj(AttachmentPoint.Slot eSlot, Node? obj, Node? attackObj) => Unbuilt.Here(false);

    /// <summary>Destroys what hangs at the points of a slot.</summary>
    public static void DestoryAssembleModel(Node? go, AttachmentPoint.Slot slot) => Unbuilt.Here();

    /// <summary>Gives a model back, and everything that hangs at its points.</summary>
    public static void DestoryAssembleModel(Node? go) => Unbuilt.Here();
}
