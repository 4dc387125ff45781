namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Walks to whom the guild wants caught.</summary>
    public void FindRoadGuildKidnapper() => Unbuilt.Here();
}
