using System.Numerics;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;

namespace Orrin.Client.Movement.Tools;

/// <summary>A camera that flies freely: W, A, S and D move it ever faster, the wheel pushes it, and the right button turns it.</summary>
public sealed class EditorCameraControl : Component
{
    private const int RightButton = 1;
    private const float ScrollSpeed = 0.3f;
    private const float DegreesPerPixel = 0.035f;
    private const float Gain = 0.05f;

    /// <summary>Speeds count in steps, as many in a second as a held key repeats itself.</summary>
    private const float StepsPerSecond = 30;

    private Vector2 _oldMousePos;
    private float _speedAdd = 1;

    private bool HoldsShift => World.Input.IsHeld(Key.LeftShift) || World.Input.IsHeld(Key.RightShift);

    private bool HoldsModifier => HoldsShift || World.Input.IsHeld(Key.LeftControl) || World.Input.IsHeld(Key.RightControl);

    public void MoveCamera()
    {
        var way = (Node.Right * World.Input.Read(Axis.Horizontal)) + (Node.Forward * World.Input.Read(Axis.Vertical));
        if (way == Vector3.Zero || HoldsModifier)
        {
            _speedAdd = 1;
            return;
        }

        float steps = (float)World.Clock.RealFrameTime * StepsPerSecond;
        _speedAdd += Gain * steps;
        Node.Position += way * (_speedAdd * ScrollSpeed * steps);
    }

    public void ScrollMouse() => Node.Position += Node.Forward * (World.Input.Read(Axis.MouseWheel) * ScrollSpeed * (HoldsShift ? 5 : 1));

    /// <param name="forcibly">Without the button too.</param>
    public void RotateCamera(bool forcibly)
    {
        var input = World.Input;
        var way = input.PointerPosition - _oldMousePos;
        _oldMousePos = input.PointerPosition;
        if (!HoldsModifier && (forcibly || (input.IsButtonHeld(RightButton) && !input.WasButtonPressed(RightButton))))
            Node.LocalEulerAngles += new Vector3(-way.Y, way.X, 0) * DegreesPerPixel;
    }

    protected override void OnFrame()
    {
        MoveCamera();
        ScrollMouse();
        RotateCamera(forcibly: false);
    }
}
