using System.Numerics;

namespace Orrin.Engine.Sound;

/// <summary>Plays a clip. It stops when it is disabled.</summary>
public class AudioSource : Component
{
    /// <summary>A sound from one side is also heard on the other, 12 dB quieter.</summary>
    private const float StereoWidth = 0.7f;

    private Voice? _voice;
    private int _playCount;
    private bool _isWaitingForVoice;

    /// <summary>Setting another clip stops the current one.</summary>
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

    /// <summary>The time in which a change of the loudness takes effect; 0 for at once.</summary>
    public float FadeSeconds { get; set; }

    /// <summary>Whether the sound comes from the node's position. Otherwise it is equally loud everywhere.</summary>
    public bool IsSpatial { get; set; }

    /// <summary>Up to this distance, the sound has its full volume.</summary>
    public float MinDistance { get; set; } = 1;

    /// <summary>From this distance on, the sound can't be heard.</summary>
    public float MaxDistance { get; set; } = 500;

    /// <summary>Whether it starts to play when it is enabled.</summary>
    public bool PlaysWhenEnabled { get; set; } = true;

    public bool IsPlaying => _isWaitingForVoice || ActiveVoice != null;

    /// <summary>The voice, while it plays this source's sound.</summary>
    private Voice? ActiveVoice => _voice is { IsPlaying: true } voice && voice.PlayCount == _playCount ? voice : null;

    /// <summary>Plays the clip from its start.</summary>
    public void Play()
    {
        Stop();
        if (Clip != null && IsLive)
            Start();
    }

    /// <param name="fade">The seconds until it is silent.</param>
    public void Stop(float fade = 0)
    {
        ActiveVoice?.Stop(fade);
        (_voice, _isWaitingForVoice) = (null, false);
    }

    protected internal override void OnEnabled()
    {
        if (PlaysWhenEnabled)
            Play();
    }

    protected internal override void OnDisabled() => Stop();

    protected internal override void OnLateFrame()
    {
        // A loop that was stopped for a louder sound starts again when it gets a voice.
        if (_isWaitingForVoice || (Loops && _voice != null && ActiveVoice == null))
            Start();
        if (ActiveVoice is not { } voice)
            return;
        var (left, right) = Loudness();
        voice.SetLoudness(left, right, FadeSeconds);
    }

    private void Start()
    {
        var (left, right) = Loudness();
        _voice = World.Sound.Start(Clip!, Loops, left, right);
        _playCount = _voice?.PlayCount ?? 0;

        // Loops such as music wait for a voice. Other sounds are dropped, since they would come too late.
        _isWaitingForVoice = _voice == null && Loops && Clip != null;
    }

    private (float Left, float Right) Loudness()
    {
        float volume = Math.Clamp(Volume, 0, 1);
        if (!IsSpatial)
            return (volume, volume);
        if (AudioListener.Active is not { } listener)
            return default;
        var offset = Node.Position - listener.Node.Position;
        float distance = offset.Length();
        if (distance >= MaxDistance)
            return default;
        if (distance > MinDistance)
            volume *= MinDistance / distance * (MaxDistance - distance) / (MaxDistance - MinDistance);

        // Close to the listener, a sound is heard on both sides.
        float pan = distance <= 0 ? 0 : Vector3.Dot(offset, listener.Right) / Math.Max(distance, MinDistance);
        var (right, left) = MathF.SinCos(((pan * StereoWidth) + 1) * MathF.PI / 4);
        return (volume * left * MathF.Sqrt(2), volume * right * MathF.Sqrt(2));
    }
}
