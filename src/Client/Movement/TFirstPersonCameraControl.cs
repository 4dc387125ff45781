using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine.Input;

namespace Orrin.Client.Movement;

/// <summary>Lets the main camera circle around a body, for windows that show it in the world.</summary>
public sealed class TFirstPersonCameraControl : Component
{
    private const int RightButton = 1;

    private Vector3 _centre;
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
        var input = World.Input;
        float way = input.Read(Axis.MouseX);
        if (!input.IsButtonHeld(RightButton))
            way = input.TouchCount == 1 && input.Touches[0] is { Phase: TouchPhase.Moved } touch ? MathF.Sign(touch.Movement.X) : 0;
        if (way == 0)
            return;
        _yaw += way * xSpeed;
        Place();
    }

    private void Place()
    {
        Node.Rotation = Angles.FromEuler(new(_pitch, _yaw, 0));
        Node.Position = _centre + Vector3.Transform(new(offset, 0, -zoomMax), Node.Rotation);
    }
}
