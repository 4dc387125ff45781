using Orrin.Client.Features.Guild;

namespace Orrin.Client.Role;

/// <summary>The role's name, guild and age.</summary>
public partial class CRoleObject
{
    private const int SecondsPerDay = 24 * 60 * 60;

    public string RoleName => Name;

    public string mRoleName => Name;

    public string GuildName => mstrGuildName;

    /// <summary>Whether the role belongs to a guild other than that of its nation.</summary>
    public bool IsJionGuild() => GuildLife.IsJoinGuild(Nation, GuildName);

    /// <summary>The age of the role in days, beginning with 1.</summary>
    public long OnCreateDay => ((long)(UtilTools.GetLocalDataTime() - DateTime.UnixEpoch).TotalSeconds - OnLineDay) / SecondsPerDay + 1;
}
