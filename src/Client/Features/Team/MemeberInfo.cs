namespace Orrin.Client.Features.Team;

/// <summary>A player in the list for invitations.</summary>
public sealed class MemeberInfo
{
    public int job;
    public int sex;
    public int level;

    public int power;
    public string name = "";

    public bool inTeam;
    public int vipLevel;
    public int nation;
}
