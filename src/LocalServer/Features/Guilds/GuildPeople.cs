using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>The members of a guild with their posts, those who want to become some, and the vote about a master who stays away.</summary>
internal sealed class GuildPeople : IFeature
{
    private const int MostDeputies = 2;
    private const int Hour = 60 * 60;
    private const int Day = 24 * Hour;

    /// <summary>The number of the cool-down after a master's call for help.</summary>
    private const int HelpRest = 220;

    public void Register(FeatureTable features)
    {
        Calls.Add(
            features, CallTypeDefine.CALL_TYPE_GUILD_OFFICE, HelpRest, "CallClearGuildHelpCost",
            static player => GuildBook.Of(player) is { } guild && guild.Master(player.World) == player
                && player.Get(ObjPropDefine.GuildCallNum, 0) < player.World.Constant("GuildHelpCampTotleChance")
                ? guild.Roles(player.World)
                : [],
            static player => player.Set(ObjPropDefine.GuildCallNum, player.Get(ObjPropDefine.GuildCallNum, 0) + 1));
        features.OnFall(static (fallen, killer) =>
        {
            if (fallen != killer && fallen.Scene is { } scene)
                GuildBook.Of(fallen)?.Tell(
                    fallen.World, SCGuildMsg.SC_GUILD_MEMBER_BEKILL_BROADCAST, new WideStr(fallen.Name), 0, new WideStr(killer.Name), 0,
                    scene.Number, fallen.Place.X, fallen.Place.Y, fallen.Place.Z);
        });
        On(features, CSGuildMsg.CS_GUILD_MEMBER_LIST, static (player, guild, _) => TellMembers(player, guild));
        On(features, CSGuildMsg.CS_GUILD_QUIT, Quit);
        On(features, CSGuildMsg.CS_GUILD_APPLY_LIST, TellApplicants, GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_ACCEPT_APPLY, Accept, GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_REFUSE_APPLY, Refuse, GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_FIRE, Expel, GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_PROMOTION,
            static (player, guild, request) => Appoint(player, guild, request, isHigher: true), GuildPosition.MASTER);
        On(features, CSGuildMsg.CS_GUILD_DEMOTION,
            static (player, guild, request) => Appoint(player, guild, request, isHigher: false), GuildPosition.MASTER);
        On(features, CSGuildMsg.CS_GUILD_CAPTAIN_TRANSFER, HandOver, GuildPosition.MASTER);
        On(features, CSGuildMsg.CS_GUILD_GET_GUILD_SET_INFO, static (player, guild, _) => Tell(
            player, SCGuildMsg.SC_GUILD_SET_INFO, new WideStr(guild.Name),
            guild.TakesAll, guild.LeastLevel, guild.MostLevel, guild.LeastPower, 0, 0, 0));
        On(features, CSGuildMsg.CS_GUILD_AUTO_AGREE, SetConditions, GuildPosition.MASTER);

        On(features, CSGuildMsg.CS_GUILD_IMPEACH_START, Impeach);
        On(features, CSGuildMsg.CS_GUILD_IMPEACH_RESPOND, Vote);
        On(features, CSGuildMsg.CS_GUILD_IMPEACH_UNDO, TakeBack);
        On(features, CSGuildMsg.CS_GUILD_IMPEACH_STATE,
            static (player, guild, _) => TellVote(player, guild, SCGuildMsg.GUILD_IMPEACH_RETURN_STATE));
        On(features, CSGuildMsg.CS_GUILD_IMPEACH_PROGRESS, static (player, guild, _) =>
            TellVote(player, guild,
                guild.Vote is null ? SCGuildMsg.GUILD_IMPEACH_RETURN_PROGRESS_NOT : SCGuildMsg.GUILD_IMPEACH_RETURN_PROGRESS));
    }

    private static long SecondsAway(Guild guild, Player role) =>
        IsHere(role) ? 0 : Math.Max(role.World.Seconds - guild.Member(role)!.Seen, 0);

    /// <summary>Somebody has come or gone, or has another post. Whoever looks at the list sees it change.</summary>
    internal static void ShowMembers(GameWorld world, Guild guild) => world.After(TimeSpan.Zero, () =>
    {
        // Whoever has done it hears first that it is done, and counts by himself.
        foreach (Player player in world.Players.Where(player => guild.Member(player) is not null))
            TellMembers(player, guild);
    });

