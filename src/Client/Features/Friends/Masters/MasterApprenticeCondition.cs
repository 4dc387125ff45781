namespace Orrin.Client.Features.Friends;

/// <summary>Whether a role is, or may become, a master or an apprentice.</summary>
public enum MasterApprenticeCondition
{
    NULL = 0,
    PUPIL = 1,
    MAY_PUPIL = 2,
    MAY_GRADUATION = 3,
    NO_PUPIL_AND_TEACHER = 4,
    CANNOTDESCRIBE = 5,
    TEACHER = 6,
    MAY_TEACHER = 7,

    /// <summary>Has no master, not even a former one, and can't find one any more. May have apprentices.</summary>
    NO_TEACHER = 8,
}
