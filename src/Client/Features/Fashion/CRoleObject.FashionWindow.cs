namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Whether the role can try on clothes now.</summary>
    public bool CanOpenFashionPanel() => Unbuilt.Here(true);
}
