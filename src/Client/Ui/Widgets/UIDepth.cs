using Orrin.Engine.Drawing;

namespace Orrin.Client.Ui;

/// <summary>Gives part of a window, or the effects and models in it, a place in the sequence of drawing.</summary>
public sealed class UIDepth : Component
{
    public int order;

    /// <summary>Widgets, which get a canvas of their own; otherwise everything drawn below the node.</summary>
    public bool isUI;

    /// <summary>Just above <see cref="MatchCanvas"/> instead of at <see cref="order"/>.</summary>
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
