using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Input;

namespace Orrin.Client.Movement;

/// <summary>Lets the main camera circle around a body, for windows that show it in the world.</summary>
public sealed class TFirstPersonCameraControl : Component
{
    private const int RightButton = 1;

    /// <summary>Half a turn for a pull across a third of the screen.</summary>
    private const float MouseTurns = 4.5f;

    /// <summary>Neither the ground nor a slope hides the body.</summary>
    private const float Clearance = 0.35f;

    private Vector3 _centre;
    private bool _isPulled;
    private float _yaw;
    private float _pitch;

    /// <summary>Whom it circles; it rests without one.</summary>
    public DynamicUnit? target;

    /// <summary>From the body's feet to the middle of the circle.</summary>
    public Vector3 pointOffset;

    /// <summary>How far the camera stands beside the line to the middle.</summary>
    public float offset;

    /// <summary>The circle's radius.</summary>
    public float zoomMax;

    /// <summary>Degrees in a frame in which a finger pulls, or for each unit of the mouse.</summary>
    public float xSpeed;

    public void SetPose(Vector3 eulerAngles)
    {
        (_pitch, _yaw) = (eulerAngles.X, eulerAngles.Y);
        CalDistance();
    }

    /// <summary>Puts the camera on its circle around where the body is now.</summary>
    public void CalDistance()
    {
        _centre = (target?.position ?? Vector3.Zero) + pointOffset;
        Place();
    }

    protected override void OnLateFrame()
    {
        if (target is null)
            return;
        float way = ReadPull(World.Input);
        if (way == 0)
            return;
        _yaw += way * xSpeed;
        Place();
    }

    /// <summary>How far the player pulls, with the right button or a finger. What begins on a window doesn't count.</summary>
    private float ReadPull(PlayerInput input)
    {
        if (input.WasButtonPressed(RightButton))
        {
            // The way to where the button went down is no pull.
            _isPulled = !World.Pointers.IsOverWindow(new(-1, input.PointerPosition, Vector2.Zero, TouchPhase.Began));
            return 0;
        }

        if (input.IsButtonHeld(RightButton))
            return _isPulled ? input.Read(Axis.MouseX) * MouseTurns : 0;
        if (input.TouchCount != 1)
            return 0;
        var touch = input.Touches[0];
        if (touch.Phase == TouchPhase.Began)
            _isPulled = !World.Pointers.IsOverWindow(touch);
        return _isPulled && touch.Phase == TouchPhase.Moved ? MathF.Sign(touch.Movement.X) : 0;
    }

    private void Place()
    {
        Node.Rotation = Angles.FromEuler(new(_pitch, _yaw, 0));
        var place = _centre + Vector3.Transform(new(offset, 0, -zoomMax), Node.Rotation);
        if (GameScene.mainScene is { terrainWalkableData: not null } scene
            && scene.SampleHeight(place, interpolation: true) + Clearance - place.Y is > 0 and var sunk)
        {
            place.Y += sunk;
            Node.Rotation = Angles.FromEuler(new(_pitch + (MathF.Atan2(sunk, zoomMax) / Angles.DegreesToRadians), _yaw, 0));
        }
        Node.Position = place;
    }
}
