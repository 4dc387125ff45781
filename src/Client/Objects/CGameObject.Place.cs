using System.Numerics;
using Orrin.Engine;

namespace Orrin.Client.Objects;

public partial class CGameObject
{
    public int mLevel;

    /// <summary>The body in the scene, once there is one.</summary>
    public Node? mVisualTrans;

    /// <summary>Where it goes, or stands.</summary>
    public Vector3 mDestPos;
}
