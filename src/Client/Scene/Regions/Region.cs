using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Units;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Regions;

/// <summary>A square part of a scene's ground, with a file of its own. A coarse mesh may stand for its distant tiles.</summary>
public sealed class Region
{
    /// <summary>From this level of detail on, the region's coarse mesh may replace a tile's ground.</summary>
    internal const int lowestLevel = 1;

    private readonly List<SplatMaterial> _materials = [];
    private readonly bool _hasFarGround;
    private Mesh? _groundFromHeights;
    private bool _hasRequestedFarGround;

    private Region(GameScene scene, RegionFile file)
    {
        this.scene = scene;
        (regionX, regionY) = (file.X, file.Y);
        tiles = new Tile[scene.terrainConfig.tileCountPerRegion];
        foreach (var record in file.Tiles)
            AddTile(record);
        if (Array.IndexOf(tiles, null) >= 0)
            AddBareTiles();
        // If there is a coarse mesh, it is in the scene's bundle, which is open by now.
        string farGround = AssetNames.ToBundlePath(FarGroundName + ".prefab");
        _hasFarGround = World.Current.Bundles.Opened.Any(bundle => bundle.Contains(farGround));
    }

    public GameScene scene { get; }

    public int regionX { get; }

    public int regionY { get; }

    /// <summary>The centre's x in the world.</summary>
    public float actualX => regionX * scene.terrainConfig.regionSize;

    /// <summary>The centre's z in the world.</summary>
    public float actualY => regionY * scene.terrainConfig.regionSize;

    /// <summary>Row by row from the lowest x and z.</summary>
    public Tile[] tiles { get; }

    /// <summary>The coarse mesh, or null.</summary>
    public Node? combinTerObj { get; private set; }

    private string FarGroundName => RegionFile.FarGroundOf(scene.sceneID, regionX, regionY);

    /// <summary>Creates a region of bare ground.</summary>
    public static Region Create(GameScene scene, int x, int y) => new(scene, new() { X = x, Y = y });

    /// <summary>
    /// Reads a region's file into a scene. In a damaged file, the tiles before the damage are kept and the others stay bare.
    /// </summary>
    public static Region Read(byte[] bytes, GameScene scene)
    {
        var file = new RegionFile();
        try
        {
            file.Read(bytes);
        }
        catch (Exception error)
        {
            LogSystem.LogError("地域文件读取失败,请检查地域文件是否损坏。文件:", RegionFile.NameOf(scene.sceneID, file.X, file.Y), " ", error.Message);
        }
        return new(scene, file);
    }

    /// <summary>The tile at a position, or null.</summary>
    public Tile? GetTileAt(float worldX, float worldZ)
    {
        var config = scene.terrainConfig;
        int column = (int)MathF.Floor((worldX - actualX + config.regionSize / 2f) / config.tileSize);
        int row = (int)MathF.Floor((worldZ - actualY + config.regionSize / 2f) / config.tileSize);
        int side = config.tileCountPerSide;
        return (uint)column < (uint)side && (uint)row < (uint)side ? tiles[column + row * side] : null;
    }

    public GameObjectUnit? FindUint(int createID)
    {
        foreach (var tile in tiles)
            if (tile.FindUnit(createID) is { } unit)
                return unit;
        return null;
    }

    public void UpdateViewRange()
    {
        foreach (var tile in tiles)
            tile.UpdateViewRange();
    }

    /// <summary>Passes the tiles and things near the viewer to the scene.</summary>
    public void Update(Vector3 viewer)
    {
        foreach (var tile in tiles)
        {
            if (!scene.ContainTile(tile))
            {
                tile.viewDistance = GameScene.FlatDistance(viewer, tile.position);
                if (scene.terrainConfig.isShowAll || tile.viewDistance < tile.far)
                    scene.AddTile(tile);
            }
            tile.UpdateUnitPerTile(viewer);
        }

        if (!_hasRequestedFarGround)
            LoadFarGround();
        ChooseGround();
    }

    /// <summary>Shows changed heights on the tiles that are loaded.</summary>
    public void ShowHeights()
    {
        _groundFromHeights.OrNull()?.Release();
        _groundFromHeights = GroundFromHeights();
        foreach (var tile in tiles)
            if (tile.terrain != null)
                tile.terrain.terrainRenderer!.Mesh = _groundFromHeights;
    }

