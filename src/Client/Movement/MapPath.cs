using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Scene.Walking;

namespace Orrin.Client.Movement;

/// <summary>Receives a path: its points, and whether it is one leg of a longer path.</summary>
public delegate void PathFindEndBack(List<Vector3> paths, bool isStep);

/// <summary>
/// Pathfinding on the scene's grid. The search itself is in MapPath.Search.cs, temporary obstacles in MapPath.Blocking.cs, routes over the
/// designers' waypoints in MapPath.Routes.cs, and rough estimates of path lengths in MapPath.Regions.cs.
/// </summary>
public sealed partial class MapPath
{
    private const int BudgetPerFrame = 8000;
    private const int MaxFrames = 200;
    private const int TryRangeInCells = 100;
    private const float Tolerance = 0.01f;

    private readonly float _cellSize;
    private readonly int _width;
    private readonly int _height;
    private PathFindEndBack? _answer;
    private Vector3 _start;
    private Vector3 _end;
    private int _frames;

    /// <summary>How much work the search may still do in this frame.</summary>
    private int _budget;

    /// <summary>Whether water is avoided, and whether the search has avoided any.</summary>
    private bool _avoidsWater;
    private bool _hasAvoidedWater;

    /// <summary>The start, if it lies inside a gate or a building. The path first leads straight out of it.</summary>
    private Vector3? _blockedStart;

    public MapPath(float gridSize, int width, int height)
    {
        _cellSize = gridSize;
        _width = width;
        _height = height;
    }

    /// <summary>The scene's cells.</summary>
    public TerrainWalkableData? gridDatas { get; set; }

    /// <summary>No search is running.</summary>
    public bool pathFindEnd { get; private set; } = true;

    /// <summary>
    /// False if the last destination was blocked, so that no search was started. Callers that check the destination set this.
    /// </summary>
    public bool pathFindResult { get; set; }

    /// <summary>Called when no path was found.</summary>
    public Action? pathFindFaildBack { get; set; }

    /// <summary>The last path or leg that was found.</summary>
    public List<Vector3> paths { get; private set; } = [];

    /// <summary>
    /// Searches a path. The answer comes within the call or in a later frame, but not if there is no path. If the destination is enclosed,
    /// the path may end short of it. A new search replaces a running one.
    /// </summary>
    /// <param name="useCustomMap">Uses the scene's waypoints where that is easier, and answers leg by leg.</param>
    /// <param name="maxComputeCount">Limits the search within the call itself, in visited neighbour cells.</param>
    public void RequestPaths(
        Vector3 startPoint, Vector3 endPoint, int collisionSize, PathFindEndBack? pathFindEndBack, bool useCustomMap = false,
        int maxComputeCount = BudgetPerFrame)
    {
        _legs.Clear();
        _blockedStart = IsInsideWall(startPoint) ? startPoint : null;
        if (_blockedStart is not null)
            startPoint = NearestFreePosition(startPoint, endPoint);
        if (useCustomMap && customPointList.Count > 0)
            PlanLegs(startPoint, endPoint);
        _isLeg = _legs.Count > 1;
        _budget = maxComputeCount;
        RequestLeg(startPoint, _legs.TryPop(out var first) ? first : endPoint, pathFindEndBack);
    }

    /// <summary>Continues a running search. Call it once a frame.</summary>
    public void Update()
    {
        if (pathFindEnd)
            return;
        if (_frames++ < MaxFrames && CanContinue)
        {
            _budget = BudgetPerFrame;
            Search();
            return;
        }
        if (RetryThroughWater())
            return;
        (pathFindEnd, _avoidsWater, _answer) = (true, false, null);
        pathFindFaildBack?.Invoke();
    }

    /// <summary>Cancels the search and removes all temporary obstacles.</summary>
    public void Clear()
    {
        _avoidsWater = false;
        pathFindEnd = true;
        _answer = null;
        _legs.Clear();
        _corners = [];
        ClearBlocking();
    }

    /// <summary>Straight lines are checked up to about this length, in cells.</summary>
    public int maxTryDis => Math.Max(TryRangeInCells, SystemSetting.FindPathMaxTryDis);

    /// <summary>Whether the terrain is walkable there, on the floor at that height.</summary>
    public bool IsFree(Vector3 position)
    {
        var (x, y) = CellOf(position);
        return Contains(x, y) && gridDatas is { } grid
            && TerrainConfig.GetWalkMarkForG(grid.GetWalkMarker(x, y, FloorNear(x, y, position.Y)));
    }

    /// <summary>
    /// The position itself, or a free one near it. Where there is a bridge, the result is on it, unless the position is at ground height.
    /// For a position inside a gate or a building, it is on the side of <paramref name="from"/>.
    /// </summary>
    public Vector3 NearestFreePosition(Vector3 position, Vector3 from)
    {
        var offset = (from - position) with { Y = 0 };
        var step = (offset.Length() > Tolerance ? Vector3.Normalize(offset) : Vector3.UnitZ) * (_cellSize / 2);
        while (HasWall(position))
            position += step;
        var (x, y) = CellOf(position);
        if (SnapToFloor(x, y, ref position))
            return position;
        for (int ring = 1; ring < TryRangeInCells; ring++)
        {
            var free = (from i in Enumerable.Range(-ring, 2 * ring + 1)
                        from cell in ((int X, int Y)[])[(x + i, y - ring), (x + i, y + ring), (x - ring, y + i), (x + ring, y + i)]
                        where Contains(cell.X, cell.Y)
                            && (IsFree(cell.X, cell.Y, 0) || UpperHeight(cell.X, cell.Y) != TerrainWalkableData.HEIGHT_NULL)
                        orderby Distance(cell, (x, y))
                        select cell).ToList();
            if (free is [var (freeX, freeY), ..])
            {
                var centre = CornerOf(freeX, freeY) + new Vector3(_cellSize / 2, position.Y, _cellSize / 2);
                return SnapToFloor(freeX, freeY, ref centre) ? centre : position;
            }
        }
        return position;
    }

