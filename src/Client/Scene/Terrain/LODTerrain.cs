using Orrin.Client.Scene.Editing;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>Shows the ground of one tile: its part of the region's mesh.</summary>
public sealed class LODTerrain : Component
{
    private const string BakedShader = "Vururodidi/Texture";

    private TerrainConfig _config = null!;
    private SplatMaterial _material = null!;
    private SplatMaterial? _preview;
    private MeshRenderer? _renderer;
    private int _bakedMap = -1;

    /// <summary>Number of the level of detail; 0 is the finest.</summary>
    public int lodLevel;

    /// <param name="mesh">The ground of the region: each tile around its own centre, with absolute heights.</param>
    /// <param name="index">The tile's index in the region.</param>
    internal static LODTerrain CreateTerrainGameObject(
        string name, Node? parent, Mesh mesh, int index, SplatMaterial material, TerrainConfig config)
    {
        var terrain = new Node(name, parent) { Layer = GameLayer.Layer_Ground }.AddComponent<LODTerrain>();
        (terrain._config, terrain._material) = (config, material);
        var renderer = terrain._renderer = terrain.Node.AddComponent<MeshRenderer>();
        (renderer.Mesh, renderer.SubMesh, renderer.Material, renderer.CastsShadows) = (mesh, index, material.Material, false);
        return terrain;
    }

    public MeshRenderer? terrainRenderer => _renderer.OrNull();

    /// <summary>Applies <see cref="TerrainConfig.enableTerrain"/>, and the textures that have been loaded since the last call.</summary>
    public void Refresh()
    {
        _renderer!.Enabled = _config.enableTerrain;
        _material.Refresh();
        _preview?.Refresh();
    }

    /// <summary>Shows painted textures in place of the region's.</summary>
    public void ShowPreview(LODTerrainData paint)
    {
        Splat[] splats = [.. paint.splats.Select(splat => splat ?? _config.baseSplat)];
        if (_preview?.HasSplats(splats) != true)
        {
            _preview?.Material.Release();
            _preview = new(Node.Name, splats, _config);
        }
        paint.splatsmapTex.Layers = 1;
        _preview.Material.Set("_Control", paint.splatsmapTex);
        _renderer!.Material = _preview.Material;
    }

    /// <summary>If a texture is free, bakes the ground into it, and shows that until <see cref="CancelBake"/>.</summary>
    public void Bake()
    {
        if (_bakedMap >= 0 || (_bakedMap = Terrainmapping.Bake(this)) < 0)
            return;
        _renderer!.Material = new Material(BakedShader, Node.Name) { MainTexture = Terrainmapping.MapAt(_bakedMap) };
    }

    public void CancelBake()
    {
        if (_bakedMap < 0)
            return;
        Terrainmapping.Cancel(_bakedMap);
        _bakedMap = -1;
        _renderer!.Material.OrNull()?.Release();
        _renderer.Material = _material.Material;
    }

    protected override void OnDestroyed()
    {
        CancelBake();
        _preview?.Material.Release();
    }
}
