namespace Orrin.Client.Features.GuildWar;

/// <summary>How far the great fight of guilds has come.</summary>
public enum GCFGameState
{
    NotOpen = 0,
    Enrolling = 1,
    Allocating = 2,
    Mating = 3,
    InGame = 4,
}

public enum GCFGroupType
{
    Normal = 0,

    /// <summary>Those who have signed up and belong to no group.</summary>
    Save = 1,
}

public enum GCFAssistType
{
    NormalJoin = 1,
    Assist = 2,
}

/// <summary>Numbers of the contest, by their names in the table of constants.</summary>
public enum GuildCrossConsts
{
    GCFLevelLimit = 0,
    GCFPlayerLevelLim = 1,
    GCFMaxGroupNum = 2,
    GCFOpenGroupNum = 3,
    GCFGroupPlayerNum = 4,
    GCFPlayNum = 5,
    GCFHelpNum = 6,
    GCFJoinPlayNum = 7,
    GCFLockAdjustPos = 8,
}

/// <summary>How the player's guild has fared so far.</summary>
/// <param name="totalIntegration">Its score.</param>
/// <param name="ownIntegration">What the player has added to it.</param>
public sealed record GuildMatchData(
    string guildName = "", int rank = 0, int totalMatchCount = 0, int totalWinCount = 0, int totalFailCount = 0, int totalDrawCount = 0,
    int totalIntegration = 0, int ownIntegration = 0);

/// <summary>The stage, and what the player may still do this week.</summary>
public sealed class GuildMemberData
{
    public int thisWeekCount { get; set; }
    public int assistCount { get; set; }
    public GCFGameState enrollmentStatus { get; set; }

    /// <summary>The second of the server's time at which the stage ends.</summary>
    public long Ends { get; set; }

    public int SecondsLeft => (int)Math.Clamp(Ends - UtilTools.GetTotleSeconds(), 0, int.MaxValue);
}

/// <summary>Somebody who has signed up.</summary>
public sealed record GroupMemberData(
    string playerName, GCFAssistType assistType, int sex, int playerJob, int guildPos, int playerLevel, int battleValue);

/// <summary>A group of fighters.</summary>
/// <param name="index">Its place among the groups.</param>
public sealed class GroupData(GCFGroupType type, int index)
{
    public GCFGroupType groupType { get; } = type;
    public int groupIndex { get; } = index;
    public List<GroupMemberData> memberList { get; } = [];

    /// <summary>It takes members. The one of those without a group always does.</summary>
    public bool openStatus { get; set; } = type == GCFGroupType.Save;

    public int memberCount => memberList.Count;
    public int avaBattle => memberCount == 0 ? 0 : (int)(memberList.Sum(static one => (long)one.battleValue) / memberCount);
}

/// <summary>A member who could be called in.</summary>
public sealed record GuildCallMemberInfo(
    string Name, int GameTimes, int HelpTimes, int sex, int job, int Lv, int GuildJob, int BattleAbility);
