using Orrin.Client.Messages;

namespace Orrin.Client.Features.Guild;

/// <summary>The player's guild in short.</summary>
public sealed class GuildInfo
{
    public const int NoPosition = 10;

    public string guildName = "";
    public string captainName = "";
    public int level;
    public int num;
    public int maxNum;
    public string Announcement = "";
    public int maxContribution;

    /// <summary>Somebody waits to be taken in.</summary>
    public bool HasApplicants;
    public int selfGuildPosition = NoPosition;
    public int rank;
    public string declaration = "";
    public int guildPower;
    public int devoteSilver;

    /// <summary>Until when, by the server's clock, nobody may make war on the guild.</summary>
    public long treatureTime;

    /// <summary>How many have been expelled lately.</summary>
    public int fireCount;

    // Who may join.
    public int autoAgree;
    public int limitLevelMin;
    public int limitLevelMax;
    public int limitPower;

    public int danceOpenState;
    public int danceDestine;
    public int maintainState;

    // What the guild has in numbers.
    public int guildCapital;
    public int guildStable;
    public int guildProsperity;
    public int guildActionPoint;
    public int guildHealthDegree;
}

/// <summary>A building of the player's guild.</summary>
public sealed class GuildBuildUnit(GuildBuildingType type)
{
    private readonly long _told = UtilTools.GetTotleSeconds();

    public GuildBuildingType buildType => type;

    public int buildLevel;

    /// <summary>Seconds of work that were done when the server told of it.</summary>
    public int buildCurExp;

    public GuildBuildingState buildState;

    /// <summary>1 while a treasure helps the work.</summary>
    public int bUserTreasure;

    /// <summary>What the next level takes; null when there is none.</summary>
    public GuildBuildLevelUpConfigTpl? Tpl => TemplateManager.GetTemplateData<GuildBuildLevelUpConfigData>()?.GetTpl((int)type, buildLevel);

    public bool IsHighest => TemplateManager.GetTemplateData<GuildBuildLevelUpConfigData>()?.GetTpl((int)type, buildLevel + 1) is null;

    /// <summary>How many seconds the work for the next level takes in all.</summary>
    public int MaxExp => TemplateManager.GetTemplateData<GuildBuildExpData>()?.GetMaxExp(buildLevel, (int)type) ?? 0;

    /// <summary>When the work is done, in seconds by the server's clock, if it goes on.</summary>
    public long Ends => _told + Math.Max(MaxExp - buildCurExp, 0);

    /// <summary>How many seconds of work are left.</summary>
    public int SecondsLeft => buildState == GuildBuildingState.GUILD_BUILDING_STATE_LEVELUPING
        ? (int)Math.Max(Ends - UtilTools.GetTotleSeconds(), 0)
        : Math.Max(MaxExp - buildCurExp, 0);

    /// <summary>Which part of the work is left, from 1 to 0.</summary>
    public float ShareLeft => MaxExp > 0 ? Math.Clamp((float)SecondsLeft / MaxExp, 0, 1) : 0;

    /// <summary>Whether the guild has what the next level takes.</summary>
    public GuildBuildUpgradeCode CheckCanUpgrade()
    {
        if (ObjectManager.mRole?.Get<GuildLife>() is not { guildInfo: { } guild, dicGuildBuildingInfo: not null } life
            || Tpl is not { } row)
            return GuildBuildUpgradeCode.None;
        return buildLevel >= GameConfigManager.GetIntVal("GuildBuildMaxLevel") ? GuildBuildUpgradeCode.LevelMax
            : life.LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING) < row.CheckGuildJuYiTingBuildLv
                ? GuildBuildUpgradeCode.MainBuildLess
            : guild.guildProsperity < row.CheckGuildFanRongDu ? GuildBuildUpgradeCode.ProsperityLess
            : guild.guildCapital < row.CheckGuildCapital ? GuildBuildUpgradeCode.CaptialLess
            : GuildBuildUpgradeCode.CanUpgrade;
    }
}

