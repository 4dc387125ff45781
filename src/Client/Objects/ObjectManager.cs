using Orrin.Client.Role;

namespace Orrin.Client.Objects;

/// <summary>The objects of the scene.</summary>
public static partial class ObjectManager
{
    /// <summary>The player's role while it is in the world.</summary>
    public static CRoleObject? mRole { get; set; }
}
