/*
 * Puts a procedural sky material in place of the world's sky while the effect is enabled, and late
 * in each frame hands its values to the shaders as globals. OnEnabled remembers the sky it
 * replaces and OnDisabled puts that one back. The material is static and shared by the instances,
 * while the remembered sky and the values belong to one instance.
 */
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>A sky that is computed from the sun's position.</summary>
public sealed class AtmosphericScattering : PEBase
{
    private static Material? s_sky;

    private Material? _previousSky;

    public float sunSize = 0.5f;
    public float atmosphereThickness = 1;
    public Color skyTint = Color.White;
    public Color groundColor = Color.White;
    public float exposure = 1.3f;

    protected override bool ChangesPicture => false;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Float("_SunSize", () => sunSize, value => sunSize = value),
        PEParameter.Float("_AtmosphereThickness", () => atmosphereThickness, value => atmosphereThickness = value),
        PEParameter.Float("_Exposure", () => exposure, value => exposure = value),
        PEParameter.Color("_SkyTint", () => skyTint, value => skyTint = value),
        PEParameter.Color("_GroundColor", () => groundColor, value => groundColor = value),
    ];

    protected override void OnEnabled()
    {
        s_sky = CheckShaderAndCreateMaterial(CookShaders.Find("Vururodidi/Skybox/Procedural"), s_sky.OrNull());
        // The shared material must not be remembered as the previous sky, or OnDisabled would only
        // put it back in its own place.
        if (s_sky == null || World.Atmosphere.Sky == s_sky)
            return;
        _previousSky = World.Atmosphere.Sky;
        World.Atmosphere.Sky = s_sky;
    }

    protected override void OnDisabled()
    {
        // A sky that other code has set in the meantime stays.
        if (s_sky != null && World.Atmosphere.Sky == s_sky)
            World.Atmosphere.Sky = _previousSky;
    }

    protected override void OnLateFrame()
    {
        var globals = Shader.Globals;
        globals.Set("_SunSize", sunSize);
        globals.Set("_AtmosphereThickness", atmosphereThickness);
        globals.Set("_Exposure", exposure);
        globals.Set("_SkyTint", skyTint);
        globals.Set("_GroundColor", groundColor);
        var flare = GameScene.mainScene?.sunIns.OrNull()?.GetComponent<LensFlare>();
        // The sun's flare grows with its disc: a sunSize of 0.5 gives a brightness of 5.
        if (flare != null)
            flare.brightness = sunSize * 10;
    }
}
