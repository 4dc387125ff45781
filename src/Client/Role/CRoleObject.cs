using Orrin.Client.Objects;

namespace Orrin.Client.Role;

/// <summary>The player's own role.</summary>
public partial class CRoleObject : CGameObject
{
}