    /// <summary>How far a unit can walk straight towards a point, at most about <see cref="maxTryDis"/> cells.</summary>
    public float TryWalkDistance(Vector3 start, Vector3 target, int collisionSize = 1)
    {
        var (from, to) = (ToGrid(start), ToGrid(target));
        var offset = to - from;
        float length = offset.Length();
        var last = (X: (int)from.X, Y: (int)from.Y, Floor: FloorNear((int)from.X, (int)from.Y, start.Y));
        if (length == 0 || !IsFree(last.X, last.Y, last.Floor))
            return 0;

        var direction = offset / length;
        for (float walked = 0; walked <= length;)
        {
            var at = from + direction * walked;
            float step = Math.Min(ToNextLine(at.X, direction.X), ToNextLine(at.Y, direction.Y));
            // Both the cell that this step crosses and the one in which it ends.
            if (!Enter(walked + step / 2) || !Enter(walked + step))
                return walked * _cellSize;
            walked += step;
            if (walked > length - 0.1f)
                break;
            if (walked > maxTryDis)
                return walked * _cellSize;
        }
        return length * _cellSize;

        bool Enter(float distance)
        {
            var position = distance >= length ? to : from + direction * distance;
            var cell = (X: (int)MathF.Floor(position.X), Y: (int)MathF.Floor(position.Y));
            if (cell != (last.X, last.Y))
                last = (cell.X, cell.Y, Step(last, cell.X, cell.Y));
            return last.Floor != None;
        }
    }

    /// <summary>Whether a cell is free: on its upper floor if the search has reached that, otherwise on the ground.</summary>
    public bool IsValidForWalk(int x, int y, int collisionSize) => IsFree(x, y, Contains(x, y) && IsReached(NodeOf(x, y, 1)) ? 1 : 0);

    private void RequestLeg(Vector3 startPoint, Vector3 endPoint, PathFindEndBack? pathFindEndBack)
    {
        (_start, _end, _answer) = (startPoint, endPoint, pathFindEndBack);
        _frames = 0;
        pathFindResult = true;
        pathFindEnd = false;
        var (start, end) = (CellOf(startPoint), CellOf(endPoint));
        if (start == end)
        {
            Deliver([endPoint]);
            return;
        }
        _avoidsWater = !IsWater(start, startPoint.Y) && !IsWater(end, endPoint.Y);
        BeginSearch(start, end);
        Search();
    }

    /// <summary>Moves a position to the upper floor if there is one, unless it is at ground height. False if it is blocked.</summary>
    private bool SnapToFloor(int x, int y, ref Vector3 position)
    {
        float upper = UpperHeight(x, y);
        if (upper != TerrainWalkableData.HEIGHT_NULL && MathF.Abs(gridDatas!.GetFloorHeight(x, y, 0) - position.Y) > StepHeight)
            position.Y = upper;
        return IsFree(position);
    }

    private static float ToNextLine(float at, float direction)
    {
        if (MathF.Abs(direction) < 1e-6f)
            return float.MaxValue;
        float line = direction > 0 ? MathF.Floor(at + Tolerance / 10) + 1 : MathF.Ceiling(at - Tolerance / 10) - 1;
        return (line - at) / direction;
    }

    private bool Contains(int x, int y) => (uint)x < (uint)_width && (uint)y < (uint)_height;

    private bool IsFree(int x, int y, int floor)
    {
        if (!Contains(x, y) || gridDatas is not { } grid)
            return false;
        int marker = grid.GetWalkMarker(x, y, floor);
        if (!TerrainConfig.GetWalkMarkForG(marker) || !IsValidWalkForDynamicWallGrid(x, y))
            return false;
        bool isAvoided = _avoidsWater && TerrainConfig.GetWalkMarkForW(marker);
        _hasAvoidedWater |= isAvoided;
        return !isAvoided;
    }

    private bool IsWater((int X, int Y) cell, float height) =>
        Contains(cell.X, cell.Y) && gridDatas is { } grid
        && TerrainConfig.GetWalkMarkForW(grid.GetWalkMarker(cell.X, cell.Y, FloorNear(cell.X, cell.Y, height)));

    /// <summary>If the search has avoided water, repeats it with water allowed.</summary>
    private bool RetryThroughWater()
    {
        if (!_avoidsWater || !_hasAvoidedWater)
            return false;
        _avoidsWater = false;
        _frames = 0;
        BeginSearch(CellOf(_start), CellOf(_end));
        return true;
    }

    private Vector2 ToGrid(Vector3 point) => new Vector2(point.X, point.Z) / _cellSize + new Vector2(_width / 2, _height / 2);

    private (int X, int Y) CellOf(Vector3 point)
    {
        var position = ToGrid(point);
        return ((int)MathF.Floor(position.X), (int)MathF.Floor(position.Y));
    }

    /// <summary>The corner of a cell where x and z are lowest.</summary>
    private Vector3 CornerOf(int x, int y, float height = 0) => new((x - _width / 2) * _cellSize, height, (y - _height / 2) * _cellSize);

    private void Deliver(List<Vector3> found)
    {
        (pathFindEnd, _avoidsWater) = (true, false);
        paths = _blockedStart is { } start ? [start, .. found] : found;
        _blockedStart = null;
        var answer = _answer;
        _answer = null;
        answer?.Invoke(paths, _isLeg);
        if (_legs.TryPop(out var next))
            RequestLeg(_end, next, answer);
    }
}
