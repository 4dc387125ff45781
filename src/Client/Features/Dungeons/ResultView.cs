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

/// <summary>Shows the role from the front when a fight is over, without all that it fights with, until it leaves the place or the next fight begins.</summary>
public sealed class ResultView : MainBlock
{
    private const float Height = 1.6f;
    private const float From = 10;
    private const float To = 5;
    private const double Seconds = 2;

    /// <summary>The role stands at the left, and leaves the other side to the result.</summary>
    private const float Aside = 2;

    [NodeName]
    private static readonly string[] s_aside = ["FightTime", "RightBottomPanel", "CenterBottom", "RightTopPanel", "map", "PowerTipPanel", "TowerIndex"];

    /// <summary>Whom they belong to isn't in the picture.</summary>
    [LiveResult]
    private static Node? Plates => UIManager.GetPanelScript<PlayerHeadPanel>().OrNull()?.Node.OrNull();

    private FirstPersonCameraControl? _follower;
    private Tween? _way;

    /// <summary>The camera comes up to the role's face. Friends and enemies step out of the picture.</summary>
    public void SetMainCameraPosition()
    {
        End();
        ItemPickUp.TakeAll();
        foreach (string name in s_aside)
            Need(name).Hide(this);
        Plates?.Hide(this);
        UIManager.HoldJoystick(this);
        if (Role?.mDynamicUnit is not { } unit || Instance.Get<FirstPersonCameraControl>().OrNull() is not { } follower)
            return;
        Vector3 forward = Vector3.Transform(Vector3.UnitZ, unit.rotation), aside = Vector3.Normalize(Vector3.Cross(forward, Vector3.UnitY)) * Aside;
        Vector3 focus = unit.position + aside + (Vector3.UnitY * Height);
        _follower = follower;
        follower.Enabled = false;
        CharacterCombineCustom.ShowThroughWalls(Role, isSeen: false);
        follower.Node.Position = AboveGround(focus + (forward * From));
        follower.Node.LookAt(focus);
        _way = follower.Node.TweenPosition(AboveGround(focus + (forward * To)), Seconds).OnStep(() => follower.Node.LookAt(focus));
        follower.Lens.Override(this, MaskRule.Without, GameLayer.Mask_NPC | GameLayer.Mask_Monster);
    }

    protected internal override void OnReady(CRoleObject role) => End();

    protected internal override void OnLeave() => End();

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
            CharacterCombineCustom.ShowThroughWalls(Role, isSeen: true);
            _follower.Lens.EndOverride(this);
        }

        _follower = null;
    }

    private static Vector3 AboveGround(Vector3 place) => place with { Y = Math.Max(place.Y, UtilTools.GetGroundHeightAt(place) + Height) };
}
