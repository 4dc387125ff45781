using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Scene.Walking;

namespace Orrin.Client.Scene;

/// <summary>
/// Where units can stand, step and land, and how high the ground is. Rows and columns count the cells of the walkable grid from the lowest
/// x and z. Positions outside the grid count as blocked.
/// </summary>
public partial class GameScene
{
    private const float MinReportedWallHeight = 30;

    /// <summary>A floor that is further below a position than this doesn't belong to it.</summary>
    private const float MaxFloorDepth = 1000;

    private readonly List<Vector3> _crossedCells = [];

    /// <summary>Whether a unit of this height can stand there.</summary>
    public bool IsValidForWalk(Vector3 worldPostion, int collisionSize, int canMoveHeight, float modelHeight)
    {
        if (!TryGetCell(worldPostion, out int row, out int col))
            return false;
        int floor = GetApexFloor(row, col, worldPostion.Y, canMoveHeight, out _, out _);
        return terrainWalkableData!.GetFloorSpace(row, col, floor) >= modelHeight
            && (floor != 0 || !IsDynamicallyBlocked(row, col, ignoreUnits: false))
            && GetFloorCanMove(row, col, floor, collisionSize, out _);
    }

    /// <summary>Whether a unit can go straight from one position to another.</summary>
    /// <param name="isWall">Always false.</param>
    /// <param name="diffHeight">The height of the top of a high wall that was found in the way; else 0.</param>
    public bool IsValidForWalk(
        Vector3 srcPos, Vector3 dstPos, float canMoveHeight, int collisionSize, float modelHeight, out bool isWall, out float diffHeight,
        bool ignoreDynamicGrid = false)
    {
        isWall = false;
        diffHeight = 0;
        if (!TryGetCell(srcPos, out int srcX, out int srcZ) || !TryGetCell(dstPos, out int dstX, out int dstZ))
            return false;

        var cells = GetTowPosAllIntersectGrid(srcX, srcPos.Y, srcZ, dstX, dstPos.Y, dstZ);
        for (int i = 0; i < cells.Count; i++)
        {
            var (row, col) = ((int)cells[i].X, (int)cells[i].Z);
            int floor = GetApexFloor(row, col, cells[i].Y, canMoveHeight, out float height, out _);
            float above = cells[i].Y - height;
            if (above + modelHeight > terrainWalkableData!.GetFloorSpace(row, col, floor))
                return false;

            bool isOnFloor = above <= canMoveHeight;
            if (isOnFloor ? !CanStandOn(row, col, floor, collisionSize, ignoreDynamicGrid) : IsBlocked(row, col, floor))
                return false;
            if (i + 1 < cells.Count && !CanEnter(cells[i + 1], height, isOnFloor, canMoveHeight, collisionSize, ref diffHeight))
                return false;
        }
        return true;
    }

    /// <summary>
    /// The floor that belongs to a height: the highest one within the range, else the nearest below. A floor at exactly 0 counts as none.
    /// </summary>
    /// <param name="dontMove">True if no floor belongs to the height. The result is then the ground floor.</param>
    public int GetApexFloor(int row, int col, float y, float heightRange, out float height, out bool dontMove)
    {
        height = 0;
        dontMove = false;
        if (terrainWalkableData is not { } grid)
            return 0;

        int chosen = 0;
        float nearest = MaxFloorDepth;
        for (int floor = grid.GetFloorCount() - 1; floor >= 0; floor--)
        {
            float floorHeight = grid.GetFloorHeight(row, col, floor);
            if (floorHeight == TerrainWalkableData.HEIGHT_NULL)
                continue;
            float above = y - floorHeight;
            if (MathF.Abs(above) <= heightRange)
            {
                height = floorHeight;
                chosen = floor;
                break;
            }
            if (above > 0 && above < nearest)
                (height, chosen, nearest) = (floorHeight, floor, above);
        }
        if (height != 0)
            return chosen;

        dontMove = true;
        height = grid.GetFloorHeight(row, col, 0);
        return 0;
    }

