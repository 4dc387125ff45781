namespace Orrin.Engine.Sound;

/// <summary>Mixes all sounds of the game into one stream. Starting and changing sounds never waits for it.</summary>
public sealed class Mixer
{
    /// <summary>Samples per second in each channel.</summary>
    public const int SampleRate = 48000;

    /// <summary>The most sounds that play at the same time. Beyond it, a new sound replaces the quietest one if it is louder.</summary>
    public const int MaxSounds = 64;

    /// <summary>Samples above this level are compressed instead of clipped.</summary>
    private const float LimiterThreshold = 0.8f;

    private const float ClearlyLouderRatio = 1.5f;

    /// <summary>Additional voices, for stopped sounds that still fade out.</summary>
    private const int FadingVoices = 8;

    private readonly Voice[] _voices = new Voice[MaxSounds + FadingVoices];
    private volatile float _volume = 1;

    public Mixer()
    {
        for (int i = 0; i < _voices.Length; i++)
            _voices[i] = new();
    }

    /// <summary>The volume of all sounds, 0 to 1.</summary>
    public float Volume
    {
        get => _volume;
        set => _volume = Math.Clamp(value, 0, 1);
    }

    /// <summary>Whether something reads the mix. Otherwise the sounds only advance with the clock.</summary>
    public bool HasOutput { get; set; }

    /// <summary>Called for each sound that starts, with its loudness on the left and right.</summary>
    internal Action<AudioClip, float, float>? Started { get; set; }

    /// <summary>
    /// Whether the mixer waits for music that isn't decoded yet. This is only possible for recordings: loudspeakers need their samples in
    /// time.
    /// </summary>
    internal bool WaitsForStreams { get; set; }

    public int PlayingCount
    {
        get
        {
            int playing = 0;
            foreach (var voice in _voices)
                playing += voice.IsPlaying ? 1 : 0;
            return playing;
        }
    }

    /// <summary>Fills a buffer with samples, alternately for left and right. Loudspeakers call this on a thread of their own.</summary>
    public void Mix(Span<float> buffer)
    {
        buffer.Clear();
        foreach (var voice in _voices)
            if (!voice.IsFree)
                voice.AddTo(buffer, WaitsForStreams);
        float volume = _volume;
        for (int i = 0; i < buffer.Length; i++)
            buffer[i] = Limit(buffer[i] * volume);
    }

    /// <summary>
    /// Plays a clip. Returns null if it doesn't play: the clip may no longer exist, an equal sound may have just started, or there may be
    /// no voice for it.
    /// </summary>
    internal Voice? Start(AudioClip clip, bool loops, float left, float right)
    {
        // Without a free voice, no other sound must be stopped either.
        if (clip == null || Array.Find(_voices, static voice => voice.IsFree) is not { } free)
            return null;
        if (!loops && !TryReplaceEqualSounds(clip, Math.Max(left, right)))
            return null;
        if (PlayingCount >= MaxSounds && !TryFreeVoice(Math.Max(left, right)))
            return null;
        free.Start(clip, loops, left, right);
        Started?.Invoke(clip, left, right);
        return free;
    }

    internal void Advance(double seconds)
    {
        if (HasOutput)
            return;
        foreach (var voice in _voices)
            if (!voice.IsFree)
                voice.Skip((long)(seconds * SampleRate));
    }

    /// <summary>
    /// Equal sounds that start almost together would be heard as a single one that is far too loud. So only the first one plays, or a
    /// clearly louder one in its place. This isn't done for loops and long music.
    /// </summary>
    private bool TryReplaceEqualSounds(AudioClip clip, float loudness)
    {
        foreach (var voice in _voices)
        {
            if (!voice.HasJustStarted(clip))
                continue;
            if (voice.Loudness * ClearlyLouderRatio >= loudness)
                return false;
            voice.Stop();
        }

        return true;
    }

    private bool TryFreeVoice(float loudness)
    {
        Voice? quietest = null;
        foreach (var voice in _voices)
            if (voice.IsPlaying && (quietest == null || voice.Loudness < quietest.Loudness))
                quietest = voice;
        if (quietest == null || quietest.Loudness >= loudness)
            return false;
        quietest.Stop();
        return true;
    }

    private static float Limit(float sample)
    {
        float level = MathF.Abs(sample);
        if (level <= LimiterThreshold)
            return sample;
        float excess = (level - LimiterThreshold) / (1 - LimiterThreshold);
        return MathF.CopySign(LimiterThreshold + (1 - LimiterThreshold) * excess / (1 + excess), sample);
    }
}
