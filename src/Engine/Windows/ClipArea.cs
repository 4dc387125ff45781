namespace Orrin.Engine.Windows;

/// <summary>Cuts everything below its node at the node's rectangle, for eyes and presses.</summary>
public sealed class ClipArea : Component
{
    /// <summary>Letters and other small things fade over so many units before the left and the right edge.</summary>
    public float Fade { get; set; }

    protected internal override void OnEnabled() => Node.RedrawWindow();

    protected internal override void OnDisabled() => Node.RedrawWindow();
}
