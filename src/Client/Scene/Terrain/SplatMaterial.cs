using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>A material of the ground: up to four textures, blended by weights.</summary>
internal sealed class SplatMaterial
{
    private const string PlainShader = "Vururodidi/TerrainSplat4";
    private const string BumpedShader = "Vururodidi/Bumped/TerrainSplat4_Normal_Specular";

    private readonly TerrainConfig _config;
    private readonly Splat[] _splats;
    private bool _hasAllTextures;

    public SplatMaterial(string name, Splat[] splats, TerrainConfig config)
    {
        (_config, _splats) = (config, splats);
        Material = new(config.bumpCount > 0 ? BumpedShader : PlainShader, name);
        if (config.bumpCount > 0)
        {
            Material.Set("_SpecColor", config.terrainSpecColor);
            Material.Set("_Shininess", config.terrainShininess);
            Material.Set("_Glossiness", config.terrainGloss);
        }
        Refresh();
    }

    public Material Material { get; }

    public bool HasSplats(Splat[] splats) => _splats.SequenceEqual(splats);

    /// <summary>
    /// Sets the weights of the four textures in red, green, blue and alpha. The texture has one layer for each tile of the region. Without
    /// it the first splat covers all.
    /// </summary>
    public void SetWeights(Texture? weights)
    {
        if (weights != null)
            (weights.Repeats, weights.Layers) = (false, _config.tileCountPerRegion);
        Material.Set("_Control", weights);
    }

    /// <summary>Sets the textures that have been loaded meanwhile.</summary>
    public void Refresh()
    {
        if (_hasAllTextures)
            return;
        // A count of 2 means that all four layers have normal maps.
        int normalMapCount = _config.bumpCount == 2 ? 4 : _config.bumpCount;
        _hasAllTextures = true;
        for (int i = 0; i < _splats.Length; i++)
        {
            var splat = _splats[i];
            _hasAllTextures &= splat.IsLoaded;
            Material.Set($"_Splat{i}", splat.texture);
            Material.SetTextureScale($"_Splat{i}", new Vector2(splat.tilingOffset.X, splat.tilingOffset.Y));
            if (i < normalMapCount && splat.normalMap is { } normalMap)
                Material.Set($"_Normal{i}", normalMap);
        }
    }
}
