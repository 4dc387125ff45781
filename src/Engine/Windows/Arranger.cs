using System.Numerics;

namespace Orrin.Engine.Windows;

/// <summary>Sets sizes and places by rules: of the children of its node, or of the node itself.</summary>
public abstract class Arranger : Component
{
    internal abstract void Arrange();

    protected internal override void OnEnabled() => MarkChanged();

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkChanged();
    }

    private void MarkChanged()
    {
        // Copies get their values before they have a node.
        if (Node != null)
            Node.ArrangeWindow();
    }
}

/// <summary>Has a natural size: what <see cref="FitContent"/> gives to the node.</summary>
[EngineInterface]
internal interface IContent
{
    /// <param name="width">Width that is given already, or infinity.</param>
    Vector2 MeasureContent(float width);
}
