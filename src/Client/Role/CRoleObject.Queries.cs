using Orrin.Client.Features.Guild;

namespace Orrin.Client.Role;

/// <summary>Questions that other code asks about the role.</summary>
public partial class CRoleObject
{
    private const int SecondsOfDay = 24 * 60 * 60;

    public string RoleName => Name;

    public string mRoleName => Name;

    public string GuildName => mstrGuildName;

    /// <summary>Whether the role belongs to a guild founded by players. Roles without one are listed under their nation's guild.</summary>
    public bool IsJionGuild() => GuildLife.IsJoinGuild(Nation, GuildName);

    /// <summary>The day of the role's life; the day of its creation is 1.</summary>
    public long OnCreateDay => ((long)(UtilTools.GetLocalDataTime() - DateTime.UnixEpoch).TotalSeconds - OnLineDay) / SecondsOfDay + 1;
}
