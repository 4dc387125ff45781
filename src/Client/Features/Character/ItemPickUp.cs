namespace Orrin.Client.Features.Character;

/// <summary>Things on the ground that the player can take.</summary>
public static partial class ItemPickUp
{
    public static void SetPickupDistance(int iSceneId) => Unbuilt.Here();

    public static void DestroyAll() => Unbuilt.Here();
}
