using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Lets a picture that a <see cref="ModelBlur"/> has left behind fade, and ends it.</summary>
public sealed class FadeIn : Component
{
    private MeshRenderer? _meshRenderer;
    private double _startTime;

    /// <summary>Seconds until it has gone.</summary>
    public float lifeCycle { get; set; } = 2;

    protected override void OnCreated()
    {
        ModelBlur.AddSampleNum();
        (_startTime, _meshRenderer) = (World.Clock.Time, Node.GetComponent<MeshRenderer>());
    }

    protected override void OnFrame()
    {
        double left = 1 - (World.Clock.Time - _startTime) / lifeCycle;
        if (left <= 0)
            BodyCopy.End(Node, _meshRenderer.OrNull()?.Mesh);
        else if (_meshRenderer != null && _meshRenderer.Material != null)
            BodyCopy.Fade(_meshRenderer.Material, left);
    }

    protected override void OnDestroyed() => ModelBlur.DelSampleNum();
}
