using System.Numerics;

namespace Orrin.Client.Features;

/// <summary>A hover animation: the node bobs, spins and sways around its position.</summary>
public sealed class Hovering : Component
{
    private Vector3? _restPosition;

    /// <summary>The amplitude of the bobbing, in metres.</summary>
    public float Rise { get; set; }

    /// <summary>The amplitude of the swaying, in degrees.</summary>
    public float Sway { get; set; }

    /// <summary>Degrees per second around the vertical axis.</summary>
    public float Turn { get; set; }

    /// <summary>The period of the bobbing. The swaying gets faster and slower with it.</summary>
    public float Seconds { get; set; } = 3.6f;

    protected override void OnFrame()
    {
        _restPosition ??= Node.LocalPosition;
        double time = World.Clock.Time;
        float wave = (float)Math.Sin(time / Seconds * Math.Tau), sway = (float)Math.Cos(time / Seconds * 1.3 * Math.Tau);
        Node.LocalPosition = _restPosition.Value + (Vector3.UnitY * (Rise * wave));
        Node.LocalEulerAngles = new(Sway * sway, (float)(time * Turn % 360), Sway * wave);
    }
}
