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

/// <summary>A guild that was there before the players. Only the server reads this table.</summary>
public sealed class GuildRow : ITemplate<string>
{
    public string Name { get; set; } = "";
    public string ShortName { get; set; } = "";
    public int Icon { get; set; }
    public int Nation { get; set; } = 1;
    public string Master { get; set; } = "";
    public int MasterLevel { get; set; }

    /// <summary>Travellers who lead it besides the master.</summary>
    public string[] Deputies { get; set; } = [];

    /// <summary>Members whom nobody ever meets, and how strong they are together. A guild of travellers has none.</summary>
    public int Members { get; set; }
    public int Power { get; set; }

    /// <summary>The levels of its buildings, in the order of their types.</summary>
    public int[] Buildings { get; set; } = [];

    public int Capital { get; set; }
    public int Prosperity { get; set; }
    public string Notice { get; set; } = "";
    public string Declaration { get; set; } = "";

    public string GetKey() => Name;
}

/// <summary>The guilds that were there before the players.</summary>
public sealed class Guilds : TemplateDict<string, GuildRow>;

/// <summary>Guilds live while nobody looks: days are reckoned up, travellers give, found places, accept and apply.</summary>
internal sealed class GuildFolk : IFeature
{
    private const string Recruiter = "Lio of the Reeds";
    private const int WorkOfDay = 20 * 60;

    /// <summary>What each member does to the guild's boss while nobody looks.</summary>
    private const int DamageOfDay = 3_000;
    private const int FirstApplicants = 3;

    private static readonly TimeSpan s_beat = TimeSpan.FromSeconds(5);
    private static readonly TimeSpan s_betweenApplicants = TimeSpan.FromSeconds(15);
    private static readonly TimeSpan s_invitesAfter = TimeSpan.FromSeconds(6);
    private static readonly TimeSpan s_betweenGreetings = TimeSpan.FromSeconds(3);

    private static readonly string[] s_greetings =
        ["Welcome, {0}! The kettle is on.", "Ah, {0}. There is a seat for you in the hall, and work on the board."];

    private const int DaysBetweenInvitations = 5;

    private sealed class Memory
    {
        public bool WasInvited { get; set; }

        /// <summary>The last day on which a traveller asked him.</summary>
        public int Day { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world =>
        {
            Begin(world);
            world.EveryDay(TimeOnly.MinValue, () =>
            {
                foreach (Guild guild in Each(world))
                {
                    Live(world, guild);
                    PassDay(world, guild);
                }
            });
            world.Every(s_beat, () =>
            {
                foreach (Guild guild in Each(world))
                    Live(world, guild);
                return true;
            });
        });
        features.OnReady(InviteNewcomer);
        features.OnChange(ObjPropDefine.PropLevel, InviteNewcomer);
        features.OnChange(ObjPropDefine.PropGuildName, SendApplicants);
        features.OnChange(ObjPropDefine.PropGuildName, Greet);

