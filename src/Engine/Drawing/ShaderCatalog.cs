/*
 * Lists the shaders that can be found by name and builds each one on demand. A ShaderDefinition
 * joins a source file and its defines to a queue and one draw state per pass, so that several
 * names can share one file. Shader.Find goes through ShaderCatalog.Find, which hands out the
 * cached Shader or makes it from its definition; the Shader then takes its queue, pass count and
 * draw states from there. Lower queue numbers are drawn first, and the constants encode that
 * order.
 */
using System.Linq;

namespace Orrin.Engine.Drawing;

/// <summary>
/// The definition of a shader: its file in the folder Shaders, its render queue, defines that never change, and the draw state of each
/// pass.
/// </summary>
internal sealed record ShaderDefinition(string Name, string File, int Queue, params string[] Defines)
{
    /// <summary>
    /// One pass with the default state, unless an entry sets its own. The index of a state is the
    /// pass number that Shader.State looks up and that the shader text gets as PASS, so inserting a
    /// state shifts the ones behind it.
    /// </summary>
    public DrawState[] Passes { get; init; } = [new()];

    /// <summary>
    /// Shader.IsDrawn needs a DetailLimit of at least this; at 0, no limit from 0 up holds the
    /// shader back.
    /// </summary>
    public int Detail { get; init; }
}

/// <summary>Every shader of the program by name.</summary>
public static class ShaderCatalog
{
    private const int Opaque = 2000;
    private const int CutOut = 2450;

    /// <summary>The ground is drawn after the buildings and trees on it, so that the pixels that they hide cost nothing.</summary>
    private const int Ground = 2453;

    /// <summary>Large scenery in the background is drawn after the ground, so that the pixels that the ground hides cost nothing.</summary>
    internal const int Backdrop = 2454;

    /// <summary>Silhouettes show only behind scenery: they are drawn after it, but before the characters.</summary>
    internal const int Silhouette = 2455;

    /// <summary>Grass and other small things don't count as scenery: there is no silhouette behind them.</summary>
    public const int Grass = 2456;
    /// <summary>
    /// Has to stay above Silhouette: silhouettes appear behind whatever has already written depth,
    /// so a body drawn earlier could show its own overlay through its front.
    /// </summary>
    private const int Body = 2460;
    /// <summary>
    /// After the solid things, whose depth can hide it, and before Water and Transparent, which
    /// blend with the colors behind them.
    /// </summary>
    private const int Sky = 2500;
    private const int Water = 2800;
    private const int Transparent = 3000;

    /// <summary>
    /// Blended surfaces leave the depth alone, so that one doesn't cut away another that is drawn
    /// later behind it.
    /// </summary>
    private static readonly DrawState s_blended = new(Blending.Alpha, NoDepthWrite: true);
    /// <summary>
    /// Widgets ignore depth altogether, so the order of drawing alone decides which one covers
    /// another.
    /// </summary>
    private static readonly DrawState s_flat = new(Blending.Alpha, Culling.None, DepthTest.Always, NoDepthWrite: true);
    /// <summary>
    /// A full-screen pass must reach every pixel whatever depth the target holds, and must not
    /// overwrite that depth.
    /// </summary>
    private static readonly DrawState s_fullScreen = new(Culling: Culling.None, DepthTest: DepthTest.Always, NoDepthWrite: true);
    /// <summary>
    /// The copies made by "with" need s_fullScreen declared above them, because static fields are
    /// initialized in the order of the text.
    /// </summary>
    private static readonly DrawState s_additive = s_fullScreen with { Blending = Blending.Add };
    private static readonly DrawState s_blendedPass = s_fullScreen with { Blending = Blending.Alpha };

    /// <summary>Writes only the alpha channel, where effects keep values of their own.</summary>
    private static readonly DrawState s_alphaOnly = s_fullScreen with { Blending = Blending.OpacityOnly };
    private static readonly DrawState s_twoSided = new(Culling: Culling.None);
    /// <summary>
    /// Passes only where something nearer has already written depth; where nothing covers the
    /// character, no pixel is drawn.
    /// </summary>
    private static readonly DrawState s_occluded = new(Blending.Alpha, DepthTest: DepthTest.Greater, NoDepthWrite: true);

    /// <summary>A pass for depth alone comes first, so that a fading body or building doesn't show its inside.</summary>
    private static readonly DrawState[] s_fading = [new(NoColorWrite: true), s_blended];

