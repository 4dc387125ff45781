namespace Orrin.Client.App.Inspector;

/// <summary>Keeps which lines of a page are expanded, and lists the visible ones.</summary>
public sealed class InspectorOutline
{
    private readonly HashSet<string> _expanded = [];

    /// <summary>A visible line.</summary>
    public sealed record Entry(InspectorLine Line, string Path, int Depth, bool IsExpanded);

    public void Toggle(string path)
    {
        if (!_expanded.Remove(path))
            _expanded.Add(path);
    }

    /// <param name="filter">Unless empty, only lines with this text are listed, with their parents and expanded children.</param>
    public List<Entry> List(IEnumerable<InspectorLine> lines, string filter) => List(lines, filter, "", 0);

    private List<Entry> List(IEnumerable<InspectorLine> lines, string filter, string parent, int depth)
    {
        var entries = new List<Entry>();
        foreach (InspectorLine line in lines)
        {
            string path = $"{parent}/{line.Id}";
            bool matches = line.Name.Contains(filter, StringComparison.OrdinalIgnoreCase)
                || line.Value.Contains(filter, StringComparison.OrdinalIgnoreCase);
            List<Entry> children = line.Children == null || (matches && !_expanded.Contains(path)) ? []
                : List(line.Children, matches ? "" : filter, path, depth + 1);
            if (matches || children.Count > 0)
                entries.AddRange([new Entry(line, path, depth, children.Count > 0), .. children]);
        }
        return entries;
    }
}
