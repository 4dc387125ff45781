/*
 * Takes the place of the loudspeakers while it is open. The constructor makes itself the mixer's
 * output and leaves room for the header; at the end of each frame, Write pulls as many samples as
 * the clock has advanced and appends them. Dispose detaches from the mixer, then goes back and
 * fills in the header, since the length is only known then.
 */
using System.IO;

namespace Orrin.Engine.Sound;

/// <summary>
/// Records what the game plays in a WAV file, in step with the game's clock. It needs neither a sound device nor a display. A label file
/// beside it says which clip started when; sound editors can show it.
/// </summary>
public sealed class SoundFile : IDisposable
{
    private const int HeaderLength = 44;
    private const short FloatFormat = 3;

    private readonly World _world;
    private readonly BinaryWriter _file;
    private readonly StreamWriter _labels;
    private double _seconds;
    private long _writtenFrames;

    public SoundFile(World world, string path)
    {
        _world = world;
        _file = new(File.Create(path));
        _file.Write(new byte[HeaderLength]);
        _labels = new(Path.ChangeExtension(path, ".txt"));
        (world.Sound.HasOutput, world.Sound.WaitsForStreams, world.Sound.Started) = (true, true, WriteLabel);
        world.At(FrameStage.End, Write);
    }

    public void Dispose()
    {
        (_world.Sound.HasOutput, _world.Sound.WaitsForStreams, _world.Sound.Started) = (false, false, null);
        _file.Seek(0, SeekOrigin.Begin);
        WriteHeader((int)_writtenFrames * 2 * sizeof(float));
        _file.Dispose();
        _labels.Dispose();
    }

    private void WriteLabel(AudioClip clip, float left, float right)
    {
        // The first samples of this sound come with the next Write, so the frames written so far
        // give its start.
        string time = FormattableString.Invariant($"{_writtenFrames / (double)Mixer.SampleRate:0.000}");
        _labels.WriteLine(
            FormattableString.Invariant($"{time}\t{time}\t{Path.GetFileNameWithoutExtension(clip.Name)} {left:0.00} {right:0.00}"));
    }

    private void Write()
    {
        // Dispose doesn't take the callback back, so this keeps a later call from writing to the
        // closed file.
        if (!_world.Sound.HasOutput)
            return;
        _seconds += _world.Clock.RealFrameTime;
        // Counted from the total time, so that rounding doesn't add up: at 70 frames per second,
        // the first three frames write 685, 686 and 686 samples for each side.
        float[] samples = new float[((long)(_seconds * Mixer.SampleRate) - _writtenFrames) * 2];
        _world.Sound.Mix(samples);
        foreach (float sample in samples)
            _file.Write(sample);
        _writtenFrames += samples.Length / 2;
    }

    private void WriteHeader(int length)
    {
        _file.Write("RIFF"u8);
        // Counts what follows this field: 36 bytes of header and the samples.
        _file.Write(HeaderLength - 8 + length);
        _file.Write("WAVEfmt "u8);
        _file.Write(16);
        _file.Write(FloatFormat);
        _file.Write((short)2);
        _file.Write(Mixer.SampleRate);
        _file.Write(Mixer.SampleRate * 2 * sizeof(float));
        _file.Write((short)(2 * sizeof(float)));
        _file.Write((short)(8 * sizeof(float)));
        _file.Write("data"u8);
        _file.Write(length);
    }
}
