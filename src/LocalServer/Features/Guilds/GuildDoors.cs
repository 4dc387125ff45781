/*
 * Leads players into guilds in three ways: an application, an invitation or a guild of their own.
 * Each way runs its checks as a chain in which the first refusal wins, and null means that nothing
 * stands against it. The refusal is the key of the notice that the player gets. Applications wait
 * in the guild's Applicants, unless the guild takes everybody, while an invitation is kept with
 * the invited player until it is accepted or runs out. All three ways end in Join, though
 * applicants to other guilds wait for a decision first.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>How players get into a guild: the list of guilds, applications, invitations, and founding a guild.</summary>
internal sealed class GuildDoors : IFeature
{
    private const string ListName = "guild_list";
    private const int PageSize = 15;
    /// <summary>
    /// The search stops here, and further matches are dropped without a message.
    /// </summary>
    private const int MaxResults = 45;
    private const int MinNameLength = 2;

    private static readonly TimeSpan s_invitationDuration = TimeSpan.FromMinutes(2);
    /// <summary>
    /// A guild with Strangers never takes an applicant through this wait: Apply sets a timer that
    /// declines the application after this time.
    /// </summary>
    private static readonly TimeSpan s_strangersAnswerDelay = TimeSpan.FromSeconds(15);

    /// <summary>The player's latest invitation.</summary>
    private sealed class Invitation
    {
        /// <summary>
        /// The name, not the guild itself, so AcceptInvitation has to look it up again and notices
        /// if it is gone.
        /// </summary>
        public string Guild { get; set; } = "";
        /// <summary>
        /// The default value lies in the distant past, so it also stands for no invitation, or one
        /// already used.
        /// </summary>
        public DateTimeOffset Until { get; set; }
    }

    public void Register(FeatureTable features)
    {
        // These handlers get no guild, since the players who send such requests may not have one.
        void OnRequest(CSGuildMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD, message, handler);

        OnRequest(CSGuildMsg.CS_GUILD_GUILD_LIST, static (player, request) =>
        {
            (int Index, Guild Item)[] all = [.. GuildsFor(player)];
            // Pages count from 0, so page 1 holds entries 16 to 30. The limit keeps a huge number
            // from overflowing in the multiplication, and a page past the end is simply empty.
            int page = Math.Clamp(request.Int(), 0, all.Length);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_VIRTUALREC_ADD,
                [ListName, .. all.Skip(page * PageSize).Take(PageSize).SelectMany(entry => ListRow(player, entry.Item, entry.Index + 1))]);
        });
        OnRequest(CSGuildMsg.CS_GUILD_SEARCH, static (player, request) =>
        {
            string name = request.Text();
            (int Index, Guild Item)[] found =
                [.. GuildsFor(player).Where(entry => entry.Item.Name.Contains(name, StringComparison.OrdinalIgnoreCase)).Take(MaxResults)];
            Send(player, SCGuildMsg.SC_GUILD_SEARCH_RESULT,
                [found.Length, .. found.SelectMany(entry => ListRow(player, entry.Item, entry.Index + 1))]);
        });
        OnRequest(CSGuildMsg.CS_GUILD_APPLY_JOIN, static (player, request) =>
        {
            string name = request.Text();
            string? refusal = Find(player.World, name) is { } guild ? Apply(player, guild) : "guild_gone";
            TellResult(player, SCGuildMsg.SC_GUILD_APPLY_RESULT, name, refusal);
        });
        OnRequest(CSGuildMsg.CS_GUILD_CANCEL_APPLY_JOIN, static (player, request) =>
        {
            string name = request.Text();
            // False if the guild is gone or had no application from this player. The player gets
            // an answer either way.
            bool isDone = Find(player.World, name) is { } guild && guild.Applicants.Remove(player.Uid);
            if (isDone)
                TellOfApplicants(player.World, Find(player.World, name)!);
            Send(player, SCGuildMsg.SC_GUILD_CANCEL_APPLY, isDone, new WideStr(name));
        });
        OnRequest(CSGuildMsg.CS_GUILD_ONE_KEY_APPLY_JOIN, static (player, _) => ApplyToAll(player));
        OnRequest(CSGuildMsg.CS_GUILD_CREATE,
            static (player, request) => CreateForPlayer(player, request.Text().Trim(), request.Int(), request.Text()));
        OnRequest(CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD_RSP, static (player, _) => AcceptInvitation(player));
        On(features, CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD, InvitePlayer, GuildPosition.VICE_MASTER);
    }

    /// <summary>For players without a guild, guilds that accept nobody, or nobody of their nation, come last.</summary>
    private static IEnumerable<(int Index, Guild Item)> GuildsFor(Player player) => All(player.World).Index()
        .OrderBy(entry => player.Guild.Length == 0 && !IsOfNation(entry.Item, player))
        .ThenBy(entry => player.Guild.Length == 0 && entry.Item.Strangers is not null);

    /// <summary>
    /// The level shown is that of the guild's master, or else the one set for Strangers, or else 1.
    /// </summary>
    private static object[] ListRow(Player player, Guild guild, int rank)
    {
        GameWorld world = player.World;
        return
        [
            rank, new WideStr(guild.Name), guild.Level, new WideStr(guild.MasterName(world)),
            guild.Master(world)?.Level ?? guild.Strangers?.MasterLevel ?? 1,
            guild.Capacity, guild.Size, guild.Applicants.ContainsKey(player.Uid), new WideStr(guild.Declaration), guild.Power(world),
        ];
    }

    /// <returns>Why the player can't apply, or null.</returns>
    private static string? Apply(Player player, Guild guild)
    {
        // Conditions of the player come before those of the guild, so a player who can't join
        // anywhere gets that reason.
        if ((JoinRefusal(player) ?? GuildRefusal(guild, player)) is { } refusal)
            return refusal;
        // Joins at once, without leaving an application behind.
        if (guild.TakesAll)
        {
            Join(guild, player);
            return null;
        }
        // Applying again replaces the time and doesn't add a second entry.
        guild.Applicants[player.Uid] = player.World.UnixTime;
        TellOfApplicants(player.World, guild);
        if (guild.Strangers is not null)
            player.World.After(s_strangersAnswerDelay, () => Decline(guild, player));
        return null;
    }

    /// <summary>Rejects an application, and tells an applicant who is online.</summary>
    internal static bool Decline(Guild guild, Player player)
    {
        // An application may be withdrawn or settled before the delayed call comes. Then nothing
        // is sent.
        if (!guild.Applicants.Remove(player.Uid))
            return false;
        Notices.Show(player, "guild_declined", guild.Name);
        Send(player, SCGuildMsg.SC_GUILD_CANCEL_APPLY, true, new WideStr(guild.Name));
        return true;
    }

    private static void ApplyToAll(Player player)
    {
        if (player.Get(ObjPropDefine.OneKeyJoinTime, 0L) + player.World.Constant("GuildOnKeyApplyCD") > player.World.UnixTime)
            return;
        // Set before anything is tried, so a round without success starts the waiting time too.
        player.Set(ObjPropDefine.OneKeyJoinTime, player.World.UnixTime);
        // Taken before the applications, because Apply may make the player a member. It is shown
        // only if no guild accepted.
        string? refusal = JoinRefusal(player);
        // The filter does the work: Apply runs once for each guild, and the names are those where
        // it found no refusal.
        List<string> names = [.. All(player.World).Where(guild => Apply(player, guild) is null).Select(static guild => guild.Name)];
        TellResult(player, SCGuildMsg.SC_GUILD_APPLY_RESULT, string.Join(';', names), names.Count > 0 ? null : refusal ?? "guild_none");
    }

    private static void CreateForPlayer(Player player, string name, int icon, string shortName)
    {
        GameWorld world = player.World;
        // The payment stands last in the chain, because it takes the gold when it succeeds. A bad
        // or taken name, or a player who may not join, costs nothing.
        string? refusal =
            !IsValidName(name, world.Constant("GuildNameNum")) || !GuildHouse.IsShortName(shortName) ? "guild_name_unfit"
            : !IsNameFree(world, name) ? "guild_name_taken"
            : JoinRefusal(player) is { } joinRefusal ? joinRefusal
            : !Purse.Change(player, Currency.Gold, -world.Constant("GuildCreateCost")) ? "guild_no_gold"
            : null;
        if (refusal is not null)
        {
            Notices.Show(player, refusal);
            Send(player, SCGuildMsg.SC_GUILD_CREATE_RESULT, false, new WideStr(name));
            return;
        }
        Guild guild = CreateGuild(world, name);
        // The setting is a list separated by commas. With three entries the icon is limited to 0
        // to 2, so 7 becomes 2. Without the setting only icon 0 remains.
        int icons = world.Tables.Get<GameConfigData>().GetTemplate("GuildIcons")?.Value.Split(',').Length ?? 1;
        (guild.Icon, guild.ShortName, guild.Nation) = (Math.Clamp(icon, 0, icons - 1), shortName, player.Nation);
        Send(player, SCGuildMsg.SC_GUILD_CREATE_RESULT, true, new WideStr(name));
        Join(guild, player, GuildPosition.MASTER);
        foreach (Player other in world.Players)
            Send(other, SCGuildMsg.SC_GUILD_CREATED_BORADCAST, new WideStr(name), 0, new WideStr(player.Name), player.Nation);
    }

    /// <summary>Excludes the separators of lists, and the characters of text tags.</summary>
    private static bool IsValidName(string name, int maxLength) =>
        name.Length >= MinNameLength && name.Length <= maxLength
        && !name.Any(static letter => char.IsControl(letter) || ",;:<>{}[]|&\\\"".Contains(letter));

    private static void InvitePlayer(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        // Covers both a name that isn't found and a player who can't answer now.
        if (player.World.Role(name) is not { CanAnswer: true } other)
        {
            Notices.Show(player, "team_is_away");
            return;
        }
        // Spares the other player an invitation that couldn't be accepted. AcceptInvitation checks
        // again, because guild and player can change in the meantime.
        string? refusal = guild.IsFull ? "guild_full"
            : other.Guild.Length > 0 ? "guild_has_one"
            : !IsOfNation(guild, other) ? "guild_other_nation"
            : Friends.HasBlocked(other, player) ? "team_refused"
            : other.Level < MinLevel ? "guild_invite_young"
            : HasJustLeft(other) ? "guild_invite_left"
            : null;
        if (refusal is not null)
        {
            Notices.Show(player, refusal, new WideStr(other.Name));
            return;
        }
        // There is one invitation for each player, so a new one replaces an earlier one, even from
        // another guild.
        Invitation invitation = other.State<Invitation>();
        (invitation.Guild, invitation.Until) = (guild.Name, player.World.Now + s_invitationDuration);
        Send(other, SCGuildMsg.SC_GUILD_INVITE_JOIN_GUILD, new WideStr(player.Name), new WideStr(guild.Name));
        Notices.Show(player, "friend_asked", new WideStr(other.Name));
    }

    private static void AcceptInvitation(Player player)
    {
        Invitation invitation = player.State<Invitation>();
        // An expired invitation and a guild that no longer exists both give null, and so the same
        // refusal.
        Guild? guild = invitation.Until < player.World.Now ? null : Find(player.World, invitation.Guild);
        string? refusal = guild is null ? "team_too_late"
            : JoinRefusal(player) is { } joinRefusal ? joinRefusal
            : guild.IsFull ? "guild_is_full"
            : !IsOfNation(guild, player) ? "guild_is_foreign"
            : null;
        // A refusal leaves the invitation open. The player can accept again until its time is
        // over, for example when a place becomes free.
        if (refusal is not null)
        {
            Notices.Show(player, refusal);
            return;
        }
        // Used up before joining, so the same invitation can't bring the player back in later.
        invitation.Until = default;
        Join(guild!, player);
    }
}
