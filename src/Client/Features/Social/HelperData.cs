namespace Orrin.Client.Features.Social;

/// <summary>A player who calls for help.</summary>
public sealed class HelperData
{
    public string name = "";

    /// <summary>When he called, in seconds since the start.</summary>
    public float time;
    public long uid;
    public int sceneId;

    /// <summary>What he needs help for; the main window tells of 1 to 7.</summary>
    public int type;
    public int job;
    public int sex;
    public int level;

    /// <summary>The player is on his way.</summary>
    public bool isFollowed;
}
