using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Makes a model flash when it is hit.</summary>
public sealed class ObjectFlash : Component
{
    private const double FlashSeconds = 0.15;
    private const float MaxBrightness = 0.6f;
    private const string Shine = "_ShineValue";

    private readonly List<Renderer> _renderers = [];
    private double _secondsLeft;

    public void Flash()
    {
        _secondsLeft = FlashSeconds;
        _renderers.Clear();
        Node.GetComponentsBelow(_renderers, includeInactive: true);
    }

    /// <summary>Ends the flash at once.</summary>
    public void ResetShineEff()
    {
        _secondsLeft = 0;
        Apply();
    }

    /// <summary>The component is added on the first hit.</summary>
    protected override void OnFirstFrame() => Flash();

    protected override void OnFrame()
    {
        if (_secondsLeft <= 0)
            return;
        _secondsLeft -= World.Clock.FrameTime;
        Apply();
    }

    protected override void OnDisabled() => ResetShineEff();

    private void Apply()
    {
        foreach (var renderer in _renderers)
        {
            if (renderer == null)
                continue;
            // Renderers with overrides can't be batched with others.
            if (_secondsLeft > 0)
                renderer.Overrides.Set(Shine, MaxBrightness * (float)(_secondsLeft / FlashSeconds));
            else
                renderer.Overrides.Remove(Shine);
        }

        if (_secondsLeft <= 0)
            _renderers.Clear();
    }
}
