namespace Orrin.Client.Features.Equipment;

/// <summary>What the player's equipment has beyond its items.</summary>
public static partial class RoleEquipmentInfo
{
    public static void ClearData() => Unbuilt.Here();
}
