/*
 * Tells what kind of scene the current one is, from three sources: properties of mScene, the
 * script name in the scene table, and scene ids in the game configuration. GetSceneMode prefers
 * the battle type and otherwise looks the script up in s_modes, while GetSceneType sorts the same
 * script into single or multiplayer by s_singleScenes. Checks built on IsNamedScene or Contains
 * compare ids and don't depend on the script. A missing scene object, table or row leads to a
 * fallback value.
 */
namespace Orrin.Client.Scene;

/// <summary>The kinds of scenes.</summary>
public static partial class GameSceneManager
{
    /// <summary>
    /// Independent of s_singleScenes, so a new script may need an entry in both. TeamScene has a
    /// mode here but counts as multiplayer; EliteSecretScene is single but has no mode. Keys are
    /// case-sensitive.
    /// </summary>
    private static readonly Dictionary<string, SceneMode> s_modes = new()
    {
        ["CampBattleScene"] = SceneMode.CrossBattle,
        ["SecretScene"] = SceneMode.ScreenSecret,
        ["NationSecretScene"] = SceneMode.AwardSecret,
        ["TeamScene"] = SceneMode.TeamWork,
        ["SingleScene"] = SceneMode.SingleWork,
        ["ArenaScene"] = SceneMode.Arena,
        ["MoneySecretScene"] = SceneMode.MoneySecret,
        ["ItemSecretScene"] = SceneMode.ItemSecret,
        ["GuildStationScene"] = SceneMode.GuildStation,
        ["GuardSecretScene"] = SceneMode.GuardSecret,
        ["TowerScene"] = SceneMode.WorldTower,
        ["FrontierScene"] = SceneMode.Border,
        ["WorldBossScene"] = SceneMode.WorldBoss,
        ["SneakOnSecretScene"] = SceneMode.SneakOnSecretScene,
        ["BattleGuide"] = SceneMode.BattleGuide,
        ["EnemyChallenge"] = SceneMode.EnemyChallenge,
        ["SwordsmanSecretScene"] = SceneMode.Swordsman,
        ["MeridianSecretScene"] = SceneMode.Meridian,
        ["FrontierTreasuryScene"] = SceneMode.BorderAuction,
        ["AsuraBattleScene"] = SceneMode.AsuraBattle,
        ["GuildChaosFightScene"] = SceneMode.MeleeBattle,
    };

    /// <summary>The scripts of the scenes that count as <see cref="SceneType.Single"/>.</summary>
    private static readonly HashSet<string> s_singleScenes =
    [
        "SingleCampBattleScene", "SneakOnSecretScene", "BattleGuide", "EnemyChallenge", "GuardSecretScene", "EliteSecretScene",
        "CampBattleScene",
        "SecretScene", "NationSecretScene", "PetSecretScene", "SingleScene", "ArenaScene", "MoneySecretScene", "ItemSecretScene",
        "GuildStationScene", "SwordsmanSecretScene", "TowerScene",
    ];

    /// <summary>True in plunder, area and cross battles. The scene's id then follows from the kind of battle.</summary>
    public static bool HasBattleType => mScene?.FindProp("BattleType") == true;

    /// <summary>
    /// A battle type wins even if it is unknown: type 2 gives Normal, and the script isn't
    /// consulted. The same happens with the fallback -1, when the property exists but can't be read
    /// as an int.
    /// </summary>
    public static SceneMode GetSceneMode() =>
        HasBattleType ? GetBattleSceneMode(GetSceneInt("BattleType", -1)) : GetSceneType(GetSceneScript());

    /// <summary>
    /// Type 3 and the script CampBattleScene both lead to CrossBattle, so that mode alone doesn't
    /// prove that the scene has a battle type.
    /// </summary>
    public static SceneMode GetBattleSceneMode(int battleType) => battleType switch
    {
        0 => SceneMode.PlunderBattle,
        1 => SceneMode.AreaBattle,
        3 => SceneMode.CrossBattle,
        _ => SceneMode.Normal,
    };

    /// <summary>The scene that a kind of battle uses, whatever id the server gives it.</summary>
    public static int GetBattleSceneID(int battleType) => battleType switch { 0 or 3 => 701, 1 => 702, _ => 0 };

