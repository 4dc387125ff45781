/*
 * Maps the current scene to the form that the main window takes, using the scene's mode where that
 * is enough and checks of GameSceneManager or GuildFight where it isn't. MainModes.Current works
 * this out anew at each read, so a caller that keeps the value won't notice a change of scene.
 */
using Orrin.Client.Scene;

namespace Orrin.Client.MainView;

/// <summary>The forms of the main window for different kinds of scenes.</summary>
public enum MainMode
{
    Ordinary,
    PlunderBattle,
    AreaBattle,
    AsuraBattle,
    MeleeBattle,
    BorderBattle,
    CrossBattle,
    Jail,
    Tower,
    Dungeon,
    DailyZone,
    Arena,
    GuildStation,
    GuildBoss,
    FirstBattle,
    TeamZone,
    WorldBoss,
    EnemyChallenge,
    BorderAuction,
    NightCity,
    GuildFight,
}

/// <summary>
/// The order of the arms in Current matters, because a check without a mode can match in any mode
/// that no arm above it has taken. A scene of mode Border that is also a jail scene gives Jail,
/// since that check stands above the Border arm. A scene that nothing matches is Ordinary.
/// </summary>
public static class MainModes
{
    /// <summary>The form for the current scene. If several would fit, the first one counts.</summary>
    public static MainMode Current => GameSceneManager.GetSceneMode() switch
    {
        SceneMode.PlunderBattle => MainMode.PlunderBattle,
        SceneMode.AreaBattle => MainMode.AreaBattle,
        SceneMode.AsuraBattle => MainMode.AsuraBattle,
        SceneMode.MeleeBattle => MainMode.MeleeBattle,
        _ when GameSceneManager.bInJailScene() => MainMode.Jail,
        _ when Features.GuildWar.GuildFight.BInCrossGuildScene() => MainMode.GuildFight,
        SceneMode.Border => MainMode.BorderBattle,
        _ when GameSceneManager.bInTowerScene() => MainMode.Tower,
        SceneMode.ScreenSecret or SceneMode.GuardSecret or SceneMode.SneakOnSecretScene => MainMode.Dungeon,
        _ when GameSceneManager.bInDailyZone() => MainMode.DailyZone,
        SceneMode.Arena => MainMode.Arena,
        SceneMode.GuildStation => MainMode.GuildStation,
        _ when GameSceneManager.bInBattleGuideScene() => MainMode.FirstBattle,
        SceneMode.TeamWork => MainMode.TeamZone,
        SceneMode.WorldBoss => MainMode.WorldBoss,
        SceneMode.EnemyChallenge => MainMode.EnemyChallenge,
        SceneMode.BorderAuction => MainMode.BorderAuction,
        _ when GameSceneManager.bInNightCity() => MainMode.NightCity,
        _ when GameSceneManager.bInGuildBossScene() => MainMode.GuildBoss,
        SceneMode.CrossBattle => MainMode.CrossBattle,
        _ => MainMode.Ordinary,
    };

    /// <summary>
    /// A form that is added to MainMode doesn't allow leaps until it is listed here.
    /// </summary>
    public static bool AllowsLeaps(this MainMode mode) => mode is MainMode.Ordinary or MainMode.FirstBattle or MainMode.WorldBoss;
}
