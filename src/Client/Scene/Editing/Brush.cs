using System.Numerics;
using Orrin.Client.Scene.Grass;
using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Editing;

public enum LODTerrainTool
{
    None = -1,
    PaintHeight = 0,
    SetHeight = 1,
    SmoothHeight = 2,

    /// <summary>Makes a slope between two points.</summary>
    Slop = 3,
    PaintTexture = 4,
    CleanTexture = 5,
    PaintDetail = 6,
    CleanDetail = 7,
    PlaceTree = 8,
    TerrainSettings = 9,
    TerrainToolCount = 10,
}

/// <summary>Paints heights, textures and grass with a square of strengths around a world position.</summary>
public sealed class Brush(TerrainConfig config)
{
    private const float DiagonalNeighbourWeight = 0.75f;

    private float[] _strength = [1];
    private Texture? _picture;

    /// <summary>The number of samples along a side.</summary>
    public int size { get; private set; } = 1;

    public LODTerrainTool tool { get; set; } = LODTerrainTool.PaintHeight;

    public float strengthen { get; set; } = 1;

    /// <summary>The height that <see cref="LODTerrainTool.SetHeight"/> approaches.</summary>
    public float targetHeight { get; set; }

    /// <summary>The weight that a texture approaches. For plants, it scales the strengths instead.</summary>
    public float targetAlpha { get; set; } = 1;

    // The ends of a slope.
    public Vector3 worldMaxHeightPoint { get; set; }

    public Vector3 worldMinHeightPoint { get; set; }

    /// <summary>Takes the strengths from the alpha of a texture. Sizes up to 3 are solid instead. False without a texture.</summary>
    public bool Load(Texture? brushTex, int size)
    {
        if (brushTex == null)
        {
            (this.size, _strength, _picture) = (1, [1], null);
            return false;
        }
        if (_picture == brushTex && this.size == size)
            return true;
        (this.size, _picture, _strength) = (size, brushTex, new float[size * size]);
        for (int i = 0; i < _strength.Length; i++)
            _strength[i] = size <= 3 ? 1 : Sample(brushTex, (i % size + 0.5f) / size, (float)(i / size) / size);
        return true;
    }

    /// <summary>The strength at a sample; 0 outside the brush.</summary>
    public float GetStrength(int ix, int iy) => (uint)ix < (uint)size && (uint)iy < (uint)size ? _strength[ix + iy * size] : 0;

    public void PaintHeightmap(TerrainData terrainData, Vector3 worldPostion)
    {
        int resolution = terrainData.heightmapResolution;
        var (x, z) = ((int)MathF.Ceiling(ToSample(worldPostion.X, config.sceneWidth)),
            (int)MathF.Ceiling(ToSample(worldPostion.Z, config.sceneHeight)));
        var (left, right, low, high) = CoveredSamples(x, z, resolution);
        if (terrainData.GetHeights(left, low, right - left, high - low) is not { } heights)
            return;
        for (int row = 0; row < high - low; row++)
            for (int column = 0; column < right - left; column++)
            {
                float strength = GetStrength(size / 2 + left + column - x, size / 2 + low + row - z) * strengthen;
                heights[row, column] = ApplyBrush(terrainData, heights[row, column], strength, left + column, low + row);
            }
        terrainData.SetHeights(left, low, heights);
    }

    /// <summary>
    /// Paints a texture on a tile. A texture that is new there takes a free layer. When none is free, this call only puts the texture in
    /// the place of layer <paramref name="insertIndex"/>, unless that is negative, and the next call paints it.
    /// </summary>
    /// <param name="tileCentre">The tile's world position.</param>
    public void PaintSplatsmap(LODTerrainData terrain, Vector3 tileCentre, Vector3 worldPostion, Splat splat, int insertIndex)
    {
        int layer = Array.FindIndex(terrain.splats, existing => existing is null || existing.key == splat.key);
        if (layer < 0)
        {
            if (insertIndex >= 0)
                terrain.splats[Math.Min(insertIndex, terrain.splats.Length - 1)] = splat;
            return;
        }

        terrain.splats[layer] = splat;
        int side = terrain.splatmapResolution;
        var weights = terrain.GetSplatsmap(0, 0, side, side);
        float step = (float)config.tileSize / side, half = config.tileSize / 2f;
        for (int row = 0; row < side; row++)
            for (int column = 0; column < side; column++)
            {
                int x = (int)(tileCentre.X - half - worldPostion.X + column * step + size / 2f);
                int y = (int)(tileCentre.Z - half - worldPostion.Z + (side - row - 1) * step + size / 2f);
                weights[row, column, layer] = Approach(weights[row, column, layer], targetAlpha, GetStrength(x, y) * strengthen);
                Normalize(column, row, layer, weights);
            }
        terrain.SetSplasmap(0, 0, weights);
    }

