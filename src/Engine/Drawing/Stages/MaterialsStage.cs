/*
 * Lays out one captioned sphere for each surface shader of the catalog, except names that end in
 * Overlay or Grid. Make gives every material the same set of values and then varies some by words
 * in the shader's name, and InWords turns that name into the caption.
 */
using System.Linq;
using System.Numerics;
using System.Text.RegularExpressions;
using Orrin.Engine.Stages;

namespace Orrin.Engine.Drawing.Stages;

/// <summary>Spheres with most of the shaders for surfaces.</summary>
public sealed class MaterialsStage : Stage
{
    private const int Columns = 7;

    public override void Build()
    {
        Sample.Afternoon();
        Sample.Camera(new(0, 15, -15), new(0, 0, 3.9f)).FieldOfView = 30;
        Sample.Floor(new(0.3f, 0.36f, 0.2f), new(0.5f, 0.52f, 0.3f));
        var picture = Sample.Ground(new(0.45f, 0.25f, 0.2f), new(0.95f, 0.8f, 0.6f), 4);
        foreach (var (i, name) in ShaderCatalog.SurfaceNames
            .Where(static name => !name.EndsWith("Overlay") && !name.EndsWith("Grid")).Index())
        {
            // Seven columns are centred on x = 0 and rows come nearer to the camera. Item 8 is in
            // column 1 of row 1, at x = −5.4 and z = 4.4.
            var position = new Vector3((i % Columns - (Columns - 1) / 2f) * 2.7f, 0.8f, 9.6f - i / Columns * 5.2f);
            Sample.Show(MeshShapes.Sphere, Make(name, picture), position, new(1.6f));
            Caption.Add(InWords(name), position - new Vector3(0, 0.8f, 0.7f));
        }
    }

    /// <summary>
    /// The spaces must be put in first, since the replacements look for words with spaces:
    /// "Transparent/Cutout" becomes "Transparent Cutout", then "Cutout". A name without a slash is
    /// kept from its start.
    /// </summary>
    private static string InWords(string shader) => Regex.Replace(shader[(shader.IndexOf('/') + 1)..], "[/_]|(?<=[a-z])(?=[A-Z])", " ")
        .Replace("Character Combine", "Merged").Replace("Character With ", "").Replace("Transparent Cutout", "Cutout");

    private static Material Make(string shader, Texture picture)
    {
        var material = new Material(shader) { MainTexture = picture };
        if (shader.Contains("Transparent/") && !shader.Contains("Cutout"))
            material.Color = new(1, 1, 1, 0.5f);
        // The noise becomes the alpha, which gives the cutout an uneven pattern to cut along.
        if (shader.Contains("Cutout"))
            material.MainTexture = Sample.Picture(static (_, noise) => new(0.4f, 0.6f, 0.3f, noise));
        material.Set("_Alpha", shader.Contains("Fade") ? 0.5f : 1);
        material.Set("_Amount", 0.45f);
        material.Set("_Lerp", 1f);
        material.Set("_NoiseTex", Sample.Ground(Color.Black, Color.White));
        material.Set("_Splat0", Sample.Ground(new(0.2f, 0.3f, 0.1f), new(0.5f, 0.6f, 0.3f)));
        material.Set("_Metallic", shader.EndsWith("Metallic", StringComparison.Ordinal) ? 1 : 0);
        return material;
    }
}
