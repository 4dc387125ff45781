namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Gets on the escorted van, walking there first, or off it.</summary>
    public void EscortClimb(bool isOn) => Unbuilt.Here();
}
