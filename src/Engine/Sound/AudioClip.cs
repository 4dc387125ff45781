using System.IO;
using NVorbis;

namespace Orrin.Engine.Sound;

/// <summary>A sound or a piece of music. Long ones stay compressed, and are decoded while they play.</summary>
public sealed class AudioClip : Asset
{
    private static readonly TimeSpan s_maxDecodedLength = TimeSpan.FromSeconds(12);

    private readonly byte[]? _compressed;
    private readonly ISoundStream? _stream;

    /// <summary>Creates a clip from samples between −1 and 1. The samples of two channels alternate.</summary>
    public AudioClip(string name, float[] samples, int channels = 1, int rate = Mixer.SampleRate) : base(name)
    {
        Channels = channels;
        Samples = Resampler.Convert(samples, channels, rate);
        Length = Samples.Length / channels;
    }

    /// <summary>Creates a clip that plays a stream. It can be played only once, and lasts until the stream ends.</summary>
    internal AudioClip(string name, ISoundStream stream) : base(name) => (_stream, Channels, Length) = (stream, 2, long.MaxValue);

    private AudioClip(string name, byte[] compressed, TimeSpan length) : base(name)
    {
        _compressed = compressed;
        Channels = 2;
        Length = (long)(length.TotalSeconds * Mixer.SampleRate);
    }

    public double Seconds => Length / (double)Mixer.SampleRate;

    /// <summary>In samples per channel.</summary>
    internal long Length { get; }

    internal int Channels { get; }

    /// <summary>Null if the clip plays from a stream, or was released.</summary>
    internal float[]? Samples { get; private set; }

    /// <summary>Reads an Ogg Vorbis file; on any thread.</summary>
    /// <exception cref="InvalidDataException">The file is damaged or of another kind.</exception>
    public static AudioClip Decode(byte[] file, string name)
    {
        try
        {
            using var reader = new VorbisReader(new MemoryStream(file));
            if (reader.TotalTime > s_maxDecodedLength)
                return new(name, file, reader.TotalTime);
            float[] samples = new float[reader.TotalSamples * reader.Channels];
            int read = 0;
            while (read < samples.Length && reader.ReadSamples(samples, read, samples.Length - read) is > 0 and int count)
                read += count;
            return HasEqualChannels(samples, reader.Channels)
                ? new(name, GetLeftChannel(samples), 1, reader.SampleRate)
                : new(name, samples, reader.Channels, reader.SampleRate);
        }
        catch (Exception error) when (error is not InvalidDataException)
        {
            throw new InvalidDataException($"{name} is no sound that can be read: {error.Message}", error);
        }
    }

    /// <summary>Stereo files often have two equal channels. Such a sound is kept as mono.</summary>
    private static bool HasEqualChannels(float[] samples, int channels)
    {
        for (int i = 1; i < samples.Length; i += 2)
            if (channels != 2 || samples[i] != samples[i - 1])
                return false;
        return channels == 2;
    }

    private static float[] GetLeftChannel(float[] samples)
    {
        float[] left = new float[samples.Length / 2];
        for (int i = 0; i < left.Length; i++)
            left[i] = samples[i * 2];
        return left;
    }

    internal ISoundStream? OpenStream(bool loops)
    {
        if (_compressed == null)
            return _stream;
        var music = new MusicStream(_compressed, loops);
        music.DecodeAhead();
        return music;
    }

    protected override void OnReleased() => Samples = null;
}
