using System.IO;
using NVorbis;

namespace Orrin.Engine.Sound;

/// <summary>A sound or a piece of music. Long ones stay packed and are decoded while they play.</summary>
public sealed class AudioClip : Asset
{
    private static readonly TimeSpan s_longestSound = TimeSpan.FromSeconds(12);

    private readonly byte[]? _packed;
    private readonly ISoundStream? _stream;

    /// <summary>Makes a clip out of samples from −1 to 1; two channels take turns.</summary>
    public AudioClip(string name, float[] samples, int channels = 1, int rate = Mixer.Rate) : base(name)
    {
        Channels = channels;
        Samples = Resampler.Convert(samples, channels, rate);
        Length = Samples.Length / channels;
    }

    /// <summary>Makes a clip of what others make while it plays. It can be heard once, and lasts until they end.</summary>
    internal AudioClip(string name, ISoundStream stream) : base(name) => (_stream, Channels, Length) = (stream, 2, long.MaxValue);

    private AudioClip(string name, byte[] packed, TimeSpan length) : base(name)
    {
        _packed = packed;
        Channels = 2;
        Length = (long)(length.TotalSeconds * Mixer.Rate);
    }

    public double Seconds => Length / (double)Mixer.Rate;

    /// <summary>In samples of a channel.</summary>
    internal long Length { get; }

    internal int Channels { get; }

    /// <summary>Null for what is decoded while it plays.</summary>
    internal float[]? Samples { get; private set; }

    /// <summary>Reads an Ogg Vorbis file; on any thread.</summary>
    /// <exception cref="InvalidDataException">The file is damaged or of another kind.</exception>
    public static AudioClip Decode(byte[] file, string name)
    {
        try
        {
            using var reader = new VorbisReader(new MemoryStream(file));
            if (reader.TotalTime > s_longestSound)
                return new(name, file, reader.TotalTime);
            float[] samples = new float[reader.TotalSamples * reader.Channels];
            int read = 0;
            while (read < samples.Length && reader.ReadSamples(samples, read, samples.Length - read) is > 0 and int count)
                read += count;
            return HasEqualSides(samples, reader.Channels)
                ? new(name, TakeLeft(samples), 1, reader.SampleRate)
                : new(name, samples, reader.Channels, reader.SampleRate);
        }
        catch (Exception error) when (error is not InvalidDataException)
        {
            throw new InvalidDataException($"{name} is no sound that can be read: {error.Message}", error);
        }
    }

    /// <summary>Files of one sound often hold it twice; it is kept once.</summary>
    private static bool HasEqualSides(float[] samples, int channels)
    {
        for (int i = 1; i < samples.Length; i += 2)
            if (channels != 2 || samples[i] != samples[i - 1])
                return false;
        return channels == 2;
    }

    private static float[] TakeLeft(float[] samples)
    {
        float[] left = new float[samples.Length / 2];
        for (int i = 0; i < left.Length; i++)
            left[i] = samples[i * 2];
        return left;
    }

    internal ISoundStream? OpenStream(bool loops)
    {
        if (_packed == null)
            return _stream;
        var music = new MusicStream(_packed, loops);
        music.Prepare();
        return music;
    }

    protected override void OnReleased() => Samples = null;
}
