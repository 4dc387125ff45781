namespace Orrin.Client.Objects;

/// <summary>Another player.</summary>
public partial class CPlayerObject : CGameObject
{
    public static CPlayerObject? CObjAsCPlayer(CGameObject? cobj) => cobj as CPlayerObject;

    public static bool IsEscortLeaderForRole(CGameObject? obj) => obj is CPlayerObject player && player.IsEscortLeader();

    public static bool IsEscortMemberForRole(CGameObject? obj) => obj is CPlayerObject player && player.IsEscortMumber();

    /// <summary>The sound of a role's death, by its model; empty for an unknown one.</summary>
    public static string GetDieStr(string strRes) => Unbuilt.Here("");
}
