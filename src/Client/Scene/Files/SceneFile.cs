using System.Numerics;
using Orrin.Client.Scene.Grass;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Scene.Walking;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Files;

/// <param name="Mode">0 sky, 1 three colours, otherwise flat.</param>
public sealed record SceneAmbient(int Mode, Color Light, Color Sky, Color Equator, Color Ground, float Intensity);

public sealed record SceneFog(bool IsOn, FogKind Kind, Color Color, float Density, float Start, float End);

/// <summary>The picture of the sun and its lens flare.</summary>
public sealed record SunFlare(Vector3 Position, Quaternion Rotation, string Name, Color Color, float Brightness, float FadeSpeed)
{
    public static SunFlare Default { get; } = new(Vector3.Zero, Angles.FromEuler(new(50, 10, 0)), "50mmZoom", Color.White, 0.8f, 0.05f);
}

public sealed record SunLight(Color Color, Quaternion Rotation, float Intensity)
{
    public ShadowKind Shadows { get; init; }

    public float ShadowStrength { get; init; } = 1;

    public float ShadowBias { get; init; } = 0.05f;

    public bool IsOn { get; init; } = true;
}

/// <summary>
/// The contents of a scene's file "Scene.bytes". The tools that make scenes fill one and <see cref="Write"/> it. Call <see
/// cref="TerrainConfig.DeriveSizes"/> after a change of the sizes in <see cref="Config"/>.
/// </summary>
public sealed partial class SceneFile
{
    /// <summary>The ground's files are below "Scenes/", in the folder with this id.</summary>
    public int SceneId { get; set; }

    public TerrainConfig Config { get; } = new();

    public SceneFog? Fog { get; set; }

    /// <summary>The material of the sky; empty for a plain background, null to keep the camera's clear mode.</summary>
    public string? SkyMaterial { get; set; }

    public SceneAmbient? Ambient { get; set; }

    /// <summary>The ambient colour of files without <see cref="Ambient"/>.</summary>
    public Color AmbientLight { get; set; } = new(0.5f, 0.5f, 0.5f);

    public SunFlare Flare { get; set; } = SunFlare.Default;

    /// <summary>Whether the picture of the sun is shown.</summary>
    public bool ShowsSun { get; set; } = true;

    public SunLight Sun { get; set; } = new(Color.White, Angles.FromEuler(new(50, 10, 0)), 1);

    /// <summary>The settings of each post effect, by its class name.</summary>
    public Dictionary<string, byte[]> PostEffects { get; } = [];

    /// <summary>The share ids of the things in this scene. Their models are taken over from the last scene if it had them, too.</summary>
    public List<int> SharedUnits { get; } = [];

    /// <summary>The highest id of a unit in the region files.</summary>
    public int LastUnitId { get; set; }

    public List<string> PreloadedUnits { get; } = [];

    public int LightmapCount { get; set; }

    /// <summary>Flat at the default height unless the file has heights.</summary>
    public TerrainData Heights { get; set; } = new();

    public DetailDataBase? Grass { get; set; }

    public TerrainWalkableData? Walkable { get; set; }

    public static SceneFile Read(byte[] bytes)
    {
        using var reader = new SceneReader(bytes);
        var file = new SceneFile();
        file.ReadGround(reader);
        file.ReadSky(reader);
        file.ReadSun(reader);
        file.ReadLook(reader);
        file.ReadDistances(reader);
        file.ReadMaps(reader);
        return file;
    }

    public byte[] Write()
    {
        using var writer = new SceneWriter();
        WriteGround(writer);
        WriteSky(writer);
        WriteSun(writer);
        WriteLook(writer);
        WriteDistances(writer);
        WriteMaps(writer);
        return writer.ToArray();
    }
}
