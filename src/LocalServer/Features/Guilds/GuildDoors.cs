using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>The ways into a guild: the list of all, applications, invitations, and founding one.</summary>
internal sealed class GuildDoors : IFeature
{
    private const string List = "guild_list";
    private const int PageSize = 15;
    private const int MostFound = 45;
    private const int ShortestName = 2;

    private static readonly TimeSpan s_patience = TimeSpan.FromMinutes(2);
    private static readonly TimeSpan s_thinksItOver = TimeSpan.FromSeconds(15);

    /// <summary>The last guild that has invited somebody.</summary>
    private sealed class Invitation
    {
        public string Guild { get; set; } = "";
        public DateTimeOffset Until { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void Hear(CSGuildMsg about, Action<Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD, about, answer);

        Hear(CSGuildMsg.CS_GUILD_GUILD_LIST, static (player, request) =>
        {
            (int Index, Guild Item)[] all = [.. PlacesFor(player)];
            int page = Math.Clamp(request.Int(), 0, all.Length);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_VIRTUALREC_ADD,
                [List, .. all.Skip(page * PageSize).Take(PageSize).SelectMany(place => Describe(player, place.Item, place.Index + 1))]);
        });
        Hear(CSGuildMsg.CS_GUILD_SEARCH, static (player, request) =>
        {
            string name = request.Text();
            (int Index, Guild Item)[] found =
                [.. PlacesFor(player).Where(place => place.Item.Name.Contains(name, StringComparison.OrdinalIgnoreCase)).Take(MostFound)];
            Tell(player, SCGuildMsg.SC_GUILD_SEARCH_RESULT,
                [found.Length, .. found.SelectMany(place => Describe(player, place.Item, place.Index + 1))]);
        });
        Hear(CSGuildMsg.CS_GUILD_APPLY_JOIN, static (player, request) =>
        {
            string name = request.Text();
            string? refusal = Find(player.World, name) is { } guild ? Apply(player, guild) : "guild_gone";
            TellResult(player, SCGuildMsg.SC_GUILD_APPLY_RESULT, name, refusal);
        });
        Hear(CSGuildMsg.CS_GUILD_CANCEL_APPLY_JOIN, static (player, request) =>
        {
            string name = request.Text();
            bool isDone = Find(player.World, name) is { } guild && guild.Applicants.Remove(player.Uid);
            if (isDone)
                TellOfApplicants(player.World, Find(player.World, name)!);
            Tell(player, SCGuildMsg.SC_GUILD_CANCEL_APPLY, isDone, new WideStr(name));
        });
        Hear(CSGuildMsg.CS_GUILD_ONE_KEY_APPLY_JOIN, static (player, _) => ApplyToAll(player));
        Hear(CSGuildMsg.CS_GUILD_CREATE, static (player, request) => Create(player, request.Text().Trim(), request.Int(), request.Text()));
        Hear(CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD_RSP, static (player, _) => Accept(player));
        On(features, CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD, Invite, GuildPosition.VICE_MASTER);
    }

    /// <summary>
    /// Whoever looks for a guild meets those first that could take him: neither another nation's nor one whose people nobody ever meets.
    /// </summary>
    private static IEnumerable<(int Index, Guild Item)> PlacesFor(Player player) => All(player.World).Index()
        .OrderBy(place => player.Guild.Length == 0 && !IsOfNation(place.Item, player))
        .ThenBy(place => player.Guild.Length == 0 && place.Item.Strangers is not null);

    private static object[] Describe(Player player, Guild guild, int rank)
    {
        GameWorld world = player.World;
        return
        [
            rank, new WideStr(guild.Name), guild.Level, new WideStr(guild.MasterName(world)),
            guild.Master(world)?.Level ?? guild.Strangers?.MasterLevel ?? 1,
            guild.Capacity, guild.Size, guild.Applicants.ContainsKey(player.Uid), new WideStr(guild.Declaration), guild.Power(world),
        ];
    }

    /// <returns>Why he can't; null when he could.</returns>
    private static string? Apply(Player player, Guild guild)
    {
        if ((HindranceOf(player) ?? RefusalOf(guild, player)) is { } refusal)
            return refusal;
        if (guild.TakesAll)
        {
            Join(guild, player);
            return null;
        }
        guild.Applicants[player.Uid] = player.World.Seconds;
        TellOfApplicants(player.World, guild);
        if (guild.Strangers is not null)
            player.World.After(s_thinksItOver, () => Decline(guild, player));
        return null;
    }

