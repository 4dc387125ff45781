/*
 * Groups a target's name with a scene id and a position in plain fields.
 */
using System.Numerics;

namespace Orrin.Data.Protocol;

public abstract partial class MessageDefine
{
    /// <summary>Not used.</summary>
    public sealed class WantedTrackData
    {
        public string targetName = "";
        public int sceneId;
        public Vector3 pos;
    }
}
