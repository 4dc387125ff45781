using Orrin.Client.Objects;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The highest rank.</summary>
    public static int rankMaxCnt { get; } = Unbuilt.Here(74);

    /// <summary>The key of a rank's name in the object's nation; null when there is no such rank.</summary>
    public static string? GetRankName(CGameObject? obj, int lv) => Unbuilt.Here<string?>(null);

    /// <summary>The sprite behind a rank's name in the object's nation.</summary>
    public static string? GetRankBack(CGameObject? obj, int lv) => Unbuilt.Here<string?>(null);
}
