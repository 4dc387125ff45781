namespace Orrin.Client.Scene;

/// <summary>The kind of activity in a scene.</summary>
public enum SceneMode
{
    Normal = 0,
    ScreenSecret = 1,
    AwardSecret = 2,
    PlunderBattle = 3,
    Arena = 4,
    TeamWork = 5,
    WorldTower = 6,
    Border = 7,
    SingleWork = 8,
    MoneySecret = 9,
    ItemSecret = 10,
    GuildStation = 11,
    GuardSecret = 12,
    WorldBoss = 13,
    SneakOnSecretScene = 14,
    BattleGuide = 15,
    EnemyChallenge = 16,
    Swordsman = 17,
    Meridian = 18,
    BorderAuction = 19,
    AreaBattle = 20,
    AsuraBattle = 21,
    MeleeBattle = 22,
    CrossBattle = 23,
}

/// <summary>Whether players can follow their team leader in a scene. They can't in single scenes, except for the guild's hall.</summary>
public enum SceneType
{
    Single = 0,
    Multiplayer = 1,
}
