using Orrin.Client.Scene;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The daily dungeons by the kind of their scene.</summary>
    public static readonly Dictionary<SceneMode, List<SecretItemTpl>> m_dailyZones = [];
}
