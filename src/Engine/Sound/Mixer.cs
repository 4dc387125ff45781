namespace Orrin.Engine.Sound;

/// <summary>Mixes all sounds of the game into one stream. Starting and changing sounds never waits for it.</summary>
public sealed class Mixer
{
    /// <summary>Samples a second in each channel.</summary>
    public const int Rate = 48000;

    /// <summary>Sounds at the same time; beyond it a new one takes the place of the quietest.</summary>
    public const int Voices = 64;

    /// <summary>Above this the peaks are rounded instead of cut.</summary>
    private const float Headroom = 0.8f;

    private const float ClearlyLouder = 1.5f;

    /// <summary>A voice that has to make room fades out first.</summary>
    private const int Spare = 8;

    private readonly Voice[] _voices = new Voice[Voices + Spare];
    private volatile float _volume = 1;

    public Mixer()
    {
        for (int i = 0; i < _voices.Length; i++)
            _voices[i] = new();
    }

    /// <summary>Of everything, 0 to 1.</summary>
    public float Volume
    {
        get => _volume;
        set => _volume = Math.Clamp(value, 0, 1);
    }

    /// <summary>Somebody takes the mix; without it the sounds only take their time.</summary>
    public bool HasOutput { get; set; }

    /// <summary>Hears of each sound that starts, and how loud it is left and right.</summary>
    internal Action<AudioClip, float, float>? Started { get; set; }

    /// <summary>Music that isn't decoded yet is waited for; a loudspeaker would have to go on without it.</summary>
    internal bool Waits { get; set; }

    /// <summary>Sounds that play now.</summary>
    public int Playing
    {
        get
        {
            int playing = 0;
            foreach (var voice in _voices)
                playing += voice.IsPlaying ? 1 : 0;
            return playing;
        }
    }

    /// <summary>Fills a buffer in which left and right take turns; on the thread of the sound output.</summary>
    public void Mix(Span<float> buffer)
    {
        buffer.Clear();
        foreach (var voice in _voices)
            if (!voice.IsFree)
                voice.AddTo(buffer, Waits);
        float volume = _volume;
        for (int i = 0; i < buffer.Length; i++)
            buffer[i] = Limit(buffer[i] * volume);
    }

    /// <summary>A voice that plays the clip, or null when all others are louder, or the clip has gone.</summary>
    internal Voice? Start(AudioClip clip, bool loops, float left, float right)
    {
        if (clip == null || (!loops && !TryStandOut(clip, Math.Max(left, right))))
            return null;
        if (Playing >= Voices && !TryMakeRoom(Math.Max(left, right)))
            return null;
        var free = Array.Find(_voices, static voice => voice.IsFree);
        free?.Start(clip, loops, left, right);
        if (free != null)
            Started?.Invoke(clip, left, right);
        return free;
    }

    internal void Pass(double seconds)
    {
        if (HasOutput)
            return;
        foreach (var voice in _voices)
            if (!voice.IsFree)
                voice.Skip((long)(seconds * Rate));
    }

    /// <summary>
    /// The ear takes equal sounds of one moment for one, only far too loud: the first of them plays, or one that is clearly louder.
    /// </summary>
    private bool TryStandOut(AudioClip clip, float loudness)
    {
        foreach (var voice in _voices)
        {
            if (!voice.HasJustBegun(clip))
                continue;
            if (voice.Loudness * ClearlyLouder >= loudness)
                return false;
            voice.Stop();
        }

        return true;
    }

    private bool TryMakeRoom(float loudness)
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
        float size = MathF.Abs(sample);
        if (size <= Headroom)
            return sample;
        float over = (size - Headroom) / (1 - Headroom);
        return MathF.CopySign(Headroom + (1 - Headroom) * over / (1 + over), sample);
    }
}
