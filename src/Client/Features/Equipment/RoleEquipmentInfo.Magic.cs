namespace Orrin.Client.Features.Equipment;

public static partial class RoleEquipmentInfo
{
    /// <summary>The magic in a piece of equipment, a key of its table; empty for none.</summary>
    public static string GetEnchantingIdByIndex(int index) => Unbuilt.Here("");
}
