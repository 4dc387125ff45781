using System.Linq;

namespace Orrin.Engine.Drawing;

/// <summary>
/// What a shader's name stands for: a file of the folder Shaders with switches that never change, and how each pass meets the picture.
/// </summary>
internal sealed record ShaderRecipe(string Name, string File, int Queue, params string[] Defines)
{
    public DrawState[] Passes { get; init; } = [new()];

    public int Detail { get; init; }
}

/// <summary>Every shader of the program by name.</summary>
public static class ShaderCatalog
{
    private const int Solid = 2000;
    private const int CutOut = 2450;

    /// <summary>After everything that stands on it: what is hidden needn't be painted.</summary>
    private const int Ground = 2453;

    /// <summary>After the ground, too.</summary>
    internal const int Backdrop = 2454;

    /// <summary>Silhouettes compare with the scenery alone: after it, but before the bodies.</summary>
    internal const int Silhouette = 2455;

    /// <summary>It doesn't count as scenery, nor do other small plants: whoever stands in it shows between the blades.</summary>
    public const int Grass = 2456;
    private const int Body = 2460;
    private const int Sky = 2500;
    private const int Water = 2800;
    private const int Transparent = 3000;

    private static readonly DrawState s_blended = new(Blending.Alpha, KeepsDepth: true);
    private static readonly DrawState s_flat = new(Blending.Alpha, Culling.None, DepthTest.Always, KeepsDepth: true);
    private static readonly DrawState s_whole = new(Culling: Culling.None, DepthTest: DepthTest.Always, KeepsDepth: true);
    private static readonly DrawState s_added = s_whole with { Blending = Blending.Add };
    private static readonly DrawState s_adapted = s_whole with { Blending = Blending.Alpha };

    /// <summary>Changes nothing but the picture's opacity, where effects keep notes.</summary>
    private static readonly DrawState s_opacity = s_whole with { Blending = Blending.OpacityOnly };
    private static readonly DrawState s_twoSided = new(Culling: Culling.None);
    private static readonly DrawState s_hidden = new(Blending.Alpha, DepthTest: DepthTest.Behind, KeepsDepth: true);

    /// <summary>Depth alone first, so that a fading body doesn't show its inside.</summary>
    private static readonly DrawState[] s_fading = [new(KeepsColor: true), s_blended];

