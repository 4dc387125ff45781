namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Once a frame while the role stands in a scene.</summary>
    public void MainRoleUpdate() => Unbuilt.Here();
}
