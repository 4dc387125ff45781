/*
 * Creates the guilds of the tables with their travellers, then keeps guild life going. A short
 * timer settles votes, studies and deleted roles, and at midnight StartDay has travellers donate,
 * work, pay upkeep and start projects. Travellers also invite players, apply to their guilds and
 * greet newcomers. What a traveller decides mostly goes out as the same client request a player
 * would send. A guild with Strangers has members who are just a number, so it skips most of the
 * daily work.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>A guild that exists from the start. Only the server reads this table.</summary>
public sealed class GuildRow : ITemplate<string>
{
    public string Name { get; set; } = "";
    public string ShortName { get; set; } = "";
    public int Icon { get; set; }
    public int Nation { get; set; } = 1;
    public string Master { get; set; } = "";
    public int MasterLevel { get; set; }

    /// <summary>The travellers who are deputies.</summary>
    public string[] Deputies { get; set; } = [];

    /// <summary>The number and total power of members without roles. Guilds of travellers have none.</summary>
    public int Members { get; set; }
    /// <summary>
    /// Copied into GuildStrangers together with Members, and ignored if Members is 0.
    /// </summary>
    public int Power { get; set; }

    /// <summary>The levels of its buildings, in the order of their types.</summary>
    public int[] Buildings { get; set; } = [];

    public int Capital { get; set; }
    public int Prosperity { get; set; }
    public string Notice { get; set; } = "";
    public string Declaration { get; set; } = "";

    /// <summary>
    /// The name also marks the guild as created in CreateGuilds, so a renamed row makes another
    /// guild and leaves the old one in the world.
    /// </summary>
    public string GetKey() => Name;
}

/// <summary>The guilds that exist from the start.</summary>
public sealed class Guilds : TemplateDict<string, GuildRow>;

/// <summary>The course of time in guilds, and what travellers do in and for them.</summary>
internal sealed class GuildFolk : IFeature
{
    /// <summary>
    /// Must match the name of a role in the world; without such a role InviteNewcomer sends
    /// nothing.
    /// </summary>
    private const string RecruiterName = "Lio of the Reeds";

    /// <summary>The work that is added every day to each building under construction.</summary>
    private const int DailyWorkSeconds = 20 * 60;

    /// <summary>The daily damage to the guild boss, for each member of the guild.</summary>
    private const int DailyBossDamage = 3_000;
    private const int ApplicantCount = 3;

    private static readonly TimeSpan s_updateInterval = TimeSpan.FromSeconds(5);
    private static readonly TimeSpan s_applicantInterval = TimeSpan.FromSeconds(15);
    private static readonly TimeSpan s_invitationDelay = TimeSpan.FromSeconds(6);
    private static readonly TimeSpan s_greetingInterval = TimeSpan.FromSeconds(3);

    private static readonly string[] s_greetings =
        ["Welcome, {0}! The kettle is on.", "Ah, {0}. There is a seat for you in the hall, and work on the board."];

    /// <summary>
    /// Counts from the last attempt, whether or not the player accepted it.
    /// </summary>
    private const int InvitationIntervalDays = 5;

    private sealed class Memory
    {
        /// <summary>
        /// True while an invitation is waiting for its delay and after it has been made; false
        /// again if the player was in a dungeon when it came due.
        /// </summary>
        public bool WasInvited { get; set; }

        /// <summary>The last day on which the action "guild" tried to invite the player.</summary>
        public int Day { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world =>
        {
            // Must run before the timers, which work on the guilds that exist.
            CreateGuilds(world);
            world.EveryDay(TimeOnly.MinValue, () =>
            {
                foreach (Guild guild in EachGuild(world))
                {
                    // Runs before StartDay so that the day begins without deleted roles and with
                    // finished votes and studies settled. StartProjects depends on this to see
                    // whether a study is still running.
                    UpdateGuild(world, guild);
                    StartDay(world, guild);
                }
            });
            world.Every(s_updateInterval, () =>
            {
                foreach (Guild guild in EachGuild(world))
                    UpdateGuild(world, guild);
                return true;
            });
        });
        // Loading a scene and gaining a level both lead here, since either may be the moment when
        // the player first can join. WasInvited keeps the two from inviting twice.
        features.OnSceneLoaded(InviteNewcomer);
        features.OnChanged(ObjPropDefine.PropLevel, InviteNewcomer);
        features.OnChanged(ObjPropDefine.PropGuildName, SendApplicants);
        features.OnChanged(ObjPropDefine.PropGuildName, GreetNewcomer);

        // Works both ways: an officer invites a player without a guild, and a traveller without a
        // guild applies to the player's. The second function says whether the action is possible:
        // after an attempt on day 100, a player without a guild is asked again from day 105.
        features.Travellers.Add("guild", static (traveller, player) =>
        {
            if (player.Guild.Length == 0 && Of(traveller)?.Member(traveller)?.IsOfficer == true)
            {
                player.Notes<Memory>().Day = player.World.Today;
                traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD, new WideStr(player.Name));
            }
            else if (player.Guild.Length > 0 && traveller.Guild.Length == 0)
                traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(player.Guild));
        }, static (_, player) => player.Guild.Length > 0 || player.Notes<Memory>().Day + InvitationIntervalDays <= player.World.Today);
        // Travellers accept whatever guild invites them.
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_INVITE_JOIN_GUILD, static (traveller, _) =>
            traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD_RSP));
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_NEW_APPLY, static (traveller, _) =>
        {
            // If a player leads the guild, the decision is the player's.
            if (Of(traveller) is { } guild && guild.Master(traveller.World) == traveller)
                foreach (Player applicant in guild.Applicants.Keys.Select(traveller.World.Role).OfType<Player>().ToArray())
                    traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_ACCEPT_APPLY, new WideStr(applicant.Name));
        });
    }

    /// <summary>Creates the guilds of the tables and their members, each only once, so that later changes stay.</summary>
    private static void CreateGuilds(GameWorld world)
    {
        // Guilds come first, because the members below are added to guilds found by name.
        foreach (GuildRow row in world.Rules.Get<Guilds>().GetAll())
            DoOnce(world, $"guild {row.Name}", () => CreateFromTable(world, row));
        foreach (Player traveller in world.Roles.Where(static role => role.Traveller is not null).ToArray())
        {
            string guildName = traveller.Traveller!.Guild;
            DoOnce(world, $"member {traveller.Uid}", () =>
            {
                // A traveller whose guild isn't in the world stays without one.
                if (Find(world, guildName) is not { } guild)
                    return;
                GuildRow? row = world.Rules.Get<Guilds>().GetAll().FirstOrDefault(row => row.Name == guildName);
                // The first match wins: the names in the guild's row go before the level.
                // Otherwise level 30 makes an elder, 29 still an elite member, and 14 a plain one.
                // Without a row, the level alone decides.
                GuildPosition post = row?.Master == traveller.Name ? GuildPosition.MASTER
                    : row?.Deputies.Contains(traveller.Name) == true ? GuildPosition.VICE_MASTER
                    : traveller.Level >= 30 ? GuildPosition.ELDERS
                    : traveller.Level >= 15 ? GuildPosition.ELITE
                    : GuildPosition.GUILDER;
                guild.Members.Add(new GuildMember
                {
                    Uid = traveller.Uid, Post = post, Contribution = traveller.Level * 35, Seen = world.UnixTime
                        - (traveller.Uid * 7919 % 60 * 3600),
                });
            });
            // Outside DoOnce, so it runs at every start and not just when the member is created.
            SyncGuild(traveller);
        }
    }

    private static void CreateFromTable(GameWorld world, GuildRow row)
    {
        // Leaves an existing guild of this name as it is.
        if (Find(world, row.Name) is not null)
            return;
        Guild guild = CreateGuild(world, row.Name);
        (guild.ShortName, guild.Icon, guild.Nation, guild.Notice, guild.Declaration) =
            (row.ShortName, row.Icon, row.Nation, row.Notice, row.Declaration);
        (guild.Numbers[GuildNumType.GUILD_NUM_CAPITAL], guild.Numbers[GuildNumType.GUILD_NUM_FANRONGDU]) = (row.Capital, row.Prosperity);
        // Types count from 1 and the array from 0: levels [3, 2] give type 1 level 3 and type 2
        // level 2. The array must not be longer than the list of types.
        foreach ((int level, int index) in row.Buildings.Select(static (level, index) => (level, index)))
            guild.Buildings[(GuildBuildingType)(index + 1)].Level = level;
        // Strangers also marks the guild for StartDay, so a row with Members above 0 takes the
        // short path there.
        if (row.Members > 0)
            guild.Strangers = new GuildStrangers
            {
                Master = row.Master,
                MasterLevel = row.MasterLevel,
                Number = row.Members,
                Power = row.Power
            };
    }

    private static void UpdateGuild(GameWorld world, Guild guild)
    {
        GuildPeople.RemoveDeletedRoles(world, guild);
        GuildPeople.EndVote(world, guild);
        GuildSkills.FinishStudies(world, guild);
    }

    private static void StartDay(GameWorld world, Guild guild)
    {
        // Yesterday's limits on expulsions and purchases end here, for guilds with strangers, too.
        guild.Expelled = 0;
        guild.Bought.Clear();
        GuildStore.ChooseForTraveller(world, guild);
        GuildStore.Restock(world, guild);
        GuildBonuses.ReleaseFrozenBonus(world, guild);
        if (guild.Strangers is not null)
        {
            // Nobody in such a guild can answer applications, so they lapse after a day.
            guild.Applicants.Clear();

            // They need action points to bid for cities.
            guild.Change(world, GuildNumType.GUILD_NUM_XINGDONGLI,
                world.Tables.Get<GuildHealthDegreeData>().GetTpl()?.DailyRecoverValue ?? 0);
            return;
        }
        GuildBonuses.PayForTraveller(world, guild);
        IReadOnlyList<GuildDonateTpl> donations = world.Tables.Get<GuildDonateData>().GetAll();
        // Each traveller donates on two days of three. Number 4 pauses on day 5, because 9 divides
        // by 3, and donates on days 6 and 7.
        foreach (Player traveller in guild.Roles(world).Where(role => role.Traveller is not null && (role.Uid + world.Today) % 3 != 0))
        {
            // The time of the donation must not be before the member has joined.
            GuildMember member = guild.Member(traveller)!;
            // Puts the donation up to ten hours back, so that not all fall on midnight. Number 7
            // gives 55433 % 36000 = 19433 seconds, which at midnight means 18:36:06 of the day
            // before. Max keeps it from lying before the last visit, and Min keeps it in the past.
            long time = Math.Min(Math.Max(world.UnixTime - 1 - (traveller.Uid * 7919 % (10 * 3600)), member.Seen), world.UnixTime - 1);
            // The number picks a row, so a traveller gives the same kind each time while the table
            // stays the same. The table must have at least one row, or the remainder fails with a
            // division by zero.
            GuildGifts.AddDonation(guild, traveller, donations[(int)(traveller.Uid % donations.Count)], time);

            // The donation counts as a visit, except for masters: a master who stays away can be voted out.
            if (member.Post != GuildPosition.MASTER)
                member.Seen = time;
        }
        GuildBuildings.SpeedUp(world, guild, DailyWorkSeconds);
        // The cast makes the product a long: 40 members do 120000 damage.
        GuildBosses.AddDamage(world, guild, (long)guild.Members.Count * DailyBossDamage);
        PayMaintenance(world, guild);
        // Follows the upkeep, so projects are started from what is left, and then just if more
        // than half of the possible capital remains. A guild led by a player starts nothing by
        // itself.
        if (guild.Master(world) is { Traveller: not null } master
            && guild.Of(GuildNumType.GUILD_NUM_CAPITAL) > guild.MaxOf(world, GuildNumType.GUILD_NUM_CAPITAL) / 2)
            StartProjects(world, guild, master);
    }

    /// <summary>
    /// A guild that a traveller leads builds what members have asked for, or the hall if none of that can be built. Without a request it
    /// builds nothing. If the guild has players, its academy studies one skill after another.
    /// </summary>
    private static void StartProjects(GameWorld world, Guild guild, Player master)
    {
        GuildBuildingType[] types = [.. guild.Petitions.Keys.Select(static petition => (GuildBuildingType)petition)];
        // The hall is tried last and just when there are petitions; without any, the list is empty
        // and nothing is built.
        foreach (GuildBuildingType type in types.Length == 0 ? types : [.. types, GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING])
        {
            // Looked up again in each round, because a request can be refused. The next type then
            // gets its turn, while a successful one stops the rest.
            if (!guild.Buildings.Values.Any(static building => building.IsGrowing))
                master.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_BUILDING_LEVEL_UP, type, 0, 0);
        }
        if (!guild.HasPlayers(world))
            return;
        // The lowest level goes first, which keeps the skills even. A skill without a study counts
        // as level 1.
        foreach (GuildSkillInfoTpl skill in world.Tables.Get<GuildSkillInfoData>().GetAll()
            .OrderBy(row => guild.Studies.GetValueOrDefault(row.SkillID)?.Level ?? 1))
        {
            // As with the buildings, a refused skill leaves room for the next one, and a running
            // study ends the attempts.
            if (!guild.Studies.Values.Any(static study => study.IsRunning))
                master.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_START_OPERATE_SKILL, skill.SkillID, 0);
        }
    }

    private static void PayMaintenance(GameWorld world, Guild guild)
    {
        if (world.Tables.Get<GuildHealthDegreeData>().GetTpl() is not { } rules)
            return;
        // Grows with the guild: at level 3, the upkeep is three times the table's number.
        int cost = rules.NeedGuildCapital * guild.Level;
        bool isPaid = guild.Change(world, GuildNumType.GUILD_NUM_CAPITAL, -cost);
        // Earning enough since the last upkeep doubles the recovery: a value of 10 becomes 20.
        // Gained must be read here, before it is set to 0 for the next day.
        int recovers = rules.DailyRecoverValue * (guild.Gained >= rules.DailyExtraNeedGainCapital ? 2 : 1);
        guild.Gained = 0;
        // Unpaid upkeep lowers the number, but not below 0: with 5 left and a penalty of 8, it
        // loses 5.
        guild.Change(world, GuildNumType.GUILD_NUM_JIANKANDU,
            isPaid ? recovers : -Math.Min(rules.MaintainFailed, guild.Of(GuildNumType.GUILD_NUM_JIANKANDU)));
        guild.Change(world, GuildNumType.GUILD_NUM_XINGDONGLI, rules.DailyRecoverValue);
        guild.AddLogEntry(
            world.UnixTime, GuildLogType.GUILD_LOG_TYPE_DEC_GUILD_NUM,
            isPaid ? GuildLogNumType.GUILD_NUM_CHANGE_CHANGE_MAINTAIN : GuildLogNumType.GUILD_NUM_CHANGE_MAINTAIN_FAILED_DEC, "",
            isPaid ? GuildNumType.GUILD_NUM_CAPITAL : GuildNumType.GUILD_NUM_JIANKANDU, isPaid ? cost : rules.MaintainFailed);
    }

    /// <summary>The recruiter invites each player once, when the player can join a guild.</summary>
    private static void InviteNewcomer(Player player)
    {
        // A level can change before the scene has loaded, so that is checked first. JoinRefusal
        // gives null if nothing keeps the player from joining.
        if (!player.HasLoadedScene || JoinRefusal(player) is not null || player.Notes<Memory>().WasInvited)
            return;
        // Set before the delay, so that another scene or level within these six seconds doesn't
        // start a second invitation.
        player.Notes<Memory>().WasInvited = true;
        player.World.After(s_invitationDelay, () =>
        {
            // Not in a dungeon: the invitation comes after it.
            player.Notes<Memory>().WasInvited = player.Scene is { Run: null };
            if (player.Notes<Memory>().WasInvited && player.World.Role(RecruiterName) is { } recruiter)
                player.World.Features.Travellers.Run("guild", recruiter, player);
        });
    }

    /// <summary>Travellers of the guild greet a newcomer in its chat.</summary>
    private static void GreetNewcomer(Player newcomer)
    {
        // The property also changes when a player leaves a guild; then there is nobody to greet.
        if (Of(newcomer) is not { } guild)
            return;
        // Takes no more travellers than there are greetings, so each says a different one, after 3
        // and 6 seconds.
        foreach ((int index, Player member) in guild.Roles(newcomer.World)
            .Where(static role => role.Traveller is not null)
            .Take(s_greetings.Length).Index().ToArray())
            newcomer.World.After(s_greetingInterval * (index + 1), () =>
            {
                // The newcomer may have left or changed guilds while the greeting was waiting.
                if (newcomer.Guild == guild.Name)
                    Chat.SendLine(member, ChatType.Guild,
                        string.Format(CultureInfo.InvariantCulture, s_greetings[index], newcomer.Name), [newcomer]);
            });
    }

    /// <summary>Some travellers apply to a newly founded guild.</summary>
    private static void SendApplicants(Player master)
    {
        // A single member is the sign of a new guild, so joining an existing one brings no
        // applicants.
        if (Of(master) is not { Members.Count: 1 } guild)
            return;
        GameWorld world = master.World;
        // Takes up to three in random order, or fewer if not enough travellers are free to join.
        Player[] applicants = [.. world.Roles
            .Where(static role => role.Traveller is not null && JoinRefusal(role) is null)
            .OrderBy(static _ => Random.Shared.Next()).Take(ApplicantCount)];
        for (int i = 0; i < applicants.Length; i++)
        {
            // A variable of its own for each round: the request runs later, when i has already
            // moved past the end.
            Player traveller = applicants[i];
            // The applications arrive after 15, 30 and 45 seconds. A player who leads the guild
            // decides on them; a traveller who leads it accepts them in the handler in Register.
            world.After(s_applicantInterval * (i + 1),
                () => traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(guild.Name)));
        }
    }
}
