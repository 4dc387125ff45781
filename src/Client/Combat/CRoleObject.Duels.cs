namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The role fights another player in a duel.</summary>
    public bool bPVP;
}
