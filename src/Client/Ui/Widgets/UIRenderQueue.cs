using Orrin.Engine.Drawing;

namespace Orrin.Client.Ui;

/// <summary>Sets the queue in which the materials of its node and of all below are drawn. Widgets are in queue 3000.</summary>
public sealed class UIRenderQueue : Component
{
    public int renderQueue = 3000;

    /// <summary>Whether the component disables itself afterwards.</summary>
    public bool runOnlyOnce;

    protected override void OnFirstFrame()
    {
        var renderers = new List<Renderer>();
        Node.GetComponentsBelow(renderers, includeInactive: true);
        foreach (var renderer in renderers)
            foreach (var material in renderer.OwnMaterials())
                if (material != null)
                    material.Queue = renderQueue;
        Enabled = !runOnlyOnce;
    }
}
