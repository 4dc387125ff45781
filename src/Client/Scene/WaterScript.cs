using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene;

/// <summary>Moves the waves of a water surface.</summary>
public sealed class WaterScript : Component
{
    /// <summary>The velocities of the two layers of waves.</summary>
    public Vector4 waveSpeed = new(2, 2, -2, -2);

    private static WaterScript? s_current;

    private Material? _water;

    /// <summary>The height of the scene's water; null without any.</summary>
    public static float? Surface => s_current.OrNull()?.Node.Position.Y;

    protected override void OnEnabled() => s_current = this;

    protected override void OnFirstFrame() => _water = Node.GetComponent<Renderer>()?.Material;

    protected override void OnFrame()
    {
        if (_water == null)
            return;
        var offset = waveSpeed * (float)(_water.GetFloat("_WaveScale") * World.Clock.Time);
        _water.Set("_WaveOffset", new Vector4(Fraction(offset.X), Fraction(offset.Y), Fraction(offset.Z), Fraction(offset.W)));

        static float Fraction(float value) => value - MathF.Floor(value);
    }
}
