namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Where the present step of a quest leads; empty when it leads nowhere.</summary>
    public string GetTaskUrl(int taskId) => Unbuilt.Here("");
}
