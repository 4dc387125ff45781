using Orrin.Engine.Drawing;

namespace Orrin.Client.Ui;

/// <summary>Sets the position of a part of a window in the drawing order, or of effects and models inside it.</summary>
public sealed class UIDepth : Component
{
    public int order;

    /// <summary>
    /// Whether the part consists of widgets, which get a canvas of their own. Otherwise the order is set for all renderers in it.
    /// </summary>
    public bool isUI;

    /// <summary>Whether to use the position just above <see cref="MatchCanvas"/> instead of <see cref="order"/>.</summary>
    public bool isMatchOrder;
    public Canvas? MatchCanvas;

    public void Reset()
    {
        if (isMatchOrder && MatchCanvas != null)
            order = MatchCanvas.Order + 1;
        if (isUI)
        {
            Node.GetOrAddComponent<Canvas>().Order = order;
            return;
        }

        var renderers = new List<Renderer>();
        Node.GetComponentsBelow(renderers, includeInactive: true);
        foreach (Renderer renderer in renderers)
            renderer.Order = order;
    }

    protected override void OnEnabled() => Reset();

    protected override void OnFirstFrame() => Reset();
}
