/*
 * Packs each SVG file below content/Particles as one PNG texture and two materials, which share
 * the texture and differ only in name and shader. Import draws the file through SvgPicture and
 * gives its empty pixels the average colour of the others. It then adds the PNG and the materials
 * that refer to it by name.
 */
using System.Linq;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using SkiaSharp;

namespace Orrin.Packer.Importers;

/// <summary>
/// Textures of particles. Each SVG file becomes two materials: "Materials/Particles/Petal.mat" with alpha blending, and "PetalGlow.mat"
/// with additive blending. White parts take the colour of the particle.
/// </summary>
internal sealed class ParticleImporter : Importer
{
    private const string Folder = "content/Particles/";
    private const string Suffix = ".svg";
    private const string Target = "Materials/Particles/";
    private const int TextureWidth = 128;

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find(Folder, Suffix);

    public override void Import(PackJob job)
    {
        using var drawing = SvgPicture.Draw(job, job.Name, static _ => TextureWidth);
        var around = SvgPicture.ColorAround(drawing);
        // Premultiplied pixels can't keep a colour at alpha 0, so the filled copy must be
        // unpremultiplied.
        using var picture = new SKBitmap(drawing.Info.WithAlphaType(SKAlphaType.Unpremul));
        picture.Pixels = [.. drawing.Pixels.Select(pixel => pixel.Alpha == 0 ? around : pixel)];

        // "content/Particles/Petal.svg" gives "Materials/Particles/Petal".
        string name = Target + job.Name[Folder.Length..^Suffix.Length];
        job.Add(name + ".png", picture.Encode(SKEncodedImageFormat.Png, 100).ToArray());
        foreach (var (material, shader) in (ReadOnlySpan<(string, string)>)[(name, "Effect/Particle"),
            (name + "Glow", "Effect/Particle Add")])
        {
            job.AddObject(material + ".mat", new StoredMaterial
            {
                Shader = shader,
                Textures = { ["_MainTex"] = job.Refer(name + ".png", new Texture(1, 1)) },
            });
        }
    }
}
