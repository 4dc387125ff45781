using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>The list of all guilds, and their members.</summary>
public static class GuildBook
{
    public const int MinLevel = 7;

    /// <summary>The notice for players without a guild.</summary>
    internal const string NoGuild = "ChatPanel_NoGuild";

    private const int NoPost = 10;
    private const long SecondsPerDay = 24 * 60 * 60;

    private sealed class Book
    {
        public List<Guild> Guilds { get; } = [];

        /// <summary>The names of former guilds, and when they ended.</summary>
        public Dictionary<string, long> Ended { get; } = [];

        /// <summary>The guilds and travellers of the tables that <see cref="DoOnce"/> has handled.</summary>
        public HashSet<string> Known { get; } = [];
    }

    /// <summary>The strongest first.</summary>
    public static IReadOnlyList<Guild> All(GameWorld world) =>
        [.. world.Notes<Book>().Guilds.OrderByDescending(guild => guild.Power(world))];

    /// <summary>All guilds in no particular order. This is much faster than <see cref="All"/>, which sorts them.</summary>
    internal static Guild[] EachGuild(GameWorld world) => [.. world.Notes<Book>().Guilds];

    public static Guild? Find(GameWorld world, string name) =>
        world.Notes<Book>().Guilds.Find(guild => guild.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>The guild of a member. Null for soldiers who only bear its name.</summary>
    public static Guild? Of(Player role) =>
        role.Guild.Length > 0 && Find(role.World, role.Guild) is { } guild && guild.Member(role) is not null ? guild : null;

    /// <summary>Counted from 1.</summary>
    public static int RankOf(GameWorld world, Guild guild) =>
        1 + All(world).Select(static (other, index) => (other, index)).First(entry => entry.other == guild).index;

    /// <summary>
    /// Handles a request of guild members. Other players, and members with a lower post, get a notice, unless the client has sent the
    /// request by itself.
    /// </summary>
    internal static void On(
        FeatureTable features, CSGuildMsg message, Action<Player, Guild, Request> handler, GuildPosition lowest = GuildPosition.GUILDER) =>
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD, message, (player, request) =>
        {
            Guild? guild = Of(player);
            GuildMember? member = guild?.Member(player);
            if (member?.Post <= lowest)
                handler(player, guild!, request);
            else if (!AutomaticRequests.Contains(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)message))
                Refusals.Note(player,
                    member is null ? NoGuild : lowest == GuildPosition.MASTER ? "guild_for_master" : "guild_for_officers");
        });

    internal static void Send(Player player, SCGuildMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD, [message, .. values]);

    /// <summary>Answers a request about a guild or a member.</summary>
    /// <param name="refusal">The key of the text that says why not; null for success.</param>
    internal static void TellResult(Player player, SCGuildMsg message, string name, string? refusal) =>
        Send(player, message, [refusal is null, new WideStr(name), .. refusal is null ? (object[])[] : [0, refusal]]);

    /// <summary>Travellers who live in a scene always count as online.</summary>
    internal static bool IsOnline(Player role) => role.IsOnline || role.Traveller is { Scene: not 0 };

    /// <summary>The name of a former guild stays taken for a day.</summary>
    internal static bool IsNameFree(GameWorld world, string name) => Find(world, name) is null
        && !Enumerable.Range(1, 2).Any(nation => world.Tables.Get<GameConfigData>().GetTemplate($"GuildNameNation{nation}")?.Value == name)
        && !(world.Notes<Book>().Ended.TryGetValue(name, out long ended) && ended + SecondsPerDay > world.UnixTime);

    internal static Guild CreateGuild(GameWorld world, string name)
    {
        var guild = new Guild { Name = name };
        for (GuildBuildingType type =
            GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING; type < GuildBuildingType.BUILD_BUILDING_TYPE_MAX; type++)
            guild.Buildings[type] = new GuildBuilding();
        guild.Buildings[GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING].Level = 1;
        guild.Treasures[GuildRareTreasureType.GUILD_RARE_TREASURE_WELKIN] = 1;
        guild.Numbers[GuildNumType.GUILD_NUM_ANDINGDU] = guild.Numbers[GuildNumType.GUILD_NUM_JIANKANDU] = world.Constant(
            "GuildMaxHealthDegree");
        guild.Numbers[GuildNumType.GUILD_NUM_XINGDONGLI] = world.Constant("GuildMaxActionPoint") / 2;
        world.Notes<Book>().Guilds.Add(guild);
        return guild;
    }

    /// <summary>Runs an action only once, even if the server is restarted.</summary>
    internal static void DoOnce(GameWorld world, string key, Action action)
    {
        if (world.Notes<Book>().Known.Add(key))
            action();
    }

    /// <summary>Players who have quit a guild must wait before they join one again.</summary>
    internal static bool HasJustLeft(Player role) =>
        role.Get(ObjPropDefine.QuitGuildDate, 0L) + (role.World.Constant("QuitGuildCD") * 3600L) > role.World.UnixTime;

    /// <summary>Why a player can't join any guild now, or null.</summary>
    internal static string? JoinRefusal(Player role) =>
        role.Guild.Length > 0 ? "guild_leave_first"
        : role.Level < MinLevel ? "guild_too_young"
        : HasJustLeft(role) ? "guild_just_left"
        : null;

    /// <summary>Players who have chosen a nation can only join its guilds. All others can join any guild.</summary>
    internal static bool IsOfNation(Guild guild, Player role) =>
        role.Traveller is not null || !Nations.Citizens.HasChosen(role) || role.Nation == guild.Nation;

    /// <summary>Why a guild doesn't accept a player, or null.</summary>
    internal static string? GuildRefusal(Guild guild, Player role) =>
        guild.IsFull ? "guild_is_full"
        : !IsOfNation(guild, role) ? "guild_is_foreign"
        : role.Level < guild.LeastLevel || role.Level > Math.Max(guild.MostLevel, guild.LeastLevel) ? "guild_wants_levels"
        : role.Power < guild.LeastPower ? "guild_wants_power"
        : null;

    internal static void Join(Guild guild, Player role, GuildPosition post = GuildPosition.GUILDER)
    {
        GameWorld world = role.World;
        foreach (Guild other in world.Notes<Book>().Guilds.Where(other => other.Applicants.Remove(role.Uid)))
            TellOfApplicants(world, other);
        guild.SendToMembers(world, SCGuildMsg.SC_GUILD_MEMBER_JOIN_BROADCAST, new WideStr(role.Name),
            role.Get(ObjPropDefine.PropVipLevel, 0));
        guild.Members.Add(new GuildMember { Uid = role.Uid, Post = post, Seen = world.UnixTime });
        guild.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_TYPE_JOIN, role.Name);
        SyncGuild(role);
        GuildPeople.ShowMembers(world, guild);
    }

    /// <summary>
    /// Removes a member. When its last role leaves, a guild ends, even if it has members whose roles were deleted. Guilds with
    /// <see cref="Guild.Strangers"/> go on.
    /// </summary>
    internal static void RemoveMember(GameWorld world, Guild guild, long uid)
    {
        guild.Members.RemoveAll(member => member.Uid == uid);
        guild.Vote?.Votes.Remove(uid);
        if (world.RoleOrDeleted(uid) is { } role)
            SyncGuild(role);
        GuildPeople.ShowMembers(world, guild);
        if (guild.Strangers is not null || guild.Roles(world).Any())
            return;
        world.Notes<Book>().Guilds.Remove(guild);
        foreach (Player applicant in guild.Applicants.Keys.Select(world.Role).OfType<Player>().ToArray())
            GuildDoors.Decline(guild, applicant);
        world.Notes<Book>().Ended[guild.Name] = world.UnixTime;
    }

    internal static void SetPost(Guild guild, Player role, GuildPosition post)
    {
        guild.Member(role)!.Post = post;
        SyncGuild(role);
        GuildPeople.ShowMembers(role.World, guild);
        Send(role, SCGuildMsg.SC_GUILD_NEW_APPLY, guild.Member(role)!.IsOfficer && guild.Applicants.Count > 0);
    }

    /// <summary>Updates the role's properties that tell clients about its guild.</summary>
    internal static void SyncGuild(Player role)
    {
        Guild? guild = role.World.Notes<Book>().Guilds.Find(guild => guild.Member(role) is not null);
        role.Set(ObjPropDefine.PropGuildPosition, guild is null ? NoPost : (int)guild.Member(role)!.Post);
        role.Set(ObjPropDefine.PropGuildShortName, guild?.ShortName ?? "");
        role.Set(ObjPropDefine.PropGuildIdentifying, guild?.Icon ?? 0);
        role.Set(ObjPropDefine.PropGuildLevel, guild?.Level ?? 0);
        role.Set(ObjPropDefine.PropGuildName, guild?.Name ?? "");
        if (role.Scene is null)
            Friends.UpdateFriends(role);
    }

    /// <summary>Shows the officers whether there are applicants.</summary>
    internal static void TellOfApplicants(GameWorld world, Guild guild) =>
        guild.SendToOfficers(world, SCGuildMsg.SC_GUILD_NEW_APPLY, guild.Applicants.Count > 0);

    internal static void SendLetter(Player role, string title, string text, Guild guild) =>
        Letters.Send(role, title, $"{text},{guild.Name}");
}
