using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Lets a body light up when it is hit.</summary>
public sealed class ObjectFlash : Component
{
    private const double Seconds = 0.15;
    private const float Brightest = 0.6f;
    private const string Shine = "_ShineValue";

    private readonly List<Renderer> _renderers = [];
    private double _left;

    public void Flash()
    {
        _left = Seconds;
        _renderers.Clear();
        Node.GetComponentsBelow(_renderers, includeInactive: true);
    }

    /// <summary>Ends the flash at once.</summary>
    public void ResetShineEff()
    {
        _left = 0;
        Apply();
    }

    /// <summary>It is put on a body with the first blow.</summary>
    protected override void OnFirstFrame() => Flash();

    protected override void OnFrame()
    {
        if (_left <= 0)
            return;
        _left -= World.Clock.FrameTime;
        Apply();
    }

    protected override void OnDisabled() => ResetShineEff();

    private void Apply()
    {
        foreach (var renderer in _renderers)
        {
            if (renderer == null)
                continue;
            // One with values of its own can't be drawn together with others.
            if (_left > 0)
                renderer.Overrides.Set(Shine, Brightest * (float)(_left / Seconds));
            else
                renderer.Overrides.Remove(Shine);
        }

        if (_left <= 0)
            _renderers.Clear();
    }
}
