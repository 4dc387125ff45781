using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>A guild with all it has. It is saved as it stands here.</summary>
public sealed class Guild
{
    /// <summary>Clients show no more.</summary>
    private const int MostLines = 256;
    private const int FirstCapacity = 20;
    private const int PlacesPerLevel = 5;

    public string Name { get; set; } = "";
    public string ShortName { get; set; } = "";
    public int Icon { get; set; }

    /// <summary>It stays when a traveller of the other nation leads the guild.</summary>
    public int Nation { get; set; } = 1;
    public string Notice { get; set; } = "";
    public string Declaration { get; set; } = "";

    public List<GuildMember> Members { get; } = [];

    /// <summary>Members whom nobody ever meets, and who leads them: most guilds are only there to be read about.</summary>
    public GuildStrangers? Strangers { get; set; }

    /// <summary>Who wants to join, and since when.</summary>
    public Dictionary<long, long> Applicants { get; } = [];

    // Who may join, and whether without being asked.
    public bool TakesAll { get; set; }
    public int LeastLevel { get; set; }
    public int MostLevel { get; set; } = 100;
    public int LeastPower { get; set; }

    public SortedDictionary<GuildBuildingType, GuildBuilding> Buildings { get; } = [];

    /// <summary>Capital, stability, prosperity, action points and health.</summary>
    public Dictionary<GuildNumType, int> Numbers { get; } = [];

    /// <summary>How often some of them were bought today.</summary>
    public Dictionary<GuildNumType, int> Bought { get; } = [];

    public Dictionary<GuildRareTreasureType, int> Treasures { get; } = [];

    /// <summary>What the academy studies or has studied, by the skills' ids.</summary>
    public Dictionary<int, GuildStudy> Studies { get; } = [];

    /// <summary>What the shop sells today, how many of it were sold, and what the officers have chosen for tomorrow.</summary>
    public List<string> Goods { get; } = [];
    public Dictionary<string, int> Sold { get; } = [];
    public List<string> NextGoods { get; } = [];

    /// <summary>Silver for members who deserve it. What has come in today is frozen until midnight.</summary>
    public int Bonus { get; set; }
    public int FrozenBonus { get; set; }

    /// <summary>Who has given something to the guild since midnight.</summary>
    public HashSet<long> Givers { get; } = [];

    /// <summary>How often each member has had some of it today.</summary>
    public Dictionary<long, int> Paid { get; } = [];

    /// <summary>The capital that the guild has gained today.</summary>
    public int Gained { get; set; }

    /// <summary>How far the guild has worn down its boss: in how many steps, and the damage in the present one.</summary>
    public int BossStep { get; set; }
    public long BossDamage { get; set; }

    /// <summary>The last day on which the beast was let loose in the hall.</summary>
    public int BeastDay { get; set; }

    /// <summary>Until when nobody may make war on it.</summary>
    public long PeaceUntil { get; set; }

    /// <summary>Which members ask for which building.</summary>
    public Dictionary<GuildPetitionType, List<string>> Petitions { get; } = [];

    /// <summary>The latest entry comes last.</summary>
    public List<GuildEntry> Log { get; } = [];

    /// <summary>How many were expelled today.</summary>
    public int Expelled { get; set; }

    public GuildVote? Vote { get; set; }