    private static void TellMembers(Player player, Guild guild)
    {
        Player[] roles = [.. guild.Roles(player.World)];
        Tell(player, SCGuildMsg.SC_GUILD_MEMBER_LIST,
        [
            0, 0, roles.Length, .. roles.SelectMany(role => (object[])
            [
                guild.Member(role)!.Post, new WideStr(role.Name), role.Sex, role.Level, role.Job, guild.Member(role)!.Contribution,
                role.Power, IsHere(role),
                (int)(SecondsAway(guild, role) / Hour), 0, role.Get(ObjPropDefine.PropVipLevel, 0),
            ]),
        ]);
    }

    private static void Quit(Player player, Guild guild, Request request)
    {
        bool isDone = guild.Member(player)!.Post != GuildPosition.MASTER || guild.Roles(player.World).All(role => role == player);
        if (isDone)
        {
            Part(player.World, guild, player.Uid);
            player.Set(ObjPropDefine.QuitGuildDate, player.World.Seconds);
            guild.Note(player.World.Seconds, GuildLogType.GUILD_LOG_TYPE_LEAVE, player.Name);
            GuildHall.LeadOut(player);
        }
        else
        {
            Notices.Tell(player, "guild_master_stays");
        }
        Tell(player, SCGuildMsg.SC_GUILD_QUIT_RESULT, isDone);
    }

    private static void TellApplicants(Player player, Guild guild, Request request)
    {
        Player[] applicants = [.. guild.Applicants.Keys.Select(player.World.Role).OfType<Player>()];
        Tell(player, SCGuildMsg.SC_GUILD_APPLY_LIST,
            [applicants.Length, .. applicants
                .SelectMany(static role => (object[])[new WideStr(role.Name), role.Sex, role.Level, role.Job, role.Power, IsHere(role)])]);
    }

    private static void Accept(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        if (player.World.Role(name) is not { } role || !guild.Applicants.ContainsKey(role.Uid) || guild.IsFull
            || role.Guild.Length > 0 || !IsOfNation(guild, role))
        {
            Notices.Tell(player, guild.IsFull ? "guild_full" : "guild_applicant_gone", new WideStr(name));
            Tell(player, SCGuildMsg.SC_GUILD_ACCEPT_RESULT, false);
            return;
        }
        Take(guild, role);
        Tell(player, SCGuildMsg.SC_GUILD_ACCEPT_RESULT,
            true, GuildPosition.GUILDER, new WideStr(role.Name), role.Sex, role.Level, role.Job, 0, 0, role.Power, IsHere(role),
            (int)(SecondsAway(guild, role) / Hour));
    }

    private static void Take(Guild guild, Player role)
    {
        Join(guild, role);
        if (role.IsPlayed)
            Notices.Tell(role, "guild_letter_accepted", guild.Name);
        else
            Write(role, "guild_letter", "guild_letter_accepted", guild);
    }

    /// <summary>Once everybody is let in who fits, those who have asked before wait no more.</summary>
    private static void SetConditions(Player player, Guild guild, Request request)
    {
        (guild.TakesAll, guild.LeastLevel, guild.MostLevel, guild.LeastPower) =
            (request.Int() == 1, Math.Max(request.Int(), 0), request.Int(), Math.Max(request.Int(), 0));
        if (!guild.TakesAll)
            return;
        foreach (Player applicant in guild.Applicants.Keys.Select(player.World.Role).OfType<Player>().ToArray())
        {
            if ((HindranceOf(applicant) ?? RefusalOf(guild, applicant)) is null)
                Take(guild, applicant);
        }
    }

    private static void Refuse(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        bool isDone = player.World.Role(name) is { } role && GuildDoors.Decline(guild, role);
        Tell(player, SCGuildMsg.SC_GUILD_REFUSE_RESULT, isDone, new WideStr(name));
        TellOfApplicants(player.World, guild);
    }

