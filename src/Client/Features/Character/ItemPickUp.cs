using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character;

/// <summary>Things on the ground that the player can take.</summary>
public static partial class ItemPickUp
{
    public static void SetPickupDistance(int iSceneId) => Unbuilt.Here();

    public static void DestroyAll() => Unbuilt.Here();

    /// <summary>Somebody has dropped something.</summary>
    public static void AddItemInfo(ValueList args) => Unbuilt.Here();

    /// <summary>Shows how things drop that the player has got already.</summary>
    public static void AddItemInfo(List<PackDataViewBaseItem> items) => Unbuilt.Here();
}
