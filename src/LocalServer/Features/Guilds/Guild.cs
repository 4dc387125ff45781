using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>The data of a guild, in the form in which it is saved.</summary>
public sealed class Guild
{
    private const int MaxLogEntries = 256;
    private const int BaseMemberCapacity = 20;
    private const int MemberCapacityPerLevel = 5;

    public string Name { get; set; } = "";
    public string ShortName { get; set; } = "";
    public int Icon { get; set; }

    /// <summary>It can differ from the master's nation.</summary>
    public int Nation { get; set; } = 1;
    public string Notice { get; set; } = "";
    public string Declaration { get; set; } = "";

    public List<GuildMember> Members { get; } = [];

    /// <summary>The members of a guild in which nobody has a role. Null for all other guilds.</summary>
    public GuildStrangers? Strangers { get; set; }

    /// <summary>The roles that have applied, and when.</summary>
    public Dictionary<long, long> Applicants { get; } = [];

    // The conditions for applicants, and whether they then join without an officer's consent.
    public bool TakesAll { get; set; }
    public int LeastLevel { get; set; }
    public int MostLevel { get; set; } = 100;
    public int LeastPower { get; set; }

    public SortedDictionary<GuildBuildingType, GuildBuilding> Buildings { get; } = [];

    /// <summary>Capital, stability, prosperity, action points and health.</summary>
    public Dictionary<GuildNumType, int> Numbers { get; } = [];

    /// <summary>How often each number was bought today.</summary>
    public Dictionary<GuildNumType, int> Bought { get; } = [];

    public Dictionary<GuildRareTreasureType, int> Treasures { get; } = [];

    /// <summary>The academy's studies, by the ids of the skills.</summary>
    public Dictionary<int, GuildStudy> Studies { get; } = [];

    /// <summary>The officers' choice of goods for today's shop, the pieces sold today, and the choice for tomorrow.</summary>
    public List<string> Goods { get; } = [];
    public Dictionary<string, int> Sold { get; } = [];
    public List<string> NextGoods { get; } = [];

    /// <summary>Silver that officers can pay to members. Today's income is frozen until midnight.</summary>
    public int Bonus { get; set; }
    public int FrozenBonus { get; set; }

    /// <summary>The roles whose donations were added since midnight.</summary>
    public HashSet<long> Givers { get; } = [];

    /// <summary>How often each member has got a bonus today.</summary>
    public Dictionary<long, int> Paid { get; } = [];

    /// <summary>The capital that the guild has earned today.</summary>
    public int Gained { get; set; }

    /// <summary>The members' progress against the guild boss: the finished steps, and the damage in the current one.</summary>
    public int BossStep { get; set; }
    public long BossDamage { get; set; }

    /// <summary>On this day, the beast doesn't come again.</summary>
    public int BeastDay { get; set; }

    /// <summary>The end of the guild's protection from wars, in seconds since 1970.</summary>
    public long PeaceUntil { get; set; }

    /// <summary>For each building, the names of the members who have asked for its next level.</summary>
    public Dictionary<GuildPetitionType, List<string>> Petitions { get; } = [];

    /// <summary>The latest entry last.</summary>
    public List<GuildEntry> Log { get; } = [];

    /// <summary>The number of members who were expelled today.</summary>
    public int Expelled { get; set; }

    public GuildVote? Vote { get; set; }

