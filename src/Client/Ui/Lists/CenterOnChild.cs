using System.Numerics;

namespace Orrin.Client.Ui;

/// <summary>Makes a vertical scroll view work like a wheel: after a drag, the nearest cell moves to the middle.</summary>
public sealed class CenterOnChild : Component
{
    public delegate void OnCenterHandler(Node child);

    /// <summary>How fast the cell approaches the middle, as an exponential rate per second.</summary>
    public float centerSpeed { get; set; } = 10;

    private ScrollView? _scrollView;
    private Node? _target;

    /// <summary>Called at the end of a drag, with the cell that moves to the middle.</summary>
    public event OnCenterHandler? onCenter;

    /// <summary>Moves a cell to the middle without calling <see cref="onCenter"/>.</summary>
    public void SetPos(int index)
    {
        if (_scrollView.OrNull()?.Content.OrNull() is { } content && index >= 0 && index < content.ChildCount)
            Centre(content.GetChild(index));
    }

    protected override void OnCreated()
    {
        if (Node.GetComponent<ScrollView>() is not { } view)
        {
            LogSystem.LogError("CenterOnChild: No ScrollView on ", Node.Path);
            return;
        }

        _scrollView = view;
        view.IsElastic = false;
        view.Dragged.Add(_ => _target = null);
        view.DragEnded.Add(_ => CentreNearest(view));
    }

    protected override void OnFrame()
    {
        if (_target == null || _scrollView.OrNull()?.Content.OrNull() is not { } content)
            return;
        float distance = DistanceToCentre(_target);
        bool hasArrived = MathF.Abs(distance) < 0.1f;
        content.LocalPosition += new Vector3(0, hasArrived ? distance : distance * Math.Min(1, centerSpeed * (float)World.Clock.FrameTime),
            0);
        if (hasArrived)
            _target = null;
    }

    private void CentreNearest(ScrollView view)
    {
        Node? nearest = null;
        if (view.Content != null)
            foreach (Node child in view.Content.Children)
                if (child.Active && (nearest == null || MathF.Abs(DistanceToCentre(child)) < MathF.Abs(DistanceToCentre(nearest))))
                    nearest = child;
        if (nearest == null)
            return;
        Centre(nearest);
        onCenter?.Invoke(nearest);
    }

    private void Centre(Node child)
    {
        _scrollView.OrNull()?.Halt();
        _target = child;
    }

    /// <summary>How far the cell has to move up to be in the middle.</summary>
    private static float DistanceToCentre(Node child)
    {
        if (child.Area is not { } cell || child.Parent.OrNull()?.Parent.OrNull() is not { Area: { } view })
            return 0;
        return view.Rect.Centre.Y - view.Node.ToLocalPoint(child.ToWorldPoint(new(cell.Rect.Centre, 0))).Y;
    }
}
