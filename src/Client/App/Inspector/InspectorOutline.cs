namespace Orrin.Client.App.Inspector;

/// <summary>Remembers which lines of a page are unfolded, and lists those that show.</summary>
public sealed class InspectorOutline
{
    private readonly HashSet<string> _unfolded = [];

    /// <summary>A line that shows.</summary>
    public sealed record Entry(InspectorLine Line, string Path, int Depth, bool IsUnfolded);

    public void Toggle(string path)
    {
        if (!_unfolded.Remove(path))
            _unfolded.Add(path);
    }

    /// <param name="filter">Unless empty, only lines with this text show, and those that lead to them.</param>
    public List<Entry> List(IEnumerable<InspectorLine> lines, string filter) => List(lines, filter, "", 0);

    private List<Entry> List(IEnumerable<InspectorLine> lines, string filter, string parent, int depth)
    {
        var entries = new List<Entry>();
        foreach (InspectorLine line in lines)
        {
            string path = $"{parent}/{line.Id}";
            bool fits = line.Name.Contains(filter, StringComparison.OrdinalIgnoreCase)
                || line.Value.Contains(filter, StringComparison.OrdinalIgnoreCase);
            List<Entry> below = line.Below == null || (fits && !_unfolded.Contains(path)) ? []
                : List(line.Below, fits ? "" : filter, path, depth + 1);
            if (fits || below.Count > 0)
                entries.AddRange([new Entry(line, path, depth, below.Count > 0), .. below]);
        }
        return entries;
    }
}