    private static void Expel(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        Player? role = player.World.Role(name);
        string? refusal =
            role is null || guild.Member(role) is not { } member ? "guild_member_gone"
            : member.Post <= guild.Member(player)!.Post ? "guild_member_higher"
            : guild.Expelled >= player.World.Constant("GuildFireMemberLimit") ? "ui_form_guild_37"
            : null;
        if (role is not null && refusal is null)
        {
            guild.Expelled++;
            Part(player.World, guild, role.Uid);
            guild.Note(player.World.Seconds, GuildLogType.GUILD_LOG_TYPE_BE_LEAVE, role.Name, player.Name);
            Write(role, "guild_letter", "guild_letter_expelled", guild);
            GuildHall.LeadOut(role);
            Notices.Tell(role, "guild_letter_expelled", new WideStr(guild.Name));
        }
        TellResult(player, SCGuildMsg.SC_GUILD_FIRE_RESULT, name, refusal);
    }

    private static void Appoint(Player player, Guild guild, Request request, bool isHigher)
    {
        string name = request.Text();
        var post = (GuildPosition)request.Int();
        bool isDone = player.World.Role(name) is { } role && guild.Member(role) is { } member
            && post is > GuildPosition.MASTER and <= GuildPosition.GUILDER
            && post < member.Post == isHigher && post != member.Post && member.Post != GuildPosition.MASTER
            && (post != GuildPosition.VICE_MASTER
                || guild.Roles(player.World).Count(one => guild.Member(one)!.Post == GuildPosition.VICE_MASTER) < MostDeputies);
        if (isDone)
            GivePost(guild, player.World.Role(name)!, post);
        else
            Notices.Tell(player,
                isHigher && post == GuildPosition.VICE_MASTER && player.World.Role(name) is { } one && guild.Member(one) is not null
                    ? "guild_deputies"
                    : "guild_member_gone", MostDeputies);
        Tell(player, isHigher ? SCGuildMsg.SC_GUILD_PROMOTION : SCGuildMsg.SC_GUILD_DEMOTION, isDone, new WideStr(name), post);
    }

    /// <summary>It stands in the chronicle, and whoever has the post hears of it, by letter if he is away.</summary>
    private static void GivePost(Guild guild, Player role, GuildPosition post)
    {
        GuildPosition before = guild.Member(role)!.Post;
        guild.Note(
            role.World.Seconds, post < before ? GuildLogType.GUILD_LOG_TYPE_PROMOTION_NEW : GuildLogType.GUILD_LOG_TYPE_DEMOTION_NEW,
            role.Name, $"GuildInfoPanel_Memeber_Position{before:D}", $"GuildInfoPanel_Memeber_Position{post:D}");
        SetPost(guild, role, post);
        string news = $"guild_letter_post{post:D}";
        if (role.IsPlayed)
            Notices.Tell(role, news, new WideStr(guild.Name));
        else
            Write(role, "guild_letter", news, guild);
    }

    private static void HandOver(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        bool isDone = player.World.Role(name) is { } role && role != player && guild.Member(role) is not null;
        if (isDone)
            Lead(guild, player.World.Role(name)!);
        else
            Notices.Tell(player, "guild_member_gone");
        Tell(player, SCGuildMsg.SC_GUILD_CAPTAIN_TRANSFER, isDone, new WideStr(name), guild.Member(player)!.Post);
    }

    /// <summary>Somebody leads the guild from now on, and the master before is a member like others.</summary>
    private static void Lead(Guild guild, Player role)
    {
        foreach (GuildMember former in guild.Members.Where(static member => member.Post == GuildPosition.MASTER).ToArray())
        {
            if (role.World.Role(former.Uid) is { } before)
                GivePost(guild, before, GuildPosition.GUILDER);
            else
                former.Post = GuildPosition.GUILDER;
        }
        GivePost(guild, role, GuildPosition.MASTER);
        guild.Vote = null;
    }

    private static void Impeach(Player player, Guild guild, Request request)
    {
        GameWorld world = player.World;
        if (guild.Master(world) is not { } master || master == player)
            return;
        SCGuildMsg result =
            guild.Vote is not null ? SCGuildMsg.GUILD_IMPEACH_RETURN_THIS
            : IsHere(master) ? SCGuildMsg.GUILD_IMPEACH_RETURN_CAPTAIN_OL
            : SecondsAway(guild, master) < (long)world.Constant("GuildonlineForImpeach") * Day ? SCGuildMsg.GUILD_IMPEACH_RETURN_OFFLINE_NOT
            : !Purse.Change(player, Currency.Gold, -world.Constant("GuildImpeachCost")) ? SCGuildMsg.GUILD_IMPEACH_RETURN_CAPITAL_NOT
            : SCGuildMsg.GUILD_IMPEACH_RETURN_START_SUCCEED;
        if (result == SCGuildMsg.GUILD_IMPEACH_RETURN_START_SUCCEED)
        {
            guild.Vote = new GuildVote { By = player.Uid, Ends = world.Seconds + Day, Votes = { player.Uid } };
            guild.Vote.Votes.AddRange(guild.Roles(world).Where(static role => role.Traveller is not null).Select(static role => role.Uid));
            guild.Note(world.Seconds, GuildLogType.GUILD_LOG_TYPE_IMPEACH_START, player.Name);
            foreach (Player member in guild.Roles(world).Where(member => !guild.Vote.Votes.Contains(member.Uid) && member != master))
                Write(member, "guild_letter", "guild_letter_vote", guild);
        }
        Tell(player, result);
    }