    /// <summary>
    /// A duplicate name makes ToDictionary throw while the class initializes, and every later use
    /// of the class then fails. The entries read the states above, which therefore have to come
    /// first. Pass numbers follow from the concatenations: DepthOfFieldHdr has 1 + 12 + 1 + 10 = 24
    /// passes, with s_alphaOnly at 0 and 13, and Tonemapper has 2 + 1 + 8 = 11, with s_blendedPass
    /// at 2. Water + 1 puts the ripples just after the water.
    /// </summary>
    private static readonly Dictionary<string, ShaderDefinition> s_definitions = new[]
    {
        new ShaderDefinition("Vururodidi/Diffuse", "Unit", Opaque),
        new("Vururodidi/Specular Light", "Unit", Opaque, "SPECULAR"),
        new("Vururodidi/MulitLerpDiffuse", "Unit", Opaque, "GREENING"),
        new("Vururodidi/Transparent/Diffuse", "Unit", Transparent, "TRANSPARENT") { Passes = [s_blended] },
        new("Vururodidi/Transparent/Fade", "Unit", Transparent, "TRANSPARENT") { Passes = s_fading },
        new("Vururodidi/Grid", "Unit", Transparent, "TRANSPARENT") { Passes = [s_blended] },
        new("Vururodidi/Transparent/Cutout/Diffuse", "Unit", CutOut, "CUT_OUT") { Passes = [s_twoSided] },
        new("Vururodidi/Transparent/Cutout/MulitLerpDiffuse", "Unit", CutOut, "CUT_OUT", "GREENING") { Passes = [s_twoSided] },

        new("Vururodidi/TerrainSplat4", "Terrain", Ground, "SPLAT"),
        new("Vururodidi/Bumped/TerrainSplat4_Normal_Specular", "Terrain", Ground, "SPLAT", "BUMPED"),
        new("Vururodidi/TerrainMobile", "Terrain", Ground, "FAR"),
        new("Vururodidi/Texture", "Terrain", Ground),
        new("Grass/Waving", "Grass", Grass) { Passes = [s_twoSided] },
        new("Grass/WavingBillboard", "Grass", Grass, "TOWARDS_CAMERA") { Passes = [s_twoSided] },
        new("Vururodidi/Water", "Water", Water) { Passes = [s_blended] },
        new("Vururodidi/Ripple", "Ripple", Water + 1) { Passes = [s_blended] },
        new("Vururodidi/Skybox/Procedural", "Sky", Sky) { Passes = [new(Culling: Culling.None, NoDepthWrite: true)] },

        new("Custom/CharacterWithRimLight", "Character", Body),
        new("Custom/CharacterWithRimLight Metallic", "Character", Body),
        new("Custom/CharacterWithRimLight Specular", "Character", Body),
        new("Custom/CharacterWithRimLight NormalMap", "Character", Body),
        new("Custom/CharacterCombineWithRimLight", "Character", Body, "COMBINED"),
        new("Custom/CharacterCombineFade", "Character", Transparent, "COMBINED") { Passes = s_fading },
        new("Custom/CharacterCombineStatue", "Character", Body, "COMBINED", "STATUE"),
        new("Custom/CharacterDissolve", "Character", Body, "DISSOLVING") { Passes = [s_twoSided] },
        new("Custom/CharacterCombineDissolve", "Character", Body, "COMBINED", "DISSOLVING") { Passes = [s_twoSided] },
        new("Custom/CharacterOverlay", "Character", Silhouette, "OVERLAY") { Passes = [s_occluded] },
        new("Custom/CharacterCombineOverlay", "Character", Silhouette, "OVERLAY") { Passes = [s_occluded] },

        new("Effect/Particle", "Particle", Transparent) { Passes = [s_blended with { Culling = Culling.None }] },
        new("Effect/Particle Add", "Particle", Transparent) { Passes = [new(Blending.Add, Culling.None, NoDepthWrite: true)] },
        new("Effect/Rain", "Rain", Transparent) { Passes = [s_blended with { Culling = Culling.None }] },
        new("Effect/Rain Splash", "Rain", Transparent, "SPLASH") { Passes = [s_blended with { Culling = Culling.None }] },
        new("Effect/Ribbon", "Ribbon", Transparent) { Passes = [new(Blending.Add, Culling.None, NoDepthWrite: true)] },
        new("Vururodidi/Effect/TopGradualColor", "TopGradualColor", Transparent) { Passes = FullScreen(1) },
        new("Vururodidi/Effect/BrightPassFilter2", "Bloom", Transparent, "BRIGHT_PASS") { Passes = FullScreen(2) },
        new("Vururodidi/Effect/BlurAndFlares", "Bloom", Transparent, "BLUR") { Passes = FullScreen(5) },
        new("Vururodidi/Effect/BlendForBloom", "Bloom", Transparent, "BLEND") { Passes = [.. FullScreen(10), s_additive] },
        new("Vururodidi/Effect/LensFlareCreate", "Copy", Transparent) { Passes = FullScreen(1) },
        new("Vururodidi/Terrain-Splats-Bump-Texture", "SplatBumps", Transparent) { Passes = FullScreen(1) },
        new("Vururodidi/PostEffect", "Ramp", Transparent) { Passes = FullScreen(1) },
        new("Effect/Flare", "Flare", Transparent) { Passes = FullScreen(1) },
        new("Vururodidi/Effect/SunShaftsComposite", "SunShafts", Transparent) { Passes = FullScreen(5) },
        new("Vururodidi/Effect/Distortion", "Bending", Transparent, "SHOCK_WAVE") { Passes = FullScreen(1) },
        new("Vururodidi/Effect/RadialBlur", "Bending", Transparent, "RADIAL_BLUR") { Passes = FullScreen(1) },
        new("Vururodidi/Effect/MotionBlur", "Bending", Transparent, "TRAIL") { Passes = FullScreen(1) },
        new("Vururodidi/Effect/Refractor", "Bending", Transparent, "REFRACTOR") { Passes = FullScreen(1) },
        new("Vururodidi/Effect/TwirtEffectShader", "Bending", Transparent, "WHIRL") { Passes = FullScreen(1) },
        new("Vururodidi/Effect/Vignetting", "Vignetting", Transparent) { Passes = FullScreen(1) },
        new("Vururodidi/Effect/GlobalFog", "GlobalFog", Transparent) { Passes = FullScreen(3) },
        new("Vururodidi/Effect/Tonemapper", "Tonemapper", Transparent) { Passes = [.. FullScreen(2), s_blendedPass, .. FullScreen(8)] },
        new("Vururodidi/Effect/Dof/DepthOfFieldHdr", "DepthOfField", Transparent)
        {
            Passes = [s_alphaOnly, .. FullScreen(12), s_alphaOnly, .. FullScreen(10)],
        },
        new("Vururodidi/Effect/Bloom", "SmallBloom", Transparent) { Passes = FullScreen(6) },
        new("Hidden/MobileBloom", "SmallBloom", Transparent) { Passes = FullScreen(6) },
        new("Hidden/PEMobileBloom", "SmallBloom", Transparent) { Passes = FullScreen(6) },
        new("Vururodidi/Effect/SSAO", "Occlusion", Transparent) { Passes = FullScreen(5) },
        new("Effect/Copy", "Copy", Transparent) { Passes = [s_fullScreen] },
        new("Effect/Video", "Video", Transparent) { Passes = [s_fullScreen] },
        new("Interface/Widget", "Widget", Transparent) { Passes = [s_flat] },
        new("Window/Atlas", "Widget", Transparent) { Passes = [s_flat] },
        new("Window/Shaped", "Widget", Transparent, "SHAPED") { Passes = [s_flat] },
        new("Unlit/Transparent Grey", "Widget", Transparent, "SHAPED", "ALL_GREY") { Passes = [s_flat] },
    }.ToDictionary(definition => definition.Name);

