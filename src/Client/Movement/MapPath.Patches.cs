using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>
/// Tells roughly how long ways are that nobody has searched yet. For that the ground to which roads lead is cut into patches, small enough
/// to be crossed straight.
/// </summary>
public sealed partial class MapPath
{
    /// <summary>The longest side of a patch, in cells.</summary>
    private const int PatchSize = 16;

    private sealed class Patch(int index)
    {
        public readonly int Index = index;
        public readonly List<Patch> Neighbours = [];
        public int Cells;
        public Vector2 Sum;

        public Vector2 Middle => Sum / Cells;
    }

    /// <summary>The patch of each floor of each cell; none where no road leads with dry feet.</summary>
    private Patch?[] _patches = [];
    private int _patchCount;

    private void CutPatches()
    {
        (_patches, _patchCount, _avoidsWater) = (new Patch?[_width * _height * Floors], 0, true);
        var inside = new Stack<int>();
        var beyond = new Stack<(Patch? From, int Cell)>();
        foreach (var point in customPointList)
            if (CellOf(point.position) is var (x, y) && Contains(x, y))
                beyond.Push((null, NodeOf(x, y, FloorNear(x, y, point.position.Y))));

        while (beyond.TryPop(out var border))
        {
            if (_patches[border.Cell] is not { } patch)
            {
                _patches[border.Cell] = patch = new(_patchCount++);
                inside.Push(border.Cell);
                while (inside.TryPop(out int cell))
                    Spread(patch, cell);
            }
            if (border.From is { } from && from != patch && !from.Neighbours.Contains(patch))
            {
                from.Neighbours.Add(patch);
                patch.Neighbours.Add(from);
            }
        }
        _avoidsWater = false;

        void Spread(Patch patch, int cell)
        {
            var here = PlaceOf(cell);
            patch.Cells++;
            patch.Sum += new Vector2(here.X, here.Y) * _cellSize;
            foreach (var (x, y) in s_directions)
            {
                var next = (X: here.X + x, Y: here.Y + y);
                bool leaves = next.X / PatchSize != here.X / PatchSize || next.Y / PatchSize != here.Y / PatchSize;
                // Inside, whatever can be reached across a corner can be reached around it, too.
                if (!leaves && x != 0 && y != 0 || Step(here, next.X, next.Y) is var floor && floor == None)
                    continue;
                int to = NodeOf(next.X, next.Y, floor);
                if (leaves)
                    beyond.Push((patch, to));
                else if (_patches[to] is null)
                {
                    _patches[to] = patch;
                    inside.Push(to);
                }
            }
        }
    }

    private Patch? PatchOf(Vector3 place)
    {
        var (x, y) = CellOf(place);
        return Contains(x, y) ? _patches[NodeOf(x, y, FloorNear(x, y, place.Y))] : null;
    }

    /// <summary>Measures the ways between a place and all others; null for one to which none is known.</summary>
    private Func<Vector3, float?> MeasureFrom(Vector3 place)
    {
        float[] lengths = new float[_patchCount];
        Array.Fill(lengths, float.MaxValue);
        var open = new PriorityQueue<Patch, float>();
        if (PatchOf(place) is { } first)
            Shorten(first, 0);
        while (open.TryDequeue(out var patch, out float length))
        {
            if (length > lengths[patch.Index])
                continue;
            foreach (var next in patch.Neighbours)
                Shorten(next, length + Vector2.Distance(patch.Middle, next.Middle));
        }
        return other => PatchOf(other) is { } patch && lengths[patch.Index] is < float.MaxValue and var length ? length : null;

        void Shorten(Patch patch, float length)
        {
            if (length >= lengths[patch.Index])
                return;
            lengths[patch.Index] = length;
            open.Enqueue(patch, length);
        }
    }
}
