using Orrin.Client.Messages;

namespace Orrin.Client.Features.Guild;

/// <summary>A summary of the player's guild.</summary>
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

    /// <summary>For officers: whether there are open applications.</summary>
    public bool HasApplicants;
    public int selfGuildPosition = NoPosition;
    public int rank;
    public string declaration = "";
    public int guildPower;
    public int devoteSilver;

    /// <summary>The server time, in seconds, until which nobody can attack the guild's cities.</summary>
    public long treatureTime;

    /// <summary>The number of members who were expelled today.</summary>
    public int fireCount;

    // The conditions for joining.
    public int autoAgree;
    public int limitLevelMin;
    public int limitLevelMax;
    public int limitPower;

    public int danceOpenState;
    public int danceDestine;
    public int maintainState;

    // Resources
    public int guildCapital;
    public int guildStable;
    public int guildProsperity;
    public int guildActionPoint;
    public int guildHealthDegree;
}

/// <summary>A building of the player's guild.</summary>
public sealed class GuildBuildUnit(GuildBuildingType type)
{
    private readonly long _received = UtilTools.GetTotleSeconds();

    public GuildBuildingType buildType => type;

    public int buildLevel;

    /// <summary>The seconds of upgrade work that were done when the data arrived.</summary>
    public int buildCurExp;

    public GuildBuildingState buildState;

    /// <summary>1 while a treasure is used for the upgrade.</summary>
    public int bUserTreasure;

    /// <summary>The table's row for the current level, with the requirements of the next one.</summary>
    public GuildBuildLevelUpConfigTpl? Tpl => TemplateManager.GetTemplateData<GuildBuildLevelUpConfigData>()?.GetTpl((int)type, buildLevel);

    public bool IsMaxLevel => TemplateManager.GetTemplateData<GuildBuildLevelUpConfigData>()?.GetTpl((int)type, buildLevel + 1) is null;

    /// <summary>The seconds of work that the next level takes in all.</summary>
    public int MaxExp => TemplateManager.GetTemplateData<GuildBuildExpData>()?.GetMaxExp(buildLevel, (int)type) ?? 0;

    /// <summary>The server time, in seconds, at which a running upgrade is finished.</summary>
    public long FinishTime => _received + Math.Max(MaxExp - buildCurExp, 0);

    /// <summary>The remaining seconds of work.</summary>
    public int SecondsLeft => buildState == GuildBuildingState.GUILD_BUILDING_STATE_LEVELUPING
        ? (int)Math.Max(FinishTime - UtilTools.GetTotleSeconds(), 0)
        : Math.Max(MaxExp - buildCurExp, 0);

    /// <summary>The remaining part of the work, from 1 to 0.</summary>
    public float ShareLeft => MaxExp > 0 ? Math.Clamp((float)SecondsLeft / MaxExp, 0, 1) : 0;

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

/// <summary>A skill of the guild's academy.</summary>
public sealed class GuildSkillUnit
{
    public int skillID;

    /// <summary>The highest level that members can learn.</summary>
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

    public static GuildMemberUnit Read(MessageValues message) => new()
    {
        guildPosition = message.Int(), name = message.WideText(), sex = message.Int(), level = message.Int(), jobPosition = message.Int(),
        maxContribution = message.Int(),
        fight = message.Int(), online = message.Int(), offlinehours = message.Int(), _vipLevel = message.Skip().Int(),
    };

    /// <summary>The message about a newly accepted member has other fields.</summary>
    public static GuildMemberUnit ReadNew(MessageValues message) => new()
    {
        guildPosition = message.Int(), name = message.WideText(), sex = message.Int(), level = message.Int(), jobPosition = message.Int(),
        maxContribution = message.Skip().Int(),
        fight = message.Int(), online = message.Int(), offlinehours = message.Int(),
    };

    /// <summary>By position, then by level, power and contribution.</summary>
    public int CompareTo(GuildMemberUnit? other) => other is null ? 1
        : (guildPosition, -level, -fight, -maxContribution).CompareTo(
            (other.guildPosition, -other.level, -other.fight, -other.maxContribution));
}

/// <summary>An applicant to the player's guild.</summary>
public sealed class GuildApplyMemberUnit
{
    public string name = "";
    public int sex;
    public int level;
    public int jobPosition;
    public int fight;
    public int online;

    public static GuildApplyMemberUnit Read(MessageValues message) =>
        new() { name = message.WideText(), sex = message.Int(), level = message.Int(), jobPosition = message.Int(),
            fight = message.Int(), online = message.Int() };
}

/// <summary>An entry in the list of all guilds.</summary>
public sealed class GuildListUnit
{
    /// <summary>The number of values that a message has for each guild.</summary>
    public const int ValueCount = 10;

    public int rank;
    public string guildName = "";
    public int level;
    public string captainName = "";
    public int captainLevel;
    public int maxNum;
    public int num;

