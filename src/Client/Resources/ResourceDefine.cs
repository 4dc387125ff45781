/*
 * Holds the path prefixes from which callers build asset names, and the one prefix that changes at
 * run time, that of the language's texts. The constants are relative and use forward slashes;
 * ResourceManager ignores letter case and the kind of slash when it loads a name. SetLanguage is
 * the only writer of seLanguageType and LanguagePath and sets them together, so it has to run
 * before LanguagePath is used to find texts of a certain language. A path built earlier keeps the
 * old folder.
 */
namespace Orrin.Client.Resources;

/// <summary>The folders of assets, and the language of the texts.</summary>
public static class ResourceDefine
{
    /// <summary>
    /// The numbers are indexes into s_languageFolders, so they must run from 0 without gaps and in
    /// the order of that array. A new language needs a member here and a folder at the same
    /// position there.
    /// </summary>
    public enum LanguageType
    {
        LT_ChineseS = 0,
        LT_ChineseT = 1,
        LT_English = 2,
        LT_Thai = 3,
        LT_Vietnamese = 4,
        LT_French = 5,
        LT_German = 6,
        LT_Polish = 7,
        LT_Italian = 8,
        LT_Turkish = 9,
        LT_Russian = 10,
        LT_Korean = 11,
        LT_Japanese = 12,
        LT_Portuguese = 13,
        LT_Spanish = 14,
    }

    /// <summary>
    /// Two similar roots exist: sources, tables and language texts are under Configs/, while
    /// PropPackPath, XMLPath and LuaPath are under Config/. They aren't interchangeable.
    /// </summary>
    public const string ConfigSourcePath = "Configs/Sources/";
    public const string ObjectPath = "Prefabs/MainRole/";
    public const string NPCPath = "Prefabs/Npc/";
    public const string ActionPath = "Actions/";
    public const string OtherPath = "Prefabs/Other/";
    public const string UIPath = "Prefabs/UI/";
    public const string UITexPath = "Textures/Interface/";
    public const string ActivityNoticePath = "Textures/Interface/Activity/";
    public const string EffectsPath = "Prefabs/Effect/skill/";
    public const string PrefabPath = "Prefabs/";
    /// <summary>
    /// Has the same value as ModelEffectPath, so a change of the folder has to be made in both.
    /// </summary>
    public const string EffectsModelPath = "Prefabs/Effect/Model/";
    public const string Character = "Prefabs/Effect/Character/";
    public const string PropPackPath = "Config/PropPack/";
    public const string XMLPath = "Config/";
    public const string MapTexPath = "Textures/Interface/Maps/";
    public const string IconEquipPath = "Textures/Photo/Equip/";
    public const string IconHaloSkillPath = "Textures/Photo/Guild/";
    public const string LoginStageModel = "Prefabs/LoginStageRole/";
    public const string MountPrefabPath = "Prefabs/Mount/";
    public const string AnimationPath = "Animation/";
    public const string CycleAwardPath = "Prefabs/CycleAward/";
    public const string FashionMatPath = "Textures/Fashion/";
    public const string SecretItemPath = "Textures/Interface/Secret/";
    public const string ChapterPicPath = "Textures/Interface/Chapter/";
    /// <summary>
    /// MarkIconPath has the same value, and FashionItemPath is a subfolder of this one. Moving the
    /// folder affects all three.
    /// </summary>
    public const string IconItemPath = "Textures/Photo/Item/";
    public const string FashionItemPath = "Textures/Photo/Item/Equip/";
    public const string IconFramePath = "Textures/Photo/ItemFrame/";
    public const string FrameMoviePath = "Textures/Photo/FrameMovie/";
    public const string AchievementIconPath = "Textures/Photo/Achievement/";
    /// <summary>
    /// The spelling RoleHeard is part of the path, like MonestHeard below; changing it changes the
    /// name that is looked up.
    /// </summary>
    public const string IconRoleHeadPath = "Textures/Photo/HeadPic/RoleHeard/";
    public const string IconMonsterHeadPath = "Textures/Photo/HeadPic/MonestHeard/";
    public const string IconHalfPicPath = "Textures/Photo/HalfPic/";
    public const string IconRidePath = "Textures/Photo/RidePic/";
    public const string IconRankPath = "Textures/RankIcon/";
    public const string MoviesPath = "Movies/Prefabs/";
    public const string MovieModelsPath = "Movies/Models/";
    public const string MovieAnimPath = "Movies/Anim/";
    public const string SecretTextures = "Textures/Secret/";
    public const string Textures = "Textures/";
    public const string RoleModelPath = "Prefabs/Role/";
    /// <summary>
    /// A different folder from IconPeteadPath, which is under HeadPic/.
    /// </summary>
    public const string IconPetPath = "Textures/Photo/PetHeadPic/";
    public const string PetSkillIconPath = "Textures/Photo/RoleSkill/";
    public const string OfficialSkillIconPath = "Textures/Photo/OfficialSkill/";
    public const string WingSkillIconPath = "Textures/Photo/WingSkill/";
    public const string BloodSkillIconPath = "Textures/Photo/BloodSkill/";
    /// <summary>
    /// Ends without a slash, so a name appended directly would join the last part: SkillSelect plus
    /// A gives SkillSelectA.
    /// </summary>
    public const string skillSelectFrame = "Prefabs/UI/SkillSelect";
    public const string SignRole = "Textures/Interface/Sign/";
    public const string UIEffectPath = "Prefabs/Effect/UI/";
    public const string AchieticsPath = "Textures/Achietics/";
    public const string IconPeteadPath = "Textures/Photo/HeadPic/PetHead/";
    public const string ModelEffectPath = "Prefabs/Effect/Model/";
    public const string CrossFightTextures = "Textures/CrossServer/";
    public const string TablePath = "Configs/Tables/";
    public const string LuaPath = "Config/LuaScripts/";
    public const string FashionInfoPath = "Configs/Tables/Fashion/";
    public const string FashionPath = "Textures/Interface/Fashion/";
    public const string MountSkinPicPath = "Textures/MountSkin/";
    public const string PublicEffectPath = "Prefabs/Effect/Public/";
    public const string MarkResPath = "Prefabs/Mark/";
    public const string MarkIconPath = "Textures/Photo/Item/";
    public const string SkillIconPath = "Textures/Interface/Skill/";
    public const string RegionTexPath = "Textures/Interface/Maps/RegionTex/";
    public const string BossModelPath = "Prefabs/Boss/";
    public const string BuffTexPath = "Textures/Interface/Buff/";
    public const string MarkSkillIconPath = "Textures/Interface/Mark/";
    public const string ChatExpressionPath = "Textures/Interface/ChatExpression/";
    public const string RoleHeadPath = "Textures/Interface/Head/";
    public const string NewPath = "Textures/Interface/New/";
    public const string WelfareIconPath = "";
    public const string GuildIconPath = "Textures/Interface/Guild/";
    public const string FlaresPath = "Textures/Flares/";
    public const string FuncNoticePath = "Textures/Interface/FuncNotice/";
    public const string MaterialPath = "Materials/";
    /// <summary>
    /// Has no slash at the end, unlike TablePath; a file name needs its own separator.
    /// </summary>
    public const string QinggongPath = "Configs/Tables/Qinggongs";
    public const string TaskItemPath = "Textures/Interface/Task/";
    public const string TaskGamePath = "Textures/Interface/SmallGame/";
    /// <summary>
    /// The six animation folders are split by role and then by Man or Women, so a new role needs a
    /// pair of them.
    /// </summary>
    public const string AnimPathForVanguardM = "Animation/Vanguard/Man/";
    public const string AnimPathForVanguardW = "Animation/Vanguard/Women/";
    public const string AnimPathForRecluseM = "Animation/Recluse/Man/";
    public const string AnimPathForRecluseW = "Animation/Recluse/Women/";
    public const string AnimPathForSlayerM = "Animation/Slayer/Man/";
    public const string AnimPathForSlayerW = "Animation/Slayer/Women/";

