using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Scene.Walking;

namespace Orrin.Client.Movement;

/// <summary>Takes a path that was found: its points, and whether it is one leg of a longer way.</summary>
public delegate void PathFindEndBack(List<Vector3> paths, bool isStep);

/// <summary>
/// Finds ways over the cells of the scene. This file holds what one asks for; the search itself is in MapPath.Search.cs, what blocks cells
/// for a while in MapPath.Blocking.cs, ways over points that a designer has set in MapPath.Routes.cs, and how long ways roughly are in
/// MapPath.Patches.cs.
/// </summary>
public sealed partial class MapPath
{
    private const int BudgetPerFrame = 8000;
    private const int MostFrames = 200;
    private const int LeastTryDistance = 100;

    /// <summary>Two lengths or places that differ by less are the same.</summary>
    private const float Close = 0.01f;

    private readonly float _cellSize;
    private readonly int _width;
    private readonly int _height;
    private PathFindEndBack? _answer;
    private Vector3 _start;
    private Vector3 _end;
    private int _frames;

    /// <summary>How many neighbours of cells this frame may still look at.</summary>
    private int _budget;

    /// <summary>Ways lead around water as long as they can; whether it was in the way.</summary>
    private bool _avoidsWater;
    private bool _hasMetWater;

    /// <summary>The way begins there, within a gate or a building, and leads straight out of it first.</summary>
    private Vector3? _within;

    public MapPath(float gridSize, int width, int height)
    {
        _cellSize = gridSize;
        _width = width;
        _height = height;
    }

    /// <summary>The scene's cells.</summary>
    public TerrainWalkableData? gridDatas { get; set; }

    /// <summary>No search is on.</summary>
    public bool pathFindEnd { get; private set; } = true;

    /// <summary>
    /// Whether the last wish for a path could be followed. Who asks first finds his destination blocked sets it to false.
    /// </summary>
    public bool pathFindResult { get; set; }

    /// <summary>Called when a search ends without a path.</summary>
    public Action? pathFindFaildBack { get; set; }

    /// <summary>The last path that was found.</summary>
    public List<Vector3> paths { get; private set; } = [];

    /// <summary>
    /// Searches a way. Short ones are answered inside the call, others within the next frames. A destination that nobody can enter gives
    /// the way to the nearest place. A new search replaces one that is on.
    /// </summary>
    /// <param name="useCustomMap">Goes by the scene's own points where that is easier, and answers leg by leg.</param>
    /// <param name="maxComputeCount">How many neighbours of cells the call itself may look at.</param>
    public void RequestPaths(
        Vector3 startPoint, Vector3 endPoint, int collisionSize, PathFindEndBack? pathFindEndBack, bool useCustomMap = false,
        int maxComputeCount = BudgetPerFrame)
    {
        _legs.Clear();
        _within = IsCaught(startPoint) ? startPoint : null;
        if (_within is not null)
            startPoint = NearestFreePlace(startPoint, endPoint);
        if (useCustomMap && customPointList.Count > 0)
            PlanLegs(startPoint, endPoint);
        _isLeg = _legs.Count > 1;
        _budget = maxComputeCount;
        RequestLeg(startPoint, _legs.TryPop(out var first) ? first : endPoint, pathFindEndBack);
    }

    /// <summary>Goes on with a search. Once a frame.</summary>
    public void Update()
    {
        if (pathFindEnd)
            return;
        if (_frames++ < MostFrames && CanGoOn)
        {
            _budget = BudgetPerFrame;
            Search();
            return;
        }
        if (SwimInstead())
            return;
        (pathFindEnd, _avoidsWater, _answer) = (true, false, null);
        pathFindFaildBack?.Invoke();
    }

    /// <summary>Drops a search without an answer, and all that blocks cells for a while.</summary>
    public void Clear()
    {
        _avoidsWater = false;
        pathFindEnd = true;
        _answer = null;
        _legs.Clear();
        _corners = [];
        ClearBlocking();
    }

    /// <summary>How far a straight line is followed, in cells.</summary>
    public int maxTryDis => Math.Max(LeastTryDistance, SystemSetting.FindPathMaxTryDis);

    /// <summary>Whether somebody can stand there, on the floor of that height.</summary>
    public bool IsFree(Vector3 place)
    {
        var (x, y) = CellOf(place);
        return Contains(x, y) && gridDatas is { } grid && TerrainConfig.GetWalkMarkForG(grid.GetWalkMarker(x, y, FloorNear(x, y, place.Y)));
    }

