using Orrin.Client.Scene;
using Orrin.Data.Tables;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The daily dungeons by the kind of their scene.</summary>
    public static readonly Dictionary<SceneMode, List<SecretItemTpl>> m_dailyZones = [];
}
