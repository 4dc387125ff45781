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
/// Shows the role from the front when a fight is over, without all that it fights with, until it leaves the place or the next fight begins.
/// </summary>
public sealed class ResultView : MainBlock
{
    private const float Height = 1.6f;
    private const float Near = 5;
    private const double Seconds = 2;

    /// <summary>The role stands at the left, and leaves the other side to the result.</summary>
    private const float Aside = 2;

    /// <summary>From how far away the camera comes, and to where the role turns for it, in degrees. The best first.</summary>
    private static readonly float[] s_ways = [10, 7.5f, Near], s_turns = [0, 45, -45, 90, -90, 135, -135, 180];

    [NodeName]
    private static readonly string[] s_aside =
        ["FightTime", "RightBottomPanel", "CenterBottom", "RightTopPanel", "map", "PowerTipPanel", "TowerIndex"];

    /// <summary>Whom they belong to isn't in the picture.</summary>
    [LiveResult]
    private static Node? Plates => UIManager.GetPanelScript<PlayerHeadPanel>().OrNull()?.Node.OrNull();

    private FirstPersonCameraControl? _follower;
    private Tween? _way;

    /// <summary>Where the role is shown.</summary>
    private Vector3 _person;

    /// <summary>The camera comes up to the role's face. Friends, enemies and windows step out of the picture.</summary>
    /// <param name="result">The window that shows it, if it is there already.</param>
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
        foreach (string name in s_aside)
            Need(name).Hide(this);
        Plates?.Hide(this);
        UIManager.HoldJoystick(this);
        if (Role?.mDynamicUnit is not { } unit || Instance.Get<FirstPersonCameraControl>().OrNull() is not { } follower)
            return;
        _person = unit.position;
        float ahead = Angles.ToEuler(unit.rotation).Y;
        float front = ahead + ClearView.Choose(s_turns, turn => Before(unit.position, ahead + turn, Near).Place, unit.position);
        float way = ClearView.Choose(s_ways, way => Before(unit.position, front, way).Place, unit.position);
        var (focus, place) = Before(unit.position, front, way);
        unit.RotaionY(front * Angles.DegreesToRadians, immediately: true);
        _follower = follower;
        follower.Enabled = false;
        follower.Lens.SetCloseUp(this, isClose: true);
        follower.Node.Position = place;
        follower.Node.LookAt(focus);
        _way = follower.Node.TweenPosition(Before(unit.position, front, Near).Place, Seconds).OnStep(() => follower.Node.LookAt(focus));
        follower.Lens.Override(this, MaskRule.Without, GameLayer.Mask_NPC | GameLayer.Mask_Monster);
    }

    protected internal override void OnReady(CRoleObject role) => End();

    protected internal override void OnLeave() => End();

    /// <summary>Whoever has fallen gets up at the start of the scene, and is shown there.</summary>
    protected override void OnFrame()
    {
        if (_follower != null && Role?.mDynamicUnit is { moving: false } unit && Vector3.Distance(unit.position, _person) > Aside)
            ShowRole();
    }

    protected override void OnDestroyed() => RestoreCamera();

    public void End()
    {
        foreach (string name in s_aside)
            Need(name).Unhide(this);
        Plates?.Unhide(this);
        UIManager.FreeJoystick(this);
        RestoreCamera();
    }

    private void RestoreCamera()
    {
        _way?.Stop();
        _way = null;
        if (_follower != null)
        {
            _follower.Enabled = true;
            _follower.Lens.SetCloseUp(this, isClose: false);
            _follower.Lens.EndOverride(this);
        }

        _follower = null;
    }

    /// <summary>At what the camera looks, and from where, so far before somebody who looks that way.</summary>
    private static (Vector3 Focus, Vector3 Place) Before(Vector3 person, float front, float way)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(new(0, front, 0)));
        var focus = person + (Vector3.Normalize(Vector3.Cross(forward, Vector3.UnitY)) * Aside) + (Vector3.UnitY * Height);
        var place = focus + (forward * way);
        return (focus, place with { Y = Math.Max(place.Y, UtilTools.GetGroundHeightAt(place) + Height) });
    }
}
