/*
 * Builds a landscape from one function, Height, which the ground mesh, the layer weights, the
 * water's depth, the grass and the stones all ask, so a change there moves them together. Build
 * shows the ground and water, then four grass meshes that share a material, then the stones. The
 * random numbers have fixed seeds, so the layout is repeatable, but an added or reordered draw of
 * a number shifts everything after it.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Stages;

namespace Orrin.Engine.Drawing.Stages;

/// <summary>Ground of four layers, grass and a pond: what the land of a scene is made of.</summary>
public sealed class MeadowStage : Stage
{
    private const int CellsPerSide = 64;
    private const float Width = 96;
    private const float WaterLevel = -0.6f;

    public override void Build()
    {
        Sample.Afternoon();
        Sample.Camera(new(-14, 5.5f, -30), new(4, -1, 0));
        // The ground stays at the origin because Height is asked with world positions for grass
        // and stones, and with the mesh's own positions here.
        Sample.Show(MakeGround(), GroundMaterial(), Vector3.Zero).CastsShadows = false;
        Sample.Show(MakeWater(), WaterMaterial(), new(0, WaterLevel, 0)).CastsShadows = false;
        var grass = new Material("Grass/WavingBillboard") { MainTexture = Blades() };
        foreach (int patch in Enumerable.Range(0, 4))
            Sample.Show(MakeGrass(patch), grass, Vector3.Zero).CastsShadows = false;
        PlaceStones();
    }

    private static float Height(float x, float z)
    {
        // A smooth hollow around (6, 2), up to 3.4 deep. At its centre the land is at most 2.4 −
        // 0.9 − 3.4 = −1.9, which is below the water whatever the noise gives.
        float pond = MathF.Exp(-((x - 6) * (x - 6) * 0.7f + (z - 2) * (z - 2)) / 130);
        // Hills start 30 units from the middle, measured with x shortened, and rise by 0.28 for
        // each further unit, so the inner land stays low.
        float hills = MathF.Max(0, new Vector2(x * 0.8f, z).Length() - 30) * 0.28f;
        return Sample.Noise(new Vector2(x, z) / 90 + new Vector2(0.5f), 5) * 2.4f - 0.9f - pond * 3.4f + hills;
    }

    private static Mesh MakeGround()
    {
        var ground = MakeGrid(CellsPerSide, Width, Height);
        ground.Name = "ground";
        ground.RecalculateNormals();
        // In MakeGrid u grows with x, so the tangents point along x. They aren't tilted with the
        // slope.
        ground.Tangents = [.. ground.Normals!.Select(_ => new Vector4(1, 0, 0, -1))];
        return ground;
    }

    private static Mesh MakeWater()
    {
        // One flat cell is enough. Its width of 60 must match the 60 in WaterMaterial, or the
        // depths would lie over the wrong land.
        var water = MakeGrid(1, 60, (_, _) => 0);
        water.Name = "water";
        water.Normals = [.. water.Positions.Select(_ => Vector3.UnitY)];
        return water;
    }

    private static Mesh MakeGrid(int cells, float width, Func<float, float, float> height)
    {
        var positions = new List<Vector3>();
        var uv = new List<Vector2>();
        var triangles = new List<int>();
        for (int row = 0; row <= cells; row++)
            for (int column = 0; column <= cells; column++)
            {
                var position = new Vector2(column, row) / cells;
                float x = (position.X - 0.5f) * width, z = (position.Y - 0.5f) * width;
                positions.Add(new(x, height(x, z), z));
                uv.Add(position);
                // The last row and column only add vertices, since a cell is made from its first
                // corner. One cell gives four vertices and two triangles.
                if (row == cells || column == cells)
                    continue;
                // Vertices are stored row by row, cells + 1 in each, so with 64 cells the vertex
                // above number 0 is number 65.
                int first = row * (cells + 1) + column, above = first + cells + 1;
                triangles.AddRange([first, above, above + 1, first, above + 1, first + 1]);
            }

        return new() { Positions = [.. positions], Uv = [.. uv], Triangles = [.. triangles] };
    }

    private static Material GroundMaterial()
    {
        var material = new Material("Vururodidi/Bumped/TerrainSplat4_Normal_Specular");
        // The order must match the channels that Weights returns: grass in red, earth in green,
        // rock in blue, sand in alpha.
        Texture[] layers =
        [
            Sample.Ground(new(0.27f, 0.32f, 0.16f), new(0.52f, 0.54f, 0.3f)),
            Sample.Ground(new(0.36f, 0.29f, 0.2f), new(0.62f, 0.52f, 0.38f)),
            Sample.Ground(new(0.34f, 0.34f, 0.33f), new(0.62f, 0.6f, 0.56f), 5),
            Sample.Ground(new(0.6f, 0.54f, 0.4f), new(0.8f, 0.74f, 0.58f), 16),
        ];
        for (int i = 0; i < layers.Length; i++)
        {
            material.Set($"_Splat{i}", layers[i]);
            material.Set($"_Normal{i}", Sample.NormalMap(8, i == 2 ? 14 : 6));
            material.SetTextureScale($"_Splat{i}", new(24));
        }

        // The picture covers the same Width as the ground's uv from 0 to 1. It mustn't repeat,
        // since its opposite edges show different land and would mix at the border.
        var weights = Sample.Picture((position, noise) => Weights((position - new Vector2(0.5f)) * Width, noise), 12);
        (weights.Repeats, weights.Layers) = (false, 1);
        material.Set("_Control", weights);
        material.Set("_Glossiness", 0.25f);
        return material;
    }

    /// <summary>Sand at the water, rock on slopes, earth in patches, grass elsewhere.</summary>
    private static Color Weights(Vector2 position, float noise)
    {
        float height = Height(position.X, position.Y);
        // The height differences one unit along x and along z are added up. Rock begins above 0.42
        // and has its full share from 0.62.
        float slope = MathF.Abs(Height(position.X + 1, position.Y) - height) + MathF.Abs(Height(position.X, position.Y + 1) - height);
        // At a height of −0.1, half a unit above the water, the share of sand equals the noise,
        // which makes the shoreline ragged.
        float sand = Math.Clamp((WaterLevel + 0.5f - height) * 3 + noise, 0, 1);
        float rock = Math.Clamp((slope - 0.42f) * 5, 0, 1) * (1 - sand);
        float earth = Math.Clamp((noise - 0.6f) * 6, 0, 1) * (1 - sand) * (1 - rock);
        // Grass gets what the others leave, so the four add up to 1. On flat, dry land a noise of
        // 0.7 gives 0.6 earth and 0.4 grass.
        return new(1 - sand - rock - earth, earth, rock, sand);
    }

    private static Material WaterMaterial()
    {
        var depth = Sample.Picture((position, _) =>
        {
            // 0 at the waterline and 1 at 1.6 units below it.
            float deep = (WaterLevel - Height((position.X - 0.5f) * 60, (position.Y - 0.5f) * 60)) / 1.6f;
            return new(deep, deep, deep);
        });
        depth.Repeats = false;
        var material = new Material("Vururodidi/Water");
        material.Set("_DeepTex", depth);
        material.Set("_BumpMap", Sample.NormalMap(6, 9));
        return material;
    }

    private static Texture Blades()
    {
        var texture = Sample.Picture((position, _) =>
        {
            for (int blade = 0; blade < 9; blade++)
            {
                // The remainders scatter the blades without random numbers, so each pixel sees the
                // same nine. Blade 1 has its root at 0.215, a lean of −0.035 and its top at 0.84;
                // no top is above 0.96.
                float root = 0.12f + blade * 0.095f, lean = (blade * 37 % 11 - 5) * 0.035f, top = 0.6f + blade * 53 % 7 * 0.06f;
                // The bend grows with the square of the height, and the blade narrows to nothing
                // at its top.
                float middle = root + lean * position.Y * position.Y, half = 0.035f * (1 - position.Y / top);
                if (position.Y < top && MathF.Abs(position.X - middle) < half)
                    return Color.Lerp(new(0.33f, 0.38f, 0.17f), new(0.74f, 0.74f, 0.42f), position.Y);
            }

            // Clear pixels still have a green, because filtering and mipmaps mix them into the
            // blades' edges.
            return new(0.45f, 0.55f, 0.2f, 0);
        });
        texture.Repeats = false;
        return texture;
    }

    private static Mesh MakeGrass(int patch)
    {
        var random = new Random(patch);
        var positions = new List<Vector3>();
        var tangents = new List<Vector4>();
        var uv = new List<Vector2>();
        var colors = new List<Color>();
        var triangles = new List<int>();
        for (int plant = 0; plant < 5000; plant++)
        {
            float x = (random.NextSingle() - 0.5f) * 60, z = (random.NextSingle() - 0.5f) * 60;
            var position = new Vector3(x, Height(x, z), z);
            // Keeps plants off the shore, off sand and rock, and out of bare patches. With the
            // noise fixed at 0.5 the earth weighs 0, so earth patches don't stop the grass.
            if (position.Y < WaterLevel + 0.35f || Weights(new(x, z), 0.5f).R < 0.7f
                || Sample.Noise(new Vector2(x, z) / 60 + new Vector2(0.5f), 7) < 0.38f)
                continue;
            float half = 0.25f + random.NextSingle() * 0.2f, height = 0.35f + random.NextSingle() * 0.45f,
                differs = random.NextSingle() * 255;
            int first = positions.Count;
            // All four corners lie at the plant's root, and the tangents carry their offsets: x
            // sideways, y upwards, z 1 for the top corners, and w a number that differs by plant.
            // The positions alone span no area, so the shader has to spread them.
            positions.AddRange([position, position, position, position]);
            tangents.AddRange([new(-half, 0, 0, 0), new(-half, height, 1, differs), new(half, height, 1, differs), new(half, 0, 0, 0)]);
            uv.AddRange([new(0, 0), new(0, 1), new(1, 1), new(1, 0)]);
            var tint = Color.Lerp(new(0.85f, 0.95f, 0.6f), new(1, 1, 0.8f), random.NextSingle());
            colors.AddRange([tint * new Color(0.6f, 0.6f, 0.6f), tint, tint, tint * new Color(0.6f, 0.6f, 0.6f)]);
            triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }

        return new("grass")
        {
            Positions = [.. positions],
            Tangents = [.. tangents],
            Uv = [.. uv],
            Colors = [.. colors],
            Triangles = [.. triangles],
        };
    }

    private static void PlaceStones()
    {
        var random = new Random(3);
        var stone =
            new Material("Vururodidi/Diffuse") { MainTexture = Sample.Ground(new(0.38f, 0.38f, 0.36f), new(0.68f, 0.66f, 0.6f), 4) };
        for (int i = 0; i < 26; i++)
        {
            float x = (random.NextSingle() - 0.5f) * 50, z = (random.NextSingle() - 0.5f) * 50, size = 0.5f + random.NextSingle() * 1.6f;
            // The sphere's centre is at the land's height, so its lower part is sunk in. Nothing
            // keeps stones out of the pond.
            var renderer = Sample.Show(MeshShapes.Sphere, stone, new(x, Height(x, z), z), new(size * 1.3f, size * 0.8f, size));
            renderer.Node.EulerAngles = new(random.NextSingle() * 30, random.NextSingle() * 360, 0);
        }
    }
}