    /// <summary>1 while the player has applied to it.</summary>
    public int apply;
    public string declaration = "";
    public int guildPower;

    /// <summary>When the player last applied or withdrew, in seconds since the game's start; 0 once the server has answered.</summary>
    public float clickPoint;

    public static GuildListUnit Read(MessageValues message) => new()
    {
        rank = message.Int(), guildName = message.WideText(), level = message.Int(), captainName = message.WideText(),
        captainLevel = message.Int(),
        maxNum = message.Int(),
        num = message.Int(), apply = message.Int(), declaration = message.WideText(), guildPower = message.Int(),
    };
}

/// <summary>An item in the guild's shop.</summary>
public sealed class GuildShopUnit
{
    public int index;
    public string itemID = "";

    /// <summary>How many the player may still buy.</summary>
    public int num;
    public int maxNum;

    /// <summary>True if the shop doesn't sell it today.</summary>
    public bool bLock = true;

    public GuildShopTpl? GeTpl => TemplateManager.GetTemplateData<GuildShopData>()?.Find(itemID);

    public static GuildShopUnit Read(MessageValues message) =>
        new() { index = message.Int(), itemID = message.Text(), maxNum = message.Int(), num = message.Int(), bLock = false };
}

/// <summary>An entry of the guild's log.</summary>
/// <param name="time">In seconds since 1970.</param>
/// <param name="content">The arguments of its text, separated by commas.</param>
public sealed record GuildLogUnit(GuildLogType type, long time, string content);

/// <summary>A member who can teach or learn in a lesson.</summary>
public sealed class GuildTeachUnit
{
    public string uid = "";
    public string name = "";
    public int sex;
    public int job;
    public int level;
    public int power;

    public static GuildTeachUnit Read(MessageValues message) =>
        new() { uid = message.Text(), name = message.WideText(), sex = message.Int(), job = message.Int(), level = message.Int(),
            power = message.Int() };
}

/// <summary>The public details of any guild.</summary>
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

    /// <summary>The ids of the positions of its flags in the night cities, by the flag's index.</summary>
    public Dictionary<int, int> dicFlag { get; } = [];

    public Dictionary<GuildBuildingType, int> dicBuild { get; } = [];

    public static ThirdGuildInfo Read(MessageValues message)
    {
        var guild = new ThirdGuildInfo
        {
            guildName = message.WideText(), nation = message.Int(), porperity = message.Int(), captial = message.Int(),
            memberCount = message.Int(),
            masterName = message.WideText(),
            subMasterName = message.WideText(), anounce = message.WideText(), maxCount = message.Int(), townID = message.Int(),
        };
        foreach (var (slot, point) in message.List(() => (message.Int(), message.Int())))
            guild.dicFlag.TryAdd(slot, point);
        foreach (var (building, level) in message.List(() => ((GuildBuildingType)message.Int(), message.Int())))
            guild.dicBuild[building] = level;
        (guild.power, guild.rank, guild.action, guild.health) = (message.Int(), message.Int() + 1, message.Int(), message.Int());
        return guild;
    }

    public int GetBuildLevel(GuildBuildingType type) => dicBuild.GetValueOrDefault(type);

    /// <summary>−1 for a flag that isn't placed.</summary>
    public int GetFlagID(int type) => dicFlag.GetValueOrDefault(type, NoFlag);
}

/// <summary>The server's reply to a request.</summary>
/// <param name="Name">The member that it is about, or the guilds, separated by semicolons. After a change of a text, the new text.</param>
/// <param name="Position">The member's new position, or that of the former master after a handover.</param>
/// <param name="Reason">The text key of the reason for a refusal, or empty.</param>
public readonly record struct GuildAnswer(bool IsDone, string Name, int Position, string Reason)
{
    public static GuildAnswer Read(MessageValues message) =>
        new(message.Int() == 1, message.HasMore ? message.WideText() : "", message.HasMore ? message.Int() : 0,
            message.HasMore ? message.Text() : "");
}

/// <summary>The bonus that officers can hand out.</summary>
/// <param name="Pool">The money that is available for it.</param>
/// <param name="Paid">How many bonuses each member has received today.</param>
public sealed record GuildBonus(int Pool, int Frozen, Dictionary<string, int> Paid);

/// <summary>A vote to impeach a master who stays away.</summary>
/// <param name="impeachNum">How many members are for it, of <paramref name="impeachMaxNum"/>.</param>
/// <param name="impeachLastTimer">The remaining seconds.</param>
public sealed record GuildImpeachUnit(
    string captainName, string initiator, int impeachNum, int impeachMaxNum, int impeachLastTimer, bool bImpeached)
{
    public static GuildImpeachUnit Read(MessageValues message) =>
        new(message.WideText(), message.WideText(), message.Int(), message.Int(), message.Int(), message.Int() == 1);
}
