using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Editing;

/// <summary>Blends the normal maps of a tile's textures into one texture.</summary>
public static class SplatsNormalmap
{
    /// <param name="baseSplat">Used for the layers that the tile doesn't have.</param>
    public static RenderTexture Bake(LODTerrainData terrainData, Splat baseSplat, int size)
    {
        var material = new Material("Vururodidi/Terrain-Splats-Bump-Texture");
        material.Set("_Control", terrainData.splatsmapTex);
        for (int i = 0; i < terrainData.splats.Length; i++)
        {
            var splat = terrainData.splats[i] ?? baseSplat;
            material.Set($"_Splat{i}", splat.normalMap);
            material.SetTextureScale($"_Splat{i}", new(splat.tilingOffset.X, splat.tilingOffset.Y));
        }
        var baked = new RenderTexture(size, size, hasDepth: false, name: "SplatsNormalmapRTT");
        Pictures.Draw(null, baked, material);
        material.Release();
        return baked;
    }
}
