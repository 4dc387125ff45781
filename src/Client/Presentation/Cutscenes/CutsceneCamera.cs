using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Framework;

namespace Orrin.Client.Presentation;

/// <summary>Moves the player's own camera, so that a cutscene looks like the game.</summary>
public sealed class CutsceneCamera : Component
{
    /// <summary>The minimum height above the ground in metres.</summary>
    private const float Clearance = 0.3f;

    private const int PeopleLayers = GameLayer.Mask_Player | GameLayer.Mask_NPC | GameLayer.Mask_Effect | GameLayer.Mask_Monster;

    private Camera? _camera;
    private (Vector3 Position, Quaternion Rotation, float FieldOfView) _previousView;

    public float PosesPerSecond { get; set; } = 30;

    /// <summary>The vertical field of view in degrees, for each pose.</summary>
    public float[] Lenses { get; set; } = [];

    /// <summary>How dark the picture is in each pose, 0 to 1.</summary>
    public float[] Shades { get; set; } = [];

    /// <summary>The blend to the player's own view in each pose, 0 to 1.</summary>
    public float[] Returns { get; set; } = [];

    /// <summary>Shows everybody in the scene, not only the cutscene's actors.</summary>
    [NotStored]
    public bool ShowsPeople { get; set; }

    public float Shade => Evaluate(Shades);

    private float Moment => Node.Parent.OrNull()?.GetComponent<SequencePlayer>().OrNull()?.Moment ?? 0;

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    [LiveResult]
    private Node? Rig => Follower?.Node.OrNull() ?? _camera.OrNull()?.Node;

    protected override void OnEnabled()
    {
        _camera = World.FindByTag("MainCamera").OrNull()?.GetComponent<Camera>();
        if (_camera == null || Rig is not { } rig)
            return;
        _previousView = (rig.Position, rig.Rotation, _camera.FieldOfView);
        if (!ShowsPeople)
            _camera.Override(this, MaskRule.Without, PeopleLayers);
    }

    protected override void OnLateFrame()
    {
        if (_camera == null || Rig is not { } rig)
            return;
        var playerView = PlayerView;
        float blend = Evaluate(Returns);
        var position = Vector3.Lerp(Node.Position, playerView.Position, blend);
        if (GameScene.mainScene is { terrainWalkableData: not null } scene)
            position.Y = Math.Max(position.Y, scene.SampleHeight(position, interpolation: true) + Clearance);
        (rig.Position, rig.Rotation) = (position, Quaternion.Slerp(Node.Rotation, playerView.Rotation, blend));
        _camera.FieldOfView = float.Lerp(Evaluate(Lenses), playerView.FieldOfView, blend);
        _camera.Subject = null;
    }

    protected override void OnDisabled()
    {
        if (_camera == null)
            return;
        _camera.EndOverride(this);
        if (Rig is { } rig)
            (rig.Position, rig.Rotation, _camera.FieldOfView) = PlayerView;
    }

    /// <summary>The player's own view. If no camera follows the role, it is the view from before the cutscene.</summary>
    private (Vector3 Position, Quaternion Rotation, float FieldOfView) PlayerView =>
        Follower is { Enabled: true, target: not null } follower
            ? (follower.View.Position, follower.View.Rotation, follower.ViewField) : _previousView;

    private float Evaluate(float[] curve)
    {
        if (curve.Length == 0)
            return 0;
        float pose = Math.Clamp(Moment * PosesPerSecond, 0, curve.Length - 1);
        int first = (int)pose;
        return float.Lerp(curve[first], curve[Math.Min(first + 1, curve.Length - 1)], pose - first);
    }
}
