namespace Orrin.Client.Role;

/// <summary>Who hears the news of the guilds' melee.</summary>
public partial class CRoleObject
{
    public readonly UserDelegate meleeInfoCallBack = new();
    public readonly UserDelegate meleeBossRankCallBack = new();
    public readonly UserDelegate meleeGuardInfoCallBack = new();
}
