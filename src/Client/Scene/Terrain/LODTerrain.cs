using Orrin.Client.Scene.Editing;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>Shows the ground of one tile: its part of the region's mesh, in a material that it shares with others.</summary>
public sealed class LODTerrain : Component
{
    private const string BakedShader = "Vururodidi/Texture";

    private TerrainConfig _config = null!;
    private SplatMaterial _material = null!;
    private SplatMaterial? _tried;
    private MeshRenderer? _renderer;
    private int _bakedMap = -1;

    /// <summary>Number of the level of detail; 0 is the finest.</summary>
    public int lodLevel;

    /// <param name="mesh">The region's ground, each tile around its own centre, with heights of the world.</param>
    /// <param name="number">The tile's place among those of the region.</param>
    internal static LODTerrain CreateTerrainGameObject(
        string name, Node? parent, Mesh mesh, int number, SplatMaterial material, TerrainConfig config)
    {
        var terrain = new Node(name, parent) { Layer = GameLayer.Layer_Ground }.AddComponent<LODTerrain>();
        (terrain._config, terrain._material) = (config, material);
        var renderer = terrain._renderer = terrain.Node.AddComponent<MeshRenderer>();
        (renderer.Mesh, renderer.SubMesh, renderer.Material, renderer.CastsShadows) = (mesh, number, material.Material, false);
        return terrain;
    }

    public MeshRenderer? terrainRenderer => _renderer.OrNull();

    /// <summary>Follows the scene's switch, and puts in the textures that have arrived meanwhile.</summary>
    public void Refresh()
    {
        _renderer!.Enabled = _config.enableTerrain;
        _material.Refresh();
        _tried?.Refresh();
    }

    /// <summary>Shows paint that somebody tries out, in place of the region's.</summary>
    public void Wear(LODTerrainData paint)
    {
        Splat[] splats = [.. paint.splats.Select(splat => splat ?? _config.baseSplat)];
        if (_tried?.Has(splats) != true)
        {
            _tried?.Material.Release();
            _tried = new(Node.Name, splats, _config);
        }
        paint.splatsmapTex.Layers = 1;
        _tried.Material.Set("_Control", paint.splatsmapTex);
        _renderer!.Material = _tried.Material;
    }

    /// <summary>Shows the ground by one baked picture from now on, if <see cref="Terrainmapping"/> has one free.</summary>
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
        _tried?.Material.Release();
    }
}
