using System.Numerics;

namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    /// <summary>Where somebody with a bounty on his head was seen.</summary>
    public sealed class WantedTrackData
    {
        public string targetName = "";

        /// <summary>−1 when he isn't in the world.</summary>
        public int sceneId;
        public Vector3 pos;
    }
}
