/*
 * Notes the time at creation, then fades the node's material frame by frame until lifeCycle is
 * over and BodyCopy.End takes the node. Creation and destruction each report to ModelBlur, which
 * keeps its sample number in step.
 */
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Fades an after-image of a <see cref="ModelBlur"/> and then destroys it.</summary>
public sealed class FadeIn : Component
{
    private MeshRenderer? _meshRenderer;
    private double _startTime;

    /// <summary>Duration of the fade in seconds.</summary>
    public float lifeCycle { get; set; } = 2;

    protected override void OnCreated()
    {
        ModelBlur.AddSampleNum();
        (_startTime, _meshRenderer) = (World.Clock.Time, Node.GetComponent<MeshRenderer>());
    }

    protected override void OnFrame()
    {
        // Falls from 1 to 0: with a lifeCycle of 2 it is 0.75 after half a second.
        double remaining = 1 - (World.Clock.Time - _startTime) / lifeCycle;
        if (remaining <= 0)
            BodyCopy.End(Node, _meshRenderer.OrNull()?.Mesh);
        else if (_meshRenderer != null && _meshRenderer.Material != null)
            BodyCopy.Fade(_meshRenderer.Material, remaining);
    }

    protected override void OnDestroyed() => ModelBlur.DelSampleNum();
}