    /// <summary>The guild is as large as its hall.</summary>
    public int Level => LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING);

    public int Capacity => FirstCapacity + (PlacesPerLevel * LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_XIANG_FANG));

    public int Size => Members.Count + (Strangers?.Number ?? 0);

    public bool IsFull => Size >= Capacity;

    /// <summary>How many treasures of a kind its storehouse keeps: one, and another for each floor.</summary>
    public int TreasurePlaces => 1 + LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_CANGKU);

    public int LevelOf(GuildBuildingType type) => Buildings.GetValueOrDefault(type)?.Level ?? 0;

    public int Of(GuildNumType number) => Numbers.GetValueOrDefault(number);

    public GuildMember? Member(Player role) => Members.Find(member => member.Uid == role.Uid);

    /// <summary>Null for a guild of strangers.</summary>
    public Player? Master(GameWorld world) =>
        Members.Find(static member => member.Post == GuildPosition.MASTER) is { } master ? world.Role(master.Uid) : null;

    public string MasterName(GameWorld world) => Master(world)?.Name ?? Strangers?.Master ?? "";

    public int Power(GameWorld world) => (Strangers?.Power ?? 0) + Roles(world).Sum(static role => role.Power);

    /// <summary>All members who have a role, whether they are there or not.</summary>
    public IEnumerable<Player> Roles(GameWorld world) => Members.Select(member => world.Role(member.Uid)).OfType<Player>();

    /// <summary>Whether somebody belongs to it whom the server doesn't steer.</summary>
    public bool HasPlayers(GameWorld world) => Roles(world).Any(static role => role.Traveller is null);

    /// <summary>Tells something to all members who are there.</summary>
    public void Tell(GameWorld world, SCGuildMsg about, params object[] values) => Tell(Roles(world), about, values);

    public void TellOfficers(GameWorld world, SCGuildMsg about, params object[] values) =>
        Tell(Roles(world).Where(role => Member(role)!.IsOfficer), about, values);

    /// <summary>Writes into the log what has happened. Values that players have written lose their commas.</summary>
    /// <param name="time">In seconds since 1970.</param>
    public void Note(long time, GuildLogType type, params object[] values)
    {
        // What travellers have done by day is only known at midnight.
        Log.Insert(Log.FindLastIndex(entry => entry.Time <= time) + 1, new GuildEntry
        {
            Time = time,
            Type = type,
            Content = string.Join(',', values.Select(static value => (value is Enum kind ? $"{kind:D}" : $"{value}").Replace(',', ' ')))
        });
        if (Log.Count > MostLines)
            Log.RemoveAt(0);
    }

    /// <summary>
    /// Gives or takes some of what the guild has in numbers, and tells its members. False when there is too little to take.
    /// </summary>
    public bool Change(GameWorld world, GuildNumType number, int amount)
    {
        long left = (long)Of(number) + amount;
        if (left < 0)
            return false;
        // What it has beyond the limit already, such as plunder, stays.
        Numbers[number] = (int)(amount < 0 ? left : Math.Max(Of(number), Math.Min(left, MostOf(world, number))));
        if (number == GuildNumType.GUILD_NUM_CAPITAL)
            Gained += Math.Max(amount, 0);
        foreach (Player role in Roles(world))
            GuildHouse.TellNumbers(role, this);
        return true;
    }

    /// <summary>Takes in what belongs to the guild already, or what somebody has paid for, also beyond the limit.</summary>
    public void TakeAll(GameWorld world, GuildNumType number, int amount)
    {
        Numbers[number] = Of(number) + amount;
        foreach (Player role in Roles(world))
            GuildHouse.TellNumbers(role, this);
    }

    /// <summary>Takes in treasures as far as there is room, and says how many.</summary>
    public int Store(GuildRareTreasureType kind, int count)
    {
        int held = Treasures.GetValueOrDefault(kind), stored = Math.Clamp(TreasurePlaces - held, 0, count);
        Treasures[kind] = held + stored;
        return stored;
    }

    public int MostOf(GameWorld world, GuildNumType number) => number switch
    {
        GuildNumType.GUILD_NUM_CAPITAL => world.Constant("BaseGuildCaptial")
            + world.Tables.Get<GuildBuildUpperLimitData>().GetNumLimitByLevel(LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_JIN_KU)),
        GuildNumType.GUILD_NUM_FANRONGDU => world.Constant("GuildMaxProsperity"),
        GuildNumType.GUILD_NUM_XINGDONGLI => world.Constant("GuildMaxActionPoint"),
        _ => world.Constant("GuildMaxHealthDegree"),
    };

    private static void Tell(IEnumerable<Player> roles, SCGuildMsg about, object[] values)
    {
        foreach (Player role in roles)
            role.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD, [about, .. values]);
    }
}

public sealed class GuildMember
{
    public long Uid { get; set; }
    public GuildPosition Post { get; set; } = GuildPosition.GUILDER;

    /// <summary>What he has earned in all.</summary>
    public int Contribution { get; set; }

    /// <summary>When he was last there.</summary>
    public long Seen { get; set; }

    /// <summary>Since when his role is deleted; 0 for all others.</summary>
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

    /// <summary>Seconds of work for the next level, up to <see cref="Since"/>.</summary>
    public int Done { get; set; }

    /// <summary>Since when the work goes on.</summary>
    public long Since { get; set; }

    /// <summary>Seconds that a treasure has given; they are lost when the work stops.</summary>
    public int Gift { get; set; }

    public bool IsGrowing => State == GuildBuildingState.GUILD_BUILDING_STATE_LEVELUPING;

    public int DoneAt(long now) => (int)(Done + Gift + (IsGrowing ? now - Since : 0));
}

/// <summary>A skill in the academy.</summary>
public sealed class GuildStudy
{
    /// <summary>Members can learn it up to this level.</summary>
    public int Level { get; set; }
    public GuildSkillState State { get; set; }

    /// <summary>Seconds of study for the next level, up to <see cref="Since"/>.</summary>
    public int Done { get; set; }
    public long Since { get; set; }

    public bool GoesOn => State == GuildSkillState.GUILD_PUB_SKILL_STUDY_STATE_STUDYING;

    public int DoneAt(long now) => (int)(Done + (GoesOn ? now - Since : 0));
}

public sealed class GuildEntry
{
    public long Time { get; set; }
    public GuildLogType Type { get; set; }
    public string Content { get; set; } = "";
}

/// <summary>A master who stays away is voted out.</summary>
public sealed class GuildVote
{
    public long By { get; set; }
    public long Ends { get; set; }
    public List<long> Votes { get; } = [];
}