    public void PaintDetail(DetailDataBase database, Vector3 worldPostion, int detailIndex, bool bErase)
    {
        if (detailIndex >= database.m_DetailPrototypes.Count)
            return;
        int side = database.GetResolution();
        int x = (int)MathF.Floor((worldPostion.X / config.sceneWidth + 0.5f) * side),
            z = (int)MathF.Floor((worldPostion.Z / config.sceneHeight + 0.5f) * side);
        var (left, right, low, high) = CoveredSamples(x, z, side);
        if (database.GetLayer(left, low, right - left, high - low, detailIndex) is not { } counts)
            return;
        for (int column = 0; column < right - left; column++)
            for (int row = 0; row < high - low; row++)
            {
                float strength = targetAlpha * GetStrength(size / 2 + left + column - x - size % 2, size / 2 + low + row - z - size % 2);
                // Fractions are rounded up or down at random, so that soft brushes work.
                counts[column, row] = (int)MathF.Round(
                    float.Lerp(counts[column, row], bErase ? 0 : strengthen, strength) - 0.5f + Random.Shared.NextSingle());
            }
        database.SetLayer(left, low, right - left, high - low, detailIndex, counts);
    }

    /// <summary>Scales the weights of the other layers, so that the sum is 1. If they are all about 0, this layer gets 1.</summary>
    public static void Normalize(int x, int y, int splatIndex, float[,,] alphamap)
    {
        float others = 0, weight = alphamap[y, x, splatIndex];
        for (int layer = 0; layer < alphamap.GetLength(2); layer++)
            others += layer == splatIndex ? 0 : alphamap[y, x, layer];
        for (int layer = 0; layer < alphamap.GetLength(2); layer++)
            if (layer != splatIndex)
                alphamap[y, x, layer] *= others > 0.01f ? (1 - weight) / others : 0;
        if (others <= 0.01f)
            alphamap[y, x, splatIndex] = 1;
    }

    private static float Approach(float value, float target, float step) =>
        value < target ? Math.Min(value + step, target) : Math.Max(value - step, target);

    private static float Sample(Texture picture, float u, float v)
    {
        float x = Math.Clamp(u * picture.Width - 0.5f, 0, picture.Width - 1),
            y = Math.Clamp(v * picture.Height - 0.5f, 0, picture.Height - 1);
        float At(int column, int row) => picture.GetPixel(Math.Min(column, picture.Width - 1), Math.Min(row, picture.Height - 1)).A;
        var (left, low) = ((int)x, (int)y);
        return float.Lerp(float.Lerp(At(left, low), At(left + 1, low), x - left),
            float.Lerp(At(left, low + 1), At(left + 1, low + 1), x - left), y - low);
    }

    private float ToSample(float position, int extent) => (float)config.sceneHeightmapResolution / extent * (position + extent / 2f);

    /// <summary>The samples under the brush, within the map.</summary>
    private (int Left, int Right, int Low, int High) CoveredSamples(int x, int z, int resolution)
    {
        int Clamp(int sample) => Math.Clamp(sample, 0, resolution);
        int below = size / 2, above = size / 2 + size % 2;
        return (Clamp(x - below), Clamp(x + above), Clamp(z - below), Clamp(z + above));
    }

    private float ApplyBrush(TerrainData data, float height, float strength, int x, int z) => tool switch
    {
        LODTerrainTool.PaintHeight => height + strength,
        LODTerrainTool.SetHeight => Approach(height, targetHeight, strength),
        LODTerrainTool.SmoothHeight => float.Lerp(height, Smooth(data, x, z), strength),
        LODTerrainTool.Slop when SamplerPoint.getIns().Count >= 2 => SlopeHeight(x, z),
        _ => height,
    };

    private static float Smooth(TerrainData data, int x, int z)
    {
        float sum = 0;
        for (int i = -1; i <= 1; i++)
            for (int j = -1; j <= 1; j++)
                sum += data.GetHeight(x + i, z + j) * (i != 0 && j != 0 ? DiagonalNeighbourWeight : 1);
        return sum / (5 + 4 * DiagonalNeighbourWeight);
    }

    private float SlopeHeight(int x, int z)
    {
        Vector2 ToSamples(Vector3 position) => new(ToSample(position.X, config.sceneWidth), ToSample(position.Z, config.sceneHeight));
        Vector2 low = ToSamples(worldMinHeightPoint), slope = ToSamples(worldMaxHeightPoint) - low;
        float progress = slope == Vector2.Zero ? 0 : Math.Clamp(Vector2.Dot(new Vector2(x, z) - low, slope) / slope.LengthSquared(), 0, 1);
        return float.Lerp(worldMinHeightPoint.Y, worldMaxHeightPoint.Y, progress);
    }
}
