using Orrin.Engine.Drawing;

namespace Orrin.Client.Ui;

/// <summary>
/// Has everything drawn below its node take a place among the materials of its order: before 3000 behind widgets, after it in front.
/// </summary>
public sealed class UIRenderQueue : Component
{
    public int renderQueue = 3000;

    /// <summary>Switches itself off when it is done.</summary>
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
