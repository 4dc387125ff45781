/*
 * Manages who belongs to a guild and in which post, from applications to votes against an absent
 * master. Register binds client requests to handlers, some of them together with a GuildPosition.
 * The handlers share the guild's Members, Applicants, Expelled and Vote. Transfers, successful
 * votes and successions all end in MakeMaster, which changes posts and drops an open vote.
 * RemoveDeletedRoles and EndVote answer no request: they compare stored times with the world's
 * clock, so they take effect only when called again later. Smaller GuildPosition values are higher
 * posts.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>The members of a guild, their posts, the applicants, and votes to replace an absent master.</summary>
internal sealed class GuildPeople : IFeature
{
    private const int MaxDeputies = 2;
    private const int SecondsPerHour = 60 * 60;
    private const int SecondsPerDay = 24 * SecondsPerHour;
    private const int GuildCallCooldownId = 220;

    public void Register(FeatureTable features)
    {
        // The first function returns the guild's roles only if the caller is the master and has
        // calls left, otherwise nobody. The second one adds a used call.
        Calls.Add(
            features, CallTypeDefine.CALL_TYPE_GUILD_OFFICE, GuildCallCooldownId, "CallClearGuildHelpCost",
            static player => GuildBook.Of(player) is { } guild && guild.Master(player.World) == player
                && player.Get(ObjPropDefine.GuildCallNum, 0) < player.World.Constant("GuildHelpCampTotleChance")
                ? guild.Roles(player.World)
                : [],
            static player => player.Set(ObjPropDefine.GuildCallNum, player.Get(ObjPropDefine.GuildCallNum, 0) + 1));
        features.OnPlayerKilled(static (fallen, killer) =>
        {
            // Players who caused their own death aren't reported, nor are those without a scene,
            // since the message needs its number.
            if (fallen != killer && fallen.Scene is { } scene)
                GuildBook.Of(fallen)?.SendToMembers(
                    fallen.World, SCGuildMsg.SC_GUILD_MEMBER_BEKILL_BROADCAST, new WideStr(fallen.Name), 0, new WideStr(killer.Name), 0,
                    scene.Number, fallen.Position.X, fallen.Position.Y, fallen.Position.Z);
        });
        On(features, CSGuildMsg.CS_GUILD_MEMBER_LIST, static (player, guild, _) => TellMembers(player, guild));
        On(features, CSGuildMsg.CS_GUILD_QUIT, LeaveGuild);
        On(features, CSGuildMsg.CS_GUILD_APPLY_LIST, TellApplicants, GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_ACCEPT_APPLY, AcceptApplicant, GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_REFUSE_APPLY, RefuseApplicant, GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_FIRE, ExpelMember, GuildPosition.VICE_MASTER);
        // Both requests share Appoint. The flag makes it refuse a post that lies in the wrong
        // direction.
        On(features, CSGuildMsg.CS_GUILD_PROMOTION,
            static (player, guild, request) => Appoint(player, guild, request, isHigher: true), GuildPosition.MASTER);
        On(features, CSGuildMsg.CS_GUILD_DEMOTION,
            static (player, guild, request) => Appoint(player, guild, request, isHigher: false), GuildPosition.MASTER);
        On(features, CSGuildMsg.CS_GUILD_CAPTAIN_TRANSFER, TransferMaster, GuildPosition.MASTER);
        On(features, CSGuildMsg.CS_GUILD_GET_GUILD_SET_INFO, static (player, guild, _) => Send(
            player, SCGuildMsg.SC_GUILD_SET_INFO, new WideStr(guild.Name),
            guild.TakesAll, guild.LeastLevel, guild.MostLevel, guild.LeastPower, 0, 0, 0));
        On(features, CSGuildMsg.CS_GUILD_AUTO_AGREE, SetConditions, GuildPosition.MASTER);

        On(features, CSGuildMsg.CS_GUILD_IMPEACH_START, StartVote);
        On(features, CSGuildMsg.CS_GUILD_IMPEACH_RESPOND, AddVote);
        On(features, CSGuildMsg.CS_GUILD_IMPEACH_UNDO, CancelVote);
        On(features, CSGuildMsg.CS_GUILD_IMPEACH_STATE,
            static (player, guild, _) => TellVote(player, guild, SCGuildMsg.GUILD_IMPEACH_RETURN_STATE));
        // The data is the same as for the state request. Only the message tells whether a vote is
        // open.
        On(features, CSGuildMsg.CS_GUILD_IMPEACH_PROGRESS, static (player, guild, _) =>
            TellVote(player, guild,
                guild.Vote is null ? SCGuildMsg.GUILD_IMPEACH_RETURN_PROGRESS_NOT : SCGuildMsg.GUILD_IMPEACH_RETURN_PROGRESS));
    }

    /// <summary>
    /// The role must be a member, as its Seen time is read without a check. Max returns 0 if that
    /// time is ahead of the clock.
    /// </summary>
    private static long SecondsAway(Guild guild, Player role) =>
        IsOnline(role) ? 0 : Math.Max(role.World.UnixTime - guild.Member(role)!.Seen, 0);

    /// <summary>Updates the list of members for all who may be looking at it.</summary>
    internal static void ShowMembers(GameWorld world, Guild guild) => world.After(TimeSpan.Zero, () =>
    {
        // Later, since clients expect the answer to a request before the new list.
        foreach (Player player in world.Players.Where(player => guild.Member(player) is not null))
            TellMembers(player, guild);
    });

    private static void TellMembers(Player player, Guild guild)
    {
        Player[] roles = [.. guild.Roles(player.World)];
        // The number of roles precedes their rows of eleven values. Absence is given in whole
        // hours, so 7199 seconds become 1, and less than an hour looks like 0. IsOnline is what
        // tells such members from those who are present.
        Send(player, SCGuildMsg.SC_GUILD_MEMBER_LIST,
        [
            0, 0, roles.Length, .. roles.SelectMany(role => (object[])
            [
                guild.Member(role)!.Post, new WideStr(role.Name), role.Sex, role.Level, role.Career, guild.Member(role)!.Contribution,
                role.Power, IsOnline(role),
                (int)(SecondsAway(guild, role) / SecondsPerHour), 0, role.Get(ObjPropDefine.PropVipLevel, 0),
            ]),
        ]);
    }

    private static void LeaveGuild(Player player, Guild guild, Request request)
    {
        // A master can leave only when no other role is in the guild. Otherwise the guild would
        // have no master, so the post has to be transferred first.
        bool isDone = guild.Member(player)!.Post != GuildPosition.MASTER || guild.Roles(player.World).All(role => role == player);
        if (isDone)
        {
            RemoveMember(player.World, guild, player.Uid);
            player.Set(ObjPropDefine.QuitGuildDate, player.World.UnixTime);
            guild.AddLogEntry(player.World.UnixTime, GuildLogType.GUILD_LOG_TYPE_LEAVE, player.Name);
            // The hall belongs to the guild that the player has just left, so the player can't
            // stay in it.
            GuildHall.Leave(player);
        }
        else
        {
            Notices.Show(player, "guild_master_stays");
        }
        Send(player, SCGuildMsg.SC_GUILD_QUIT_RESULT, isDone);
    }

    private static void TellApplicants(Player player, Guild guild, Request request)
    {
        // OfType drops the nulls of applicants whose role no longer exists, so the count that is
        // sent matches the rows.
        Player[] applicants = [.. guild.Applicants.Keys.Select(player.World.Role).OfType<Player>()];
        Send(player, SCGuildMsg.SC_GUILD_APPLY_LIST,
            [applicants.Length, .. applicants
                .SelectMany(static role =>
                    (object[])[new WideStr(role.Name), role.Sex, role.Level, role.Career, role.Power, IsOnline(role)])]);
    }

    private static void AcceptApplicant(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        // Checked at the time of acceptance, because since applying the role may have joined
        // another guild or the guild may have filled up.
        if (player.World.Role(name) is not { } role || !guild.Applicants.ContainsKey(role.Uid) || guild.IsFull
            || role.Guild.Length > 0 || !IsOfNation(guild, role))
        {
            // A full guild is named as the reason even if others apply too. All other reasons
            // share one text.
            Notices.Show(player, guild.IsFull ? "guild_full" : "guild_applicant_gone", new WideStr(name));
            Send(player, SCGuildMsg.SC_GUILD_ACCEPT_RESULT, false);
            return;
        }
        AcceptMember(guild, role);
        // Has to follow AcceptMember, since SecondsAway reads the entry of the new member.
        Send(player, SCGuildMsg.SC_GUILD_ACCEPT_RESULT,
            true, GuildPosition.GUILDER, new WideStr(role.Name), role.Sex, role.Level, role.Career, 0, 0, role.Power, IsOnline(role),
            (int)(SecondsAway(guild, role) / SecondsPerHour));
    }

    private static void AcceptMember(Guild guild, Player role)
    {
        Join(guild, role);
        // A notice reaches only those who are online. The others find a letter.
        if (role.IsOnline)
            Notices.Show(role, "guild_letter_accepted", guild.Name);
        else
            SendLetter(role, "guild_letter", "guild_letter_accepted", guild);
    }

    /// <summary>
    /// Sets the conditions for new members. If the guild takes all who meet them, this also accepts earlier applicants who can join.
    /// </summary>
    private static void SetConditions(Player player, Guild guild, Request request)
    {
        (guild.TakesAll, guild.LeastLevel, guild.MostLevel, guild.LeastPower) =
            (request.Int() == 1, Math.Max(request.Int(), 0), request.Int(), Math.Max(request.Int(), 0));
        // Without TakesAll, the new conditions are stored, and earlier applicants go on waiting
        // for an answer.
        if (!guild.TakesAll)
            return;
        // Works on a copy, so that accepting an applicant can't disturb the loop by changing the
        // collection.
        foreach (Player applicant in guild.Applicants.Keys.Select(player.World.Role).OfType<Player>().ToArray())
        {
            // Evaluated for each applicant in turn, because every acceptance changes the guild.
            // Null from both checks means that the role can join.
            if ((JoinRefusal(applicant) ?? GuildRefusal(guild, applicant)) is null)
                AcceptMember(guild, applicant);
        }
    }

    private static void RefuseApplicant(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        // An unknown name counts as not done, and the answer still repeats it.
        bool isDone = player.World.Role(name) is { } role && GuildDoors.Decline(guild, role);
        Send(player, SCGuildMsg.SC_GUILD_REFUSE_RESULT, isDone, new WideStr(name));
        TellOfApplicants(player.World, guild);
    }

    private static void ExpelMember(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        Player? role = player.World.Role(name);
        // The first reason that applies wins. Equal posts are refused too, so a deputy can't expel
        // another deputy, and nobody can expel themselves.
        string? refusal =
            role is null || guild.Member(role) is not { } member ? "guild_member_gone"
            : member.Post <= guild.Member(player)!.Post ? "guild_member_higher"
            : guild.Expelled >= player.World.Constant("GuildFireMemberLimit") ? "ui_form_guild_37"
            : null;
        if (role is not null && refusal is null)
        {
            // Only successful expulsions count towards the limit.
            guild.Expelled++;
            RemoveMember(player.World, guild, role.Uid);
            guild.AddLogEntry(player.World.UnixTime, GuildLogType.GUILD_LOG_TYPE_BE_LEAVE, role.Name, player.Name);
            // The role gets a letter as well as the notice below, whereas ChangePost chooses one
            // of them by whether the role is online.
            SendLetter(role, "guild_letter", "guild_letter_expelled", guild);
            GuildHall.Leave(role);
            Notices.Show(role, "guild_letter_expelled", new WideStr(guild.Name));
        }
        TellResult(player, SCGuildMsg.SC_GUILD_FIRE_RESULT, name, refusal);
    }

    private static void Appoint(Player player, Guild guild, Request request, bool isHigher)
    {
        string name = request.Text();
        var post = (GuildPosition)request.Int();
        // The master's post can be neither given nor taken here, only transferred. The comparison
        // with isHigher checks the direction: from GUILDER to VICE_MASTER is smaller, so it passes
        // as a promotion and fails as a demotion. An unchanged post isn't smaller and would pass
        // as a demotion, hence the separate test. With two deputies, a third is refused.
        bool isDone = player.World.Role(name) is { } role && guild.Member(role) is { } member
            && post is > GuildPosition.MASTER and <= GuildPosition.GUILDER
            && post < member.Post == isHigher && post != member.Post && member.Post != GuildPosition.MASTER
            && (post != GuildPosition.VICE_MASTER
                || guild.Roles(player.World).Count(other => guild.Member(other)!.Post == GuildPosition.VICE_MASTER) < MaxDeputies);
        if (isDone)
            ChangePost(guild, player.World.Role(name)!, post);
        else
            Notices.Show(player,
                isHigher && post == GuildPosition.VICE_MASTER && player.World.Role(name) is { } target && guild.Member(target) is not null
                    ? "guild_deputies"
                    : "guild_member_gone", MaxDeputies);
        // Repeats the requested name and post even after a refusal, so only isDone tells whether
        // anything changed.
        Send(player, isHigher ? SCGuildMsg.SC_GUILD_PROMOTION : SCGuildMsg.SC_GUILD_DEMOTION, isDone, new WideStr(name), post);
    }

    /// <summary>Changes a member's post, logs it, and notifies the member.</summary>
    private static void ChangePost(Guild guild, Player role, GuildPosition post)
    {
        // Read before SetPost replaces it, since the log entry names both posts and its type
        // depends on comparing them.
        GuildPosition before = guild.Member(role)!.Post;
        // The format D writes a post as its number, which completes the key of the text.
        guild.AddLogEntry(
            role.World.UnixTime, post < before ? GuildLogType.GUILD_LOG_TYPE_PROMOTION_NEW : GuildLogType.GUILD_LOG_TYPE_DEMOTION_NEW,
            role.Name, $"GuildInfoPanel_Memeber_Position{before:D}", $"GuildInfoPanel_Memeber_Position{post:D}");
        SetPost(guild, role, post);
        string notice = $"guild_letter_post{post:D}";
        if (role.IsOnline)
            Notices.Show(role, notice, new WideStr(guild.Name));
        else
            SendLetter(role, "guild_letter", notice, guild);
    }

    private static void TransferMaster(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        // The new master must be another member. A transfer to oneself is refused with the same
        // notice as an unknown name.
        bool isDone = player.World.Role(name) is { } role && role != player && guild.Member(role) is not null;
        if (isDone)
            MakeMaster(guild, player.World.Role(name)!);
        else
            Notices.Show(player, "guild_member_gone");
        // The player's post is read after the change, so following a successful transfer it is
        // already that of a regular member.
        Send(player, SCGuildMsg.SC_GUILD_CAPTAIN_TRANSFER, isDone, new WideStr(name), guild.Member(player)!.Post);
    }

    /// <summary>Makes a member the master. The previous master becomes a regular member.</summary>
    private static void MakeMaster(Guild guild, Player role)
    {
        // Former masters are demoted before the new one is appointed. The other way round, this
        // filter would also find the new master.
        foreach (GuildMember former in guild.Members.Where(static member => member.Post == GuildPosition.MASTER).ToArray())
        {
            // The master's role may be deleted, as when RemoveDeletedRoles looks for an heir. Then
            // there is nobody to notify, and only the entry changes.
            if (role.World.Role(former.Uid) is { } before)
                ChangePost(guild, before, GuildPosition.GUILDER);
            else
                former.Post = GuildPosition.GUILDER;
        }
        ChangePost(guild, role, GuildPosition.MASTER);
        // A vote was directed at the former master, so it ends with any change of master.
        guild.Vote = null;
    }

    private static void StartVote(Player player, Guild guild, Request request)
    {
        GameWorld world = player.World;
        // Without a master there is nobody to vote against, and masters can't start a vote against
        // themselves. Neither case gets an answer.
        if (guild.Master(world) is not { } master || master == player)
            return;
        // The payment comes last because testing it also takes the gold, so a vote refused for
        // another reason costs nothing. If the constant is 3, the master must have been away for 3
        // * 86400 = 259200 seconds.
        SCGuildMsg result =
            guild.Vote is not null ? SCGuildMsg.GUILD_IMPEACH_RETURN_THIS
            : IsOnline(master) ? SCGuildMsg.GUILD_IMPEACH_RETURN_CAPTAIN_OL
            : SecondsAway(guild, master) < (long)world.Constant("GuildonlineForImpeach") * SecondsPerDay
                ? SCGuildMsg.GUILD_IMPEACH_RETURN_OFFLINE_NOT
            : !Purse.Change(player, Currency.Gold, -world.Constant("GuildImpeachCost")) ? SCGuildMsg.GUILD_IMPEACH_RETURN_CAPITAL_NOT
            : SCGuildMsg.GUILD_IMPEACH_RETURN_START_SUCCEED;
        if (result == SCGuildMsg.GUILD_IMPEACH_RETURN_START_SUCCEED)
        {
            // Whoever starts the vote has thereby voted, and the others have a day to follow.
            guild.Vote = new GuildVote { By = player.Uid, Ends = world.UnixTime + SecondsPerDay, Votes = { player.Uid } };
            // Travellers count as votes in favour from the start.
            guild.Vote.Votes.AddRange(guild.Roles(world).Where(static role => role.Traveller is not null).Select(static role => role.Uid));
            guild.AddLogEntry(world.UnixTime, GuildLogType.GUILD_LOG_TYPE_IMPEACH_START, player.Name);
            // Only members who still have to vote get a letter, and the master isn't told.
            foreach (Player member in guild.Roles(world).Where(member => !guild.Vote.Votes.Contains(member.Uid) && member != master))
                SendLetter(member, "guild_letter", "guild_letter_vote", guild);
        }
        Send(player, result);
    }

    private static void AddVote(Player player, Guild guild, Request request)
    {
        if (guild.Vote is not { } vote)
            return;
        // EndVote compares the number of entries with the number of members, so a second entry for
        // the same member would distort the result.
        bool isNew = !vote.Votes.Contains(player.Uid);
        if (isNew)
            vote.Votes.Add(player.Uid);
        // A new vote decides nothing by itself, even if it makes a majority. That is left to
        // EndVote.
        Send(player, isNew ? SCGuildMsg.GUILD_IMPEACH_RETURN_POLL_SUCCEED : SCGuildMsg.GUILD_IMPEACH_RETURN_POLL_REPEAT);
    }

    private static void CancelVote(Player player, Guild guild, Request request)
    {
        // The member who started the vote can cancel it, and so can the master. If no vote is
        // open, By is null and matches nobody, so only the master gets a success.
        bool canEnd = guild.Vote?.By == player.Uid || guild.Member(player)!.Post == GuildPosition.MASTER;
        if (canEnd)
            guild.Vote = null;
        Send(player, canEnd ? SCGuildMsg.GUILD_IMPEACH_RETURN_UNDO_SUCCEED : SCGuildMsg.GUILD_IMPEACH_RETURN_UNDO_RIGHT_NOT);
    }

    /// <summary>
    /// Without a vote, the initiator's name is empty, and the votes and the seconds left are 0. Max
    /// also returns 0 for a vote whose time is over.
    /// </summary>
    private static void TellVote(Player player, Guild guild, SCGuildMsg message) => Send(
        player, message, new WideStr(guild.MasterName(player.World)),
        new WideStr(guild.Vote is { } vote ? player.World.Role(vote.By)?.Name ?? "" : ""), guild.Vote?.Votes.Count ?? 0,
        guild.Members.Count, (int)Math.Max((guild.Vote?.Ends ?? 0) - player.World.UnixTime, 0), guild.Vote is not null);

    /// <summary>
    /// A day after a role was deleted, it leaves its guild. If it was the master, the member with the highest post succeeds. Applications
    /// of deleted roles are removed at once.
    /// </summary>
    internal static void RemoveDeletedRoles(GameWorld world, Guild guild)
    {
        // Gone holds when the role was first found missing, not when it was deleted. Later calls
        // keep that time, and a role that exists sets it back to 0.
        foreach (GuildMember member in guild.Members)
            member.Gone = world.Role(member.Uid) is not null ? 0 : member.Gone > 0 ? member.Gone : world.UnixTime;
        // If Gone is 1000, the member is lost from 87400 on, a day later.
        GuildMember[] lost = [.. guild.Members.Where(member => member.Gone > 0 && member.Gone + SecondsPerDay <= world.UnixTime)];
        // Ascending order puts the highest post first, and among equal posts the greatest
        // contribution decides. This precedes the removal, while the old master's entry can still
        // be demoted. If no role is left, there is no heir.
        if (Array.Exists(lost, static member => member.Post == GuildPosition.MASTER)
            && guild.Roles(world)
                .OrderBy(role => guild.Member(role)!.Post)
                .ThenByDescending(role => guild.Member(role)!.Contribution).FirstOrDefault() is { } heir)
            MakeMaster(guild, heir);
        foreach (GuildMember former in lost)
            RemoveMember(world, guild, former.Uid);
        // The keys are copied because the loop removes entries from the same dictionary.
        foreach (long applicant in guild.Applicants.Keys.Where(uid => world.Role(uid) is null).ToArray())
        {
            guild.Applicants.Remove(applicant);
            TellOfApplicants(world, guild);
        }
    }

    /// <summary>
    /// Ends a vote after a day, or when the master comes back. It succeeds with a majority, if the master is still away and the member who
    /// started the vote is still in the guild.
    /// </summary>
    internal static void EndVote(GameWorld world, Guild guild)
    {
        // The vote stays open while it has time left and the master is away. It also stays if the
        // master's role can't be found, since that succession is up to RemoveDeletedRoles.
        if (guild.Vote is not { } vote || guild.Master(world) is not { } master || (vote.Ends > world.UnixTime && !IsOnline(master)))
            return;
        // Exactly half isn't enough: of 10 members, 5 votes fail and 6 succeed. The absent master
        // counts as one of the members.
        bool isSuccess = !IsOnline(master) && vote.Votes.Count * 2 > guild.Members.Count && world.Role(vote.By) is { } initiator
            && guild.Member(initiator) is not null;
        guild.Vote = null;
        // The log names the master against whom the vote was held, whatever the result.
        guild.AddLogEntry(world.UnixTime,
            isSuccess ? GuildLogType.GUILD_LOG_TYPE_IMPEACH_SUCCEED : GuildLogType.GUILD_LOG_TYPE_IMPEACH_FAIL, master.Name);
        // The member who started the vote becomes the master. The check above has made sure that
        // this role still exists.
        if (isSuccess)
            MakeMaster(guild, world.Role(vote.By)!);
    }
}