    /// <summary>The highest floor within reach of a height, else the ground floor.</summary>
    public int GetSimpleFloor(int row, int col, float y, float canMoveHeight)
    {
        for (int floor = (terrainWalkableData?.GetFloorCount() ?? 0) - 1; floor > 0; floor--)
            if (MathF.Abs(y - terrainWalkableData!.GetFloorHeight(row, col, floor)) <= canMoveHeight)
                return floor;
        return 0;
    }

    public bool HasMotionSpace(int row, int col, int floor, float diffY, float modeHeight) =>
        terrainWalkableData?.GetFloorSpace(row, col, floor) >= diffY + modeHeight;

    /// <summary>Whether a floor is marked as walkable; false without a grid.</summary>
    public bool GetFloorCanMove(int row, int col, int floor, int collisionSize, out int walkMarker)
    {
        walkMarker = terrainWalkableData?.GetWalkMarker(row, col, floor) ?? TerrainWalkableData.FLOOR_MARKER_MOVE;
        return TerrainConfig.GetWalkMarkForG(walkMarker);
    }

    public bool GetFloorHasWater(int row, int col, int floor) =>
        terrainWalkableData is { } grid && TerrainConfig.GetWalkMarkForW(grid.GetWalkMarker(row, col, floor));

    public bool isValidWalkForStaticGrid(Vector3 worldPostion, int collisionSize) =>
        TryGetCell(worldPostion, out int row, out int col) && GetFloorCanMove(row, col, 0, collisionSize, out _);

    /// <summary>Whether no unit blocks the cell.</summary>
    public bool IsValidWalkForDynamicGrid(int x, int z) => mapPath?.IsValidWalkForDynamicGrid(x, z) ?? true;

    public bool IsValidWalkForDynamicGrid(Vector3 worldPostion) =>
        TryGetCell(worldPostion, out int row, out int col) && IsValidWalkForDynamicGrid(row, col);

    /// <summary>Whether no closed door, closed gate or building blocks the cell.</summary>
    public bool IsValidWalkForDynamicWallGrid(int x, int z) => mapPath?.IsValidWalkForDynamicWallGrid(x, z) ?? true;

    /// <summary>Whether a descending unit may land there. Upper floors always allow it.</summary>
    public bool GetFloorCanFlowDown(Vector3 pos, float canMoveHieght, int collisionSize, out int walkMarker)
    {
        walkMarker = TerrainWalkableData.FLOOR_MARKER_MOVE;
        if (!TryGetCell(pos, out int row, out int col))
            return false;
        if (GetApexFloor(row, col, pos.Y, canMoveHieght, out _, out _) == 0)
            return GetFloorCanMove(row, col, 0, collisionSize, out walkMarker);
        walkMarker = 0;
        return true;
    }

    /// <summary>Whether a unit fits below the ceiling. False without a floor; a floor at 0 or below counts as none.</summary>
    /// <param name="maxHeight">The position's height, or the greatest one at which the unit still fits.</param>
    public bool IsValidForUp(Vector3 worldPos, float canMoveHeight, float modelHeight, out float maxHeight)
    {
        maxHeight = worldPos.Y;
        if (!TryGetCell(worldPos, out int row, out int col))
            return false;
        int floor = GetApexFloor(row, col, worldPos.Y, canMoveHeight, out float height, out _);
        if (height <= 0)
            return false;
        float space = terrainWalkableData!.GetFloorSpace(row, col, floor);
        if (worldPos.Y - height + modelHeight <= space)
            return true;
        maxHeight = space - modelHeight + height;
        return false;
    }

    /// <summary>Whether a floor is marked as water.</summary>
    public bool Underwater(Vector3 postion, int floor) =>
        TryGetCell(postion, out int row, out int col) && GetFloorHasWater(row, col, floor);

    public float SampleHeight(Vector3 worldPosition, bool interpolation = false) => SampleHeight(worldPosition, 0, interpolation);

