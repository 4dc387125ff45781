using System.Numerics;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Units;

namespace Orrin.Client.Movement;

/// <summary>Temporary obstacles on the grid: units and walls. Closed doors, closed gates and some buildings count as walls.</summary>
public sealed partial class MapPath
{
    /// <summary>A unit this near to a wall's edge isn't inside the wall.</summary>
    private const float WallMargin = 0.5f;

    /// <summary>The cells that units block, and those that walls block, each with the number of its obstacles.</summary>
    private readonly Dictionary<(int X, int Z), int> _units = [];
    private readonly Dictionary<(int X, int Z), int> _walls = [];
    private readonly Dictionary<DynamicUnit, Square> _unitSquares = [];

    /// <param name="X">The lowest cell on this axis; likewise Z.</param>
    /// <param name="Size">The length of a side in cells.</param>
    /// <param name="IsWall">Blocks automatic paths, too.</param>
    private readonly record struct Square(int X, int Z, int Size, bool IsWall);

    public bool IsValidWalkForDynamicGrid(int x, int z) => !_units.ContainsKey((x, z));

    public bool IsValidWalkForDynamicWallGrid(int x, int z) => _walls.Count == 0 || !_walls.ContainsKey((x, z));

    /// <summary>Whether a wall blocks the cell.</summary>
    public bool HasWall(Vector3 position) => CellOf(position) is var (x, z) && !IsValidWalkForDynamicWallGrid(x, z);

    /// <summary>Whether a unit there is inside a gate or a building, such as after a leap, and not just at its edge.</summary>
    public bool IsInsideWall(Vector3 position) =>
        HasWall(position + WallMargin * Vector3.UnitX) && HasWall(position - WallMargin * Vector3.UnitX)
        && HasWall(position + WallMargin * Vector3.UnitZ) && HasWall(position - WallMargin * Vector3.UnitZ);

    /// <summary>Moves a unit's obstacle to its current cells, or removes it. A building counts as a wall.</summary>
    public void SetDynamicCollisionForDynamic(DynamicUnit unit, bool isRemove)
    {
        Square? now = isRemove ? null : SquareOf(unit), old = _unitSquares.TryGetValue(unit, out var known) ? known : null;
        if (now == old)
            return;
        if (old is { } oldSquare)
            Count(oldSquare, -1);
        _unitSquares.Remove(unit);
        if (now is not { } newSquare)
            return;
        Count(newSquare, 1);
        _unitSquares.Add(unit, newSquare);
    }

    /// <summary>Blocks or frees a square of cells around the given one.</summary>
    /// <param name="size">The number of cells on each side of the middle one.</param>
    public void SetDynamicCollision((int X, int Z) gridCoord, int size, bool isRemove) =>
        Count(new Square(gridCoord.X - size, gridCoord.Z - size, 2 * size + 1, IsWall: false), isRemove ? -1 : 1);

    /// <summary>Closes or opens cells, given as rows of x and z. A free cell that two objects close stays closed until both open.</summary>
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

    /// <summary>A character stands on the middle cell of its square. The square of a building is exactly as wide as its walls.</summary>
    private Square SquareOf(DynamicUnit unit)
    {
        bool isWall = unit.WallRadius > 0;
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
        _unitSquares.Clear();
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
