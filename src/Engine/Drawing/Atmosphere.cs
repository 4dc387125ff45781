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

/// <summary>The surroundings of a scene: ambient light, fog, sky and lightmaps.</summary>
public sealed class Atmosphere
{
    /// <summary>With <see cref="AmbientKind.Flat"/>, <see cref="AmbientSky"/> comes from all sides.</summary>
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

    /// <summary>How far clouds cover the sky, 0 to 1.</summary>
    public float Overcast { get; set; }

    /// <summary>Drawn behind everything by cameras with <see cref="CameraClear.Sky"/>; null shows their background.</summary>
    public Material? Sky { get; set; }

    /// <summary>
    /// The lightmaps, which renderers name by index. Red, green and blue scale the ambient light (half is neutral, as light may bounce
    /// back), and alpha is the part of the sunlight that arrives. A missing entry is the same as no lightmap.
    /// </summary>
    public List<Texture?> Lightmaps { get; } = [];

    /// <summary>The height that white stands for in <see cref="HillShade"/>.</summary>
    public const float MaxShadeHeight = 128;

    /// <summary>How high the shadow of the hills reaches, as a map from above. It darkens objects that have no lightmap.</summary>
    public Texture? HillShade { get; set; }

    /// <summary>The width of the land in <see cref="HillShade"/>, whose centre is the origin.</summary>
    public float HillShadeWidth { get; set; }
}
