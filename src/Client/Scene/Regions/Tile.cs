/*
 * Holds one tile's place, textures and units, and loads, shows and hides its ground. Region.Update
 * passes a tile nearer than its far distance to the scene. The first call of Visible starts the
 * load, and MakeGround builds the terrain when the mesh arrives. From then on, Visible, Invisible
 * and the region's choice between this ground and its coarse mesh all go through ShowGround. Units
 * are checked on their own, even while the tile is hidden.
 */
using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Regions;

/// <summary>A square of the scene's ground, and the things on it. Things have view distances of their own.</summary>
public sealed class Tile
{
    private readonly GameScene _scene;
    private readonly Splat[] _splats;
    private bool _isLoading;

    internal Tile(Region region, TileRecord record)
    {
        this.region = region;
        _scene = region.scene;
        (tileX, tileY) = (record.X, record.Y);
        name = NameOf(region.regionX, region.regionY, tileX, tileY);
        key = _scene.GetTileKey(region.regionX, region.regionY, tileX, tileY);
        var config = _scene.terrainConfig;
        // Tile coordinates count from the region's middle. With tiles of 32 and 5 per side, region
        // 1 has its centre at 160, so tile -2 lies at 160 - 64 = 96.
        position = new(tileX * config.tileSize + region.actualX, config.defaultTerrainHeight, tileY * config.tileSize + region.actualY);
        lightmapPrototype = record.Lightmap ?? new();
        _splats = new Splat[config.spaltsmapLayers];
        // A short texture list is filled up with the base splat, and surplus textures are ignored.
        for (int i = 0; i < _splats.Length; i++)
            _splats[i] = i < record.Textures.Count ? _scene.GetSplat(record.Textures[i]) : config.baseSplat;
        // Only sets the tile's own range here, since the region adds the units afterwards.
        UpdateViewRange();
    }

    public Region region { get; }

    public string name { get; }

    public int key { get; }

    public int tileX { get; }

    public int tileY { get; }

    /// <summary>The tile's centre, at the scene's default height.</summary>
    public Vector3 position { get; }

    public LightmapPrototype lightmapPrototype { get; }

    public List<GameObjectUnit> units { get; } = [];

    /// <summary>Null until the ground is loaded, which begins when the tile is first shown.</summary>
    public LODTerrain? terrain { get; private set; }

    public bool visible { get; private set; }

    /// <summary>The tile appears within this distance from the viewer.</summary>
    public float far { get; private set; }

    /// <summary>The distance from the viewer.</summary>
    public float viewDistance;

    public static string NameOf(int regionX, int regionY, int tileX, int tileY) => $"PerTile_{regionX}_{regionY}_{tileX}_{tileY}";

    public GameObjectUnit? FindUnit(int createID) => units.Find(unit => unit.createID == createID);

    public void UpdateViewRange()
    {
        far = _scene.terrainConfig.tileCullingDistance * _scene.terrainConfig.tileCullingFactor;
        units.ForEach(unit => unit.UpdateViewRange());
    }

    /// <summary>Adds the things within their view distance to the scene.</summary>
    public void UpdateUnitPerTile(Vector3 viewer)
    {
        var config = _scene.terrainConfig;
        foreach (var unit in units)
        {
            // A unit with a combine parent is skipped outside sample mode, even when it is near.
            if (unit.active || unit.combineParentUnitID >= 0 && !GameScene.SampleMode)
                continue;
            unit.viewDistance = GameScene.FlatDistance(viewer, unit.center);
            if (config.enableCulling && !config.isShowAll && unit.viewDistance >= unit.near)
                continue;
            unit.willRemoved = false;
            _scene.CreateStaticUnit(unit);
        }
    }

    public void Update()
    {
        if (terrain == null)
            return;
        terrain.lodLevel = _scene.terrainConfig.terrainLODConfig.LevelAt(viewDistance);
        terrain.Refresh();
    }

    public void Visible()
    {
        // Set before the ground exists, because MakeGround reads it when the load ends.
        visible = true;
        if (terrain != null)
            ShowGround(region.combinTerObj == null);
        else if (!_isLoading)
            LoadGround();
    }

    public void Invisible()
    {
        terrain.OrNull()?.CancelBake();
        ShowGround(false);
        // Region.ChooseGround counts a tile that isn't visible as far, so the coarse mesh can
        // stand in for it.
        visible = false;
    }

    /// <summary>Shows or hides the tile's own ground, but not the region's coarse mesh.</summary>
    internal void ShowGround(bool isShown)
    {
        if (terrain != null && terrain.Node.Active != isShown)
            terrain.Node.Active = isShown;
    }

    internal void Destroy()
    {
        terrain.OrNull()?.Node.DestroyNow();
        foreach (var unit in units)
            _scene.RemoveStaticUnit(unit, destroy: true);
        units.Clear();
    }

    private void LoadGround()
    {
        // Keeps repeated calls of Visible from starting a second load before the first one ends.
        _isLoading = true;
        _scene.Assets.Load<Mesh>(RegionFile.GroundOf(_scene.sceneID, region.regionX, region.regionY), TYPERES.ETE_ACTION, mesh =>
        {
            _isLoading = false;
            MakeGround(region.ChooseMesh(mesh));
        });
    }

    private void MakeGround(Mesh mesh)
    {
        // A stored mesh is only accepted with one submesh per tile, so the tile's index in the
        // region goes along with it.
        int index = Array.IndexOf(region.tiles, this);
        var ground = LODTerrain.CreateTerrainGameObject(name, GameScene.terrainRoot, mesh, index,
            region.MaterialOf(_splats), _scene.terrainConfig);
        // Drops the default height from the position, as the mesh is built from the scene's
        // heights.
        ground.Node.Position = position with { Y = 0 };
        if (lightmapPrototype.lightmapIndex >= 0)
            lightmapPrototype.ApplyTo(ground.terrainRenderer!);
        terrain = ground;
        // The tile may have been hidden, or the coarse mesh may have arrived, during the load.
        ShowGround(visible && region.combinTerObj == null);
    }
}
