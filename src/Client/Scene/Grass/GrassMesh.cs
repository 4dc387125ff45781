using System.Numerics;
using System.Threading;
using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Scene.Grass;

/// <summary>
/// Grows the plants of one patch into a mesh. All four vertices of a plant stand on its ground point; the tangent tells the corner, how much it
/// sways and a number of its own. The same data always gives the same grass.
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

    /// <summary>Waits for the next patch, so that it allocates only what it keeps. While several grow at the same time, each has one of its own.</summary>
    private static Scratch? s_scratch;

    private readonly DetailDataBase _grass;
    private readonly DetailPatch _patch;
    private readonly TerrainData _heights;
    private readonly Vector2 _size;
    private readonly (int X, int Y) _place;
    private readonly float _density;
    private readonly Scratch _new = Interlocked.Exchange(ref s_scratch, null) ?? new();

    private GrassMesh(DetailDataBase grass, int x, int y, Vector2 size, TerrainData heights, float density)
    {
        (_grass, _patch, _place) = (grass, grass.GetPatch(x, y), (x, y));
        (_size, _heights, _density) = (size, heights, density);
    }

    /// <summary>The plants of one kind of drawing, from the ground's lowest corner; null when there are none.</summary>
    /// <param name="size">Of the whole ground.</param>
    public static Mesh? Build(DetailDataBase grass, int x, int y, DetailRenderMode mode, Vector2 size, TerrainData heights, float density)
    {
        var patch = new GrassMesh(grass, x, y, size, heights, density);
        patch.Grow(mode);
        var mesh = patch._new.Positions.Count == 0 ? null : patch.MakeMesh();
        patch._new.Clear();
        s_scratch = patch._new;
        return mesh;
    }

    private Mesh MakeMesh()
    {
        var triangles = new int[_new.Positions.Count / 4 * 6];
        ReadOnlySpan<int> corners = [0, 1, 2, 2, 3, 0];
        for (int i = 0; i < triangles.Length; i++)
            triangles[i] = i / 6 * 4 + corners[i % 6];
        var mesh = new Mesh("grass")
        {
            Positions = [.. _new.Positions],
            Tangents = [.. _new.Tangents],
            Uv = [.. _new.Uv],
            Uv2 = [.. _new.Ground],
            Colors = [.. _new.Colors],
            Triangles = triangles,
            KeepsArrays = false,
        };
        // The shader lets plants grow out of their points.
        const float Highest = 3;
        mesh.Bounds = mesh.Bounds with { Extents = mesh.Bounds.Extents + new Vector3(Highest / 2) };
        return mesh;
    }

    private void Grow(DetailRenderMode mode)
    {
        int side = _grass.GetResolutionPerPatch();
        for (int slot = 0; slot < _patch.layerIndices.Count; slot++)
        {
            if (_patch.layerIndices[slot] is not (>= 0 and var number) || number >= _grass.m_DetailPrototypes.Count)
                continue;
            var kind = _grass.m_DetailPrototypes[number];
            if (kind.renderMode != mode || kind.usePrototypeMesh != 0)
                continue;
            for (int sample = 0; sample < side * side; sample++)
            {
                int count = DetailPatch.GetLayerNumbertOfObjects(_patch.numberOfObjects[sample], slot);
                if (count > 0)
                    GrowSample(kind, slot, sample % side, sample / side, count);
            }
        }
    }

    private void GrowSample(KDetailPrototype kind, int slot, int x, int z, int count)
    {
        int side = _grass.GetResolutionPerPatch(), patches = _grass.GetPatchCount();
        int plants = (int)(count * _density + (s_dither[x % 8 * 8 + z % 8] - 0.5f) / 64);
        plants = Math.Min(plants, MostPlants - _new.Positions.Count / 4);
        _new.Random.SetSeed((uint)((_place.X * patches + _place.Y) * 1013 + z * side + x));
        for (; plants > 0; plants--)
        {
            var inPatch = new Vector2(x + _new.Random.GetFloat(), z + _new.Random.GetFloat());
            var part = (inPatch + new Vector2(_place.X, _place.Y) * side) / (side * patches);
            // Kinds of one sample must not stand in each other.
            var place = part * _size + new Vector2(0.01f * slot);
            GrowPlant(kind, new(place.X, HeightAt(inPatch, place), place.Y), part);
        }
    }

    private void GrowPlant(KDetailPrototype kind, Vector3 place, Vector2 part)
    {
        float health = PerlinNoise.NoiseNormalized(kind.noiseSpread * place.X, kind.noiseSpread * place.Z);
        float half = float.Lerp(kind.minWidth, kind.maxWidth, health) / 2, height = float.Lerp(kind.minHeight, kind.maxHeight, health);
        var color = Color.Lerp(kind.dryColor, kind.healthyColor, health);
        float own = _new.Random.GetFloat() * 255;
        for (int corner = 0; corner < KDetailPrototype.Corners.Length; corner++)
        {
            bool isTop = KDetailPrototype.Corners[corner].Y > 0;
            float side = MathF.Sign(KDetailPrototype.Corners[corner].X) * half;
            _new.Positions.Add(place);
            _new.Tangents.Add(isTop ? new(side, height, 1, own) : new(side, 0, 0, 0));
            _new.Uv.Add(kind.GetUv(corner));
            _new.Ground.Add(new(part.X, 1 - part.Y));
            _new.Colors.Add(isTop ? color : color * new Color(0.5f, 0.5f, 0.5f, 0));
        }
    }

    private float HeightAt(Vector2 inPatch, Vector2 place)
    {
        bool isOwn = _patch.heights is not null;
        var at = isOwn ? inPatch : place;
        var (x, z) = ((int)at.X, (int)at.Y);
        float Height(int x, int z) => isOwn ? _patch.GetHeight(x, z) : _heights.GetHeight(x, z);
        return float.Lerp(float.Lerp(Height(x, z), Height(x + 1, z), at.X - x), float.Lerp(Height(x, z + 1), Height(x + 1, z + 1), at.X - x), at.Y - z);
    }

    private sealed class Scratch
    {
        public readonly Rand Random = new(0);
        public readonly List<Vector3> Positions = [];
        public readonly List<Vector4> Tangents = [];
        public readonly List<Vector2> Uv = [];
        public readonly List<Vector2> Ground = [];
        public readonly List<Color> Colors = [];

        public void Clear()
        {
            Positions.Clear();
            Tangents.Clear();
            Uv.Clear();
            Ground.Clear();
            Colors.Clear();
        }
    }
}
