namespace Orrin.Data.Protocol;

/// <summary>The quality of an escort's cart. The best one is for a team.</summary>
public enum EscortColors
{
    ESCORT_COLOR_WHITE = 0,
    ESCORT_COLOR_GREEN = 1,
    ESCORT_COLOR_BLUE = 2,
    ESCORT_COLOR_PURPLE = 3,
    ESCORT_COLOR_ORANGE = 4,
    ESCORT_COLOR_END = 5,
}

/// <summary>The state or the result of an escort.</summary>
public enum EscortStates
{
    ESCORT_STATE_NONE = 0,
    ESCORT_STATE_DOING = 1,
    ESCORT_STATE_LOSE = 2,
    ESCORT_STATE_ROB = 3,
    ESCORT_STATE_FREE = 4,
    ESCORT_STATE_SUCCESS = 5,
    ESCORT_STATE_MAX = 6,
}

/// <summary>The events during an escort.</summary>
public enum EscortActivity
{
    ESCORT_EVENT_TYPE_NONE = 0,
    ESCORT_EVENT_TYPE_ANSWER = 1,
    ESCORT_EVENT_TYPE_RELEASE = 2,
    ESCORT_EVENT_TYPE_ATTACKED = 3,
    ESCORT_EVENT_TYPE_TOTAL = 4,
}
