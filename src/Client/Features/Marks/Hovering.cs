using System.Numerics;

namespace Orrin.Client.Features;

/// <summary>Lets a small thing float where it hangs: it rises and sinks, turns and sways.</summary>
public sealed class Hovering : Component
{
    private Vector3? _rest;

    /// <summary>How far it rises and sinks, in metres.</summary>
    public float Rise { get; set; }

    /// <summary>How far it sways to each side, in degrees.</summary>
    public float Sway { get; set; }

    /// <summary>How fast it turns, in degrees a second.</summary>
    public float Turn { get; set; }

    /// <summary>How long it takes up and down.</summary>
    public float Seconds { get; set; } = 3.6f;

    protected override void OnFrame()
    {
        _rest ??= Node.LocalPosition;
        double time = World.Clock.Time;
        float wave = (float)Math.Sin(time / Seconds * Math.Tau), other = (float)Math.Cos(time / Seconds * 1.3 * Math.Tau);
        Node.LocalPosition = _rest.Value + (Vector3.UnitY * (Rise * wave));
        Node.LocalEulerAngles = new(Sway * other, (float)(time * Turn % 360), Sway * wave);
    }
}
