using Orrin.Engine;

namespace Orrin.Client.Units;

/// <summary>Bodies outside the scene's objects: in windows, as statues, in films.</summary>
public static partial class ModelLoader
{
    /// <param name="bCacheObject">Takes the model out of the pool.</param>
    /// <param name="multiple">Lets what was asked for before go on loading.</param>
    public static void LoadModelForCustom(AssembleRoleForCustom? assemb, bool bCacheObject, bool multiple) => Unbuilt.Here();

    /// <summary>Dresses a body that the request already has: clothes with their head, or the weapon.</summary>
    public static void AssembleFashionModelForCustom(AssembleRoleForCustom? assemb, RehandlePart part) => Unbuilt.Here();

    /// <summary>Seats the body on the request's mount, or takes it off.</summary>
    public static void AssembleMountModelForCustom(AssembleRoleForCustom? assemb) => Unbuilt.Here();

    public static void AssembleMarkerModelForCustom(AssembleRoleForCustom? assemb) => Unbuilt.Here();

    /// <summary>Shows every part of a model.</summary>
    public static void AssembleStart(Node? oModel) => Unbuilt.Here();
}
