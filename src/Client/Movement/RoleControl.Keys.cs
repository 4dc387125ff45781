using System.Numerics;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Role;
using Orrin.Engine.Platform;

namespace Orrin.Client.Movement;

/// <summary>The keys for moving, leaping and sprinting. The last two don't work while the leap button is locked or hidden.</summary>
public partial class RoleControl
{
    private static readonly GameKey s_forward = new("Forward", "walks away from the camera", Key.W, Key.Up);
    private static readonly GameKey s_back = new("Back", "walks towards the camera", Key.S, Key.Down);
    private static readonly GameKey s_left = new("Left", "walks to the left", Key.A, Key.Left);
    private static readonly GameKey s_right = new("Right", "walks to the right", Key.D, Key.Right);
    private static readonly GameKey s_leap = new("Leap", "leaps, leaps higher, glides", Key.Space);
    private static readonly GameKey s_sprint = new("Sprint", "sprints while it is held", Key.LeftShift);

    private bool _wasSprintHeld;

    /// <summary>The direction of the movement keys: x to the right, y away from the camera.</summary>
    internal static Vector2 KeyAxes => new(AxisOf(s_right) - AxisOf(s_left), AxisOf(s_forward) - AxisOf(s_back));

    private static int AxisOf(GameKey key) => key.IsHeld ? 1 : 0;

    /// <summary>The same key also closes a quest card, and must not leap then.</summary>
    private static bool Leaps => s_leap.WasPressed && !UIManager.HasPanel<Quests.TaskStagePanel>();

    private void HandleKeys(CRoleObject role)
    {
        bool leaps = Leaps;
        var window = role.mPlayerMainPanel;
        bool holdsSprint = s_sprint.IsHeld;
        if (_wasSprintHeld && role.Sprint && (!holdsSprint || leaps))
            role.CastQinggong(BtnEventType.Up);
        else if ((holdsSprint || leaps) && window.OrNull()?.CanLeap != false)
            role.CastQinggong(leaps ? BtnEventType.Click : BtnEventType.Press);
        else if (_wasSprintHeld)
            role.ReleaseSprint();
        _wasSprintHeld = holdsSprint;
    }
}
