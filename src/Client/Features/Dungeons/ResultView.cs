using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Dungeons;

/// <summary>
/// Shows the role from the front after a fight, with other units and the controls hidden, until it leaves the scene or the next fight
/// begins.
/// </summary>
public sealed class ResultView : MainBlock
{
    private const float FocusHeight = 1.6f;
    private const float CameraEndDistance = 5;
    private const double CameraMoveSeconds = 2;

    /// <summary>Moves the role to the left, so that the right side is free for the result.</summary>
    private const float SideOffset = 2;

    /// <summary>If the role stands farther than this from where it was shown, it is shown again at its new position.</summary>
    private const float MovedDistance = 2;

    /// <summary>
    /// Distances at which the camera may start, and angles in degrees by which the role may turn towards it. Preferred ones first.
    /// </summary>
    private static readonly float[] s_startDistances = [10, 7.5f, CameraEndDistance], s_turnAngles = [0, 45, -45, 90, -90, 135, -135, 180];

    [NodeName]
    private static readonly string[] s_hiddenNodes =
        ["FightTime", "RightBottomPanel", "CenterBottom", "RightTopPanel", "map", "PowerTipPanel", "TowerIndex"];

    /// <summary>Hidden together with the other units.</summary>
    [LiveResult]
    private static Node? NamePlates => UIManager.GetPanelScript<PlayerHeadPanel>().OrNull()?.Node.OrNull();

    private FirstPersonCameraControl? _cameraControl;
    private Tween? _move;

    private Vector3 _shownPosition;

    /// <summary>Shows the role, and hides other units and windows.</summary>
    /// <param name="result">The result window, if it is open already.</param>
    public void SetMainCameraPosition(PanelLogic? result = null)
    {
        UIManager.HideAllPanelAboveNormal(false, except: result);
        ShowRole();
    }

    private void ShowRole()
    {
        End();
        FindRoadTool.BreakAutoMove();
        ItemPickUp.TakeAll();
        foreach (string name in s_hiddenNodes)
            Need(name).Hide(this);
        NamePlates?.Hide(this);
        UIManager.HoldJoystick(this);
        if (Role?.mDynamicUnit is not { } unit || Instance.Get<FirstPersonCameraControl>().OrNull() is not { } control)
            return;
        _shownPosition = unit.position;
        float heading = Angles.ToEuler(unit.rotation).Y;
        float direction = heading + ClearView.Choose(s_turnAngles,
            angle => GetCameraPose(unit.position, heading + angle, CameraEndDistance).Position, unit.position);
        float distance = ClearView.Choose(s_startDistances, distance => GetCameraPose(unit.position, direction, distance).Position,
            unit.position);
        var (focus, position) = GetCameraPose(unit.position, direction, distance);
        unit.RotaionY(direction * Angles.DegreesToRadians, immediately: true);
        _cameraControl = control;
        control.Enabled = false;
        control.Lens.SetCloseUp(this, isClose: true);
        control.Node.Position = position;
        control.Node.LookAt(focus);
        _move = control.Node.TweenPosition(GetCameraPose(unit.position, direction, CameraEndDistance).Position, CameraMoveSeconds)
            .OnStep(() => control.Node.LookAt(focus));
        control.Lens.Override(this, MaskRule.Without, GameLayer.Mask_NPC | GameLayer.Mask_Monster);
    }

    protected internal override void OnReady(CRoleObject role) => End();

    protected internal override void OnLeave() => End();

    protected override void OnFrame()
    {
        // A dead role may revive elsewhere.
        if (_cameraControl != null && Role?.mDynamicUnit is { moving: false } unit
            && Vector3.Distance(unit.position, _shownPosition) > MovedDistance)
            ShowRole();
    }

    protected override void OnDestroyed() => RestoreCamera();

    public void End()
    {
        foreach (string name in s_hiddenNodes)
            Need(name).Unhide(this);
        NamePlates?.Unhide(this);
        UIManager.FreeJoystick(this);
        RestoreCamera();
    }

    private void RestoreCamera()
    {
        _move?.Stop();
        _move = null;
        if (_cameraControl != null)
        {
            _cameraControl.Enabled = true;
            _cameraControl.Lens.SetCloseUp(this, isClose: false);
            _cameraControl.Lens.EndOverride(this);
        }

        _cameraControl = null;
    }

    /// <summary>The camera's focus and position at a distance in front of a role with this heading.</summary>
    private static (Vector3 Focus, Vector3 Position) GetCameraPose(Vector3 target, float direction, float distance)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(new(0, direction, 0)));
        var focus = target + (Vector3.Normalize(Vector3.Cross(forward, Vector3.UnitY)) * SideOffset) + (Vector3.UnitY * FocusHeight);
        var position = focus + (forward * distance);
        return (focus, position with { Y = Math.Max(position.Y, UtilTools.GetGroundHeightAt(position) + FocusHeight) });
    }
}
