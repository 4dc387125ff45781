using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>All guilds: who belongs to which, who comes and who goes.</summary>
public static class GuildBook
{
    public const int LeastLevel = 7;

    /// <summary>What somebody without a guild is told who wants something of it.</summary>
    internal const string NoGuild = "ChatPanel_NoGuild";

    private const int NoPost = 10;
    private const long Day = 24 * 60 * 60;

    private sealed class Book
    {
        public List<Guild> Guilds { get; } = [];

        /// <summary>The names of guilds that are no more, and when they ended.</summary>
        public Dictionary<string, long> Ended { get; } = [];

        /// <summary>Guilds and travellers of the tables that have found their place once.</summary>
        public HashSet<string> Known { get; } = [];
    }

    /// <summary>The strongest comes first.</summary>
    public static IReadOnlyList<Guild> All(GameWorld world) =>
        [.. world.Notes<Book>().Guilds.OrderByDescending(guild => guild.Power(world))];

    /// <summary>In no order, which takes long to find: for whoever looks after all of them again and again.</summary>
    internal static Guild[] Each(GameWorld world) => [.. world.Notes<Book>().Guilds];

    public static Guild? Find(GameWorld world, string name) =>
        world.Notes<Book>().Guilds.Find(guild => guild.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>The guild to which somebody belongs. Soldiers only bear the name of the one for which they fight.</summary>
    public static Guild? Of(Player role) =>
        role.Guild.Length > 0 && Find(role.World, role.Guild) is { } guild && guild.Member(role) is not null ? guild : null;

    /// <summary>Counted from 1.</summary>
    public static int RankOf(GameWorld world, Guild guild) =>
        1 + All(world).Select(static (one, index) => (one, index)).First(place => place.one == guild).index;

    /// <summary>
    /// Answers members of a guild. Others, and those whose post is too low, hear that this is why, unless only a list was asked for.
    /// </summary>
    internal static void On(
        FeatureTable features, CSGuildMsg about, Action<Player, Guild, Request> answer, GuildPosition lowest = GuildPosition.GUILDER) =>
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD, about, (player, request) =>
        {
            Guild? guild = Of(player);
            GuildMember? member = guild?.Member(player);
            if (member?.Post <= lowest)
                answer(player, guild!, request);
            else if (!Unasked.Contains(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)about))
                Refusals.Note(player,
                    member is null ? NoGuild : lowest == GuildPosition.MASTER ? "guild_for_master" : "guild_for_officers");
        });

    internal static void Tell(Player player, SCGuildMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD, [about, .. values]);

    /// <summary>Answers a wish that is about a name.</summary>
    /// <param name="refusal">The key of the text that says why not; null when it is done.</param>
    internal static void TellResult(Player player, SCGuildMsg about, string name, string? refusal) =>
        Tell(player, about, [refusal is null, new WideStr(name), .. refusal is null ? (object[])[] : [0, refusal]]);

    /// <summary>Travellers are here while they are on their way somewhere.</summary>
    internal static bool IsHere(Player role) => role.IsPlayed || role.Traveller is { Scene: not 0 };

    /// <summary>Whether a name is free. One of a guild that has ended is so a day later.</summary>
    internal static bool IsFree(GameWorld world, string name) => Find(world, name) is null
        && !Enumerable.Range(1, 2).Any(nation => world.Tables.Get<GameConfigData>().GetTemplate($"GuildNameNation{nation}")?.Value == name)
        && !(world.Notes<Book>().Ended.TryGetValue(name, out long ended) && ended + Day > world.Seconds);

    internal static Guild Found(GameWorld world, string name)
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

    /// <summary>Does something once for each guild and each traveller of the tables.</summary>
    internal static void Once(GameWorld world, string matter, Action action)
    {
        if (world.Notes<Book>().Known.Add(matter))
            action();
    }

    /// <summary>Whether somebody has left a guild so lately that he can't join another yet.</summary>
    internal static bool HasJustLeft(Player role) =>
        role.Get(ObjPropDefine.QuitGuildDate, 0L) + (role.World.Constant("QuitGuildCD") * 3600L) > role.World.Seconds;

    /// <summary>Why somebody can't join any guild now, in words for himself; null when he could.</summary>
    internal static string? HindranceOf(Player role) =>
        role.Guild.Length > 0 ? "guild_leave_first"
        : role.Level < LeastLevel ? "guild_too_young"
        : HasJustLeft(role) ? "guild_just_left"
        : null;

    /// <summary>A player who has chosen a nation belongs only to a guild of it. Travellers go with whoever takes them.</summary>
    internal static bool IsOfNation(Guild guild, Player role) =>
        role.Traveller is not null || !Nations.Citizens.HasChosen(role) || role.Nation == guild.Nation;

    /// <summary>Why a guild doesn't take somebody like him; null when it does.</summary>
    internal static string? RefusalOf(Guild guild, Player role) =>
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
        guild.Tell(world, SCGuildMsg.SC_GUILD_MEMBER_JOIN_BROADCAST, new WideStr(role.Name), role.Get(ObjPropDefine.PropVipLevel, 0));
        guild.Members.Add(new GuildMember { Uid = role.Uid, Post = post, Seen = world.Seconds });
        guild.Note(world.Seconds, GuildLogType.GUILD_LOG_TYPE_JOIN, role.Name);
        Dress(role);
        GuildPeople.ShowMembers(world, guild);
    }

    /// <summary>
    /// Somebody belongs to his guild no more, or is no more. The last one ends it; members whose roles were deleted don't keep it.
    /// </summary>
    internal static void Part(GameWorld world, Guild guild, long uid)
    {
        guild.Members.RemoveAll(member => member.Uid == uid);
        if (world.RoleOrDeleted(uid) is { } role)
            Dress(role);
        GuildPeople.ShowMembers(world, guild);
        if (guild.Strangers is not null || guild.Roles(world).Any())
            return;
        world.Notes<Book>().Guilds.Remove(guild);
        foreach (Player applicant in guild.Applicants.Keys.Select(world.Role).OfType<Player>().ToArray())
            GuildDoors.Decline(guild, applicant);
        world.Notes<Book>().Ended[guild.Name] = world.Seconds;
    }

    internal static void SetPost(Guild guild, Player role, GuildPosition post)
    {
        guild.Member(role)!.Post = post;
        Dress(role);
        GuildPeople.ShowMembers(role.World, guild);
        Tell(role, SCGuildMsg.SC_GUILD_NEW_APPLY, guild.Member(role)!.IsOfficer && guild.Applicants.Count > 0);
    }

    /// <summary>Lets the role show to whom it belongs. Whoever has lost his guild finds out here, too.</summary>
    internal static void Dress(Player role)
    {
        Guild? guild = role.World.Notes<Book>().Guilds.Find(guild => guild.Member(role) is not null);
        role.Set(ObjPropDefine.PropGuildPosition, guild is null ? NoPost : (int)guild.Member(role)!.Post);
        role.Set(ObjPropDefine.PropGuildShortName, guild?.ShortName ?? "");
        role.Set(ObjPropDefine.PropGuildIdentifying, guild?.Icon ?? 0);
        role.Set(ObjPropDefine.PropGuildLevel, guild?.Level ?? 0);
        role.Set(ObjPropDefine.PropGuildName, guild?.Name ?? "");
        if (!role.IsHere)
            Friends.TellFriends(role);
    }

    /// <summary>Officers see whether somebody waits for them.</summary>
    internal static void TellOfApplicants(GameWorld world, Guild guild) =>
        guild.TellOfficers(world, SCGuildMsg.SC_GUILD_NEW_APPLY, guild.Applicants.Count > 0);

    /// <summary>Tells somebody by letter, since he may be away.</summary>
    internal static void Write(Player role, string title, string text, Guild guild) => Letters.Send(role, title, $"{text},{guild.Name}");
}
