using System.Numerics;
using Orrin.Client.Scene.Walking;

namespace Orrin.Client.Movement;

/// <summary>
/// A bidirectional A* search: it runs from both ends towards each other. Each end expands its most promising cell; of equal ones, the cell
/// further from its own start.
/// </summary>
public sealed partial class MapPath
{
    /// <summary>At least this many cells are visited before the search settles for one near an enclosed destination.</summary>
    private const int MinTries = 4096;

    private const float Diagonal = 1.41421356f;

    /// <summary>How much of the budget a straight line takes for each cell of its length. A visited neighbour takes 1.</summary>
    private const float CellCost = 0.5f;
    private const int None = -1;
    private const int Floors = TerrainWalkableData.MAX_FLOOR_NUM;

    /// <summary>The highest step onto a bridge or off it, and the lowest clearance to pass below one.</summary>
    private const float StepHeight = 1;

    private static readonly (int X, int Y)[] s_directions = [(1, 0), (1, 1), (0, 1), (-1, 1), (-1, 0), (-1, -1), (0, -1), (1, -1)];

    /// <summary>The search state of one floor of a cell; valid only if its number is that of the running search.</summary>
    private struct Node
    {
        public int Search;
        public int Previous;
        public float Cost;
        public byte Side;
    }

    private sealed class Frontier
    {
        /// <summary>Ordered by the estimated cost of the whole path, then by that of its rest.</summary>
        public readonly PriorityQueue<int, (float Total, float Left)> Open = new();
        public int Tries;
        public (int X, int Y) Seed;
    }

    /// <summary>Allocated by the first search: it is large, and some scenes have no searches.</summary>
    private Node[] _nodes = [];
    private readonly Frontier[] _frontiers = [new(), new()];
    private int _search;

    /// <summary>Of the cells reached from the start so far, the one nearest to the destination.</summary>
    private int _nearest;
    private float _nearestDistance;

    /// <summary>The corners of the path while it is being straightened.</summary>
    private List<Vector3> _corners = [];
    private readonly List<Vector3> _straightened = [];

    /// <summary>The last corner that is kept, and the one to which a straight line is tried.</summary>
    private int _lastCorner;
    private int _nextCorner;

    private bool CanContinue => _corners.Count > 0 || _frontiers[0].Open.Count > 0 || _frontiers[1].Open.Count > 0;

    private void BeginSearch((int X, int Y) start, (int X, int Y) end)
    {
        if (_nodes.Length == 0)
            _nodes = new Node[_width * _height * Floors];
        _search++;
        _corners = [];
        _hasAvoidedWater = false;
        Seed(0, start, _start);
        Seed(1, end, _end);
        _nearest = NodeOf(start.X, start.Y, FloorNear(start.X, start.Y, _start.Y));
        _nearestDistance = Distance(start, end);
    }

    private void Seed(int side, (int X, int Y) seed, Vector3 point)
    {
        var frontier = _frontiers[side];
        frontier.Open.Clear();
        frontier.Tries = 0;
        frontier.Seed = seed;
        if (Contains(seed.X, seed.Y))
            OpenNode(side, seed.X, seed.Y, None, 0, 0, FloorNear(seed.X, seed.Y, point.Y));
    }

    /// <summary>Continues the search as far as the frame's budget allows.</summary>
    private void Search()
    {
        if (_corners.Count > 0)
        {
            Straighten();
            return;
        }
        while (CanContinue && _budget > 0)
        {
            var (starts, ends) = (_frontiers[0].Open.Count, _frontiers[1].Open.Count);
            int side = starts == 0 || ends > 0 && starts >= ends ? 1 : 0;
            int cell = _frontiers[side].Open.Dequeue();
            _budget -= s_directions.Length;
            foreach (var (x, y) in s_directions)
            {
                if (Visit(side, cell, x, y))
                    return;
            }
        }
    }

