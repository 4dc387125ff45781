namespace Orrin.Client.Features.GuildWar;

/// <summary>The stages of the great fight.</summary>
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

    /// <summary>Members without a group.</summary>
    Save = 1,
}

public enum GCFAssistType
{
    NormalJoin = 1,
    Assist = 2,
}

/// <summary>The fight's constants in the table "GameConfig".</summary>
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

/// <summary>The record of the player's guild.</summary>
/// <param name="totalIntegration">Its score.</param>
/// <param name="ownIntegration">The player's own score.</param>
public sealed record GuildMatchData(
    string guildName = "", int rank = 0, int totalMatchCount = 0, int totalWinCount = 0, int totalFailCount = 0, int totalDrawCount = 0,
    int totalIntegration = 0, int ownIntegration = 0);

/// <summary>The stage, and the player's remaining fights of this week.</summary>
public sealed class GuildMemberData
{
    public int thisWeekCount { get; set; }
    public int assistCount { get; set; }
    public GCFGameState enrollmentStatus { get; set; }

    /// <summary>The server time in seconds at which the stage ends.</summary>
    public long Ends { get; set; }

    public int SecondsLeft => (int)Math.Clamp(Ends - UtilTools.GetTotleSeconds(), 0, int.MaxValue);
}

/// <summary>A member who has signed up or was called in.</summary>
public sealed record GroupMemberData(
    string playerName, GCFAssistType assistType, int sex, int playerJob, int guildPos, int playerLevel, int battleValue);

public sealed class GroupData(GCFGroupType type, int index)
{
    public GCFGroupType groupType { get; } = type;
    public int groupIndex { get; } = index;
    public List<GroupMemberData> memberList { get; } = [];

    /// <summary>Whether it is open. The one for members without a group always is.</summary>
    public bool openStatus { get; set; } = type == GCFGroupType.Save;

    public int memberCount => memberList.Count;
    public int avaBattle => memberCount == 0 ? 0 : (int)(memberList.Sum(static member => (long)member.battleValue) / memberCount);
}

/// <summary>A member who could be called in.</summary>
public sealed record GuildCallMemberInfo(
    string Name, int GameTimes, int HelpTimes, int sex, int job, int Lv, int GuildJob, int BattleAbility);
