using System.Numerics;

namespace Orrin.Client.Ui;

/// <summary>Gives a list the size of another node, and removes the columns of its grid that don't fit.</summary>
public sealed class GridSizeFitter : Component
{
    /// <summary>The node whose size the list takes; null keeps the list's own size.</summary>
    public Area? m_reference { get; set; }

    /// <summary>By default the grid in the list on this node.</summary>
    public Grid? m_content { get; set; }

    public void StartFit()
    {
        if (Node.Area is not { } area)
            return;
        if (m_reference != null)
            area.Size = m_reference.Size;
        var grid = m_content.OrNull() ?? Node.Find("Viewport/Content")?.GetComponent<Grid>();
        if (grid != null)
            FitGrid(grid, area.Width - grid.Padding.Size.X);
    }

    protected override void OnFirstFrame() => StartFit();

    private static void FitGrid(Grid grid, float width)
    {
        Vector2 step = grid.CellSize + grid.Spacing;
        while (width > 0 && grid.Columns > 1 && grid.Columns * step.X - grid.Spacing.X > width)
            grid.Columns--;
    }
}
