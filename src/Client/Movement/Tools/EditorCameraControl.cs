using System.Numerics;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;

namespace Orrin.Client.Movement.Tools;

/// <summary>A free-flying camera: the arrow keys and W, A, S and D move it, the wheel pushes it, and the right button turns it.</summary>
public sealed class EditorCameraControl : Component
{
    private const int RightButton = 1;
    private const float MoveSpeed = 0.3f;
    private const float DegreesPerPixel = 0.035f;
    private const float Acceleration = 0.05f;

    /// <summary>Speeds are per step, and a second has this many steps.</summary>
    private const float StepsPerSecond = 30;

    private Vector2 _oldMousePos;
    private float _speedAdd = 1;

    private bool HoldsShift => World.Input.IsHeld(Key.LeftShift) || World.Input.IsHeld(Key.RightShift);

    private bool HoldsModifier => HoldsShift || World.Input.IsHeld(Key.LeftControl) || World.Input.IsHeld(Key.RightControl);

    public void MoveCamera()
    {
        var movement = (Node.Right * World.Input.Read(Axis.Horizontal)) + (Node.Forward * World.Input.Read(Axis.Vertical));
        if (movement == Vector3.Zero || HoldsModifier)
        {
            _speedAdd = 1;
            return;
        }

        float steps = (float)World.Clock.RealFrameTime * StepsPerSecond;
        _speedAdd += Acceleration * steps;
        Node.Position += movement * (_speedAdd * MoveSpeed * steps);
    }

    public void ScrollMouse() => Node.Position += Node.Forward * (World.Input.Read(Axis.MouseWheel) * MoveSpeed * (HoldsShift ? 5 : 1));

    /// <param name="forcibly">Also turns without the button.</param>
    public void RotateCamera(bool forcibly)
    {
        var input = World.Input;
        var movement = input.PointerPosition - _oldMousePos;
        _oldMousePos = input.PointerPosition;
        if (!HoldsModifier && (forcibly || (input.IsButtonHeld(RightButton) && !input.WasButtonPressed(RightButton))))
            Node.LocalEulerAngles += new Vector3(-movement.Y, movement.X, 0) * DegreesPerPixel;
    }

    protected override void OnFrame()
    {
        MoveCamera();
        ScrollMouse();
        RotateCamera(forcibly: false);
    }
}