        features.Habits.Add("guild", static (traveller, player) =>
        {
            if (player.Guild.Length == 0 && Of(traveller)?.Member(traveller)?.IsOfficer == true)
            {
                player.Notes<Memory>().Day = player.World.Today;
                traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD, new WideStr(player.Name));
            }
            else if (player.Guild.Length > 0 && traveller.Guild.Length == 0)
                traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(player.Guild));
        }, static (_, player) => player.Guild.Length > 0 || player.Notes<Memory>().Day + DaysBetweenInvitations <= player.World.Today);
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_INVITE_JOIN_GUILD, static (traveller, _) =>
            traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD_RSP));
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_NEW_APPLY, static (traveller, _) =>
        {
            // Where a player leads the guild, he chooses.
            if (Of(traveller) is { } guild && guild.Master(traveller.World) == traveller)
                foreach (Player applicant in guild.Applicants.Keys.Select(traveller.World.Role).OfType<Player>().ToArray())
                    traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_ACCEPT_APPLY, new WideStr(applicant.Name));
        });
    }

    /// <summary>Who has been in the tables from the start finds his place once; what has become of him since then stays.</summary>
    private static void Begin(GameWorld world)
    {
        foreach (GuildRow row in world.Rules.Get<Guilds>().GetAll())
            Once(world, $"guild {row.Name}", () => Settle(world, row));
        foreach (Player traveller in world.Roles.Where(static role => role.Traveller is not null).ToArray())
        {
            string home = traveller.Traveller!.Guild;
            Once(world, $"member {traveller.Uid}", () =>
            {
                if (Find(world, home) is not { } guild)
                    return;
                GuildRow? row = world.Rules.Get<Guilds>().GetAll().FirstOrDefault(row => row.Name == home);
                GuildPosition post = row?.Master == traveller.Name ? GuildPosition.MASTER
                    : row?.Deputies.Contains(traveller.Name) == true ? GuildPosition.VICE_MASTER
                    : traveller.Level >= 30 ? GuildPosition.ELDERS
                    : traveller.Level >= 15 ? GuildPosition.ELITE
                    : GuildPosition.GUILDER;
                guild.Members.Add(new GuildMember
                {
                    Uid = traveller.Uid, Post = post, Contribution = traveller.Level * 35, Seen = world.Seconds
                        - (traveller.Uid * 7919 % 60 * 3600),
                });
            });
            Dress(traveller);
        }
    }

    private static void Settle(GameWorld world, GuildRow row)
    {
        if (Find(world, row.Name) is not null)
            return;
        Guild guild = Found(world, row.Name);
        (guild.ShortName, guild.Icon, guild.Nation, guild.Notice, guild.Declaration) =
            (row.ShortName, row.Icon, row.Nation, row.Notice, row.Declaration);
        (guild.Numbers[GuildNumType.GUILD_NUM_CAPITAL], guild.Numbers[GuildNumType.GUILD_NUM_FANRONGDU]) = (row.Capital, row.Prosperity);
        foreach ((int level, int index) in row.Buildings.Select(static (level, index) => (level, index)))
            guild.Buildings[(GuildBuildingType)(index + 1)].Level = level;
        if (row.Members > 0)
            guild.Strangers = new GuildStrangers
            {
                Master = row.Master,
                MasterLevel = row.MasterLevel,
                Number = row.Members,
                Power = row.Power
            };
    }

    private static void Live(GameWorld world, Guild guild)
    {
        GuildPeople.Succeed(world, guild);
        GuildPeople.CountVotes(world, guild);
        GuildSkills.Finish(world, guild);
    }

    /// <summary>At midnight the guild pays for its house, and counts anew; the day before, its travellers have given and worked.</summary>
    private static void PassDay(GameWorld world, Guild guild)
    {
        guild.Expelled = 0;
        guild.Bought.Clear();
        GuildStore.LetChoose(world, guild);
        GuildStore.Stock(world, guild);
        GuildBonuses.Release(world, guild);
        if (guild.Strangers is not null)
        {
            guild.Applicants.Clear();

            // They bid for cities like all others.
            guild.Change(world, GuildNumType.GUILD_NUM_XINGDONGLI,
                world.Tables.Get<GuildHealthDegreeData>().GetTpl()?.DailyRecoverValue ?? 0);
            return;
        }
        GuildBonuses.LetPay(world, guild);
        IReadOnlyList<GuildDonateTpl> gifts = world.Tables.Get<GuildDonateData>().GetAll();
        foreach (Player traveller in guild.Roles(world).Where(role => role.Traveller is not null && (role.Uid + world.Today) % 3 != 0))
        {
            // Nobody gives before he has joined.
            GuildMember member = guild.Member(traveller)!;
            long given = Math.Min(Math.Max(world.Seconds - 1 - (traveller.Uid * 7919 % (10 * 3600)), member.Seen), world.Seconds - 1);
            GuildGifts.Take(guild, traveller, gifts[(int)(traveller.Uid % gifts.Count)], given);

            // Whoever gives was there. Only a master whom nobody meets can still be voted out.
            if (member.Post != GuildPosition.MASTER)
                member.Seen = given;
        }
        GuildBuildings.Hasten(world, guild, WorkOfDay);
        GuildBosses.Wear(world, guild, (long)guild.Members.Count * DamageOfDay);
        Maintain(world, guild);
        if (guild.Master(world) is { Traveller: not null } master
            && guild.Of(GuildNumType.GUILD_NUM_CAPITAL) > guild.MostOf(world, GuildNumType.GUILD_NUM_CAPITAL) / 2)
            Heed(world, guild, master);
    }

    /// <summary>
    /// A traveller who leads a guild lets it build what members have asked for, or else the hall, without which the rest can't grow. For
    /// players the academy studies one thing after another, as far as it is large enough.
    /// </summary>
    private static void Heed(GameWorld world, Guild guild, Player master)
    {
        GuildBuildingType[] wanted = [.. guild.Petitions.Keys.Select(static wish => (GuildBuildingType)wish)];
        foreach (GuildBuildingType type in wanted.Length == 0 ? wanted : [.. wanted, GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING])
        {
            if (!guild.Buildings.Values.Any(static one => one.IsGrowing))
                master.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_BUILDING_LEVEL_UP, type, 0, 0);
        }
        if (!guild.HasPlayers(world))
            return;
        foreach (GuildSkillInfoTpl skill in world.Tables.Get<GuildSkillInfoData>().GetAll()
            .OrderBy(row => guild.Studies.GetValueOrDefault(row.SkillID)?.Level ?? 1))
        {
            if (!guild.Studies.Values.Any(static one => one.GoesOn))
                master.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_START_OPERATE_SKILL, skill.SkillID, 0);
        }
    }

    private static void Maintain(GameWorld world, Guild guild)
    {
        if (world.Tables.Get<GuildHealthDegreeData>().GetTpl() is not { } rules)
            return;
        int cost = rules.NeedGuildCapital * guild.Level;
        bool isPaid = guild.Change(world, GuildNumType.GUILD_NUM_CAPITAL, -cost);
        int recovers = rules.DailyRecoverValue * (guild.Gained >= rules.DailyExtraNeedGainCapital ? 2 : 1);
        guild.Gained = 0;
        guild.Change(world, GuildNumType.GUILD_NUM_JIANKANDU,
            isPaid ? recovers : -Math.Min(rules.MaintainFailed, guild.Of(GuildNumType.GUILD_NUM_JIANKANDU)));
        guild.Change(world, GuildNumType.GUILD_NUM_XINGDONGLI, rules.DailyRecoverValue);
        guild.Note(
            world.Seconds, GuildLogType.GUILD_LOG_TYPE_DEC_GUILD_NUM,
            isPaid ? GuildLogNumType.GUILD_NUM_CHANGE_CHANGE_MAINTAIN : GuildLogNumType.GUILD_NUM_CHANGE_MAINTAIN_FAILED_DEC, "",
            isPaid ? GuildNumType.GUILD_NUM_CAPITAL : GuildNumType.GUILD_NUM_JIANKANDU, isPaid ? cost : rules.MaintainFailed);
    }

    /// <summary>Once somebody can join a guild, one of them asks him to.</summary>
    private static void InviteNewcomer(Player player)
    {
        if (!player.SeesOthers || HindranceOf(player) is not null || player.Notes<Memory>().WasInvited)
            return;
        player.Notes<Memory>().WasInvited = true;
        player.World.After(s_invitesAfter, () =>
        {
            // In a dungeon he has other things to do. He is asked when he comes out.
            player.Notes<Memory>().WasInvited = player.Scene is { Run: null };
            if (player.Notes<Memory>().WasInvited && player.World.Role(Recruiter) is { } recruiter)
                player.World.Features.Habits.Do("guild", recruiter, player);
        });
    }

    /// <summary>Two of the members say hello in the guild's chat.</summary>
    private static void Greet(Player newcomer)
    {
        if (Of(newcomer) is not { } guild)
            return;
        foreach ((int index, Player member) in guild.Roles(newcomer.World)
            .Where(static role => role.Traveller is not null)
            .Take(s_greetings.Length).Index().ToArray())
            newcomer.World.After(s_betweenGreetings * (index + 1), () =>
            {
                if (newcomer.Guild == guild.Name)
                    Chat.Tell(member, ChatType.Guild,
                        string.Format(CultureInfo.InvariantCulture, s_greetings[index], newcomer.Name), [newcomer]);
            });
    }

    /// <summary>Whoever founds a guild isn't alone for long.</summary>
    private static void SendApplicants(Player master)
    {
        if (Of(master) is not { Members.Count: 1 } guild)
            return;
        GameWorld world = master.World;
        Player[] willing = [.. world.Roles
            .Where(static role => role.Traveller is not null && HindranceOf(role) is null)
            .OrderBy(static _ => Random.Shared.Next()).Take(FirstApplicants)];
        for (int i = 0; i < willing.Length; i++)
        {
            Player traveller = willing[i];
            world.After(s_betweenApplicants * (i + 1),
                () => traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(guild.Name)));
        }
    }
}
