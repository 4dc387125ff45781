using System.Numerics;
using Orrin.Client.Scene.Editing;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>Shows the ground of one tile: a mesh with up to four textures, which a weight map blends.</summary>
public sealed class LODTerrain : Component
{
    private const string PlainShader = "Vururodidi/TerrainSplat4";
    private const string BumpedShader = "Vururodidi/Bumped/TerrainSplat4_Normal_Specular";
    private const string BakedShader = "Vururodidi/Texture";

    private static readonly Texture s_firstOnly = MakeFirstOnly();

    private TerrainConfig _config = null!;
    private Splat[] _splats = [];
    private MeshRenderer? _renderer;
    private Material? _material;
    private bool _hasAllTextures;
    private int _bakedMap = -1;

    /// <summary>Number of the level of detail; 0 is the finest.</summary>
    public int lodLevel;

    /// <param name="mesh">The tile's ground around its centre, with heights of the world.</param>
    public static LODTerrain CreateTerrainGameObject(string name, Node? parent, Mesh mesh, Splat[] splats, TerrainConfig config)
    {
        var terrain = new Node(name, parent) { Layer = GameLayer.Layer_Ground }.AddComponent<LODTerrain>();
        terrain._config = config;
        terrain._splats = splats;
        terrain._renderer = terrain.Node.AddComponent<MeshRenderer>();
        terrain._renderer.Mesh = mesh;
        mesh.IsGroundTile = true;
        terrain._renderer.CastsShadows = false;
        terrain.BuildMaterial();
        return terrain;
    }

    public MeshRenderer? terrainRenderer => _renderer.OrNull();

    /// <summary>Sets the weights of the four textures: red, green, blue and opacity. Without them the first one covers all.</summary>
    public void SetWeights(Texture? weights)
    {
        weights = weights.OrNull() ?? s_firstOnly;
        weights.Repeats = false;
        _material!.Set("_Control", weights);
    }

    /// <summary>Follows the scene's switch, and puts in the textures that have arrived meanwhile.</summary>
    public void Refresh()
    {
        _renderer!.Enabled = _config.enableTerrain;
        if (!_hasAllTextures)
            SetTextures();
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
        _renderer.Material = _material;
    }

    protected override void OnDestroyed()
    {
        CancelBake();
        _material.OrNull()?.Release();
    }

    private static Texture MakeFirstOnly()
    {
        var texture = new Texture(1, 1, name: "first layer only") { KeepsPixels = true };
        texture.SetPixel(0, 0, new Color(1, 0, 0, 0));
        return texture;
    }

    private void BuildMaterial()
    {
        _material = new Material(_config.bumpCount > 0 ? BumpedShader : PlainShader, Node.Name);
        SetWeights(null);
        if (_config.bumpCount > 0)
        {
            _material.Set("_SpecColor", _config.terrainSpecColor);
            _material.Set("_Shininess", _config.terrainShininess);
            _material.Set("_Glossiness", _config.terrainGloss);
        }
        _renderer!.Material = _material;
        SetTextures();
    }

    private void SetTextures()
    {
        // Two bumped layers stand for all four.
        int bumped = _config.bumpCount == 2 ? 4 : _config.bumpCount;
        _hasAllTextures = true;
        for (int i = 0; i < _splats.Length; i++)
        {
            var splat = _splats[i];
            _hasAllTextures &= splat.IsLoaded;
            _material!.Set($"_Splat{i}", splat.texture);
            _material.SetTextureScale($"_Splat{i}", new Vector2(splat.tilingOffset.X, splat.tilingOffset.Y));
            if (i < bumped && splat.normalMap is { } bumps)
                _material.Set($"_Normal{i}", bumps);
        }
    }
}
