namespace Orrin.Client.Features.Equipment;

public static partial class RoleEquipmentInfo
{
    /// <summary>A new role is there.</summary>
    public static void Init() => Unbuilt.Here();
}