    /// <summary>Doesn't take somebody who has applied, and says so. Guilds whose people nobody ever meets take nobody.</summary>
    internal static bool Decline(Guild guild, Player player)
    {
        if (!guild.Applicants.Remove(player.Uid))
            return false;
        Notices.Tell(player, "guild_declined", guild.Name);
        Tell(player, SCGuildMsg.SC_GUILD_CANCEL_APPLY, true, new WideStr(guild.Name));
        return true;
    }

    private static void ApplyToAll(Player player)
    {
        if (player.Get(ObjPropDefine.OneKeyJoinTime, 0L) + player.World.Constant("GuildOnKeyApplyCD") > player.World.Seconds)
            return;
        player.Set(ObjPropDefine.OneKeyJoinTime, player.World.Seconds);
        string? hindrance = HindranceOf(player);
        List<string> names = [.. All(player.World).Where(guild => Apply(player, guild) is null).Select(static guild => guild.Name)];
        TellResult(player, SCGuildMsg.SC_GUILD_APPLY_RESULT, string.Join(';', names), names.Count > 0 ? null : hindrance ?? "guild_none");
    }

    private static void Create(Player player, string name, int icon, string shortName)
    {
        GameWorld world = player.World;
        string? refusal =
            !IsName(name, world.Constant("GuildNameNum")) || !GuildHouse.IsShortName(shortName) ? "guild_name_unfit"
            : !IsFree(world, name) ? "guild_name_taken"
            : HindranceOf(player) is { } hindrance ? hindrance
            : !Purse.Change(player, Currency.Gold, -world.Constant("GuildCreateCost")) ? "guild_no_gold"
            : null;
        if (refusal is not null)
        {
            Notices.Tell(player, refusal);
            Tell(player, SCGuildMsg.SC_GUILD_CREATE_RESULT, false, new WideStr(name));
            return;
        }
        Guild guild = Found(world, name);
        int icons = world.Tables.Get<GameConfigData>().GetTemplate("GuildIcons")?.Value.Split(',').Length ?? 1;
        (guild.Icon, guild.ShortName, guild.Nation) = (Math.Clamp(icon, 0, icons - 1), shortName, player.Nation);
        Tell(player, SCGuildMsg.SC_GUILD_CREATE_RESULT, true, new WideStr(name));
        Join(guild, player, GuildPosition.MASTER);
        foreach (Player other in world.Players)
            Tell(other, SCGuildMsg.SC_GUILD_CREATED_BORADCAST, new WideStr(name), 0, new WideStr(player.Name), player.Nation);
    }

    /// <summary>Names stand in lists between commas and semicolons, and in texts with tags.</summary>
    private static bool IsName(string name, int longest) =>
        name.Length >= ShortestName && name.Length <= longest
        && !name.Any(static letter => char.IsControl(letter) || ",;:<>{}[]|&\\\"".Contains(letter));

    private static void Invite(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        if (player.World.Role(name) is not { IsHere: true } other)
        {
            Notices.Tell(player, "team_is_away");
            return;
        }
        string? refusal = guild.IsFull ? "guild_full"
            : other.Guild.Length > 0 ? "guild_has_one"
            : !IsOfNation(guild, other) ? "guild_other_nation"
            : Friends.HasBlocked(other, player) ? "team_refused"
            : other.Level < LeastLevel ? "guild_invite_young"
            : HasJustLeft(other) ? "guild_invite_left"
            : null;
        if (refusal is not null)
        {
            Notices.Tell(player, refusal, new WideStr(other.Name));
            return;
        }
        Invitation invitation = other.State<Invitation>();
        (invitation.Guild, invitation.Until) = (guild.Name, player.World.Now + s_patience);
        Tell(other, SCGuildMsg.SC_GUILD_INVITE_JOIN_GUILD, new WideStr(player.Name), new WideStr(guild.Name));
        Notices.Tell(player, "friend_asked", new WideStr(other.Name));
    }

    private static void Accept(Player player)
    {
        Invitation invitation = player.State<Invitation>();
        Guild? guild = invitation.Until < player.World.Now ? null : Find(player.World, invitation.Guild);
        string? refusal = guild is null ? "team_too_late"
            : HindranceOf(player) is { } hindrance ? hindrance
            : guild.IsFull ? "guild_is_full"
            : !IsOfNation(guild, player) ? "guild_is_foreign"
            : null;
        if (refusal is not null)
        {
            Notices.Tell(player, refusal);
            return;
        }
        invitation.Until = default;
        Join(guild!, player);
    }
}
