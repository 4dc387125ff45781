using System.Numerics;
using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Scene.Grass;

/// <summary>
/// Grows the plants of one patch into a mesh. All four vertices of a plant stand on its ground point; the tangent tells the corner, how
/// much it sways and a number of its own. The same data always gives the same grass.
/// </summary>
internal sealed class GrassMesh
{
    private const int MostPlants = 12500;

    /// <summary>Spreads the plants that a density leaves evenly over the samples.</summary>
    private static readonly byte[] s_dither =
    [
        1, 49, 13, 61, 4, 52, 16, 64, 33, 17, 45, 29, 36, 20, 48, 32, 9, 57, 5, 53, 12, 60, 8, 56, 41, 25, 37, 21, 44, 28, 40, 24,
        3, 51, 15, 63, 2, 50, 14, 62, 35, 19, 47, 31, 34, 18, 46, 30, 11, 59, 7, 55, 10, 58, 6, 54, 43, 27, 39, 23, 42, 26, 38, 22,
    ];

    private readonly DetailDataBase _grass;
    private readonly DetailPatch _patch;
    private readonly TerrainData _heights;
    private readonly Vector2 _size;
    private readonly (int X, int Y) _place;
    private readonly Rand _random = new(0);
    private readonly Vector3[] _positions;
    private readonly Vector4[] _tangents;
    private readonly Vector2[] _uv;
    private readonly Vector2[] _ground;
    private readonly Color[] _colors;
    private int _grown;

    private GrassMesh(DetailDataBase grass, int x, int y, Vector2 size, TerrainData heights, int plants)
    {
        (_grass, _patch, _place, _size, _heights) = (grass, grass.GetPatch(x, y), (x, y), size, heights);
        int vertices = plants * KDetailPrototype.Corners.Length;
        (_positions, _tangents, _uv, _ground, _colors) =
            (new Vector3[vertices], new Vector4[vertices], new Vector2[vertices], new Vector2[vertices], new Color[vertices]);
    }

    /// <summary>The plants of one kind of drawing, from the ground's lowest corner; null when there are none.</summary>
    /// <param name="size">Of the whole ground.</param>
    public static Mesh? Build(DetailDataBase grass, int x, int y, DetailRenderMode mode, Vector2 size, TerrainData heights, float density)
    {
        var samples = Sow(grass, grass.GetPatch(x, y), mode, density);
        if (samples.Count == 0)
            return null;
        var patch = new GrassMesh(grass, x, y, size, heights, samples.Sum(static sample => sample.Plants));
        foreach (var sample in samples)
            patch.Grow(sample);
        return patch.MakeMesh();
    }

    /// <summary>Where how many plants will stand, so that the arrays need no room to spare.</summary>
    private static List<Sample> Sow(DetailDataBase grass, DetailPatch patch, DetailRenderMode mode, float density)
    {
        List<Sample> samples = [];
        int side = grass.GetResolutionPerPatch(), room = MostPlants;
        for (int slot = 0; slot < patch.layerIndices.Count; slot++)
        {
            if (patch.layerIndices[slot] is not (>= 0 and var number) || number >= grass.m_DetailPrototypes.Count)
                continue;
            var kind = grass.m_DetailPrototypes[number];
            if (kind.renderMode != mode || kind.usePrototypeMesh != 0)
                continue;
            for (int sample = 0; sample < side * side; sample++)
            {
                var (x, z) = (sample % side, sample / side);
                int count = DetailPatch.GetLayerNumbertOfObjects(patch.numberOfObjects[sample], slot);
                int plants = count <= 0 ? 0 : Math.Min(room, (int)(count * density + (s_dither[x % 8 * 8 + z % 8] - 0.5f) / 64));
                if (plants <= 0)
                    continue;
                samples.Add(new(kind, slot, x, z, plants));
                room -= plants;
            }
        }
        return samples;
    }

    private Mesh MakeMesh()
    {
        var triangles = new int[_positions.Length / 4 * 6];
        for (int i = 0, corner = 0; i < triangles.Length; i += 6, corner += 4)
        {
            (triangles[i], triangles[i + 1], triangles[i + 2]) = (corner, corner + 1, corner + 2);
            (triangles[i + 3], triangles[i + 4], triangles[i + 5]) = (corner + 2, corner + 3, corner);
        }
        var mesh = new Mesh("grass")
        {
            Positions = _positions,
            Tangents = _tangents,
            Uv = _uv,
            Uv2 = _ground,
            Colors = _colors,
            Triangles = triangles,
            KeepsArrays = false,
        };
        // The shader lets plants grow out of their points.
        const float Highest = 3;
        mesh.Bounds = mesh.Bounds with { Extents = mesh.Bounds.Extents + new Vector3(Highest / 2) };
        return mesh;
    }

    private void Grow(in Sample sample)
    {
        int side = _grass.GetResolutionPerPatch(), patches = _grass.GetPatchCount();
        _random.SetSeed((uint)((_place.X * patches + _place.Y) * 1013 + sample.Z * side + sample.X));
        for (int plant = 0; plant < sample.Plants; plant++)
        {
            var inPatch = new Vector2(sample.X + _random.GetFloat(), sample.Z + _random.GetFloat());
            var part = (inPatch + new Vector2(_place.X, _place.Y) * side) / (side * patches);
            // Kinds of one sample must not stand in each other.
            var place = part * _size + new Vector2(0.01f * sample.Slot);
            GrowPlant(sample.Kind, new(place.X, HeightAt(inPatch, place), place.Y), part);
        }
    }

    private void GrowPlant(KDetailPrototype kind, Vector3 place, Vector2 part)
    {
        float health = PerlinNoise.NoiseNormalized(kind.noiseSpread * place.X, kind.noiseSpread * place.Z);
        float half = float.Lerp(kind.minWidth, kind.maxWidth, health) / 2, height = float.Lerp(kind.minHeight, kind.maxHeight, health);
        var color = Color.Lerp(kind.dryColor, kind.healthyColor, health);
        var foot = color * new Color(0.5f, 0.5f, 0.5f, 0);
        float own = _random.GetFloat() * 255;
        for (int corner = 0; corner < KDetailPrototype.Corners.Length; corner++, _grown++)
        {
            bool isTop = KDetailPrototype.Corners[corner].Y > 0;
            float side = MathF.Sign(KDetailPrototype.Corners[corner].X) * half;
            _positions[_grown] = place;
            _tangents[_grown] = isTop ? new(side, height, 1, own) : new(side, 0, 0, 0);
            _uv[_grown] = kind.GetUv(corner);
            _ground[_grown] = new(part.X, 1 - part.Y);
            _colors[_grown] = isTop ? color : foot;
        }
    }

    private float HeightAt(Vector2 inPatch, Vector2 place)
    {
        bool isOwn = _patch.heights is not null;
        var at = isOwn ? inPatch : place;
        var (x, z) = ((int)at.X, (int)at.Y);
        float Height(int x, int z) => isOwn ? _patch.GetHeight(x, z) : _heights.GetHeight(x, z);
        return float.Lerp(float.Lerp(Height(x, z), Height(x + 1, z), at.X - x),
            float.Lerp(Height(x, z + 1), Height(x + 1, z + 1), at.X - x), at.Y - z);
    }

    /// <summary>Some plants of a kind that stand close together.</summary>
    /// <param name="Slot">The kind's place among those of the patch.</param>
    private readonly record struct Sample(KDetailPrototype Kind, int Slot, int X, int Z, int Plants);
}