    /// <summary>
    /// Filled by Find with one Shader for each known name asked for. Sharing the instance matters,
    /// because it holds the compiled programs and whether the card has refused one.
    /// </summary>
    private static readonly Dictionary<string, Shader> s_shaders = [];

    /// <summary>
    /// Taken from the definitions, so shaders that nobody has asked for yet are included, and
    /// listing them builds none.
    /// </summary>
    public static IEnumerable<string> Names => s_definitions.Keys;

    /// <summary>The shaders that suit any mesh.</summary>
    internal static IEnumerable<string> SurfaceNames =>
        s_definitions.Values.Where(definition => definition.File is "Unit" or "Terrain" or "Water" or "Character")
            .Select(definition => definition.Name);

    /// <summary>The draw states of a number of full-screen passes.</summary>
    private static DrawState[] FullScreen(int passes) => [.. Enumerable.Repeat(s_fullScreen, passes)];

    internal static Shader? Find(string name)
    {
        if (s_shaders.TryGetValue(name, out var shader))
            return shader;
        // The constructor reads and parses the shader's text here but compiles nothing. If it
        // throws, nothing is stored and the next call tries again; an unknown name gives null and
        // isn't remembered either.
        return s_definitions.TryGetValue(name, out var definition) ? s_shaders[name] = new(definition) : null;
    }
}
