namespace Orrin.Engine.Drawing;

public enum AmbientKind
{
    Sky,
    ThreeColors,
    Flat,
}

public enum FogKind
{
    None,
    Linear,
    Exponential,
    ExponentialSquared,
}

/// <summary>What surrounds a scene: light from all sides, fog, sky and the baked light of its surfaces.</summary>
public sealed class Atmosphere
{
    /// <summary>With <see cref="AmbientKind.Flat"/> the first colour counts from all sides.</summary>
    public AmbientKind Ambient { get; set; } = AmbientKind.ThreeColors;

    public Color AmbientSky { get; set; } = new(0.46f, 0.52f, 0.62f);

    public Color AmbientEquator { get; set; } = new(0.42f, 0.42f, 0.42f);

    public Color AmbientGround { get; set; } = new(0.28f, 0.25f, 0.22f);

    public float AmbientIntensity { get; set; } = 1;

    public FogKind Fog { get; set; }

    public Color FogColor { get; set; } = new(0.6f, 0.7f, 0.8f);

    public float FogDensity { get; set; } = 0.01f;

    public float FogStart { get; set; }

    public float FogEnd { get; set; } = 300;

    /// <summary>How far clouds cover the sky, 0 to 1. They take the sun, the colours and the distance.</summary>
    public float Overcast { get; set; }

    /// <summary>Drawn behind everything; null shows the camera's background.</summary>
    public Material? Sky { get; set; }

    /// <summary>
    /// Baked light that renderers choose by number. Red, green and blue weaken the light from all sides (half is neutral, as light may
    /// bounce back), opacity tells how much sunlight arrives. A missing entry changes nothing.
    /// </summary>
    public List<Texture?> Lightmaps { get; } = [];

    /// <summary>White in <see cref="HillShade"/>.</summary>
    public const float HighestShade = 128;

    /// <summary>
    /// How high the shade of the hills reaches at each place, seen from above. Whatever has no baked light is in it below that height.
    /// </summary>
    public Texture? HillShade { get; set; }

    /// <summary>Of the land in <see cref="HillShade"/>; its middle lies at 0.</summary>
    public float HillShadeWidth { get; set; }
}
