using Orrin.Client.Features.Social;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Notes who calls for help.</summary>
    public void AddHelper(HelperData caller) => Unbuilt.Here();
}
