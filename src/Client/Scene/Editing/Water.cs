/*
 * Shows one tile's water as a flat mesh at the water's height and fills its material from a
 * WaterData and the scene's config. Creation stores the data and the renderer first, because
 * BuildMaterial reads both. UpdateDepthMap puts a new texture into the data but leaves the
 * material alone, so BuildMaterial has to follow it. Mesh and material are released with the
 * component; the textures stay with the data.
 */
using System.Numerics;
using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Editing;

/// <summary>A tile's water in the editor. In finished scenes the water is a thing with a <see cref="WaterScript"/>.</summary>
public sealed class Water : Component
{
    private const int DepthMapSize = 64;

    private MeshRenderer _renderer = null!;

    public WaterData waterData { get; private set; } = new();

    /// <param name="config">The scene's settings, which include the light on the water.</param>
    public static Water CreateWaterGameObject(WaterData data, TerrainConfig config)
    {
        var water = new Node("water") { Layer = GameLayer.Layer_Water, Position = new(0, data.height, 0) }.AddComponent<Water>();
        water.waterData = data;
        water._renderer = water.Node.AddComponent<MeshRenderer>();
        (water._renderer.CastsShadows, water._renderer.ReceivesShadows) = (false, false);
        water._renderer.Mesh = TileMesh.Build("water", Vector3.Zero, config.tileSize, static (_, _) => 0);
        water.BuildMaterial(config);
        water.Node.AddComponent<WaterScript>().waveSpeed = data.waveSpeed;
        return water;
    }

    /// <summary>Applies the current data and the scene's settings.</summary>
    public void BuildMaterial(TerrainConfig config)
    {
        // The first call creates the material and later ones refill it, so this can be repeated
        // after each change of the data.
        var material = _renderer.Material.OrNull() ?? (_renderer.Material = new("Vururodidi/Water", "water"));
        material.Set("_DeepTex", waterData.depthMap);
        material.Set("_BumpMap", waterData.bumpMap);
        material.Set("_ColorControl", waterData.colorControlMap);
        material.Set("_WaveScale", waterData.waveScale);
        material.Set("_horizonColor", waterData.horizonColor);
        material.Set("_RefrDistort", waterData.refrDistort);
        material.Set("_Alpha", waterData.alpha);
        material.Set("_SunLightDir", config.sunLightDir);
        material.Set("_WaterSpecStrength", config.waterSpecStrength);
        material.Set("_WaterSpecRange", config.waterSpecRange);
    }

    /// <summary>Measures the depth of the water above the scene's ground.</summary>
    public void UpdateDepthMap(GameScene scene)
    {
        var depths = new Texture(DepthMapSize, DepthMapSize) { KeepsPixels = true, Repeats = false };
        // A tile of 128 gives a step of 2 and a half of 64, so the samples run from -64 to 62
        // around the node.
        float step = (float)scene.terrainConfig.tileSize / DepthMapSize, half = scene.terrainConfig.tileSize / 2f;
        for (int i = 0; i < DepthMapSize * DepthMapSize; i++)
        {
            var (x, z) = (i / DepthMapSize, i % DepthMapSize);
            var position = Node.Position + new Vector3(x * step - half, 0, z * step - half);
            // Water at 10 over ground at 7 with a visible depth of 6 gives 0.5; ground above the
            // water gives a negative value.
            float depth = (waterData.height - scene.terrainData.GetHeightAt(position, scene.terrainConfig)) / waterData.waterVisibleDepth;
            // The rows run against z: z = 0 goes to row 63 and z = 63 to row 0.
            depths.SetPixel(x, DepthMapSize - 1 - z, new(depth, depth, depth, depth));
        }
        waterData.depthMap.OrNull()?.Release();
        waterData.depthMap = depths;
    }

    /// <summary>
    /// With a height of 10 and a difference of 1.5, 8.4 is under water and 8.5 is not.
    /// </summary>
    public bool Underwater(float height) => height < waterData.height - waterData.waterDiffValue;

    protected override void OnDestroyed()
    {
        _renderer.Mesh.OrNull()?.Release();
        _renderer.Material.OrNull()?.Release();
    }
}
