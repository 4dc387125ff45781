using System.Threading;

namespace Orrin.Engine.Sound;

/// <summary>
/// Plays one sound at a time. The game's thread can change the sound while another thread mixes it, and neither waits for the other.
/// </summary>
internal sealed class Voice
{
    private const float SilentLoudness = 0.002f;

    /// <summary>In samples: 30 ms. Equal sounds that start within this time are heard as one.</summary>
    private const long EqualSoundSamples = Mixer.SampleRate * 3 / 100;

    private AudioClip? _clip;
    private float[]? _samples;
    private ISoundStream? _stream;
    private int _isPlaying;
    private volatile bool _isStopping;
    private volatile float _fadeOutSeconds, _fadeSeconds;
    private volatile float _wantedLeft, _wantedRight;
    private float _left, _right;
    private long _position;
    private bool _loops;

    /// <summary>
    /// The number of sounds that it has started. By this, a source notices that the voice now plays the sound of another source.
    /// </summary>
    public int PlayCount { get; private set; }

    public bool IsFree => Volatile.Read(ref _isPlaying) == 0;

    public bool IsPlaying => !IsFree && !_isStopping;

    public float Loudness => Math.Max(_wantedLeft, _wantedRight);

    public bool HasJustStarted(AudioClip clip) => IsPlaying && !_loops && _stream == null && ReferenceEquals(_clip, clip)
        && _position < EqualSoundSamples;

    public void Start(AudioClip clip, bool loops, float left, float right)
    {
        PlayCount++;
        (_clip, _samples, _stream, _loops, _position) = (clip, clip.Samples, clip.OpenStream(loops), loops, 0);
        (_left, _right) = (_wantedLeft, _wantedRight) = (left, right);
        _isStopping = false;
        Volatile.Write(ref _isPlaying, 1);
    }

    public void SetLoudness(float left, float right, float fadeSeconds = 0) =>
        (_fadeSeconds, _wantedLeft, _wantedRight) = (fadeSeconds, left, right);

    /// <summary>Fades the sound out. Even at 0 seconds, it doesn't end with a click.</summary>
    public void Stop(float seconds = 0) => (_fadeOutSeconds, _isStopping) = (seconds, true);

    /// <summary>Adds the next part of the sound to a stereo buffer.</summary>
    /// <param name="waits">Whether to wait for music that isn't decoded yet.</param>
    public void AddTo(Span<float> mix, bool waits = false)
    {
        float frames = mix.Length / 2f, fadeSeconds = _isStopping ? _fadeOutSeconds : _fadeSeconds;
        float oldShare = fadeSeconds > 0 ? MathF.Exp(-5 * frames / (Mixer.SampleRate * fadeSeconds)) : 0;
        var (wantedLeft, wantedRight) = _isStopping ? (0, 0) : (_wantedLeft, _wantedRight);
        float left = wantedLeft + ((_left - wantedLeft) * oldShare), right = wantedRight + ((_right - wantedRight) * oldShare);
        float leftStep = (left - _left) / frames, rightStep = (right - _right) / frames;
        while (mix.Length > 0)
        {
            var samples = ReadSamples(mix.Length / 2, out int channels);
            if (samples.IsEmpty && waits && _stream is { IsOver: false })
            {
                Thread.Sleep(1);
                continue;
            }

            if (samples.IsEmpty)
                break;
            Add(samples, channels, mix, leftStep, rightStep);
            mix = mix[(samples.Length / channels * 2)..];
        }

        (_left, _right) = (left, right);
        if (IsOver || (_isStopping && Math.Max(left, right) < SilentLoudness))
            Free();
    }

    /// <summary>Called in place of <see cref="AddTo"/> while nothing reads the mix.</summary>
    public void Skip(long frames)
    {
        _position += frames;
        if (_isStopping || (!_loops && _position >= _clip!.Length))
            Free();
    }

    private bool IsOver => _stream != null ? _stream.IsOver : !_loops && _position >= _clip!.Length;

    private ReadOnlySpan<float> ReadSamples(int frames, out int channels)
    {
        channels = _stream != null ? 2 : _clip!.Channels;
        if (_stream != null)
            return _stream.Read(frames * 2);
        if (_loops && _position >= _clip!.Length)
            _position = 0;
        int count = (int)Math.Min(frames, _clip!.Length - _position);
        var samples = _samples.AsSpan((int)_position * channels, count * channels);
        _position += count;
        return samples;
    }

    private void Add(ReadOnlySpan<float> samples, int channels, Span<float> mix, float leftStep, float rightStep)
    {
        float left = _left, right = _right;
        for (int from = 0, to = 0; from < samples.Length; from += channels, to += 2)
        {
            mix[to] += samples[from] * left;
            mix[to + 1] += samples[from + channels - 1] * right;
            left += leftStep;
            right += rightStep;
        }

        (_left, _right) = (left, right);
    }

    private void Free()
    {
        (_clip, _samples, _stream) = (null, null, null);
        Volatile.Write(ref _isPlaying, 0);
    }
}
