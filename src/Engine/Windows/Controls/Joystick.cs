using System.Numerics;

namespace Orrin.Engine.Windows;

/// <summary>A stick for the thumb.</summary>
public class Joystick : Control
{
    /// <summary>The touch that holds it; −1 is none.</summary>
    public int Finger { get; private set; } = -1;

    /// <summary>From −1 to 1 on each axis.</summary>
    public Vector2 Axes { get; private set; }

    /// <summary>0 to 360, counted like an angle of keys: the arc tangent of the axes plus 180.</summary>
    public float AngleDegrees => MathF.Atan2(Axes.Y, Axes.X) * 180 / MathF.PI + 180;

    /// <summary>Lets the stick go, wherever the finger is.</summary>
    public void Stop()
    {
        Finger = -1;
        Axes = Vector2.Zero;
        Redraw();
    }
}
