using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene;

/// <summary>Lets the waves of a water surface run.</summary>
public sealed class WaterScript : Component
{
    /// <summary>Of the two layers of waves.</summary>
    public Vector4 waveSpeed = new(2, 2, -2, -2);

    private static WaterScript? s_last;

    private Material? _water;

    /// <summary>How high the water of the scene stands; null without any.</summary>
    public static float? Surface => s_last.OrNull()?.Node.Position.Y;

    protected override void OnEnabled() => s_last = this;

    protected override void OnFirstFrame() => _water = Node.GetComponent<Renderer>()?.Material;

    protected override void OnFrame()
    {
        if (_water == null)
            return;
        var offset = waveSpeed * (float)(_water.GetFloat("_WaveScale") * World.Clock.Time);
        _water.Set("_WaveOffset", new Vector4(Part(offset.X), Part(offset.Y), Part(offset.Z), Part(offset.W)));

        static float Part(float value) => value - MathF.Floor(value);
    }
}