    /// <summary>The height of a floor; the scene's default height outside the grid, and 0 without a grid.</summary>
    public float SampleHeight(Vector3 worldPosition, int floor, bool interpolation)
    {
        if (terrainWalkableData is not { } grid)
            return 0;
        if (!TryGetCell(worldPosition, out int row, out int col))
            return terrainConfig.defaultTerrainHeight;
        float height = grid.GetFloorHeight(row, col, floor);
        return interpolation ? Interpolate(worldPosition, row, col, floor, withoutFloor: 0) : height;
    }

    /// <summary>The floor that belongs to a position, and its height.</summary>
    public float SampleHeight(Vector3 worldPosition, out int floor, float canMoveHeight, bool interpolation)
    {
        floor = 0;
        if (terrainWalkableData is null)
            return worldPosition.Y;
        if (!TryGetCell(worldPosition, out int row, out int col))
            return terrainConfig.defaultTerrainHeight;
        floor = GetApexFloor(row, col, worldPosition.Y, 2 * canMoveHeight, out float height, out _);
        return interpolation ? Interpolate(worldPosition, row, col, floor, withoutFloor: height) : height;
    }

    /// <summary>A floor's height at a cell that is counted from the middle of the scene.</summary>
    public float SampleHeight(int x, int y, int floor) =>
        terrainWalkableData is { } grid && Math.Abs(x) < grid.HalfWidth && Math.Abs(y) < grid.HalfHeight
            ? grid.GetFloorHeight(x + grid.HalfWidth, y + grid.HalfHeight, floor)
            : terrainConfig.defaultTerrainHeight;

    /// <summary>The ground floor's height at a cell; beyond the far edges, that of the edge.</summary>
    public float SampleHeight(int x, int y) =>
        terrainWalkableData is { } grid
            ? grid.GetFloorHeight(Math.Min(x, 2 * grid.HalfWidth - 1), Math.Min(y, 2 * grid.HalfHeight - 1), 0)
            : terrainConfig.defaultTerrainHeight;

    /// <summary>The middle of a cell, x and z.</summary>
    public Vector2 GetWorldPos(int x, int y)
    {
        var corner = new Vector2(x - terrainWalkableData!.HalfWidth, y - terrainWalkableData.HalfHeight);
        return corner + new Vector2(terrainConfig.gridSize / 2);
    }

    /// <summary>The cells on a straight line, each with the line's height there. The next call overwrites the list.</summary>
    public List<Vector3> GetTowPosAllIntersectGrid(int srcX, float srcY, int srcZ, int dstX, float dstY, int dstZ)
    {
        _crossedCells.Clear();
        _crossedCells.Add(new(srcX, srcY, srcZ));
        var (distanceX, distanceZ) = (Math.Abs(dstX - srcX), Math.Abs(dstZ - srcZ));
        bool isMainlyZ = distanceZ > distanceX;
        var (steps, sideSteps) = isMainlyZ ? (distanceZ, distanceX) : (distanceX, distanceZ);
        if (steps == 0)
            return _crossedCells;

        var (signX, signZ) = (Math.Sign(dstX - srcX), Math.Sign(dstZ - srcZ));
        float rise = (dstY - srcY) / steps;
        var cell = _crossedCells[0];
        int error = 2 * sideSteps - steps;
        for (int i = 0; i < steps; i++)
        {
            bool isSideways = error >= 0;
            if (isSideways)
                error -= 2 * steps;
            error += 2 * sideSteps;
            cell += new Vector3(!isMainlyZ || isSideways ? signX : 0, rise, isMainlyZ || isSideways ? signZ : 0);
            _crossedCells.Add(cell);
        }
        return _crossedCells;
    }

    /// <summary>The cell under a position. The grid's first row and column count as outside.</summary>
    private bool TryGetCell(Vector3 position, out int row, out int col)
    {
        row = col = 0;
        if (terrainWalkableData is not { } grid)
            return false;
        var (x, z) = (MathF.Floor(position.X), MathF.Floor(position.Z));
        if (!(MathF.Abs(x) < grid.HalfWidth && MathF.Abs(z) < grid.HalfHeight))
            return false;
        row = (int)x + grid.HalfWidth;
        col = (int)z + grid.HalfHeight;
        return true;
    }

