namespace Orrin.Client.Messages;

/// <summary>What lets the role go faster than it can run.</summary>
public enum FastMotionType
{
    NONE_MOTION_MODE = 0,
    MISS_SKILL_MODE = 1,
    FLY_SKILL_MODE = 2,
    MAX_MOTION_MODE_NUM = 3,
}
