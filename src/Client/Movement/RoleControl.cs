using System.Numerics;
using Orrin.Engine;

namespace Orrin.Client.Movement;

/// <summary>Steers the player's role by keys and joystick, and tells the server. Sits on the role's node.</summary>
public partial class RoleControl : Component
{
    public enum ControlMode
    {
        None = 0,
        Joy = 1,

        /// <summary>Keys.</summary>
        Input = 2,

        /// <summary>The role goes ahead by itself, as in some leaps.</summary>
        Auto = 3,
    }

    /// <summary>Walks to a place by itself.</summary>
    public bool mbAutoMove;

    /// <summary>Ends a walk to a place.</summary>
    public void BreakAutoMove() => Unbuilt.Here();

    public void ClearTaskAutoMoveInfo() => Unbuilt.Here();

    /// <summary>Turns the role into a direction until the player steers again.</summary>
    public void ForceChangeMoveDir(Vector3 dir) => Unbuilt.Here();

    /// <summary>Walks to a place.</summary>
    /// <param name="bReSearchRoad">Also when it is on its way there already.</param>
    public void AutoFindPath(Vector3 dest, Action? callbackFun, bool bReSearchRoad) => Unbuilt.Here();

    /// <summary>Walks to a place that may lie in another scene.</summary>
    public void AutoFindCrossSencePath(string scenceID, Vector3 dest, float distance, Action? callbackFun) => Unbuilt.Here();

    /// <summary>Lets the camera follow the role, or leaves it to somebody else.</summary>
    public void AbleFirstCameraControl(bool b) => Unbuilt.Here();
}