    private bool IsBlocked(int row, int col, int floor) =>
        TerrainConfig.GetWalkMarkForR(terrainWalkableData!.GetWalkMarker(row, col, floor));

    private bool CanStandOn(int row, int col, int floor, int collisionSize, bool ignoreUnits) =>
        (floor != 0 || !IsDynamicallyBlocked(row, col, ignoreUnits)) && GetFloorCanMove(row, col, floor, collisionSize, out _);

    /// <summary>
    /// Whether a unit, a door, a gate or a building blocks a cell. Units don't count while the role is stuck among them or walks
    /// automatically. The others don't while the role is inside one, so that it can get out.
    /// </summary>
    private bool IsDynamicallyBlocked(int row, int col, bool ignoreUnits)
    {
        bool isOccupied = !ignoreUnits && !IsValidWalkForDynamicGrid(row, col) && !FindRoadTool.isAutoMoving
            && (mainUnit is null || IsValidWalkForDynamicGrid(mainUnit.position));
        return isOccupied || !IsValidWalkForDynamicWallGrid(row, col) && !IsRoleInside(row, col);
    }

    /// <summary>Whether the role stands in this cell already, or inside a door, a gate or a building.</summary>
    private bool IsRoleInside(int row, int col) => mainUnit is { position: var position }
        && (mapPath!.IsInsideWall(position) || TryGetCell(position, out int ownRow, out int ownCol) && (row, col) == (ownRow, ownCol));

    /// <summary>Whether a unit can enter the next cell of its path, from the floor or from the air.</summary>
    private bool CanEnter(Vector3 next, float height, bool isOnFloor, float canMoveHeight, int collisionSize, ref float diffHeight)
    {
        var (row, col) = ((int)next.X, (int)next.Z);
        int floor = GetApexFloor(row, col, next.Y, isOnFloor ? 2 * canMoveHeight : canMoveHeight, out float nextHeight, out bool dontMove);
        if (isOnFloor && !GetFloorCanMove(row, col, floor, collisionSize, out _))
            return false;
        if (isOnFloor ? MathF.Abs(nextHeight - height) <= canMoveHeight : !dontMove)
            return true;
        if (dontMove && nextHeight - height > MinReportedWallHeight)
            diffHeight = nextHeight;
        return false;
    }

    /// <summary>Smooths the height between neighbouring cells, but not at walls.</summary>
    private float Interpolate(Vector3 position, int row, int col, int floor, float withoutFloor)
    {
        var grid = terrainWalkableData!;
        float cellHeight = grid.GetFloorHeight(row, col, floor);
        // A bridge is continued beyond its edge, or the height would jump beside its railing.
        float right = HeightOr(cellHeight, row + 1, col), far = HeightOr(cellHeight, row, col + 1),
            farRight = HeightOr(right + far - cellHeight, row + 1, col + 1);
        float highest = MathF.Max(MathF.Max(cellHeight, right), MathF.Max(far, farRight));
        float lowest = MathF.Min(MathF.Min(cellHeight, right), MathF.Min(far, farRight));
        if (highest - lowest > terrainConfig.blockHeight)
            return cellHeight;
        if (cellHeight == 0 || right == 0 || far == 0 || farRight == 0)
            return withoutFloor;

        float size = (float)terrainConfig.tileSize / terrainConfig.tileHeightmapResolution;
        float x = (position.X + grid.HalfWidth) % size / size, z = (position.Z + grid.HalfHeight) % size / size;
        return float.Lerp(float.Lerp(cellHeight, right, x), float.Lerp(far, farRight, x), z);

        float HeightOr(float fallback, int row, int col) =>
            grid.GetFloorHeight(row, col, floor) is var height && height != TerrainWalkableData.HEIGHT_NULL ? height : fallback;
    }
}
