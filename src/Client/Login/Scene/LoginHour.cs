using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Framework;

namespace Orrin.Client.Login;

/// <summary>
/// The time of day in the login scene: its light, sky, fog and water. Players also visit this valley in the game, where it is day.
/// </summary>
public sealed class LoginHour : Component
{
    private const string ReflectionColor = "_horizonColor";

    private readonly Dictionary<Material, Vector4> _originalReflections = [];
    private GameScene? _scene;

    /// <summary>The sun's position: degrees above the horizon, and from north.</summary>
    public Vector2 SunPlace { get; set; }

    public Color Sunlight { get; set; }

    public float SunStrength { get; set; }

    /// <summary>The ambient light from above.</summary>
    public Color Skylight { get; set; }

    /// <summary>The ambient light from below, and from the sides while no roles are shown.</summary>
    public Color Sidelight { get; set; }

    /// <summary>The light from the sides while roles are shown, because the sun is behind them.</summary>
    public Color RoleLight { get; set; }

    [NotStored]
    public bool ShowsRoles { get; set; }

    public Material? Sky { get; set; }

    public Color Air { get; set; }

    /// <summary>The distances at which the fog starts and ends.</summary>
    public Vector2 AirDistance { get; set; }

    public Color Mist { get; set; }

    /// <summary>The height below which the mist is full, and the one above which there is none.</summary>
    public Vector2 MistHeight { get; set; }

    /// <summary>The colour that the water reflects. Values above 1 make it glow.</summary>
    public Vector4 Water { get; set; }

    /// <summary>Applies the time of day to a scene. The next scene has its own light.</summary>
    public void Begin(GameScene scene, IEnumerable<Material> waters)
    {
        _scene = scene;
        foreach (var water in waters)
            _originalReflections[water] = water.GetVector(ReflectionColor);
        OnFrame();
    }

    // In every frame, because the scene resets its fog whenever the picture quality changes.
    protected override void OnFrame()
    {
        if (_scene?.sunLight.OrNull() is not { } sun)
            return;
        sun.Node.EulerAngles = new(SunPlace.X, SunPlace.Y + 180, 0);
        (sun.Color, sun.Intensity) = (Sunlight, SunStrength);
        // Hides the visible sun, which only has a position for the day.
        _scene.sunIns.OrNull()?.Active = false;
        var air = World.Atmosphere;
        (air.Sky, air.AmbientSky, air.AmbientEquator, air.AmbientGround) = (Sky, Skylight, ShowsRoles ? RoleLight : Sidelight, Sidelight);
        (air.FogColor, air.FogStart, air.FogEnd) = (Air, AirDistance.X, AirDistance.Y);
        if (_scene.mainCamera.OrNull()?.Node.GetComponent<Fog>() is { } fog)
        {
            (fog.linearFogColor, fog.fogStart, fog.fogEnd) = (Air, AirDistance.X, AirDistance.Y);
            (fog.heightFogColor, fog.fogHeightStart, fog.fogHeightEnd) = (Mist, MistHeight.X, MistHeight.Y);
        }

        foreach (var water in _originalReflections.Keys)
            water.Set(ReflectionColor, Water);
    }

    protected override void OnDestroyed()
    {
        foreach (var (water, original) in _originalReflections)
            water.OrNull()?.Set(ReflectionColor, original);
    }
}
