namespace Orrin.Engine.Windows;

/// <summary>Cuts everything below its node at the node's rectangle, for eyes and presses.</summary>
public sealed class ClipArea : Component
{
    protected internal override void OnEnabled() => Node.RedrawWindow();

    protected internal override void OnDisabled() => Node.RedrawWindow();
}
