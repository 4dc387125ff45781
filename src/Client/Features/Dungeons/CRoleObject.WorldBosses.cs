namespace Orrin.Client.Role;

// Told when the server has answered about the bosses of the world.
public partial class CRoleObject
{
    public readonly UserDelegate QueryBossBaseInfo = new();
    public readonly UserDelegate QueryBossRankInfo = new();
    public readonly UserDelegate QueryBossSelfRankInfo = new();
    public readonly UserDelegate QueryEliteStateInfo = new();
    public readonly UserDelegate QuerySingleEliteInfo = new();
}
