using Orrin.Engine.Drawing;
using Orrin.Engine.Drawing.Effects;
using Orrin.Framework;

namespace Orrin.Client.Presentation;

/// <summary>Knows when an effect is over: all it shows are particles, none of them come again, and the last one has gone.</summary>
public sealed class OneShot : Component
{
    private readonly List<ParticleSystem> _particles = [];
    private bool _lasts = true;

    /// <summary>It goes back to its pool then.</summary>
    [NotStored]
    public bool EndsByItself { get; set; }

    public bool HasPlayed
    {
        get
        {
            if (_lasts)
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
        _lasts = _particles.Count == 0 || _particles.Count < parts.Count;
    }

    protected override void OnFrame()
    {
        if (EndsByItself && HasPlayed)
            EffectControl.DestroyEffect(Node);
    }
}
