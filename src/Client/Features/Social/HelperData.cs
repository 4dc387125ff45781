namespace Orrin.Client.Features.Social;

/// <summary>A player who calls for help.</summary>
public sealed class HelperData
{
    public string name = "";

    /// <summary>The time of the call, in seconds since the start.</summary>
    public float time;
    public long uid;
    public int sceneId;

    /// <summary>One of <see cref="Data.Protocol.CallTypeDefine"/>.</summary>
    public int type;
    public int job;
    public int sex;
    public int level;

    /// <summary>The player has chosen to go to this caller.</summary>
    public bool isFollowed;
}
