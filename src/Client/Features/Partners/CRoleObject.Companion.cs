namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The partner that walks with the role.</summary>
    public CNpcObject? mPartner;

    /// <summary>Its partner has come, or looks different now.</summary>
    public void SetMyPartner(CNpcObject partner) => Unbuilt.Here();
}
