using System.Numerics;

namespace Orrin.Engine.Windows;

/// <summary>Base class for layout rules, which set the size and position of the node or of its children.</summary>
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
        // In a constructor, there is no node yet.
        if (Node != null)
            Node.ArrangeWindow();
    }
}

/// <summary>Something with a natural size, which <see cref="FitContent"/> can give to the node.</summary>
[EngineInterface]
internal interface IContent
{
    /// <param name="width">The width at which a text wraps, or infinity.</param>
    Vector2 MeasureContent(float width);
}
