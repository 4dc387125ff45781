namespace Orrin.Engine.Windows;

/// <summary>Fades the widgets of its node and of all nodes below it together. Their colours stay unchanged.</summary>
public sealed class OpacityGroup : Component
{
    private float _opacity = 1;

    /// <summary>0 to 1.</summary>
    public float Opacity
    {
        get => _opacity;
        set
        {
            _opacity = Math.Clamp(value, 0, 1);
            if (Node != null)
                Node.RedrawWindow();
        }
    }

    /// <summary>Whether the widgets of the node and those below it can be clicked.</summary>
    public bool Touchable
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;

            // The clickable widgets are collected while the window is drawn.
            if (Node != null)
                Node.RedrawWindow();
        }
    } = true;

    protected internal override void OnEnabled() => Node.RedrawWindow();

    protected internal override void OnDisabled() => Node.RedrawWindow();
}