    /// <summary>Visits a neighbour of a cell. True if that ends the search or begins a new one.</summary>
    private bool Visit(int side, int from, int x, int y)
    {
        var cell = CellOfNode(from);
        var next = (X: cell.X + x, Y: cell.Y + y);
        int floor = Step(cell, next.X, next.Y);
        if (floor == None)
            return false;

        int to = NodeOf(next.X, next.Y, floor);
        if (IsReached(to))
            return _nodes[to].Side != side && JoinPaths(side == 0 ? from : to, side == 0 ? to : from);

        float cost = _nodes[from].Cost + (x != 0 && y != 0 ? Diagonal : 1);
        OpenNode(side, next.X, next.Y, from, cost, Estimate(next, floor, _frontiers[1 - side].Seed), floor);
        return side == 0 && CheckNearest(to, next);
    }

    /// <summary>Remembers the cell nearest to the destination. The path may end there if the destination is enclosed.</summary>
    private bool CheckNearest(int cell, (int X, int Y) coordinates)
    {
        float distance = Distance(coordinates, _frontiers[1].Seed);
        if (distance < _nearestDistance)
            (_nearest, _nearestDistance) = (cell, distance);
        bool isFarOff = distance + _nodes[cell].Cost > 8 * _nearestDistance + _nodes[_nearest].Cost;
        if (!isFarOff || _frontiers[0].Tries <= MinTries || _frontiers[1].Open.Count > 0)
            return false;
        if (RetryThroughWater())
            return true;
        var (x, y, _) = CellOfNode(_nearest);
        _legs.Clear();
        BuildPath(PathTo(_nearest), CornerOf(x, y));
        return true;
    }

    private bool JoinPaths(int fromStart, int fromEnd)
    {
        var cells = PathTo(fromStart);
        for (int cell = fromEnd; cell != None; cell = _nodes[cell].Previous)
            cells.Add(cell);
        BuildPath(cells, _end);
        return true;
    }

    /// <summary>The cells of the path from the start to a cell.</summary>
    private List<int> PathTo(int cell)
    {
        var cells = new List<int>();
        for (; cell != None; cell = _nodes[cell].Previous)
            cells.Add(cell);
        cells.Reverse();
        return cells;
    }

    private void OpenNode(int side, int x, int y, int previous, float cost, float remaining, int floor)
    {
        int cell = NodeOf(x, y, floor);
        _nodes[cell] = new() { Search = _search, Previous = previous, Cost = cost, Side = (byte)side };
        _frontiers[side].Open.Enqueue(cell, (cost + remaining, remaining));
        _frontiers[side].Tries++;
    }

    private int NodeOf(int x, int y, int floor) => (x * _height + y) * Floors + floor;

    private (int X, int Y, int Floor) CellOfNode(int node) => (node / Floors / _height, node / Floors % _height, node % Floors);

    private bool IsReached(int node) => _search > 0 && _nodes[node].Search == _search;

    /// <summary>The upper floor if the height is within a step of it, else the ground floor.</summary>
    private int FloorNear(int x, int y, float height) => MathF.Abs(height - UpperHeight(x, y)) <= StepHeight ? 1 : 0;

    private float UpperHeight(int x, int y) =>
        Contains(x, y) && gridDatas?.GetFloorCount() > 1 ? gridDatas.GetFloorHeight(x, y, 1) : TerrainWalkableData.HEIGHT_NULL;

    /// <summary>The floor on which a step to a neighbour ends, or none if it is blocked. Diagonal steps don't cut corners.</summary>
    private int Step((int X, int Y, int Floor) from, int x, int y) =>
        x != from.X && y != from.Y && (FloorAfter(from, x, from.Y) == None || FloorAfter(from, from.X, y) == None) ? None
            : FloorAfter(from, x, y);

