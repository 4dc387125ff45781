namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Goes to an activity or opens its window.</summary>
    public void OnClickActivity(Activity? activity) => Unbuilt.Here();
}
