using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>
/// Estimates the lengths of paths without searching them: the ground that roads reach is divided into small regions, and the distances
/// between their centres add up.
/// </summary>
public sealed partial class MapPath
{
    /// <summary>In cells, along each axis.</summary>
    private const int MaxRegionSize = 16;

    private sealed class Region(int index)
    {
        public readonly int Index = index;
        public readonly List<Region> Neighbours = [];
        public int Cells;
        public Vector2 Sum;

        public Vector2 Centre => Sum / Cells;
    }

    /// <summary>The region of each floor of each cell; null if it can't be reached from a road without swimming.</summary>
    private Region?[] _regions = [];
    private int _regionCount;

    private void BuildRegions()
    {
        (_regions, _regionCount, _avoidsWater) = (new Region?[_width * _height * Floors], 0, true);
        var openCells = new Stack<int>();
        var borders = new Stack<(Region? From, int Cell)>();
        foreach (var point in customPointList)
            if (CellOf(point.position) is var (x, y) && Contains(x, y))
                borders.Push((null, NodeOf(x, y, FloorNear(x, y, point.position.Y))));

        while (borders.TryPop(out var border))
        {
            if (_regions[border.Cell] is not { } region)
            {
                _regions[border.Cell] = region = new(_regionCount++);
                openCells.Push(border.Cell);
                while (openCells.TryPop(out int cell))
                    Expand(region, cell);
            }
            if (border.From is { } from && from != region && !from.Neighbours.Contains(region))
            {
                from.Neighbours.Add(region);
                region.Neighbours.Add(from);
            }
        }
        _avoidsWater = false;

        void Expand(Region region, int cell)
        {
            var current = CellOfNode(cell);
            region.Cells++;
            region.Sum += new Vector2(current.X, current.Y) * _cellSize;
            foreach (var (x, y) in s_directions)
            {
                var next = (X: current.X + x, Y: current.Y + y);
                bool leaves = next.X / MaxRegionSize != current.X / MaxRegionSize || next.Y / MaxRegionSize != current.Y / MaxRegionSize;
                // Within a region, a cell that a diagonal step reaches can also be reached without one.
                if (!leaves && x != 0 && y != 0 || Step(current, next.X, next.Y) is var floor && floor == None)
                    continue;
                int to = NodeOf(next.X, next.Y, floor);
                if (leaves)
                    borders.Push((region, to));
                else if (_regions[to] is null)
                {
                    _regions[to] = region;
                    openCells.Push(to);
                }
            }
        }
    }

    private Region? RegionOf(Vector3 position)
    {
        var (x, y) = CellOf(position);
        return Contains(x, y) ? _regions[NodeOf(x, y, FloorNear(x, y, position.Y))] : null;
    }

    /// <summary>Estimates the path lengths from a position to others; null where no path is known.</summary>
    private Func<Vector3, float?> EstimateLengthsFrom(Vector3 position)
    {
        float[] lengths = new float[_regionCount];
        Array.Fill(lengths, float.MaxValue);
        var open = new PriorityQueue<Region, float>();
        if (RegionOf(position) is { } first)
            Shorten(first, 0);
        while (open.TryDequeue(out var region, out float length))
        {
            if (length > lengths[region.Index])
                continue;
            foreach (var next in region.Neighbours)
                Shorten(next, length + Vector2.Distance(region.Centre, next.Centre));
        }
        return target => RegionOf(target) is { } region && lengths[region.Index] is < float.MaxValue and var length ? length : null;

        void Shorten(Region region, float length)
        {
            if (length >= lengths[region.Index])
                return;
            lengths[region.Index] = length;
            open.Enqueue(region, length);
        }
    }
}
