using System.IO;

namespace Orrin.Engine.Sound;

/// <summary>
/// Writes what the game plays into a WAV file, at the pace of the game's clock: without a sound device, and also without a display. A file
/// of labels beside it tells which clip began where; programs that edit sounds show them.
/// </summary>
public sealed class SoundFile : IDisposable
{
    private const int HeadLength = 44;
    private const short FloatSamples = 3;

    private readonly World _world;
    private readonly BinaryWriter _file;
    private readonly StreamWriter _labels;
    private double _heard;
    private long _written;

    public SoundFile(World world, string path)
    {
        _world = world;
        _file = new(File.Create(path));
        _file.Write(new byte[HeadLength]);
        _labels = new(Path.ChangeExtension(path, ".txt"));
        (world.Sound.HasOutput, world.Sound.Waits, world.Sound.Started) = (true, true, Note);
        world.At(FrameStage.End, Write);
    }

    public void Dispose()
    {
        (_world.Sound.HasOutput, _world.Sound.Waits, _world.Sound.Started) = (false, false, null);
        _file.Seek(0, SeekOrigin.Begin);
        WriteHead((int)_written * 2 * sizeof(float));
        _file.Dispose();
        _labels.Dispose();
    }

    private void Note(AudioClip clip, float left, float right)
    {
        string time = FormattableString.Invariant($"{_written / (double)Mixer.Rate:0.000}");
        _labels.WriteLine(
            FormattableString.Invariant($"{time}\t{time}\t{Path.GetFileNameWithoutExtension(clip.Name)} {left:0.00} {right:0.00}"));
    }

    private void Write()
    {
        if (!_world.Sound.HasOutput)
            return;
        _heard += _world.Clock.RealFrameTime;
        float[] part = new float[((long)(_heard * Mixer.Rate) - _written) * 2];
        _world.Sound.Mix(part);
        foreach (float sample in part)
            _file.Write(sample);
        _written += part.Length / 2;
    }

    private void WriteHead(int length)
    {
        _file.Write("RIFF"u8);
        _file.Write(HeadLength - 8 + length);
        _file.Write("WAVEfmt "u8);
        _file.Write(16);
        _file.Write(FloatSamples);
        _file.Write((short)2);
        _file.Write(Mixer.Rate);
        _file.Write(Mixer.Rate * 2 * sizeof(float));
        _file.Write((short)(2 * sizeof(float)));
        _file.Write((short)(8 * sizeof(float)));
        _file.Write("data"u8);
        _file.Write(length);
    }
}
