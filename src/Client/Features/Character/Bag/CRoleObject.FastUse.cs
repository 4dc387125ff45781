namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Looks through the whole bag for things to use at once.</summary>
    public void OnResetFastUse() => Unbuilt.Here();
}
