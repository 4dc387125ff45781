namespace Orrin.Client.Features.Friends;

/// <summary>What the player is in a scene for master and apprentice.</summary>
public enum CGMARelation
{
    NORMAL_ID = 0,
    APPRENTICE_ID = 1,
    MASTER_ID = 2,
}
