using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>A graph of areas, such as scenes or islands, that are linked by one-way doors.</summary>
internal sealed class DoorGraph
{
    private readonly List<string> _areas = [];
    private readonly List<(int From, int To, Vector3 Position)> _doors = [];

    /// <param name="doors">The areas that each door links, and its position.</param>
    public DoorGraph(IEnumerable<(string From, string To, Vector3 Position)> doors)
    {
        foreach (var (from, to, position) in doors)
            _doors.Add((AddArea(from), AddArea(to), position));
    }

    /// <summary>The shortest chain of doors from one area to another; null when none lead there.</summary>
    public List<(string Area, Vector3 Position)>? FindPathThroughDoors(string from, string to)
    {
        var (start, end) = (_areas.IndexOf(from), _areas.IndexOf(to));
        if (start < 0 || end < 0)
            return null;
        var entrances = FindEntrances(start);
        if (!entrances.TryGetValue(end, out int last))
            return null;

        List<(string, Vector3)> path = [];
        for (int door = last; door >= 0; door = entrances[_doors[door].From])
            path.Insert(0, (_areas[_doors[door].From], _doors[door].Position));
        return path;
    }

    /// <summary>For each reachable area, the door through which it is entered; −1 for the start.</summary>
    private Dictionary<int, int> FindEntrances(int start)
    {
        var entrances = new Dictionary<int, int> { [start] = -1 };
        int[] frontier = [start];
        while (frontier.Length > 0)
        {
            List<int> next = [];
            foreach (int area in frontier)
                for (int door = 0; door < _doors.Count; door++)
                    if (_doors[door].From == area && entrances.TryAdd(_doors[door].To, door))
                        next.Add(_doors[door].To);
            frontier = [.. next.Order()];
        }
        return entrances;
    }

    private int AddArea(string area)
    {
        if (!_areas.Contains(area))
            _areas.Add(area);
        return _areas.IndexOf(area);
    }
}
