namespace Orrin.Engine.Windows;

/// <summary>The size that a node requests from the row or column around it.</summary>
public sealed class Sizing : Component
{
    private float _preferredWidth = -1;
    private float _preferredHeight = -1;
    private float _share;
    private bool _isIgnored;

    /// <summary>Below 0 leaves the width to the node itself.</summary>
    public float PreferredWidth
    {
        get => _preferredWidth;
        set => Change(ref _preferredWidth, value);
    }

    public float PreferredHeight
    {
        get => _preferredHeight;
        set => Change(ref _preferredHeight, value);
    }

    /// <summary>The weight with which the node shares the remaining space with its neighbours.</summary>
    public float Share
    {
        get => _share;
        set => Change(ref _share, value);
    }

    /// <summary>Whether the layout leaves the node where it is.</summary>
    public bool IsIgnored
    {
        get => _isIgnored;
        set => Change(ref _isIgnored, value);
    }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (Node != null && Node.Parent != null)
            Node.Parent.ArrangeWindow();
    }
}
