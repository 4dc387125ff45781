using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Framework;

namespace Orrin.Client.Login;

/// <summary>The light and the air in which the login shows its scene. It is the valley that is played in as well, there by day.</summary>
public sealed class LoginHour : Component
{
    private const string Mirrored = "_horizonColor";

    private readonly Dictionary<Material, Vector4> _watersByDay = [];
    private GameScene? _scene;

    /// <summary>Where the sun stands: degrees above the horizon, and from north.</summary>
    public Vector2 SunPlace { get; set; }

    public Color Sunlight { get; set; }

    public float SunStrength { get; set; }

    /// <summary>The light that reaches the shade, from above and from the sides.</summary>
    public Color Skylight { get; set; }

    /// <inheritdoc cref="Skylight"/>
    public Color Sidelight { get; set; }

    /// <summary>Takes the place of <see cref="Sidelight"/> while roles show: they stand against the sun.</summary>
    public Color RoleLight { get; set; }

    [NotStored]
    public bool ShowsRoles { get; set; }

    public Material? Sky { get; set; }

    public Color Air { get; set; }

    /// <summary>Where the air begins to hide things, and where they are gone.</summary>
    public Vector2 AirDistance { get; set; }

    public Color Mist { get; set; }

    /// <summary>Below the first height the mist is dense, above the second it is gone.</summary>
    public Vector2 MistHeight { get; set; }

    /// <summary>What the water mirrors; brighter than white where it is to glow.</summary>
    public Vector4 Water { get; set; }

    /// <summary>From now on the hour holds in that scene. The next one brings its own light.</summary>
    public void Begin(GameScene scene, IEnumerable<Material> waters)
    {
        _scene = scene;
        foreach (var water in waters)
            _watersByDay[water] = water.GetVector(Mirrored);
        OnFrame();
    }

    // The scene sets its own look again whenever the quality of the picture changes.
    protected override void OnFrame()
    {
        if (_scene?.sunLight.OrNull() is not { } sun)
            return;
        sun.Node.EulerAngles = new(SunPlace.X, SunPlace.Y + 180, 0);
        (sun.Color, sun.Intensity) = (Sunlight, SunStrength);
        // The picture of the sun hangs where it stands by day.
        _scene.sunIns.OrNull()?.Active = false;
        var air = World.Atmosphere;
        (air.Sky, air.AmbientSky, air.AmbientEquator, air.AmbientGround) = (Sky, Skylight, ShowsRoles ? RoleLight : Sidelight, Sidelight);
        (air.FogColor, air.FogStart, air.FogEnd) = (Air, AirDistance.X, AirDistance.Y);
        if (_scene.mainCamera.OrNull()?.Node.GetComponent<Fog>() is { } fog)
        {
            (fog.linearFogColor, fog.fogStart, fog.fogEnd) = (Air, AirDistance.X, AirDistance.Y);
            (fog.heightFogColor, fog.fogHeightStart, fog.fogHeightEnd) = (Mist, MistHeight.X, MistHeight.Y);
        }

        foreach (var water in _watersByDay.Keys)
            water.Set(Mirrored, Water);
    }

    protected override void OnDestroyed()
    {
        foreach (var (water, byDay) in _watersByDay)
            water.OrNull()?.Set(Mirrored, byDay);
    }
}
