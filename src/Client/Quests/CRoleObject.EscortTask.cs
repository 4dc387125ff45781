namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Goes on with the escort.</summary>
    public void DoEscortTask() => Unbuilt.Here();
}
