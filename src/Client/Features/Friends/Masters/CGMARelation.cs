namespace Orrin.Client.Features.Friends;

/// <summary>The player's part in the cutscene of a lesson.</summary>
public enum CGMARelation
{
    NORMAL_ID = 0,
    APPRENTICE_ID = 1,
    MASTER_ID = 2,
}
