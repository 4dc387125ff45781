namespace Orrin.Client.Messages;

/// <summary>The reasons for which a role can move faster than it runs.</summary>
public enum FastMotionType
{
    NONE_MOTION_MODE = 0,
    MISS_SKILL_MODE = 1,
    FLY_SKILL_MODE = 2,
    MAX_MOTION_MODE_NUM = 3,
}
