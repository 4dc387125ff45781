using System.Numerics;

namespace Orrin.Client.Movement;

public partial class CrossMapControl
{
    /// <summary>A step on a way across scenes.</summary>
    public sealed class CrossPathInfo
    {
        public string toSceneID = "";

        /// <summary>Where to walk in that scene.</summary>
        public Vector3 toPos;
    }
}