    /// <summary>A bridge can only be entered and left where it meets the ground.</summary>
    private int FloorAfter((int X, int Y, int Floor) from, int x, int y)
    {
        float upper = UpperHeight(x, y);
        if (from.Floor == 0 && upper == TerrainWalkableData.HEIGHT_NULL)
            return IsFree(x, y, 0) ? 0 : None;

        float height = gridDatas!.GetFloorHeight(from.X, from.Y, from.Floor);
        if (MathF.Abs(upper - height) <= StepHeight)
            return IsFree(x, y, 1) ? 1 : None;
        bool fits = from.Floor == 0
            ? gridDatas.GetFloorSpace(x, y, 0) >= StepHeight
            : MathF.Abs(gridDatas.GetFloorHeight(x, y, 0) - height) <= StepHeight;
        return fits && IsFree(x, y, 0) ? 0 : None;
    }

    private static float Distance((int X, int Y) from, (int X, int Y) to) => new Vector2(to.X - from.X, to.Y - from.Y).Length();

    /// <summary>The path length without obstacles, plus a penalty for <see cref="BlockedCorners"/>.</summary>
    private float Estimate((int X, int Y) cell, int floor, (int X, int Y) goal)
    {
        var (x, y) = (Math.Abs(cell.X - goal.X), Math.Abs(cell.Y - goal.Y));
        return Math.Max(x, y) + Math.Min(x, y) * (Diagonal - 1) + 10 * BlockedCorners(cell, floor);
    }

    /// <summary>
    /// The number of sides, left and right, on which at least one of a cell's two diagonal neighbours is blocked. If the cell between these
    /// two is blocked, only the one with the lower Y counts.
    /// </summary>
    private int BlockedCorners((int X, int Y) cell, int floor)
    {
        int corners = 0;
        for (int side = -1; side <= 1; side += 2)
        {
            if (!IsFree(cell.X + side, cell.Y - 1, floor)
                || IsFree(cell.X + side, cell.Y, floor) && !IsFree(cell.X + side, cell.Y + 1, floor))
                corners++;
        }
        return corners;
    }

    /// <summary>Reduces the cells to the corners where the path turns, then straightens it.</summary>
    private void BuildPath(List<int> cells, Vector3 end)
    {
        var corners = new List<Vector3> { _start };
        for (int i = 1; i < cells.Count; i++)
        {
            if (i < cells.Count - 1 && cells[i] - cells[i - 1] == cells[i + 1] - cells[i])
                continue;
            var (x, y, floor) = CellOfNode(cells[i]);
            corners.Add(CornerOf(x, y, gridDatas!.GetFloorHeight(x, y, floor)));
        }
        if (IsNear(corners[^1], end))
            corners.Add(end);
        (_corners, _lastCorner, _nextCorner) = (corners, 0, corners.Count - 1);
        _straightened.Clear();
        _straightened.Add(corners[0]);
        Straighten();
    }

    /// <summary>Removes corners that a straight line can skip, as far as the frame's budget allows.</summary>
    private void Straighten()
    {
        while (_lastCorner < _corners.Count - 1)
        {
            if (_budget <= 0)
                return;
            if (_nextCorner > _lastCorner + 1 && !HasStraightPath(_corners[_lastCorner], _corners[_nextCorner]))
            {
                _nextCorner--;
                continue;
            }
            _straightened.Add(_corners[_nextCorner]);
            (_lastCorner, _nextCorner) = (_nextCorner, _corners.Count - 1);
        }
        _corners = [];
        Deliver([.. _straightened]);
    }

    private bool HasStraightPath(Vector3 from, Vector3 to)
    {
        float distance = new Vector2(to.X - from.X, to.Z - from.Z).Length();
        // Longer lines are never checked to their end.
        if (distance > (maxTryDis + 2) * _cellSize)
            return false;
        float walked = TryWalkDistance(from, to);
        _budget -= 1 + (int)(walked / _cellSize * CellCost);
        return MathF.Abs(distance - walked) < Tolerance;
    }

    private static bool IsNear(Vector3 a, Vector3 b) => new Vector2(a.X - b.X, a.Z - b.Z).Length() < 0.1f;
}
