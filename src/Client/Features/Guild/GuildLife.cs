using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Guild;

/// <summary>What the player knows of his guild, as the server has told it.</summary>
public sealed partial class GuildLife : RoleFeature
{
    private const int GiftMessageLength = 6;

    /// <summary>In which order the buildings stand.</summary>
    private static readonly GuildBuildingType[] s_buildings =
    [
        GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING, GuildBuildingType.BUILD_BUILDING_TYPE_CANGKU,
        GuildBuildingType.BUILD_BUILDING_TYPE_JIN_KU,
        GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN, GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN,
        GuildBuildingType.BUILD_BUILDING_TYPE_XIANG_FANG,
    ];

    public readonly GuildMutualRecordData guildMutualRecordData = new();

    public GuildInfo guildInfo { get; private set; } = new();

    /// <summary>The buildings; null until the server has told of them.</summary>
    public OrderedDictionary<GuildBuildingType, GuildBuildUnit>? dicGuildBuildingInfo { get; private set; }

    /// <summary>
    /// What the guild's academy teaches, by the skills' ids. How much of it the player has learned is among his passive skills.
    /// </summary>
    public OrderedDictionary<int, GuildSkillUnit> dicGuildSkills { get; } = [];

    public Dictionary<GuildRareTreasureType, int> dicGuildTreasureInfo { get; } = [];

    /// <summary>How often the guild has bought some of its numbers today.</summary>
    public Dictionary<GuildNumType, int> dicGuildNumBuyCount { get; } = [];

    /// <summary>The player has taken a treasure, and chooses the building that it shall help.</summary>
    public bool BTreatureBuild { get; set; }

    public int GuildLevel => Role.IntOf(ObjPropDefine.PropGuildLevel, 0);

    public int miGuildVoicePer => Role.IntOf(ObjPropDefine.GuildVoicePer, 0);

    /// <summary>The master and his deputy lead the guild.</summary>
    public bool IsOfficer => (GuildPosition)Role.miGuildPosition is GuildPosition.MASTER or GuildPosition.VICE_MASTER;

    public override void OnEnter()
    {
        Mirror(guildMutualRecordData);
        HearReplies();
        HearActivities();
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_PRESENT, static read =>
        {
            if (read.All.GetCount() == GiftMessageLength)
                FastFunctionManager.SetFunctionOpenOrClose(FastFunctionManager.FunctionType.GIFT, read.Int() == 1 ? 0 : -1);
        });
    }

    public override void OnReady()
    {
        // A trip that has led elsewhere is over.
        if (!GameSceneManager.bStationScene)
            s_errand = null;
        OnLogicQueryGuildInfo();
        OnLogicRequestGuildSkills();
    }

    /// <summary>Whether somebody of that nation belongs to a guild that players have founded.</summary>
    public static bool IsJoinGuild(int nation, string guildName) =>
        guildName.Length > 0 && guildName != GameConfigManager.GetStrVal($"GuildNameNation{nation}");

    public static string GetGuildIcon(int index) => GameConfigManager.GetStrVal("GuildIcons").Split(',').ElementAtOrDefault(index) ?? "";

    public static string GetGuildBuildName(GuildBuildingType type) => TextManager.GetUIString($"GuildBuildName{(int)type}");

    public static string GetGuildNumName(GuildNumType type) => TextManager.GetUIString($"GuildNumName{(int)type}");

    public static string GetGuildCityNameByID(string id) =>
        TextManager.GetString(TemplateManager.GetTemplateData<PlunderRegionBoundData>()?.Find(UtilTools.IntParse(id))?.Name) ?? "";

    public static GuildPetitionType GetPettionTypeByBuildType(GuildBuildingType type) =>
        s_buildings.Contains(type) ? (GuildPetitionType)type : GuildPetitionType.GUILD_PETITION_TYPE_MAX;

    public string GetGuildShortName() => Role.TextOf(ObjPropDefine.PropGuildShortName);

    /// <summary>Whether the player may join a guild; who has just left one waits, and is told how long.</summary>
    public bool CheckQuitCD()
    {
        long left = Role.LongOf(ObjPropDefine.QuitGuildDate)
            + (GameConfigManager.GetIntVal("QuitGuildCD") * 3600L) - UtilTools.GetTotleSeconds();
        if (left < 1)
            return true;
        Tell("GuildListPanel_ApplyTimeDown", UtilTools.ConvertSecsToHours((int)Math.Min(left, int.MaxValue)));
        return false;
    }

    /// <summary>What the guild owes the player for his work.</summary>
    public long GetGuildContribution() => Role.Get<Purse>().moneyData.MGuildContribute;

    public GuildBuildUnit? GetGuildBuildInfo(GuildBuildingType type) => dicGuildBuildingInfo?.GetValueOrDefault(type);

    /// <summary>0 also for a building of which nothing is known.</summary>
    public int LevelOf(GuildBuildingType type) => GetGuildBuildInfo(type)?.buildLevel ?? 0;

    /// <summary>The first one that grows.</summary>
    public GuildBuildUnit? GetGuildBuilding() => dicGuildBuildingInfo?.Values.FirstOrDefault(IsGrowing);

    /// <summary>No more than two buildings grow at once.</summary>
    public bool CheckTwoBuilding() => dicGuildBuildingInfo?.Values.Count(IsGrowing) >= 2;

    public bool CheckGuildPreBuild(int preBuildNum, int preBuildLevel) =>
        dicGuildBuildingInfo?.Values.Count(building => building.buildLevel >= preBuildLevel) >= preBuildNum;

    public GuildSkillUnit? GetGuildSkillInfo(int id) => dicGuildSkills.GetValueOrDefault(id);

    public bool CheckSkillUnLock(int skill) =>
        LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN) is > 0 and var academy
        && TemplateManager.GetTemplateData<GuildSkillInfoData>()?.GetTpl(skill)?.UnLockGuildLevel <= academy;

    public int GetGuildNumBuyCount(GuildNumType type) => dicGuildNumBuyCount.GetValueOrDefault(type);

    public int GetGuildTreasureInfo(GuildRareTreasureType type) => dicGuildTreasureInfo.GetValueOrDefault(type);

    /// <summary>Shows a text of the guild's to the player.</summary>
    internal static void Tell(string key, params object?[] values) =>
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetString(key) ?? "", values), isSystem: true);

    private static bool IsGrowing(GuildBuildUnit building) => building.buildState == GuildBuildingState.GUILD_BUILDING_STATE_LEVELUPING;

    private static void TellGuild(string text) => ChatModule.SendToChannelBySystem(ChatType.Guild, text);
}
