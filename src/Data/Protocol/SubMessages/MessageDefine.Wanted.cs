using System.Numerics;

namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    /// <summary>The position at which a wanted player was seen.</summary>
    public sealed class WantedTrackData
    {
        public string targetName = "";

        /// <summary>−1 if the target isn't in the world.</summary>
        public int sceneId;
        public Vector3 pos;
    }
}
