/*
 * Shows four swaying canes that share one mesh. Build makes the mesh and its picture once, then
 * Add gives each cane its own node, chain of bones and tweens, so that they differ only in place
 * and materials. MakeBody computes bind poses and weights for bones that stand Height / Bones
 * apart; Add must keep that spacing, or the skin is distorted.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Stages;
using Orrin.Engine.Tweens;

namespace Orrin.Engine.Drawing.Stages;

/// <summary>Bamboo canes that bones bend in the wind: in the sun, half hidden behind a wall, fading, and frozen in one pose.</summary>
public sealed class SkinnedMeshStage : Stage
{
    private const int Bones = 12;
    private const float Height = 3.2f;

    public override void Build()
    {
        Sample.Afternoon();
        Sample.Camera(new(0, 2.2f, -9), new(0, 1.4f, 0)).FieldOfView = 36;
        Sample.Floor(new(0.34f, 0.36f, 0.25f), new(0.52f, 0.54f, 0.38f));
        Sample.Show(MeshShapes.Cube, new Material("Vururodidi/Diffuse") { Color = new(0.95f, 0.9f, 0.8f) },
            new(-1.1f, 0.7f, -0.6f), new(1.6f, 1.4f, 0.3f));

        var mesh = MakeBody();
        var picture = Sample.Picture(
            static (position, noise) => Color.Lerp(new(0.3f, 0.5f + noise * 0.2f, 0.22f), new(0.85f, 0.82f, 0.55f), Knot(position.Y)));
        var plain = new Material("Custom/CharacterWithRimLight") { MainTexture = picture };
        Add(mesh, new(-3.3f, 0, 0), plain);
        Add(mesh, new(-1.1f, 0, 0), new Material("Custom/CharacterOverlay"), plain);
        var fading = new Material("Custom/CharacterCombineFade") { MainTexture = picture };
        fading.Set("_Alpha", 0.45f);
        Add(mesh, new(1.1f, 0, 0), fading);
        var last = Add(mesh, new(3.3f, 0, 0), plain);
        Sample.Show(last.FreezePose(),
            new Material("Vururodidi/Transparent/Diffuse") { Color = new(0.4f, 0.6f, 1, 0.4f) }, new(3.7f, 0, 0));
        foreach (var (i, words) in new[] { "in the sun", "behind a wall", "fading", "and a frozen pose" }.Index())
            Caption.Add(words, new(i * 2.1f - 3.1f, 0, -1), width: 160);
    }

    private static SkinnedMeshRenderer Add(Mesh mesh, Vector3 position, params Material[] materials)
    {
        var renderer = new Node("body") { LocalPosition = position }.AddComponent<SkinnedMeshRenderer>();
        var bones = new Node[Bones];
        for (int i = 0; i < Bones; i++)
        {
            // The chain grows from the foot up, since each bone has the one below as its parent.
            // Local turns therefore add up: bone 0 has none, so the foot starts upright, while
            // bone 11 starts at -0.5 * (1 + ... + 11) = -33 in all.
            bones[i] = new($"bone{i}", i == 0 ? renderer.Node : bones[i - 1]) { LocalPosition = new(0, i == 0 ? 0 : Height / Bones, 0),
                LocalEulerAngles = new(0, 0, -0.5f * i) };
            bones[i].TweenTurn(new(0, 0, 0.7f * i), 2).WithEase(Ease.SineInOut).WithDelay(0.03 * i).Loop(backAndForth: true);
        }

        (renderer.Mesh, renderer.Bones, renderer.Materials) = (mesh, bones, materials);
        return renderer;
    }

    private static Mesh MakeBody()
    {
        // Knots are 140 / 7 = 20 rows apart, but each bulge is only two or three rows wide, so far
        // fewer rows would lose it. Column 12 repeats the place of column 0 with u = 1, which
        // keeps the picture from running backwards at the seam.
        const int columns = 12, rows = 140;
        var positions = new List<Vector3>();
        var uv = new List<Vector2>();
        var triangles = new List<int>();
        for (int row = 0; row <= rows; row++)
            for (int column = 0; column <= columns; column++)
            {
                float fraction = (float)row / rows;
                var (sin, cos) = MathF.SinCos(column * MathF.Tau / columns);
                float radius = 0.11f * (1 - 0.6f * fraction) * (1 + 0.2f * Knot(fraction));
                positions.Add(new(cos * radius, fraction * Height, sin * radius));
                uv.Add(new((float)column / columns, fraction));
                if (row == rows || column == columns)
                    continue;
                int first = row * (columns + 1) + column, above = first + columns + 1;
                triangles.AddRange([first, above, above + 1, first, above + 1, first + 1]);
            }

        var mesh = new Mesh("body") { Positions = [.. positions], Uv = [.. uv], Triangles = [.. triangles] };
        mesh.RecalculateNormals();
        // Each matrix undoes the bone's place in the straight cane: bone 3 stands at 0.8, so it
        // moves down by 0.8.
        mesh.BindPoses = [.. Enumerable.Range(0, Bones).Select(bone => Matrix4x4.CreateTranslation(0, -bone * Height / Bones, 0))];
        mesh.BoneWeights = [.. mesh.Positions.Select(position => WeightsAt(position.Y / Height * Bones))];
        return mesh;
    }

    /// <summary>1 at the knots of a cane, 0 between them.</summary>
    private static float Knot(float height) => MathF.Pow(MathF.Cos(height * 7 * MathF.PI), 40);

    /// <summary>
    /// Takes a height counted in bones, 0 to 12, and blends the two bones whose middles enclose it:
    /// 3.2 gives bones 2 and 3 the weights 0.3 and 0.7. Below 0.5 the clamp leaves all weight on
    /// bone 0; from 11.5 both entries name bone 11, so the sum stays 1.
    /// </summary>
    private static BoneWeight WeightsAt(float bone)
    {
        int lower = Math.Clamp((int)(bone - 0.5f), 0, Bones - 1), upper = Math.Min(lower + 1, Bones - 1);
        float fraction = Math.Clamp(bone - 0.5f - lower, 0, 1);
        return new(lower, upper, 0, 0, 1 - fraction, fraction, 0, 0);
    }
}
