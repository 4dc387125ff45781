using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>Areas that doors join, such as scenes or islands. A door leads one way only.</summary>
internal sealed class DoorGraph
{
    private readonly List<string> _areas = [];
    private readonly List<(int From, int To, Vector3 Place)> _doors = [];

    /// <param name="doors">What each joins, and where one walks to go through.</param>
    public DoorGraph(IEnumerable<(string From, string To, Vector3 Place)> doors)
    {
        foreach (var (from, to, place) in doors)
            _doors.Add((Number(from), Number(to), place));
    }

    /// <summary>The doors to go through from one area to another, as few as can be; null when none lead there.</summary>
    public List<(string Area, Vector3 Place)>? FindWay(string from, string to)
    {
        var (start, end) = (_areas.IndexOf(from), _areas.IndexOf(to));
        if (start < 0 || end < 0)
            return null;
        var cameBy = DoorsFrom(start);
        if (!cameBy.TryGetValue(end, out int last))
            return null;

        List<(string, Vector3)> way = [];
        for (int door = last; door >= 0; door = cameBy[_doors[door].From])
            way.Insert(0, (_areas[_doors[door].From], _doors[door].Place));
        return way;
    }

    /// <summary>For each area that can be reached, the door by which one comes in; −1 for the start.</summary>
    private Dictionary<int, int> DoorsFrom(int start)
    {
        var cameBy = new Dictionary<int, int> { [start] = -1 };
        int[] edge = [start];
        while (edge.Length > 0)
        {
            List<int> next = [];
            foreach (int area in edge)
                for (int door = 0; door < _doors.Count; door++)
                    if (_doors[door].From == area && cameBy.TryAdd(_doors[door].To, door))
                        next.Add(_doors[door].To);
            edge = [.. next.Order()];
        }
        return cameBy;
    }

    private int Number(string area)
    {
        if (!_areas.Contains(area))
            _areas.Add(area);
        return _areas.IndexOf(area);
    }
}
