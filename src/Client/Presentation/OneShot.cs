using Orrin.Engine.Drawing;
using Orrin.Engine.Drawing.Effects;
using Orrin.Framework;

namespace Orrin.Client.Presentation;

/// <summary>
/// Tells when an effect is over: when it consists only of particle systems that don't loop, and the last particle is gone.
/// </summary>
public sealed class OneShot : Component
{
    private readonly List<ParticleSystem> _particles = [];
    private bool _isEndless = true;

    /// <summary>Returns the effect to its pool when it is over.</summary>
    [NotStored]
    public bool EndsByItself { get; set; }

    public bool HasPlayed
    {
        get
        {
            if (_isEndless)
                return false;
            foreach (var part in _particles)
                if (part.IsPlaying || (part.PlaysOnActivation && part.Time == 0))
                    return false;
            return true;
        }
    }

    protected override void OnCreated()
    {
        var parts = new List<Renderer>();
        Node.GetComponentsBelow(parts, includeInactive: true);
        foreach (var part in parts)
            if (part.OrNull() is ParticleSystem { Loops: false } particles)
                _particles.Add(particles);
        _isEndless = _particles.Count == 0 || _particles.Count < parts.Count;
    }

    protected override void OnFrame()
    {
        if (EndsByItself && HasPlayed)
            EffectControl.DestroyEffect(Node);
    }
}
