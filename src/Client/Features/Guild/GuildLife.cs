using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Guild;

/// <summary>The player's guild, as the server has described it.</summary>
public sealed partial class GuildLife : RoleFeature
{
    private const int GiftMessageValueCount = 6;

    private static readonly GuildBuildingType[] s_buildings =
    [
        GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING, GuildBuildingType.BUILD_BUILDING_TYPE_CANGKU,
        GuildBuildingType.BUILD_BUILDING_TYPE_JIN_KU,
        GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN, GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN,
        GuildBuildingType.BUILD_BUILDING_TYPE_XIANG_FANG,
    ];

    public readonly GuildMutualRecordData guildMutualRecordData = new();

    public GuildInfo guildInfo { get; private set; } = new();

    /// <summary>Null until the server has sent the buildings.</summary>
    public OrderedDictionary<GuildBuildingType, GuildBuildUnit>? dicGuildBuildingInfo { get; private set; }

    /// <summary>The skills of the guild's academy, by id. The player's own levels are among the passive skills.</summary>
    public OrderedDictionary<int, GuildSkillUnit> dicGuildSkills { get; } = [];

    public Dictionary<GuildRareTreasureType, int> dicGuildTreasureInfo { get; } = [];

    /// <summary>How often each of the guild's resources was bought today.</summary>
    public Dictionary<GuildNumType, int> dicGuildNumBuyCount { get; } = [];

    /// <summary>True while the player chooses the building for a treasure.</summary>
    public bool BTreatureBuild { get; set; }

    public int GuildLevel => Role.IntOf(ObjPropDefine.PropGuildLevel, 0);

    public int miGuildVoicePer => Role.IntOf(ObjPropDefine.GuildVoicePer, 0);

    /// <summary>True for the master and the vice master.</summary>
    public bool IsOfficer => (GuildPosition)Role.miGuildPosition is GuildPosition.MASTER or GuildPosition.VICE_MASTER;

    public override void OnEnter()
    {
        Mirror(guildMutualRecordData);
        HandleReplies();
        HandleActivityMessages();
        Observe(ObjPropDefine.PropGuildName, () =>
        {
            if (Role.IsJionGuild())
                SystemPrompt.Withdraw(InvitationQuestion);
        });
        Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD_PRESENT, static message =>
        {
            if (message.All.GetCount() == GiftMessageValueCount)
                FastFunctionManager.SetFunctionOpenOrClose(FastFunctionManager.FunctionType.GIFT, message.Int() == 1 ? 0 : -1);
        });
    }

    public override void OnReady()
    {
        // A transfer that has led elsewhere cancels the action.
        if (!GameSceneManager.bStationScene)
            s_hallAction = null;
        OnLogicQueryGuildInfo();
        OnLogicRequestGuildSkills();
    }

    /// <summary>False without a guild, and for the default guild of the nation.</summary>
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

    /// <summary>
    /// After leaving a guild, the player has to wait before joining another. During that time, this shows how long, and returns false.
    /// </summary>
    public bool CheckQuitCD()
    {
        long left = Role.LongOf(ObjPropDefine.QuitGuildDate)
            + (GameConfigManager.GetIntVal("QuitGuildCD") * 3600L) - UtilTools.GetTotleSeconds();
        if (left < 1)
            return true;
        ShowNotice("GuildListPanel_ApplyTimeDown", UtilTools.ConvertSecsToHours((int)Math.Min(left, int.MaxValue)));
        return false;
    }

    /// <summary>The player's contribution, with which members pay for goods and skills of the guild.</summary>
    public long GetGuildContribution() => Role.Get<Purse>().moneyData.MGuildContribute;

    public GuildBuildUnit? GetGuildBuildInfo(GuildBuildingType type) => dicGuildBuildingInfo?.GetValueOrDefault(type);

    /// <summary>0 if the building is unknown.</summary>
    public int LevelOf(GuildBuildingType type) => GetGuildBuildInfo(type)?.buildLevel ?? 0;

    /// <summary>The first building whose upgrade is running.</summary>
    public GuildBuildUnit? GetGuildBuilding() => dicGuildBuildingInfo?.Values.FirstOrDefault(IsUpgrading);

    /// <summary>Whether two upgrades are running, which is the limit.</summary>
    public bool CheckTwoBuilding() => dicGuildBuildingInfo?.Values.Count(IsUpgrading) >= 2;

    public bool CheckGuildPreBuild(int preBuildNum, int preBuildLevel) =>
        dicGuildBuildingInfo?.Values.Count(building => building.buildLevel >= preBuildLevel) >= preBuildNum;

    public GuildSkillUnit? GetGuildSkillInfo(int id) => dicGuildSkills.GetValueOrDefault(id);

    public bool CheckSkillUnLock(int skill) =>
        LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN) is > 0 and var academy
        && TemplateManager.GetTemplateData<GuildSkillInfoData>()?.GetTpl(skill)?.UnLockGuildLevel <= academy;

    public int GetGuildNumBuyCount(GuildNumType type) => dicGuildNumBuyCount.GetValueOrDefault(type);

    public int GetGuildTreasureInfo(GuildRareTreasureType type) => dicGuildTreasureInfo.GetValueOrDefault(type);

    /// <summary>Shows a system message to the player.</summary>
    internal static void ShowNotice(string key, params object?[] values) =>
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetString(key) ?? "", values), isSystem: true);

    private static bool IsUpgrading(GuildBuildUnit building) => building.buildState == GuildBuildingState.GUILD_BUILDING_STATE_LEVELUPING;

    private static void SendToGuildChat(string text) => ChatModule.SendToChannelBySystem(ChatType.Guild, text);
}
