using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Editing;

/// <summary>The ground of a tile in the editor: its textures and their weights at every point.</summary>
public sealed class LODTerrainData
{
    private const int MeshTag = 10016;
    private const int WeightsTag = 10013;

    private readonly TerrainConfig _config;
    private Texture? _texture;
    private bool _hasChanged = true;

    public LODTerrainData(TerrainConfig terrainConfig)
    {
        _config = terrainConfig;
        Flat();
    }

    public int splatmapResolution => _config.splatmapResolution;

    public int spaltsmapLayers => _config.spaltsmapLayers;

    /// <summary>Null where a layer is free.</summary>
    public Splat?[] splats { get; private set; } = [];

    /// <summary>Weights by row, column and layer. The first row lies at the highest z.</summary>
    public float[,,] splatsmap { get; private set; } = new float[0, 0, 0];

    /// <summary>The number of layers in use.</summary>
    public int splatsCount => Array.IndexOf(splats, null) is var free and >= 0 ? free : spaltsmapLayers;

    /// <summary>The weights of the first four layers as red, green, blue and alpha.</summary>
    public Texture splatsmapTex
    {
        get
        {
            if (_texture == null || _hasChanged)
                GenerateSplatsmapTex();
            return _texture!;
        }
    }

    /// <summary>Resets the tile to the scene's base texture.</summary>
    public void Flat()
    {
        splats = new Splat?[spaltsmapLayers];
        splats[0] = _config.baseSplat;
        splatsmap = new float[splatmapResolution, splatmapResolution, spaltsmapLayers];
        for (int i = 0; i < splatmapResolution * splatmapResolution; i++)
            splatsmap[i / splatmapResolution, i % splatmapResolution, 0] = 1;
        _hasChanged = true;
    }

    /// <summary>The weights of a rectangle.</summary>
    public float[,,] GetSplatsmap(int xBase, int yBase, int width, int height)
    {
        var part = new float[height, width, spaltsmapLayers];
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                for (int layer = 0; layer < spaltsmapLayers; layer++)
                    part[y, x, layer] = splatsmap[yBase + y, xBase + x, layer];
        return part;
    }

    public void SetSplasmap(int xBase, int yBase, float[,,] map)
    {
        for (int y = 0; y < map.GetLength(0); y++)
            for (int x = 0; x < map.GetLength(1); x++)
                for (int layer = 0; layer < spaltsmapLayers; layer++)
                    splatsmap[yBase + y, xBase + x, layer] = map[y, x, layer];
        _hasChanged = true;
    }

    /// <summary>The weights of one texture; null when the tile doesn't have it.</summary>
    public float[,]? GetSplatmapAt(Splat splat)
    {
        int layer = Array.FindLastIndex(splats, existing => existing?.key == splat.key);
        if (layer < 0)
            return null;
        var weights = new float[splatmapResolution, splatmapResolution];
        for (int y = 0; y < splatmapResolution; y++)
            for (int x = 0; x < splatmapResolution; x++)
                weights[y, x] = splatsmap[y, x, layer];
        return weights;
    }

    /// <summary>
    /// Reads a tile's textures and weights in the format of older tools. The mesh is skipped, as it follows from the heights.
    /// </summary>
    public void Read(SceneReader reader)
    {
        // Records without the block have another number in its place.
        if (reader.ReadInt32() == MeshTag)
            ReadTextures(reader);
        if (!reader.HasBlock(WeightsTag))
        {
            // Older records have the tile's heights here.
            reader.Skip(_config.tileHeightmapResolution * _config.tileHeightmapResolution * sizeof(float));
            reader.ReadInt32();
        }
        for (int x = 0; x < splatmapResolution; x++)
            for (int y = 0; y < splatmapResolution; y++)
                for (int layer = 0; layer < spaltsmapLayers; layer++)
                    splatsmap[y, x, layer] = reader.ReadSingle();
        _hasChanged = true;
    }

    public void GenerateSplatsmapTex()
    {
        _texture.OrNull()?.Release();
        _texture = new(splatmapResolution, splatmapResolution) { KeepsPixels = true, Repeats = false };
        for (int y = 0; y < splatmapResolution; y++)
            for (int x = 0; x < splatmapResolution; x++)
                _texture.SetPixel(x, y, new(Weight(y, x, 0), Weight(y, x, 1), Weight(y, x, 2), Weight(y, x, 3)));
        _hasChanged = false;
    }

    public void Release()
    {
        _texture.OrNull()?.Release();
        _texture = null;
    }

    private float Weight(int y, int x, int layer) => layer < spaltsmapLayers ? splatsmap[y, x, layer] : 0;

    private void ReadTextures(SceneReader reader)
    {
        int count = reader.ReadCount(17);
        for (int i = 0; i < count; i++)
        {
            var splat = new Splat { key = reader.ReadString(), tilingOffset = reader.ReadVector4() };
            if (i < splats.Length)
                splats[i] = splat;
        }
        foreach (int components in (ReadOnlySpan<int>)[3, 1, 2, 3, 4])
            reader.Skip(reader.ReadCount(components * sizeof(float)) * components * sizeof(float));
    }
}