    /// <summary>
    /// Serves as LanguagePath until SetLanguage is called, and then as the part before the
    /// language's folder.
    /// </summary>
    private const string LanguageRoot = "Configs/Tables/Language/";

    /// <summary>
    /// One folder per LanguageType, 15 for the values 0 to 14. Each ends with a slash because file
    /// names are appended to the result.
    /// </summary>
    private static readonly string[] s_languageFolders =
    [
        "china/", "chinaT/", "english/", "thai/", "vietnamese/", "french/", "german/", "polish/",
        "italian/", "turkish/", "russian/", "korean/", "japanese/", "portuguese/", "spanish/",
    ];

    /// <summary>The folder of the texts in the language of the game.</summary>
    public static string LanguagePath { get; private set; } = LanguageRoot;

    /// <summary>
    /// Starts as LT_ChineseS, the value 0, although LanguagePath has no language folder before the
    /// first SetLanguage.
    /// </summary>
    public static LanguageType seLanguageType { get; private set; }

    /// <summary>Sets the language. For an unknown one, the texts are those for simplified Chinese.</summary>
    public static void SetLanguage(LanguageType type)
    {
        // Stores the value as given, even an undefined one, so it can differ from the language
        // whose folder is used.
        seLanguageType = type;
        // LT_Thai is 3 and gives Configs/Tables/Language/thai/. An undefined value such as 15 or
        // -1 would be outside the array, so it's replaced by index 0, china/. A member that is
        // defined without a folder passes this check and throws IndexOutOfRangeException.
        LanguagePath = LanguageRoot + s_languageFolders[Enum.IsDefined(type) ? (int)type : 0];
    }
}
