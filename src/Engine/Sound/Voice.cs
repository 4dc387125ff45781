using System.Threading;

namespace Orrin.Engine.Sound;

/// <summary>
/// One sound that plays. The game's thread starts it and sets how loud it is, the mixer's thread plays it and sets it free again; neither
/// waits for the other.
/// </summary>
internal sealed class Voice
{
    private const float Silence = 0.002f;

    /// <summary>Samples, 30 ms: what comes apart by less is heard as one.</summary>
    private const long Moment = Mixer.Rate * 3 / 100;

    private AudioClip? _clip;
    private float[]? _samples;
    private ISoundStream? _stream;
    private int _isPlaying;
    private volatile bool _isStopping;
    private volatile float _fade, _glide;
    private volatile float _wantedLeft, _wantedRight;
    private float _left, _right;
    private long _place;
    private bool _loops;

    /// <summary>Counts the sounds that it has played, so that nobody stops his successor's.</summary>
    public int Turn { get; private set; }

    public bool IsFree => Volatile.Read(ref _isPlaying) == 0;

    public bool IsPlaying => !IsFree && !_isStopping;

    public float Loudness => Math.Max(_wantedLeft, _wantedRight);

    public bool HasJustBegun(AudioClip clip) => IsPlaying && !_loops && _stream == null && ReferenceEquals(_clip, clip) && _place < Moment;

    public void Start(AudioClip clip, bool loops, float left, float right)
    {
        Turn++;
        (_clip, _samples, _stream, _loops, _place) = (clip, clip.Samples, clip.OpenStream(loops), loops, 0);
        (_left, _right) = (_wantedLeft, _wantedRight) = (left, right);
        _isStopping = false;
        Volatile.Write(ref _isPlaying, 1);
    }

    /// <param name="glide">Seconds until it is as loud.</param>
    public void SetLoudness(float left, float right, float glide = 0) => (_glide, _wantedLeft, _wantedRight) = (glide, left, right);

    /// <summary>Fades out within the next few milliseconds, or in as many seconds.</summary>
    public void Stop(float fade = 0) => (_fade, _isStopping) = (fade, true);

    /// <summary>Adds the next part of the sound to a stereo buffer.</summary>
    /// <param name="waits">For music that isn't decoded yet.</param>
    public void AddTo(Span<float> mix, bool waits = false)
    {
        float frames = mix.Length / 2f, time = _isStopping ? _fade : _glide;
        float rest = time > 0 ? MathF.Exp(-5 * frames / (Mixer.Rate * time)) : 0;
        var (wantedLeft, wantedRight) = _isStopping ? (0, 0) : (_wantedLeft, _wantedRight);
        float left = wantedLeft + ((_left - wantedLeft) * rest), right = wantedRight + ((_right - wantedRight) * rest);
        float leftStep = (left - _left) / frames, rightStep = (right - _right) / frames;
        while (mix.Length > 0)
        {
            var part = NextPart(mix.Length / 2, out int channels);
            if (part.IsEmpty && waits && _stream is { IsOver: false })
            {
                Thread.Sleep(1);
                continue;
            }

            if (part.IsEmpty)
                break;
            Add(part, channels, mix, leftStep, rightStep);
            mix = mix[(part.Length / channels * 2)..];
        }

        (_left, _right) = (left, right);
        if (IsOver || (_isStopping && Math.Max(left, right) < Silence))
            Free();
    }

    /// <summary>Lets time pass without playing.</summary>
    public void Skip(long frames)
    {
        _place += frames;
        if (_isStopping || (!_loops && _place >= _clip!.Length))
            Free();
    }

    private bool IsOver => _stream != null ? _stream.IsOver : !_loops && _place >= _clip!.Length;

    private ReadOnlySpan<float> NextPart(int frames, out int channels)
    {
        channels = _stream != null ? 2 : _clip!.Channels;
        if (_stream != null)
            return _stream.Take(frames * 2);
        if (_loops && _place >= _clip!.Length)
            _place = 0;
        int count = (int)Math.Min(frames, _clip!.Length - _place);
        var part = _samples.AsSpan((int)_place * channels, count * channels);
        _place += count;
        return part;
    }

    private void Add(ReadOnlySpan<float> part, int channels, Span<float> mix, float leftStep, float rightStep)
    {
        float left = _left, right = _right;
        for (int from = 0, to = 0; from < part.Length; from += channels, to += 2)
        {
            mix[to] += part[from] * left;
            mix[to + 1] += part[from + channels - 1] * right;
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
