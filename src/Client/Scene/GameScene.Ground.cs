using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Regions;
using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene;

/// <summary>The regions of the scene, and those of their tiles that are near the viewer.</summary>
public partial class GameScene
{
    private readonly Dictionary<GroundTexture, Splat> _splats = [];

    /// <summary>All regions by their key; null while a region's file is loading.</summary>
    public Dictionary<int, Region?> regionsMap { get; } = [];

    public List<Tile> tiles { get; } = [];

    public Dictionary<int, Tile> tilesMap { get; } = [];

    public static int GetRegionKey(int regionX, int regionY) => regionY + regionX * 10 + 22;

    public bool AddTile(Tile tile)
    {
        if (!tilesMap.TryAdd(tile.key, tile))
            return false;
        tiles.Add(tile);
        return true;
    }

    public bool ContainTile(Tile tile) => tilesMap.ContainsKey(tile.key);

    /// <summary>Hides a tile. It stays with its region and comes back when the viewer does.</summary>
    public void RemoveTile(Tile tile)
    {
        if (!tilesMap.Remove(tile.key))
            return;
        tile.Invisible();
        tiles.Remove(tile);
    }

    /// <summary>The tile under a position, or null.</summary>
    public Tile? GetTileAt(Vector3 worldPosition)
    {
        float size = terrainConfig.regionSize;
        int x = (int)MathF.Floor((worldPosition.X + size / 2) / size), y = (int)MathF.Floor((worldPosition.Z + size / 2) / size);
        return regionsMap.GetValueOrDefault(GetRegionKey(x, y))?.GetTileAt(worldPosition.X, worldPosition.Z);
    }

    /// <summary>The neighbour of a tile; null if there is none near the viewer. Each part of the direction is −1, 0 or 1.</summary>
    public Tile? GetNeighborTile(Tile tile, int dirX, int dirY) =>
        tilesMap.GetValueOrDefault(GetNeighborKey(tile.region.regionX, tile.region.regionY, tile.tileX, tile.tileY, dirX, dirY));

    public int GetNeighborKey(int regX, int regY, int tileX, int tileY, int dirX, int dirY)
    {
        (regX, tileX) = Wrap(regX, tileX + dirX);
        (regY, tileY) = Wrap(regY, tileY + dirY);
        return GetTileKey(regX, regY, tileX, tileY);

        (int Region, int Tile) Wrap(int region, int tile)
        {
            int half = (terrainConfig.tileCountPerSide - 1) / 2;
            return tile < -half ? (region - 1, half) : tile > half ? (region + 1, -half) : (region, tile);
        }
    }

    internal int GetTileKey(int regionX, int regionY, int tileX, int tileY) =>
        (regionX + terrainConfig.reginRows) * 1000 + (regionY + terrainConfig.reginColumns) * 100
        + (tileX + terrainConfig.tileCountPerSide) * 10 + tileY + terrainConfig.tileCountPerSide;

    /// <summary>The ground texture, shared by all tiles that have it.</summary>
    internal Splat GetSplat(GroundTexture texture)
    {
        if (_splats.TryGetValue(texture, out var splat))
            return splat;
        splat = new Splat { key = texture.Key, tilingOffset = texture.TilingOffset };
        splat.Load(Assets, withBumps: terrainConfig.bumpCount > 0);
        return _splats[texture] = splat;
    }

    private void UpdateRegions()
    {
        ChooseNearGround();
        foreach (var region in regionsMap.Values)
            region?.Update(eyePos);
        // Tiles appear from the end of the list, so the nearest one must be the last.
        tiles.Sort(static (a, b) => b.viewDistance.CompareTo(a.viewDistance));
    }

    private void LoadRegions()
    {
        var (columns, rows) = ((terrainConfig.reginColumns - 1) / 2, (terrainConfig.reginRows - 1) / 2);
        for (int x = -columns; x <= columns; x++)
        {
            for (int y = -rows; y <= rows; y++)
                LoadRegion(x, y);
        }
    }

    private void LoadRegion(int x, int y)
    {
        int key = GetRegionKey(x, y);
        if (!regionsMap.TryAdd(key, null))
            return;
        _pendingRegions++;
        ResourceManagerEx.LoadRegionData(RegionFile.NameOf(sceneID, x, y), this, args =>
        {
            _pendingRegions--;
            var region = args is [Region read] ? read : null;
            if (destroyed || (region?.regionX, region?.regionY) != (x, y))
            {
                region?.Destroy();
                region = destroyed ? null : Region.Create(this, x, y);
            }
            if (region is not null)
                regionsMap[key] = region;
        });
    }

    /// <summary>
    /// Where regions have a coarse mesh, the tiles around the viewer show their detailed ground, and the coarse mesh is left out there.
    /// </summary>
    private void ChooseNearGround()
    {
        if (!terrainConfig.useTerrainCombine || GetTileAt(ClampToMap(eyePos)) is not { } viewerTile)
            return;
        // The range is in tiles, from the middle of the viewer's tile. Every tile in it must be visible from everywhere on the viewer's
        // tile.
        float size = terrainConfig.tileSize, range = Math.Max(1.5f, Math.Min(terrainConfig.tileRange + 0.5f, viewerTile.far / size - 1));
        // The coarse mesh stays until the tiles are loaded. The 0.01 covers rounding errors of graphics cards.
        foreach (var region in regionsMap.Values)
            foreach (var tile in region?.tiles ?? [])
                if (!tile.visible || tile.terrain.OrNull() is null)
                    range = Math.Min(range, FlatDistance(tile.position, viewerTile.position) / size - 0.01f);
        foreach (var tile in tiles)
        {
            if (tile.terrain.OrNull() is not { } ground)
                continue;
            float distance = FlatDistance(tile.position, viewerTile.position) / size;
            ground.lodLevel = distance < range ? 0 : Region.lowestLevel;
            if (distance < 1.5f)
                ground.Bake();
            else
                ground.CancelBake();
        }
        Shader.Globals.Set("_TileCenterPos", new Vector4(viewerTile.position.X, size, viewerTile.position.Z, range * size));
    }

    /// <summary>A position on the nearest tile. The camera of a cutscene may be off the map.</summary>
    private Vector3 ClampToMap(Vector3 position)
    {
        var corner = new Vector3(terrainConfig.reginColumns, 0, terrainConfig.reginRows) * (terrainConfig.regionSize / 2f);
        var middle = new Vector3(terrainConfig.tileSize, 0, terrainConfig.tileSize) / 2;
        return Vector3.Clamp(position, middle - corner, corner - middle);
    }

    private void UpdateTiles()
    {
        int remaining = loadSceneComplate ? TilesPerFrame : TilesPerFrameWhileLoading;
        for (int i = tiles.Count - 1; i >= 0; i--)
        {
            var tile = tiles[i];
            tile.viewDistance = FlatDistance(eyePos, tile.position);
            if (terrainConfig.enableCulling && tile.viewDistance > tile.far + TileRemovalMargin)
            {
                RemoveTile(tile);
                continue;
            }
            tile.Update();
            if (!tile.visible && remaining-- > 0)
                tile.Visible();
        }
        _hasHiddenTiles = remaining < 0;
    }
}
