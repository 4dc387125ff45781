using System.Numerics;

namespace Orrin.Engine.Sound;

/// <summary>Plays a clip at its node. Switched off and on again, it starts anew.</summary>
public class AudioSource : Component
{
    /// <summary>What comes from one side is heard by the other ear, too, 12 dB quieter: a head lets that much past.</summary>
    private const float Width = 0.7f;

    private Voice? _voice;
    private int _turn;
    private bool _isWaiting;

    /// <summary>Another clip ends the one that plays.</summary>
    public AudioClip? Clip
    {
        get;
        set
        {
            if (ReferenceEquals(field, value))
                return;
            Stop();
            field = value;
        }
    }

    public bool Loops { get; set; }

    /// <summary>0 to 1.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>Seconds in which it follows a change of its loudness; with 0 at once.</summary>
    public float Glide { get; set; }

    /// <summary>Comes from the node's place in the world, else from everywhere.</summary>
    public bool IsSpatial { get; set; }

    /// <summary>Up to here it has its full volume.</summary>
    public float LeastDistance { get; set; } = 1;

    /// <summary>From here on it can't be heard.</summary>
    public float GreatestDistance { get; set; } = 500;

    /// <summary>Starts by itself whenever it is switched on.</summary>
    public bool PlaysWhenEnabled { get; set; } = true;

    public bool IsPlaying => _isWaiting || Playing != null;

    /// <summary>The voice, as long as it plays for this source.</summary>
    private Voice? Playing => _voice is { IsPlaying: true } voice && voice.Turn == _turn ? voice : null;

    /// <summary>Starts from the beginning.</summary>
    public void Play()
    {
        Stop();
        if (Clip != null && IsLive)
            Start();
    }

    /// <param name="fade">Seconds until nothing is heard any more.</param>
    public void Stop(float fade = 0)
    {
        Playing?.Stop(fade);
        (_voice, _isWaiting) = (null, false);
    }

    protected internal override void OnEnabled()
    {
        if (PlaysWhenEnabled)
            Play();
    }

    protected internal override void OnDisabled() => Stop();

    protected internal override void OnLateFrame()
    {
        // A loop that had to make room for louder sounds comes back when there is some.
        if (_isWaiting || (Loops && _voice != null && Playing == null))
            Start();
        if (Playing is not { } voice)
            return;
        var (left, right) = Loudness();
        voice.SetLoudness(left, right, Glide);
    }

    private void Start()
    {
        var (left, right) = Loudness();
        _voice = World.Sound.Start(Clip!, Loops, left, right);
        _turn = _voice?.Turn ?? 0;

        // Music and wind may wait for a free voice; a blow that comes late is worse than none.
        _isWaiting = _voice == null && Loops && Clip != null;
    }

    private (float Left, float Right) Loudness()
    {
        float volume = Math.Clamp(Volume, 0, 1);
        if (!IsSpatial)
            return (volume, volume);
        if (AudioListener.Active is not { } ears)
            return default;
        var way = Node.Position - ears.Node.Position;
        float distance = way.Length();
        if (distance >= GreatestDistance)
            return default;
        if (distance > LeastDistance)
            volume *= LeastDistance / distance * (GreatestDistance - distance) / (GreatestDistance - LeastDistance);

        // Close to the ears a sound comes from both sides.
        float side = distance <= 0 ? 0 : Vector3.Dot(way, ears.Right) / Math.Max(distance, LeastDistance);
        var (right, left) = MathF.SinCos(((side * Width) + 1) * MathF.PI / 4);
        return (volume * left * MathF.Sqrt(2), volume * right * MathF.Sqrt(2));
    }
}
