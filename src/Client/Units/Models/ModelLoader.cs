using Orrin.Client.Objects;
using Orrin.Engine;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units;

/// <summary>What has just been put on a body.</summary>
public enum AssembleElement
{
    BaseFBX = 0,
    Mount = 1,
    Marker = 2,
}

/// <summary>Puts together the bodies of the objects in the scene, below the roots of their units.</summary>
public static partial class ModelLoader
{
    public const string MOUNT = "MOUNT";
    public const string MARKER = "MARKER";
    public const string FBX = "FBX";

    /// <summary>Gives an object the body that its properties ask for. One that it has already stays.</summary>
    public static void LoadModel(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj) => Unbuilt.Here();

    public static void AssembleBaseFBX(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj) => Unbuilt.Here();

    /// <summary>Dresses a body anew: clothes, weapon and head.</summary>
    /// <param name="callback">Runs when all parts have arrived.</param>
    public static void LoadFashion(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj, Action? callback) => Unbuilt.Here();

    /// <summary>Whether an object wears clothes of its own, instead of being one whole model.</summary>
    public static bool NeedAssmbleFashion(IGameSceneObject? SceneObj, CGameObject? DataObj) => Unbuilt.Here(false);

    /// <summary>Whether everything that was asked for the object is there.</summary>
    public static bool CanAssemeble(CGameObject? DataObj) => Unbuilt.Here(false);

    /// <summary>Gives the body, the mount and the mark of an object back.</summary>
    public static void DelUnuseRes(CGameObject? cobj) => Unbuilt.Here();

    /// <summary>Whether a quest has turned the object into something else.</summary>
    public static bool bTaskModel(CGameObject? cobj) => Unbuilt.Here(false);

    public static bool bAddAnimationEventListener(CGameObject? cobj) => Unbuilt.Here(true);

    /// <summary>Takes everything off a body that hangs at its points. It is hidden, and its owners hang it up again.</summary>
    public static void RemoveAttackPointChild(Node? root) => Unbuilt.Here();
}