    /// <summary>
    /// The place itself, or the middle of the nearest cell where one can stand. Over a bridge it is on the bridge, unless it is at
    /// the height of the ground. Before a gate or a building it is on the side from which one comes.
    /// </summary>
    public Vector3 NearestFreePlace(Vector3 place, Vector3 from)
    {
        var way = (from - place) with { Y = 0 };
        var back = (way.Length() > Close ? Vector3.Normalize(way) : Vector3.UnitZ) * (_cellSize / 2);
        while (IsShut(place))
            place += back;
        var (x, y) = CellOf(place);
        if (TryStand(x, y, ref place))
            return place;
        for (int ring = 1; ring < LeastTryDistance; ring++)
        {
            var free = (from i in Enumerable.Range(-ring, 2 * ring + 1)
                        from cell in ((int X, int Y)[])[(x + i, y - ring), (x + i, y + ring), (x - ring, y + i), (x + ring, y + i)]
                        where Contains(cell.X, cell.Y)
                            && (IsFree(cell.X, cell.Y, 0) || UpperHeight(cell.X, cell.Y) != TerrainWalkableData.HEIGHT_NULL)
                        orderby Distance(cell, (x, y))
                        select cell).ToList();
            if (free is [var (freeX, freeY), ..])
            {
                var middle = CornerOf(freeX, freeY) + new Vector3(_cellSize / 2, place.Y, _cellSize / 2);
                return TryStand(freeX, freeY, ref middle) ? middle : place;
            }
        }
        return place;
    }

    /// <summary>How far one gets on a straight line towards a point.</summary>
    public float TryWalkDistance(Vector3 start, Vector3 target, int collisionSize = 1)
    {
        var (from, to) = (ToGrid(start), ToGrid(target));
        var way = to - from;
        float length = way.Length();
        var last = (X: (int)from.X, Y: (int)from.Y, Floor: FloorNear((int)from.X, (int)from.Y, start.Y));
        if (length == 0 || !IsFree(last.X, last.Y, last.Floor))
            return 0;

        var direction = way / length;
        for (float walked = 0; walked <= length;)
        {
            var at = from + direction * walked;
            float step = Math.Min(ToNextLine(at.X, direction.X), ToNextLine(at.Y, direction.Y));
            // The cell between two lines, and that behind the line where the way ends.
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
            var place = distance >= length ? to : from + direction * distance;
            var cell = (X: (int)MathF.Floor(place.X), Y: (int)MathF.Floor(place.Y));
            if (cell != (last.X, last.Y))
                last = (cell.X, cell.Y, Step(last, cell.X, cell.Y));
            return last.Floor != None;
        }
    }

    /// <summary>Whether a cell is plain ground and no door stands there, on the floor on which the search came by.</summary>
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

    /// <summary>Puts a place on the floor that is meant by it. False when nobody can stand there.</summary>
    private bool TryStand(int x, int y, ref Vector3 place)
    {
        float upper = UpperHeight(x, y);
        if (upper != TerrainWalkableData.HEIGHT_NULL && MathF.Abs(gridDatas!.GetFloorHeight(x, y, 0) - place.Y) > StepHeight)
            place.Y = upper;
        return IsFree(place);
    }

    private static float ToNextLine(float at, float direction)
    {
        if (MathF.Abs(direction) < 1e-6f)
            return float.MaxValue;
        float line = direction > 0 ? MathF.Floor(at + Close / 10) + 1 : MathF.Ceiling(at - Close / 10) - 1;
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
        _hasMetWater |= isAvoided;
        return !isAvoided;
    }

    private bool IsWater((int X, int Y) cell, float height) =>
        Contains(cell.X, cell.Y) && gridDatas is { } grid
        && TerrainConfig.GetWalkMarkForW(grid.GetWalkMarker(cell.X, cell.Y, FloorNear(cell.X, cell.Y, height)));

    /// <summary>Searches again, through water, if that was what barred the way.</summary>
    private bool SwimInstead()
    {
        if (!_avoidsWater || !_hasMetWater)
            return false;
        _avoidsWater = false;
        _frames = 0;
        BeginSearch(CellOf(_start), CellOf(_end));
        return true;
    }

    private Vector2 ToGrid(Vector3 point) => new Vector2(point.X, point.Z) / _cellSize + new Vector2(_width / 2, _height / 2);

    private (int X, int Y) CellOf(Vector3 point)
    {
        var place = ToGrid(point);
        return ((int)MathF.Floor(place.X), (int)MathF.Floor(place.Y));
    }

    /// <summary>The lowest corner of a cell.</summary>
    private Vector3 CornerOf(int x, int y, float height = 0) => new((x - _width / 2) * _cellSize, height, (y - _height / 2) * _cellSize);

    private void Deliver(List<Vector3> found)
    {
        (pathFindEnd, _avoidsWater) = (true, false);
        paths = _within is { } start ? [start, .. found] : found;
        _within = null;
        var answer = _answer;
        _answer = null;
        answer?.Invoke(paths, _isLeg);
        if (_legs.TryPop(out var next))
            RequestLeg(_end, next, answer);
    }
}
