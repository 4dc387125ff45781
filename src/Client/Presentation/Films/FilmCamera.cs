using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Framework;

namespace Orrin.Client.Presentation;

/// <summary>
/// Lends its place to the player's own camera as long as it lives, so that a film looks like the game. Where its curves say so, it glides
/// to where the player sees his role from. Each curve has a value for each pose of the film.
/// </summary>
public sealed class FilmCamera : Component
{
    /// <summary>It never sinks into the ground.</summary>
    private const float Clearance = 0.3f;

    private const int People = GameLayer.Mask_Player | GameLayer.Mask_NPC | GameLayer.Mask_Effect | GameLayer.Mask_Monster;

    private Camera? _eye;
    private (Vector3 Place, Quaternion Turn, float Lens) _before;

    public float PosesPerSecond { get; set; } = 30;

    /// <summary>The vertical angle of view, in degrees.</summary>
    public float[] Lenses { get; set; } = [];

    /// <summary>How dark the picture is, 0 to 1.</summary>
    public float[] Shades { get; set; } = [];

    /// <summary>How far it is on the way to the player's own view, 0 to 1.</summary>
    public float[] Returns { get; set; } = [];

    /// <summary>Shows whoever is in the scene, not only the film's actors.</summary>
    [NotStored]
    public bool ShowsPeople { get; set; }

    public float Shade => At(Shades);

    private float Moment => Node.Parent.OrNull()?.GetComponent<SequencePlayer>().OrNull()?.Moment ?? 0;

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    [LiveResult]
    private Node? Rig => Follower?.Node.OrNull() ?? _eye.OrNull()?.Node;

    protected override void OnEnabled()
    {
        _eye = World.FindByTag("MainCamera").OrNull()?.GetComponent<Camera>();
        if (_eye == null || Rig is not { } rig)
            return;
        _before = (rig.Position, rig.Rotation, _eye.FieldOfView);
        if (!ShowsPeople)
            _eye.Override(this, MaskRule.Without, People);
    }

    protected override void OnLateFrame()
    {
        if (_eye == null || Rig is not { } rig)
            return;
        var own = Own;
        float way = At(Returns);
        var place = Vector3.Lerp(Node.Position, own.Place, way);
        if (GameScene.mainScene is { terrainWalkableData: not null } scene)
            place.Y = Math.Max(place.Y, scene.SampleHeight(place, interpolation: true) + Clearance);
        (rig.Position, rig.Rotation) = (place, Quaternion.Slerp(Node.Rotation, own.Turn, way));
        _eye.FieldOfView = float.Lerp(At(Lenses), own.Lens, way);
        _eye.Subject = null;
    }

    protected override void OnDisabled()
    {
        if (_eye == null)
            return;
        _eye.EndOverride(this);
        if (Rig is { } rig)
            (rig.Position, rig.Rotation, _eye.FieldOfView) = Own;
    }

    /// <summary>From where the player sees his role. Whoever has switched the following off had put the camera somewhere himself.</summary>
    private (Vector3 Place, Quaternion Turn, float Lens) Own =>
        Follower is { Enabled: true, target: not null } follower
            ? (follower.View.Position, follower.View.Rotation, follower.ViewField) : _before;

    private float At(float[] curve)
    {
        if (curve.Length == 0)
            return 0;
        float pose = Math.Clamp(Moment * PosesPerSecond, 0, curve.Length - 1);
        int first = (int)pose;
        return float.Lerp(curve[first], curve[Math.Min(first + 1, curve.Length - 1)], pose - first);
    }
}