    /// <summary>
    /// Ignores the battle type, unlike GetSceneMode. Without a script the result is Multiplayer.
    /// </summary>
    public static SceneType GetSceneType() => GetSceneKind(GetSceneScript());

    /// <summary>
    /// A script that isn't in the table, including the empty one, gives the enum's zero value.
    /// </summary>
    public static SceneMode GetSceneType(string script) => s_modes.GetValueOrDefault(script);

    public static SceneType GetSceneKind(string script) => s_singleScenes.Contains(script) ? SceneType.Single : SceneType.Multiplayer;

    /// <summary>
    /// Empty while the table isn't available or has no row for sceneID; callers then get their
    /// default kind.
    /// </summary>
    public static string GetSceneScript() =>
        TemplateManager.GetTemplateData<SceneClientData>() is { } table && table.HasTemplate(sceneID)
            ? table.GetTemplate(sceneID)!.script
            : "";

    /// <summary>
    /// No battle type maps to this mode, so the answer is false wherever BattleType is set. The
    /// same holds for the arena.
    /// </summary>
    public static bool IsEnemyChallengeScene() => GetSceneMode() == SceneMode.EnemyChallenge;

    public static bool IsArenaScene() => GetSceneMode() == SceneMode.Arena;

    /// <summary>Whether the role is in a battle that limits the functions in the menu.</summary>
    public static bool IsBattleScene() => ObjectManager.mRole?.Battle is { KeepsAllFunctions: false };

    /// <summary>
    /// The modes tested in bInDailyZone count as secret scenes too and aren't repeated in this
    /// pattern.
    /// </summary>
    public static bool IsSecretScene() =>
        GetSceneMode() is SceneMode.ScreenSecret or SceneMode.TeamWork or SceneMode.WorldTower
            or SceneMode.GuardSecret or SceneMode.SneakOnSecretScene
        || bInDailyZone();

    public static bool bInDailyZone() =>
        mode is SceneMode.AwardSecret or SceneMode.MoneySecret or SceneMode.ItemSecret or SceneMode.Swordsman or SceneMode.Meridian;

    /// <summary>
    /// Compares the id with a configured one; the mode BattleGuide comes from the script instead,
    /// so the two are separate tests.
    /// </summary>
    public static bool bInBattleGuideScene() => IsNamedScene("BattleGuideScene");

    public static bool bInTowerScene() => IsNamedScene("TowerScene");

    public static bool bInJailScene() => IsNamedScene("JailScene");

    public static bool bInGuildBossScene() => IsNamedScene("GuildBossSceneId");

    public static bool bInNewComerScene() => Contains(GameConfigManager.newComerScene, sceneID);

    /// <summary>
    /// Takes the id as a parameter, so it can also be asked about a scene other than the current
    /// one.
    /// </summary>
    public static bool GetSceneInOutside(int sceneId) => Contains(GameConfigManager.outSideScene, sceneId);

    /// <summary>
    /// A scene without the property has limit type 0 and is therefore not a night city.
    /// </summary>
    public static bool bInNightCity() => DropLimitType == 1;

    /// <summary>Which daily limit on rewarded kills applies in the scene; 0 without one.</summary>
    public static int DropLimitType => GetSceneInt(ObjPropDefine.DropLimitType, 0);

    /// <summary>False where players choose themselves whether they fight each other.</summary>
    public static bool GetSceneInNationPk() => GetSceneInt("AttackType", 0) != 0;

    private static bool IsNamedScene(string constant) => sceneID == GameConfigManager.GetIntVal(constant);

    /// <summary>
    /// An empty list matches no scene.
    /// </summary>
    private static bool Contains(IReadOnlyList<int> scenes, int id)
    {
        for (int i = 0; i < scenes.Count; i++)
            if (scenes[i] == id)
                return true;
        return false;
    }

    /// <summary>
    /// The local scene is mScene, which hides the static GameScene of the same name. The fallback
    /// covers both a missing scene object and a property that can't be read as an int.
    /// </summary>
    private static int GetSceneInt(string property, int fallback) =>
        mScene is { } scene && scene.QueryPropInt(property, out int value) ? value : fallback;
}