/// <summary>A skill that the guild teaches.</summary>
public sealed class GuildSkillUnit
{
    public int skillID;

    /// <summary>Up to this level.</summary>
    public int skillLevel;
    public int skillExp;
    public GuildSkillState state;

    public GuildSkillInfoTpl? GetTpl => TemplateManager.GetTemplateData<GuildSkillInfoData>()?.GetTpl(skillID);
}

/// <summary>A member of the player's guild.</summary>
public sealed class GuildMemberUnit : IComparable<GuildMemberUnit>
{
    public const int Online = 1;

    public int guildPosition;
    public string name = "";
    public int sex;
    public int level;
    public int jobPosition;
    public int maxContribution;
    public int fight;
    public int online;
    public int offlinehours;
    public int _vipLevel;

    public int vipLevel => CGameObject.GetClientVip(_vipLevel);

    public static GuildMemberUnit Read(MessageValues read) => new()
    {
        guildPosition = read.Int(), name = read.WideText(), sex = read.Int(), level = read.Int(), jobPosition = read.Int(),
        maxContribution = read.Int(),
        fight = read.Int(), online = read.Int(), offlinehours = read.Int(), _vipLevel = read.Skip().Int(),
    };

    /// <summary>One who has just been accepted is told of in another order.</summary>
    public static GuildMemberUnit ReadNew(MessageValues read) => new()
    {
        guildPosition = read.Int(), name = read.WideText(), sex = read.Int(), level = read.Int(), jobPosition = read.Int(),
        maxContribution = read.Skip().Int(),
        fight = read.Int(), online = read.Int(), offlinehours = read.Int(),
    };

    /// <summary>The master first, then the best.</summary>
    public int CompareTo(GuildMemberUnit? other) => other is null ? 1
        : (guildPosition, -level, -fight, -maxContribution).CompareTo(
            (other.guildPosition, -other.level, -other.fight, -other.maxContribution));
}

/// <summary>Somebody who wants to join the player's guild.</summary>
public sealed class GuildApplyMemberUnit
{
    public string name = "";
    public int sex;
    public int level;
    public int jobPosition;
    public int fight;
    public int online;

    public static GuildApplyMemberUnit Read(MessageValues read) =>
        new() { name = read.WideText(), sex = read.Int(), level = read.Int(), jobPosition = read.Int(),
            fight = read.Int(), online = read.Int() };
}

/// <summary>One guild among all.</summary>
public sealed class GuildListUnit
{
    /// <summary>So many values tell of one.</summary>
    public const int Values = 10;

    public int rank;
    public string guildName = "";
    public int level;
    public string captainName = "";
    public int captainLevel;
    public int maxNum;
    public int num;

    /// <summary>1 while the player asks to join it.</summary>
    public int apply;
    public string declaration = "";
    public int guildPower;

    /// <summary>When the player last applied or withdrew, in seconds since the game's start; 0 once the server has answered.</summary>
    public float clickPoint;

    public static GuildListUnit Read(MessageValues read) => new()
    {
        rank = read.Int(), guildName = read.WideText(), level = read.Int(), captainName = read.WideText(), captainLevel = read.Int(),
        maxNum = read.Int(),
        num = read.Int(), apply = read.Int(), declaration = read.WideText(), guildPower = read.Int(),
    };
}

/// <summary>Something that the guild's shop sells.</summary>
public sealed class GuildShopUnit
{
    public int index;
    public string itemID = "";

    /// <summary>How many the player may still buy.</summary>
    public int num;
    public int maxNum;

    /// <summary>The shop is too small for it.</summary>
    public bool bLock = true;

    public GuildShopTpl? GeTpl => TemplateManager.GetTemplateData<GuildShopData>()?.Find(itemID);

    public static GuildShopUnit Read(MessageValues read) =>
        new() { index = read.Int(), itemID = read.Text(), maxNum = read.Int(), num = read.Int(), bLock = false };
}

