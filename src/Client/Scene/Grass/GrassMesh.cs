using System.Numerics;
using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Scene.Grass;

/// <summary>
/// Builds a mesh from the plants of one patch. All four vertices of a plant lie on its ground point; the tangent holds the corner's offset
/// and how it sways. The same data always gives the same grass.
/// </summary>
internal sealed class GrassMesh
{
    private const int MaxPlants = 12500;

    /// <summary>Thresholds that spread the remaining plants evenly at a lower density.</summary>
    private static readonly byte[] s_dither =
    [
        1, 49, 13, 61, 4, 52, 16, 64, 33, 17, 45, 29, 36, 20, 48, 32, 9, 57, 5, 53, 12, 60, 8, 56, 41, 25, 37, 21, 44, 28, 40, 24,
        3, 51, 15, 63, 2, 50, 14, 62, 35, 19, 47, 31, 34, 18, 46, 30, 11, 59, 7, 55, 10, 58, 6, 54, 43, 27, 39, 23, 42, 26, 38, 22,
    ];

    private readonly DetailDataBase _grass;
    private readonly DetailPatch _patch;
    private readonly TerrainData _heights;
    private readonly Vector2 _size;
    private readonly (int X, int Y) _patchIndex;
    private readonly Rand _random = new(0);
    private readonly Vector3[] _positions;
    private readonly Vector4[] _tangents;
    private readonly Vector2[] _uv;
    private readonly Vector2[] _groundUv;
    private readonly Color[] _colors;
    private int _vertexCount;

    private GrassMesh(DetailDataBase grass, int x, int y, Vector2 size, TerrainData heights, int plants)
    {
        (_grass, _patch, _patchIndex, _size, _heights) = (grass, grass.GetPatch(x, y), (x, y), size, heights);
        int vertices = plants * KDetailPrototype.Corners.Length;
        (_positions, _tangents, _uv, _groundUv, _colors) =
            (new Vector3[vertices], new Vector4[vertices], new Vector2[vertices], new Vector2[vertices], new Color[vertices]);
    }

    /// <summary>
    /// Builds the plants of one render mode. Their x and z are relative to the ground's corner with the lowest ones. Null without plants.
    /// </summary>
    /// <param name="size">The size of the whole ground.</param>
    public static Mesh? Build(DetailDataBase grass, int x, int y, DetailRenderMode mode, Vector2 size, TerrainData heights, float density)
    {
        var samples = CountPlants(grass, grass.GetPatch(x, y), mode, density);
        if (samples.Count == 0)
            return null;
        var patch = new GrassMesh(grass, x, y, size, heights, samples.Sum(static sample => sample.Plants));
        foreach (var sample in samples)
            patch.AddPlants(sample);
        return patch.MakeMesh();
    }

    /// <summary>Counts the plants of each sample, so that the arrays get their exact size.</summary>
    private static List<Sample> CountPlants(DetailDataBase grass, DetailPatch patch, DetailRenderMode mode, float density)
    {
        List<Sample> samples = [];
        int side = grass.GetResolutionPerPatch(), remaining = MaxPlants;
        for (int slot = 0; slot < patch.layerIndices.Count; slot++)
        {
            if (patch.layerIndices[slot] is not (>= 0 and var index) || index >= grass.m_DetailPrototypes.Count)
                continue;
            var kind = grass.m_DetailPrototypes[index];
            if (kind.renderMode != mode || kind.usePrototypeMesh != 0)
                continue;
            for (int sample = 0; sample < side * side; sample++)
            {
                var (x, z) = (sample % side, sample / side);
                int count = DetailPatch.GetLayerNumbertOfObjects(patch.numberOfObjects[sample], slot);
                int plants = count <= 0 ? 0 : Math.Min(remaining, (int)(count * density + (s_dither[x % 8 * 8 + z % 8] - 0.5f) / 64));
                if (plants <= 0)
                    continue;
                samples.Add(new(kind, slot, x, z, plants));
                remaining -= plants;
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
            Uv2 = _groundUv,
            Colors = _colors,
            Triangles = triangles,
            KeepsArrays = false,
        };
        // The shader raises the plants from their ground points. Plants higher than this may vanish too early at the screen's edge.
        const float Margin = 1.5f;
        mesh.Bounds = mesh.Bounds.Grow(Margin);
        return mesh;
    }

    private void AddPlants(in Sample sample)
    {
        int side = _grass.GetResolutionPerPatch(), patches = _grass.GetPatchCount();
        _random.SetSeed((uint)((_patchIndex.X * patches + _patchIndex.Y) * 1013 + sample.Z * side + sample.X));
        for (int plant = 0; plant < sample.Plants; plant++)
        {
            var patchPosition = new Vector2(sample.X + _random.GetFloat(), sample.Z + _random.GetFloat());
            var groundShare = (patchPosition + new Vector2(_patchIndex.X, _patchIndex.Y) * side) / (side * patches);
            // Plants of different kinds must not overlap exactly.
            var position = groundShare * _size + new Vector2(0.01f * sample.Slot);
            AddPlant(sample.Kind, new(position.X, HeightAt(patchPosition, position), position.Y), groundShare);
        }
    }

    private void AddPlant(KDetailPrototype kind, Vector3 position, Vector2 groundShare)
    {
        float health = PerlinNoise.NoiseNormalized(kind.noiseSpread * position.X, kind.noiseSpread * position.Z);
        float half = float.Lerp(kind.minWidth, kind.maxWidth, health) / 2, height = float.Lerp(kind.minHeight, kind.maxHeight, health);
        var color = Color.Lerp(kind.dryColor, kind.healthyColor, health);
        var bottomColor = color * new Color(0.5f, 0.5f, 0.5f, 0);
        float variation = _random.GetFloat() * 255;
        for (int corner = 0; corner < KDetailPrototype.Corners.Length; corner++, _vertexCount++)
        {
            bool isTop = KDetailPrototype.Corners[corner].Y > 0;
            float side = MathF.Sign(KDetailPrototype.Corners[corner].X) * half;
            _positions[_vertexCount] = position;
            _tangents[_vertexCount] = isTop ? new(side, height, 1, variation) : new(side, 0, 0, 0);
            _uv[_vertexCount] = kind.GetUv(corner);
            _groundUv[_vertexCount] = new(groundShare.X, 1 - groundShare.Y);
            _colors[_vertexCount] = isTop ? color : bottomColor;
        }
    }

    private float HeightAt(Vector2 patchPosition, Vector2 position)
    {
        bool hasHeights = _patch.heights is not null;
        var at = hasHeights ? patchPosition : position;
        var (x, z) = ((int)at.X, (int)at.Y);
        float Height(int x, int z) => hasHeights ? _patch.GetHeight(x, z) : _heights.GetHeight(x, z);
        return float.Lerp(float.Lerp(Height(x, z), Height(x + 1, z), at.X - x),
            float.Lerp(Height(x, z + 1), Height(x + 1, z + 1), at.X - x), at.Y - z);
    }

    /// <summary>The plants of one kind at one sample.</summary>
    /// <param name="Slot">The kind's index in the patch.</param>
    private readonly record struct Sample(KDetailPrototype Kind, int Slot, int X, int Z, int Plants);
}
