using System.Numerics;
using Orrin.Client.Scene.Regions;
using Orrin.Client.Scene.Terrain;

namespace Orrin.Client.Scene.Files;

/// <summary>
/// All tiles of a scene that a tool is making. Add things by their world position, give each tile its ground textures, and write one file
/// for each region.
/// </summary>
/// <remarks>
/// To make a scene: fill a <see cref="SceneFile"/> (heights as <see cref="TerrainData"/>, cells by
/// <see cref="Walking.TerrainWalkableData.Build"/>, plants as <see cref="Grass.DetailDataBase"/>), make its ground, add the things, and
/// store a mesh from <see cref="TileMesh"/> and a picture of weights for each of <see cref="Regions"/>. Add all things before you write the
/// scene's file, which stores their highest id.
/// </remarks>
public sealed class SceneGround
{
    private readonly SceneFile _scene;
    private readonly TerrainConfig _config;
    private readonly RegionFile[] _regions;

    /// <param name="scene">Needs its sizes, id and lightmaps. The numbers of regions and of tiles along a side must be odd.</param>
    public SceneGround(SceneFile scene)
    {
        _scene = scene;
        _config = scene.Config;
        _config.DeriveSizes();
        if (_config.tileCountPerSide % 2 == 0 || _config.reginColumns % 2 == 0 || _config.reginRows % 2 == 0)
            throw new ArgumentException("a scene needs odd numbers of regions and tiles, as they are counted from the middle");
        var columns = Centred(_config.reginColumns);
        _regions = [.. Centred(_config.reginRows).SelectMany(y => columns.Select(x => MakeRegion(x, y)))];
    }

    /// <summary>All regions with the world positions of their tiles' centres.</summary>
    public IEnumerable<(RegionFile Region, Vector3[] Centres)> Regions =>
        _regions.Select(region => (region, region.Tiles.Select(tile => CentreOf(region, tile)).ToArray()));

    /// <summary>The tile under a position, or null beyond the ground.</summary>
    public TileRecord? TileAt(Vector3 position)
    {
        int column = (int)MathF.Floor((position.X + _config.sceneWidth / 2f) / _config.tileSize);
        int row = (int)MathF.Floor((position.Z + _config.sceneHeight / 2f) / _config.tileSize);
        int side = _config.tileCountPerSide;
        if (column < 0 || row < 0 || column >= side * _config.reginColumns || row >= side * _config.reginRows)
            return null;
        var region = _regions[column / side + row / side * _config.reginColumns];
        return region.Tiles[column % side + row % side * side];
    }

    /// <summary>Adds a thing to the tile under it. A thing without an id gets the next one.</summary>
    public void Add(UnitRecord unit)
    {
        if (unit.Id == 0)
            unit.Id = _scene.LastUnitId + 1;
        _scene.LastUnitId = Math.Max(_scene.LastUnitId, unit.Id);
        var tile = TileAt(unit.Position) ?? throw new ArgumentException($"{unit.Template} at {unit.Position} stands beyond the ground");
        tile.Units.Add(unit);
    }

    /// <summary>The region files with their asset names.</summary>
    public IEnumerable<(string Name, byte[] Bytes)> Write() =>
        _regions.Select(region => (RegionFile.NameOf(_scene.SceneId, region.X, region.Y), region.Write()));

    private static IEnumerable<int> Centred(int count) => Enumerable.Range(-(count / 2), count);

    private RegionFile MakeRegion(int x, int y)
    {
        var region = new RegionFile { SceneId = _scene.SceneId, X = x, Y = y, LightmapCount = _scene.LightmapCount };
        foreach (int row in Centred(_config.tileCountPerSide))
        {
            foreach (int column in Centred(_config.tileCountPerSide))
                region.Tiles.Add(new(column, row) { Lightmap = _scene.LightmapCount > 0 ? LightmapOf(x, y, column, row) : null });
        }
        return region;
    }

    /// <summary>All tiles share one lightmap of the whole ground. The highest z is at the bottom of the picture.</summary>
    private LightmapPrototype LightmapOf(int regionX, int regionY, int x, int y)
    {
        int side = _config.tileCountPerSide;
        var count = new Vector2(side * _config.reginColumns, side * _config.reginRows);
        float column = regionX * side + x + (count.X - 1) / 2, row = regionY * side + y + (count.Y - 1) / 2;
        return new() { lightmapIndex = 0,
            lightmapTilingOffset = new(1 / count.X, 1 / count.Y, column / count.X, (count.Y - 1 - row) / count.Y) };
    }

    private Vector3 CentreOf(RegionFile region, TileRecord tile) =>
        new(region.X * _config.regionSize + tile.X * _config.tileSize, 0, region.Y * _config.regionSize + tile.Y * _config.tileSize);
}
