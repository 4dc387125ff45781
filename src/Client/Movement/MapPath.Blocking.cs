using Orrin.Client.Scene.Terrain;
using Orrin.Client.Units;

namespace Orrin.Client.Movement;

/// <summary>What blocks cells for a while: units that stand there, and shut doors and gates.</summary>
public sealed partial class MapPath
{
    /// <summary>How many units stand on a cell, and how many things shut it.</summary>
    private readonly Dictionary<(int X, int Z), int> _units = [];
    private readonly Dictionary<(int X, int Z), int> _walls = [];
    private readonly Dictionary<DynamicUnit, (int X, int Z)> _places = [];

    public bool IsValidWalkForDynamicGrid(int x, int z) => !_units.ContainsKey((x, z));

    public bool IsValidWalkForDynamicWallGrid(int x, int z) => _walls.Count == 0 || !_walls.ContainsKey((x, z));

    /// <summary>Blocks the cells on which a unit stands now in place of those where it stood, or frees them.</summary>
    public void SetDynamicCollisionForDynamic(DynamicUnit unit, bool isRemove)
    {
        if (_places.Remove(unit, out var old))
            SetDynamicCollision(old, unit.collisionSize, isRemove: true);
        if (isRemove)
            return;
        var cell = ((int)MathF.Floor(unit.position.X) + _width / 2, (int)MathF.Floor(unit.position.Z) + _height / 2);
        _places.Add(unit, cell);
        SetDynamicCollision(cell, unit.collisionSize, isRemove: false);
    }

    /// <summary>Blocks or frees a square of cells, up to a number of cells to each side.</summary>
    public void SetDynamicCollision((int X, int Z) gridCoord, int size, bool isRemove)
    {
        for (int x = gridCoord.X - size; x <= gridCoord.X + size; x++)
        {
            for (int z = gridCoord.Z - size; z <= gridCoord.Z + size; z++)
                Count(_units, (x, z), isRemove ? -1 : 1);
        }
    }

    /// <summary>Shuts or opens cells, listed by x and z. A cell that two things shut stays shut until both are open.</summary>
    public void SetDynamicCollisionForStatic(int[,] grids, bool isRemove)
    {
        for (int i = 0; i < grids.GetLength(0); i++)
        {
            var cell = (X: grids[i, 0], Z: grids[i, 1]);
            if (isRemove || !_walls.ContainsKey(cell) || !IsBlockedAnyway(cell))
                Count(_walls, cell, isRemove ? -1 : 1);
        }
    }

    private bool IsBlockedAnyway((int X, int Z) cell) =>
        gridDatas?.GetWalkMarker(cell.X, cell.Z, 0) is { } marker
        && (TerrainConfig.GetWalkMarkForR(marker) || TerrainConfig.GetWalkMarkForY(marker));

    private void ClearBlocking()
    {
        _units.Clear();
        _walls.Clear();
        _places.Clear();
    }

    private static void Count(Dictionary<(int X, int Z), int> counts, (int X, int Z) cell, int change)
    {
        int count = counts.GetValueOrDefault(cell) + change;
        if (count > 0)
            counts[cell] = count;
        else
            counts.Remove(cell);
    }
}
