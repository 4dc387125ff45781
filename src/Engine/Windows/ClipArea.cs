namespace Orrin.Engine.Windows;

/// <summary>Hides everything below its node that lies outside the node's rectangle. Hidden parts can't be clicked.</summary>
public sealed class ClipArea : Component
{
    /// <summary>The width over which letters and other small things fade at the left and the right edge.</summary>
    public float Fade { get; set; }

    protected internal override void OnEnabled() => Node.RedrawWindow();

    protected internal override void OnDisabled() => Node.RedrawWindow();
}
