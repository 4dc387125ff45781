namespace Orrin.Client.Features.GuildWar;

/// <summary>A guild's flag in the scene.</summary>
public sealed class SceneFlagInfo
{
    public int id;
    public string guildName = "";
    public int flagType;
}
