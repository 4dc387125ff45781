namespace Orrin.Engine.Sound;

/// <summary>Plays a clip at its node. Switched off and on again, it starts anew.</summary>
public class AudioSource : Component
{
    public AudioClip? Clip { get; set; }

    public bool Loops { get; set; }

    /// <summary>0 to 1.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>Comes from the node's place in the world, else from everywhere.</summary>
    public bool IsSpatial { get; set; }

    /// <summary>Up to here it has its full volume.</summary>
    public float LeastDistance { get; set; } = 1;

    /// <summary>From here on it can't be heard.</summary>
    public float GreatestDistance { get; set; } = 500;

    /// <summary>Starts by itself whenever it is switched on.</summary>
    public bool PlaysWhenEnabled { get; set; } = true;

    public bool IsPlaying { get; private set; }

    public void Play() => IsPlaying = Clip != null;

    public void Stop() => IsPlaying = false;
}