    /// <summary>The level of the guild is that of its hall.</summary>
    public int Level => LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING);

    public int Capacity => BaseMemberCapacity + (MemberCapacityPerLevel * LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_XIANG_FANG));

    public int Size => Members.Count + (Strangers?.Number ?? 0);

    public bool IsFull => Size >= Capacity;

    /// <summary>The capacity of the storehouse for each kind of treasure.</summary>
    public int TreasurePlaces => 1 + LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_CANGKU);

    public int LevelOf(GuildBuildingType type) => Buildings.GetValueOrDefault(type)?.Level ?? 0;

    public int Of(GuildNumType number) => Numbers.GetValueOrDefault(number);

    public GuildMember? Member(Player role) => Members.Find(member => member.Uid == role.Uid);

    /// <summary>Null if the master has no role.</summary>
    public Player? Master(GameWorld world) =>
        Members.Find(static member => member.Post == GuildPosition.MASTER) is { } master ? world.Role(master.Uid) : null;

    public string MasterName(GameWorld world) => Master(world)?.Name ?? Strangers?.Master ?? "";

    public int Power(GameWorld world) => (Strangers?.Power ?? 0) + Roles(world).Sum(static role => role.Power);

    /// <summary>Members with a role, online or not.</summary>
    public IEnumerable<Player> Roles(GameWorld world) => Members.Select(member => world.Role(member.Uid)).OfType<Player>();

    /// <summary>Whether any member is a player, not a traveller.</summary>
    public bool HasPlayers(GameWorld world) => Roles(world).Any(static role => role.Traveller is null);

    public void SendToMembers(GameWorld world, SCGuildMsg message, params object[] values) => Send(Roles(world), message, values);

    public void SendToOfficers(GameWorld world, SCGuildMsg message, params object[] values) =>
        Send(Roles(world).Where(role => Member(role)!.IsOfficer), message, values);

    /// <summary>Adds an entry to the log. Commas in the values become spaces.</summary>
    /// <param name="time">In seconds since 1970.</param>
    public void AddLogEntry(long time, GuildLogType type, params object[] values)
    {
        // The donations of travellers are logged at midnight, with earlier times.
        Log.Insert(Log.FindLastIndex(entry => entry.Time <= time) + 1, new GuildEntry
        {
            Time = time,
            Type = type,
            Content = string.Join(',', values.Select(static value => (value is Enum kind ? $"{kind:D}" : $"{value}").Replace(',', ' ')))
        });
        if (Log.Count > MaxLogEntries)
            Log.RemoveAt(0);
    }

    /// <summary>Adds to one of the guild's numbers, up to its limit, or takes from it.</summary>
    /// <returns>False if there is too little to take.</returns>
    public bool Change(GameWorld world, GuildNumType number, int amount)
    {
        long left = (long)Of(number) + amount;
        if (left < 0)
            return false;
        // A number that is above the limit already, for example after a raid, isn't reduced.
        Numbers[number] = (int)(amount < 0 ? left : Math.Max(Of(number), Math.Min(left, MaxOf(world, number))));
        if (number == GuildNumType.GUILD_NUM_CAPITAL)
            Gained += Math.Max(amount, 0);
        foreach (Player role in Roles(world))
            GuildHouse.TellNumbers(role, this);
        return true;
    }

    /// <summary>Adds to a number, also beyond its limit.</summary>
    public void AddBeyondLimit(GameWorld world, GuildNumType number, int amount)
    {
        Numbers[number] = Of(number) + amount;
        foreach (Player role in Roles(world))
            GuildHouse.TellNumbers(role, this);
    }

    /// <summary>Stores treasures as long as there is room.</summary>
    /// <returns>The number of stored treasures.</returns>
    public int Store(GuildRareTreasureType kind, int count)
    {
        int before = Treasures.GetValueOrDefault(kind), stored = Math.Clamp(TreasurePlaces - before, 0, count);
        Treasures[kind] = before + stored;
        return stored;
    }

    public int MaxOf(GameWorld world, GuildNumType number) => number switch
    {
        GuildNumType.GUILD_NUM_CAPITAL => world.Constant("BaseGuildCaptial")
            + world.Tables.Get<GuildBuildUpperLimitData>().GetNumLimitByLevel(LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_JIN_KU)),
        GuildNumType.GUILD_NUM_FANRONGDU => world.Constant("GuildMaxProsperity"),
        GuildNumType.GUILD_NUM_XINGDONGLI => world.Constant("GuildMaxActionPoint"),
        _ => world.Constant("GuildMaxHealthDegree"),
    };

    private static void Send(IEnumerable<Player> roles, SCGuildMsg message, object[] values)
    {
        foreach (Player role in roles)
            role.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD, [message, .. values]);
    }
}

public sealed class GuildMember
{
    public long Uid { get; set; }
    public GuildPosition Post { get; set; } = GuildPosition.GUILDER;

    /// <summary>What the member has contributed in all.</summary>
    public int Contribution { get; set; }

    /// <summary>From when on a member who isn't online counts as away.</summary>
    public long Seen { get; set; }

    /// <summary>When the member's role was deleted; 0 if it wasn't.</summary>
    public long Gone { get; set; }

    public bool IsOfficer => Post is GuildPosition.MASTER or GuildPosition.VICE_MASTER;
}

public sealed class GuildStrangers
{
    public string Master { get; set; } = "";
    public int MasterLevel { get; set; }
    public int Number { get; set; }
    public int Power { get; set; }
}

public sealed class GuildBuilding
{
    public int Level { get; set; }
    public GuildBuildingState State { get; set; }

    /// <summary>Seconds of finished work for the next level. While it goes on, the time since <see cref="Since"/> is added.</summary>
    public int Done { get; set; }

    /// <summary>When the work was started or continued.</summary>
    public long Since { get; set; }

    /// <summary>Seconds of work that a treasure has saved. They are lost when the work stops.</summary>
    public int Gift { get; set; }

    public bool IsGrowing => State == GuildBuildingState.GUILD_BUILDING_STATE_LEVELUPING;

    public int DoneAt(long now) => (int)(Done + Gift + (IsGrowing ? now - Since : 0));
}

/// <summary>A skill in the academy.</summary>
public sealed class GuildStudy
{
    /// <summary>The highest level that members can learn.</summary>
    public int Level { get; set; }
    public GuildSkillState State { get; set; }

    /// <summary>Seconds of study for the next level. While it goes on, the time since <see cref="Since"/> is added.</summary>
    public int Done { get; set; }
    public long Since { get; set; }

    public bool IsRunning => State == GuildSkillState.GUILD_PUB_SKILL_STUDY_STATE_STUDYING;

    public int DoneAt(long now) => (int)(Done + (IsRunning ? now - Since : 0));
}

public sealed class GuildEntry
{
    public long Time { get; set; }
    public GuildLogType Type { get; set; }
    public string Content { get; set; } = "";
}

/// <summary>A vote to replace a master who has been away for long.</summary>
public sealed class GuildVote
{
    public long By { get; set; }
    public long Ends { get; set; }
    public List<long> Votes { get; } = [];
}