    private static void Vote(Player player, Guild guild, Request request)
    {
        if (guild.Vote is not { } vote)
            return;
        bool isNew = !vote.Votes.Contains(player.Uid);
        if (isNew)
            vote.Votes.Add(player.Uid);
        Tell(player, isNew ? SCGuildMsg.GUILD_IMPEACH_RETURN_POLL_SUCCEED : SCGuildMsg.GUILD_IMPEACH_RETURN_POLL_REPEAT);
    }

    private static void TakeBack(Player player, Guild guild, Request request)
    {
        bool mayEnd = guild.Vote?.By == player.Uid || guild.Member(player)!.Post == GuildPosition.MASTER;
        if (mayEnd)
            guild.Vote = null;
        Tell(player, mayEnd ? SCGuildMsg.GUILD_IMPEACH_RETURN_UNDO_SUCCEED : SCGuildMsg.GUILD_IMPEACH_RETURN_UNDO_RIGHT_NOT);
    }

    private static void TellVote(Player player, Guild guild, SCGuildMsg about) => Tell(
        player, about, new WideStr(guild.MasterName(player.World)),
        new WideStr(guild.Vote is { } vote ? player.World.Role(vote.By)?.Name ?? "" : ""), guild.Vote?.Votes.Count ?? 0,
        guild.Members.Count, (int)Math.Max((guild.Vote?.Ends ?? 0) - player.World.Seconds, 0), guild.Vote is not null);

    /// <summary>
    /// Whoever has deleted his role has a day to bring it back. Then he belongs to the guild no more, and if he has led it, the next in
    /// rank follows him. Nobody has to answer those who are gone.
    /// </summary>
    internal static void Succeed(GameWorld world, Guild guild)
    {
        foreach (GuildMember member in guild.Members)
            member.Gone = world.Role(member.Uid) is not null ? 0 : member.Gone > 0 ? member.Gone : world.Seconds;
        GuildMember[] lost = [.. guild.Members.Where(member => member.Gone > 0 && member.Gone + Day <= world.Seconds)];
        if (Array.Exists(lost, static member => member.Post == GuildPosition.MASTER)
            && guild.Roles(world)
                .OrderBy(role => guild.Member(role)!.Post)
                .ThenByDescending(role => guild.Member(role)!.Contribution).FirstOrDefault() is { } heir)
            Lead(guild, heir);
        foreach (GuildMember former in lost)
            Part(world, guild, former.Uid);
        foreach (long applicant in guild.Applicants.Keys.Where(uid => world.Role(uid) is null).ToArray())
        {
            guild.Applicants.Remove(applicant);
            TellOfApplicants(world, guild);
        }
    }

    /// <summary>A vote lasts a day. It fails when the master has come back, or too few were for it.</summary>
    internal static void CountVotes(GameWorld world, Guild guild)
    {
        if (guild.Vote is not { } vote || guild.Master(world) is not { } master || (vote.Ends > world.Seconds && !IsHere(master)))
            return;
        bool succeeds = !IsHere(master) && vote.Votes.Count * 2 > guild.Members.Count && world.Role(vote.By) is { } first
            && guild.Member(first) is not null;
        guild.Vote = null;
        guild.Note(world.Seconds,
            succeeds ? GuildLogType.GUILD_LOG_TYPE_IMPEACH_SUCCEED : GuildLogType.GUILD_LOG_TYPE_IMPEACH_FAIL, master.Name);
        if (succeeds)
            Lead(guild, world.Role(vote.By)!);
    }
}
