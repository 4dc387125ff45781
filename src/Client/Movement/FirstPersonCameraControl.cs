using System.Numerics;
using Orrin.Engine;

namespace Orrin.Client.Movement;

/// <summary>The camera that follows the player's role.</summary>
public partial class FirstPersonCameraControl : Component
{
    public Vector3 mOffsetPos;
    public Vector3 mOffsetRot;

    /// <summary>It doesn't follow for now.</summary>
    public bool mbInterruption;

    /// <summary>Vertical angle in degrees.</summary>
    public int ViewField { get; set; }

    public void SetCameraOffSet(string pos, string rot) => Unbuilt.Here();

    /// <summary>Goes to its place without a swing.</summary>
    public void SetCameraImmediately() => Unbuilt.Here();
}
