namespace Orrin.Client.Features.GuildWar;

/// <summary>Which guild holds a city.</summary>
/// <param name="guildOwn">Its name; empty while nobody holds the city.</param>
public sealed record CCityGuildListData(int cityId, string guildOwn, int guildIcon, string guildShortName);

/// <summary>How the guild stands that holds a city.</summary>
public sealed record CCityGuildInfoData(
    int cityId, int cityLevel, string guildOwn, int guildLevel, long guildMoney, long guildRes, long guildHowRich);
