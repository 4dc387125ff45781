using System.Numerics;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Units;

namespace Orrin.Client.Movement;

/// <summary>What blocks cells for a while: units that stand there, shut doors and gates, and buildings that can fall.</summary>
public sealed partial class MapPath
{
    /// <summary>A way that ends at a wall may end so far in it.</summary>
    private const float Edge = 0.5f;

    /// <summary>How many units stand on a cell, and how many things shut it.</summary>
    private readonly Dictionary<(int X, int Z), int> _units = [];
    private readonly Dictionary<(int X, int Z), int> _walls = [];
    private readonly Dictionary<DynamicUnit, Square> _places = [];

    /// <param name="X">The lowest cell.</param>
    /// <param name="Size">So many cells to each side.</param>
    /// <param name="IsWall">Nobody walks through it, not even on an automatic way.</param>
    private readonly record struct Square(int X, int Z, int Size, bool IsWall);

    public bool IsValidWalkForDynamicGrid(int x, int z) => !_units.ContainsKey((x, z));

    public bool IsValidWalkForDynamicWallGrid(int x, int z) => _walls.Count == 0 || !_walls.ContainsKey((x, z));

    /// <summary>A gate or a building shuts the cell there.</summary>
    public bool IsShut(Vector3 place) => CellOf(place) is var (x, z) && !IsValidWalkForDynamicWallGrid(x, z);

    /// <summary>Whoever stands there is within a gate or a building, such as after a leap, and not just at its edge.</summary>
    public bool IsCaught(Vector3 place) =>
        IsShut(place + Edge * Vector3.UnitX) && IsShut(place - Edge * Vector3.UnitX)
        && IsShut(place + Edge * Vector3.UnitZ) && IsShut(place - Edge * Vector3.UnitZ);

    /// <summary>
    /// Blocks the cells on which a unit stands now in place of those where it stood, or frees them. A building shuts them.
    /// </summary>
    public void SetDynamicCollisionForDynamic(DynamicUnit unit, bool isRemove)
    {
        Square? now = isRemove ? null : SquareOf(unit), old = _places.TryGetValue(unit, out var known) ? known : null;
        if (now == old)
            return;
        if (old is { } left)
            Count(left, -1);
        _places.Remove(unit);
        if (now is not { } taken)
            return;
        Count(taken, 1);
        _places.Add(unit, taken);
    }

    /// <summary>Blocks or frees a square of cells, up to a number of cells to each side.</summary>
    public void SetDynamicCollision((int X, int Z) gridCoord, int size, bool isRemove) =>
        Count(new Square(gridCoord.X - size, gridCoord.Z - size, 2 * size + 1, IsWall: false), isRemove ? -1 : 1);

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

    /// <summary>A person blocks the cell on which he stands, and those around it; a building is exactly as wide as its walls.</summary>
    private Square SquareOf(DynamicUnit unit)
    {
        bool isWall = unit.Walls > 0;
        var (x, z) = isWall
            ? ((int)MathF.Round(unit.position.X), (int)MathF.Round(unit.position.Z))
            : ((int)MathF.Floor(unit.position.X), (int)MathF.Floor(unit.position.Z));
        return new(x + _width / 2 - unit.collisionSize, z + _height / 2 - unit.collisionSize,
            2 * unit.collisionSize + (isWall ? 0 : 1), isWall);
    }

    private void Count(Square square, int change)
    {
        for (int x = square.X; x < square.X + square.Size; x++)
        {
            for (int z = square.Z; z < square.Z + square.Size; z++)
                Count(square.IsWall ? _walls : _units, (x, z), change);
        }
    }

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