/// <summary>Something that happened in the guild.</summary>
/// <param name="time">In seconds since 1970.</param>
/// <param name="content">What stands in the places of its text, between commas.</param>
public sealed record GuildLogUnit(GuildLogType type, long time, string content);

/// <summary>Somebody who can teach the player, or learn from him.</summary>
public sealed class GuildTeachUnit
{
    public string uid = "";
    public string name = "";
    public int sex;
    public int job;
    public int level;
    public int power;

    public static GuildTeachUnit Read(MessageValues read) =>
        new() { uid = read.Text(), name = read.WideText(), sex = read.Int(), job = read.Int(), level = read.Int(), power = read.Int() };
}

/// <summary>Any guild, as strangers see it.</summary>
public sealed class ThirdGuildInfo
{
    private const int NoFlag = -1;

    public string guildName = "";
    public int nation;
    public int porperity;
    public int captial;
    public int memberCount;
    public string masterName = "";
    public string subMasterName = "";
    public string anounce = "";
    public int maxCount;
    public int townID;
    public int power;

    /// <summary>Counted from 1.</summary>
    public int rank;
    public int action;
    public int health;

    /// <summary>On which points of the night cities its flags stand.</summary>
    public Dictionary<int, int> dicFlag { get; } = [];

    public Dictionary<GuildBuildingType, int> dicBuild { get; } = [];

    public static ThirdGuildInfo Read(MessageValues read)
    {
        var guild = new ThirdGuildInfo
        {
            guildName = read.WideText(), nation = read.Int(), porperity = read.Int(), captial = read.Int(), memberCount = read.Int(),
            masterName = read.WideText(),
            subMasterName = read.WideText(), anounce = read.WideText(), maxCount = read.Int(), townID = read.Int(),
        };
        foreach (var (slot, point) in read.List(() => (read.Int(), read.Int())))
            guild.dicFlag.TryAdd(slot, point);
        foreach (var (building, level) in read.List(() => ((GuildBuildingType)read.Int(), read.Int())))
            guild.dicBuild[building] = level;
        (guild.power, guild.rank, guild.action, guild.health) = (read.Int(), read.Int() + 1, read.Int(), read.Int());
        return guild;
    }

    public int GetBuildLevel(GuildBuildingType type) => dicBuild.GetValueOrDefault(type);

    /// <summary>−1 for a flag that doesn't stand.</summary>
    public int GetFlagID(int type) => dicFlag.GetValueOrDefault(type, NoFlag);
}

/// <summary>What the server says to something that the player wanted.</summary>
/// <param name="Name">About whom or what; after a new text, that text.</param>
/// <param name="Position">The post that goes with it.</param>
/// <param name="Reason">The key of a text that says why not; empty when the server doesn't say.</param>
public readonly record struct GuildAnswer(bool IsDone, string Name, int Position, string Reason)
{
    public static GuildAnswer Read(MessageValues read) =>
        new(read.Int() == 1, read.HasMore ? read.WideText() : "", read.HasMore ? read.Int() : 0, read.HasMore ? read.Text() : "");
}

/// <summary>The bonus that the officers may pay.</summary>
/// <param name="Pool">What is there for it.</param>
/// <param name="Paid">Who has had how much.</param>
public sealed record GuildBonus(int Pool, int Frozen, Dictionary<string, int> Paid);

/// <summary>A vote about the master, who stays away.</summary>
/// <param name="impeachNum">How many members are for it, of <paramref name="impeachMaxNum"/>.</param>
/// <param name="impeachLastTimer">The seconds that are left.</param>
public sealed record GuildImpeachUnit(
    string captainName, string initiator, int impeachNum, int impeachMaxNum, int impeachLastTimer, bool bImpeached)
{
    public static GuildImpeachUnit Read(MessageValues read) =>
        new(read.WideText(), read.WideText(), read.Int(), read.Int(), read.Int(), read.Int() == 1);
}