    private static readonly Dictionary<string, ShaderRecipe> s_recipes = new[]
    {
        new ShaderRecipe("Vururodidi/Diffuse", "Unit", Solid),
        new("Vururodidi/Specular Light", "Unit", Solid, "SPECULAR"),
        new("Vururodidi/MulitLerpDiffuse", "Unit", Solid, "GREENING"),
        new("Vururodidi/Transparent/Diffuse", "Unit", Transparent, "TRANSPARENT") { Passes = [s_blended] },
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
        new("Vururodidi/Skybox/Procedural", "Sky", Sky) { Passes = [new(Culling: Culling.None, KeepsDepth: true)] },

        new("Custom/CharacterWithRimLight", "Character", Body),
        new("Custom/CharacterWithRimLight Metallic", "Character", Body),
        new("Custom/CharacterWithRimLight Specular", "Character", Body),
        new("Custom/CharacterWithRimLight NormalMap", "Character", Body),
        new("Custom/CharacterCombineWithRimLight", "Character", Body, "COMBINED"),
        new("Custom/CharacterCombineFade", "Character", Transparent, "COMBINED") { Passes = s_fading },
        new("Custom/CharacterCombineStatue", "Character", Body, "COMBINED", "STATUE"),
        new("Custom/CharacterDissolve", "Character", Body, "DISSOLVING") { Passes = [s_twoSided] },
        new("Custom/CharacterCombineDissolve", "Character", Body, "COMBINED", "DISSOLVING") { Passes = [s_twoSided] },
        new("Custom/CharacterOverlay", "Character", Silhouette, "OVERLAY") { Passes = [s_hidden] },
        new("Custom/CharacterCombineOverlay", "Character", Silhouette, "OVERLAY") { Passes = [s_hidden] },

        new("Effect/Particle", "Particle", Transparent) { Passes = [s_blended with { Culling = Culling.None }] },
        new("Effect/Particle Add", "Particle", Transparent) { Passes = [new(Blending.Add, Culling.None, KeepsDepth: true)] },
        new("Effect/Rain", "Rain", Transparent) { Passes = [s_blended with { Culling = Culling.None }] },
        new("Effect/Rain Splash", "Rain", Transparent, "SPLASH") { Passes = [s_blended with { Culling = Culling.None }] },
        new("Effect/Ribbon", "Ribbon", Transparent) { Passes = [new(Blending.Add, Culling.None, KeepsDepth: true)] },
        new("Vururodidi/Effect/TopGradualColor", "TopGradualColor", Transparent) { Passes = Whole(1) },
        new("Vururodidi/Effect/BrightPassFilter2", "Bloom", Transparent, "BRIGHT_PASS") { Passes = Whole(2) },
        new("Vururodidi/Effect/BlurAndFlares", "Bloom", Transparent, "BLUR") { Passes = Whole(5) },
        new("Vururodidi/Effect/BlendForBloom", "Bloom", Transparent, "BLEND") { Passes = [.. Whole(10), s_added] },
        new("Vururodidi/Effect/LensFlareCreate", "Copy", Transparent) { Passes = Whole(1) },
        new("Vururodidi/Terrain-Splats-Bump-Texture", "SplatBumps", Transparent) { Passes = Whole(1) },
        new("Vururodidi/PostEffect", "Ramp", Transparent) { Passes = Whole(1) },
        new("Effect/Flare", "Flare", Transparent) { Passes = Whole(1) },
        new("Vururodidi/Effect/SunShaftsComposite", "SunShafts", Transparent) { Passes = Whole(5) },
        new("Vururodidi/Effect/Distortion", "Bending", Transparent, "SHOCK_WAVE") { Passes = Whole(1) },
        new("Vururodidi/Effect/RadialBlur", "Bending", Transparent, "RADIAL_BLUR") { Passes = Whole(1) },
        new("Vururodidi/Effect/MotionBlur", "Bending", Transparent, "TRAIL") { Passes = Whole(1) },
        new("Vururodidi/Effect/Refractor", "Bending", Transparent, "REFRACTOR") { Passes = Whole(1) },
        new("Vururodidi/Effect/TwirtEffectShader", "Bending", Transparent, "WHIRL") { Passes = Whole(1) },
        new("Vururodidi/Effect/Vignetting", "Vignetting", Transparent) { Passes = Whole(1) },
        new("Vururodidi/Effect/GlobalFog", "GlobalFog", Transparent) { Passes = Whole(3) },
        new("Vururodidi/Effect/Tonemapper", "Tonemapper", Transparent) { Passes = [.. Whole(2), s_adapted, .. Whole(8)] },
        new("Vururodidi/Effect/Dof/DepthOfFieldHdr", "DepthOfField", Transparent)
        {
            Passes = [s_opacity, .. Whole(12), s_opacity, .. Whole(10)],
        },
        new("Vururodidi/Effect/Bloom", "SmallBloom", Transparent) { Passes = Whole(6) },
        new("Hidden/MobileBloom", "SmallBloom", Transparent) { Passes = Whole(6) },
        new("Hidden/PEMobileBloom", "SmallBloom", Transparent) { Passes = Whole(6) },
        new("Vururodidi/Effect/SSAO", "Occlusion", Transparent) { Passes = Whole(5) },
        new("Effect/Copy", "Copy", Transparent) { Passes = [s_whole] },
        new("Effect/Video", "Video", Transparent) { Passes = [s_whole] },
        new("Interface/Widget", "Widget", Transparent) { Passes = [s_flat] },
        new("Window/Atlas", "Widget", Transparent) { Passes = [s_flat] },
        new("Window/Shaped", "Widget", Transparent, "SHAPED") { Passes = [s_flat] },
        new("Unlit/Transparent Grey", "Widget", Transparent, "SHAPED", "ALL_GREY") { Passes = [s_flat] },
    }.ToDictionary(recipe => recipe.Name);

    private static readonly Dictionary<string, Shader> s_made = [];

    public static IEnumerable<string> Names => s_recipes.Keys;

    /// <summary>Those that any plain mesh can wear.</summary>
    internal static IEnumerable<string> SurfaceNames =>
        s_recipes.Values.Where(recipe => recipe.File is "Unit" or "Terrain" or "Water" or "Character").Select(recipe => recipe.Name);

    /// <summary>So many passes that each redraw the whole picture.</summary>
    private static DrawState[] Whole(int passes) => [.. Enumerable.Repeat(s_whole, passes)];

    internal static Shader? Find(string name)
    {
        if (s_made.TryGetValue(name, out var shader))
            return shader;
        return s_recipes.TryGetValue(name, out var recipe) ? s_made[name] = new(recipe) : null;
    }
}
