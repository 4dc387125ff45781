namespace Orrin.Client.Features.Social;

/// <summary>A player who calls for help.</summary>
public sealed class HelperData
{
    public string name = "";

    /// <summary>The time of the call, in seconds since the start.</summary>
    public float time;
    public long uid;
    public int sceneId;

    /// <summary>The kind of the call; the main window shows 1 to 7.</summary>
    public int type;
    public int job;
    public int sex;
    public int level;

    /// <summary>The player is on the way to this caller.</summary>
    public bool isFollowed;
}
