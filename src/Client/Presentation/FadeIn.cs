using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Lets a picture that a <see cref="ModelBlur"/> has left behind fade, and ends it.</summary>
public sealed class FadeIn : Component
{
    private MeshRenderer? meshRenderer;
    private double startTime;

    /// <summary>Seconds until it has gone.</summary>
    public float lifeCycle { get; set; } = 2;

    protected override void OnCreated()
    {
        ModelBlur.AddSampleNum();
        (startTime, meshRenderer) = (World.Clock.Time, Node.GetComponent<MeshRenderer>());
    }

    protected override void OnFrame()
    {
        double left = 1 - (World.Clock.Time - startTime) / lifeCycle;
        if (left <= 0)
            BodyCopy.End(Node, meshRenderer.OrNull()?.Mesh);
        else if (meshRenderer != null && meshRenderer.Material != null)
            BodyCopy.Fade(meshRenderer.Material, left);
    }

    protected override void OnDestroyed() => ModelBlur.DelSampleNum();
}
