using System.Linq;

namespace Orrin.Engine.Drawing;

/// <summary>What a shader's name stands for: a file of the folder Shaders with switches that never change, and how each pass meets the picture.</summary>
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
    private const int Transparent = 3000;

    private static readonly DrawState s_blended = new(Blending.Alpha, KeepsDepth: true);
    private static readonly DrawState s_flat = new(Blending.Alpha, Culling.None, DepthTest.Always, KeepsDepth: true);
    private static readonly DrawState s_twoSided = new(Culling: Culling.None);

    private static readonly Dictionary<string, ShaderRecipe> s_recipes = new[]
    {
        new ShaderRecipe("Vururodidi/Diffuse", "Unit", Solid),
        new("Vururodidi/Specular Light", "Unit", Solid, "SPECULAR"),
        new("Vururodidi/Transparent/Diffuse", "Unit", Transparent, "TRANSPARENT") { Passes = [s_blended] },
        new("Vururodidi/Transparent/Cutout/Diffuse", "Unit", CutOut, "CUT_OUT") { Passes = [s_twoSided] },
        new("Interface/Widget", "Widget", Transparent) { Passes = [s_flat] },
        new("Window/Atlas", "Widget", Transparent) { Passes = [s_flat] },
    }.ToDictionary(recipe => recipe.Name);

    private static readonly Dictionary<string, Shader> s_made = [];

    public static IEnumerable<string> Names => s_recipes.Keys;

    internal static Shader? Find(string name)
    {
        if (s_made.TryGetValue(name, out var shader))
            return shader;
        return s_recipes.TryGetValue(name, out var recipe) ? s_made[name] = new(recipe) : null;
    }
}