    internal void Destroy()
    {
        foreach (var tile in tiles)
            tile.Destroy();
        foreach (var material in _materials)
            material.Material.Release();
        ResourceManager.DestroyModel(combinTerObj, bCacheObject: false, poolName: null);
    }

    /// <summary>The material of all its tiles with these textures.</summary>
    internal SplatMaterial MaterialOf(Splat[] splats)
    {
        if (_materials.Find(material => material.HasSplats(splats)) is { } existing)
            return existing;
        var material = new SplatMaterial($"{regionX}_{regionY}", splats, scene.terrainConfig);
        _materials.Add(material);
        scene.Assets.Load<Texture>(RegionFile.WeightsOf(scene.sceneID, regionX, regionY), TYPERES.ETE_TEXTURE2D_PNG, material.SetWeights);
        return material;
    }

    /// <summary>The stored mesh if it fits the tiles; otherwise one made from the scene's heights.</summary>
    internal Mesh ChooseMesh(Mesh? stored)
    {
        if (stored != null && stored.SubMeshCount == tiles.Length)
            return stored;
        return _groundFromHeights.OrNull() ?? (_groundFromHeights = GroundFromHeights());
    }

    private Mesh GroundFromHeights()
    {
        var (config, heights) = (scene.terrainConfig, scene.terrainData);
        return TileMesh.BuildRegion($"{regionX}_{regionY}", tiles.Select(static tile => tile.position), config.tileSize,
            (x, z) => heights.GetHeightAt(new(x, 0, z), config));
    }

    private void AddTile(TileRecord record)
    {
        int side = scene.terrainConfig.tileCountPerSide;
        int column = record.X + side / 2, row = record.Y + side / 2;
        if ((uint)column >= (uint)side || (uint)row >= (uint)side)
        {
            LogSystem.LogError("region ", regionX, "_", regionY, " has no place for tile ", record.X, "_", record.Y);
            return;
        }

        var tile = new Tile(this, record);
        foreach (var unit in record.Units)
        {
            // Lamps are only needed for baking, and merged things are part of another one.
            if (unit.Type != UnitType.UnitType_Light && unit.MergedInto < 0 || GameScene.SampleMode)
                tile.units.Add(scene.GetOrCreateUnit(unit));
        }
        tiles[column + row * side] = tile;
    }

    /// <summary>Units can walk on missing tiles, too, so there must be visible ground.</summary>
    private void AddBareTiles()
    {
        LogSystem.LogError("tile data missing!");
        int side = scene.terrainConfig.tileCountPerSide;
        for (int i = 0; i < tiles.Length; i++)
            tiles[i] ??= new(this, new(i % side - side / 2, i / side - side / 2));
    }

    private void LoadFarGround()
    {
        _hasRequestedFarGround = true;
        scene.terrainConfig.useTerrainCombine &= scene.terrainConfig.enableTerrain;
        if (!scene.terrainConfig.enableTerrain || !_hasFarGround)
            return;
        ResourceManagerEx.LoadRes(FarGroundName, args =>
        {
            if (scene.destroyed)
                ResourceManager.UnloadAsset(args[0]);
            else if (CacheObjects.Instantiate(args[0], new(actualX, 0, actualY), Quaternion.Identity) is { } ground)
                SetUpFarGround(ground);
        }, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }

    private void SetUpFarGround(Node ground)
    {
        combinTerObj = ground;
        ground.SetParent(GameScene.terrainCombineRoot);
        scene.terrainConfig.useTerrainCombine = true;
        if (ground.GetComponent<MeshRenderer>() is not { } renderer)
            return;
        renderer.CastsShadows = renderer.ReceivesShadows = false;
        renderer.Lightmap = tiles[0].lightmapPrototype.lightmapIndex;
        renderer.LightmapPlace = scene.terrainConfig.PlaceOfRegion(regionX, regionY);
    }

    /// <summary>Chooses between the tiles' own ground and the coarse mesh.</summary>
    private void ChooseGround()
    {
        if (combinTerObj == null)
            return;
        bool isCulled = scene.terrainConfig.enableCulling && !scene.terrainConfig.isShowAll, hasFarTiles = false;
        foreach (var tile in tiles)
        {
            bool isNear = tile.visible && (!isCulled || tile.terrain.OrNull()?.lodLevel < lowestLevel);
            tile.ShowGround(isNear);
            hasFarTiles |= !isNear;
        }
        combinTerObj.Active = isCulled && hasFarTiles;
    }
}
