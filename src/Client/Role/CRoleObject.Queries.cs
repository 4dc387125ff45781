using Orrin.Client.Features.Guild;

namespace Orrin.Client.Role;

/// <summary>What others ask about the role.</summary>
public partial class CRoleObject
{
    private const int SecondsOfDay = 24 * 60 * 60;

    public string RoleName => Name;

    public string mRoleName => Name;

    public string GuildName => mstrGuildName;

    /// <summary>Whether the role belongs to a guild that players have founded. Those without one count as their camp's.</summary>
    public bool IsJionGuild() => GuildLife.IsJoinGuild(Nation, GuildName);

    /// <summary>How many days ago the player made the role, beginning with 1.</summary>
    public long OnCreateDay => ((long)(UtilTools.GetLocalDataTime() - DateTime.UnixEpoch).TotalSeconds - OnLineDay) / SecondsOfDay + 1;
}
