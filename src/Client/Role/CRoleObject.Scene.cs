namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Tells the server that the role is ready, once the scene and its body are there.</summary>
    public void CheckClientIsReady() => Unbuilt.Here();
}
