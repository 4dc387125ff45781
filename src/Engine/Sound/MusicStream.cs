using System.IO;
using System.Threading;
using NVorbis;

namespace Orrin.Engine.Sound;

/// <summary>Decodes a long clip ahead of the mixer, on a worker. The mixer never waits: what isn't there yet is silence.</summary>
internal sealed class MusicStream(byte[] packed, bool loops) : ISoundStream, IThreadPoolWorkItem
{
    /// <summary>Stereo samples for a second and a half.</summary>
    private const int Room = 1 << 17;

    private readonly float[] _ring = new float[Room];
    private VorbisReader? _reader;
    private Resampler? _resampler;
    private float[] _piece = [];
    private float[] _converted = [];
    private long _written;
    private long _read;
    private int _isDecoding;
    private volatile bool _isOver;

    /// <summary>Everything was decoded and read.</summary>
    public bool IsOver => _isOver && Volatile.Read(ref _written) == _read;

    /// <summary>Takes stereo samples as far as they are there, and has more made.</summary>
    public ReadOnlySpan<float> Take(int count)
    {
        int start = (int)(_read % Room);
        count = (int)Math.Min(Math.Min(count, Room - start), Volatile.Read(ref _written) - _read);
        Volatile.Write(ref _read, _read + count);
        Prepare();
        return _ring.AsSpan(start, count);
    }

    public void Prepare()
    {
        bool isLow = Volatile.Read(ref _written) - _read < Room / 2;
        if (isLow && !_isOver && Interlocked.Exchange(ref _isDecoding, 1) == 0)
            ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
    }

    void IThreadPoolWorkItem.Execute()
    {
        try
        {
            // The part that the mixer reads now stays untouched.
            if (_reader == null)
                Open();
            while (!_isOver && _written - Volatile.Read(ref _read) < Room * 3 / 4)
                DecodePiece();
        }
        catch (Exception error)
        {
            _isOver = true;
            Faults.Report(error, "music");
        }
        finally
        {
            Volatile.Write(ref _isDecoding, 0);
        }
    }

    /// <summary>Reading the head of a file takes longer than a frame has to spare.</summary>
    private void Open()
    {
        _reader = new(new MemoryStream(packed));
        _resampler = new(_reader.Channels, _reader.SampleRate);
        _piece = new float[4096 * _reader.Channels];
    }

    private void DecodePiece()
    {
        int count = _reader!.ReadSamples(_piece, 0, _piece.Length);
        if (count == 0)
        {
            _isOver = !loops;
            if (loops)
                _reader.SeekTo(0L);
            return;
        }

        int channels = _reader.Channels, converted = _resampler!.CountOf(count);
        if (_converted.Length < converted)
            _converted = new float[converted * 2];
        _resampler.Read(_piece.AsSpan(0, count), _converted.AsSpan(0, converted));
        long place = _written;
        for (int i = 0; i < converted; i += channels)
        {
            _ring[place++ % Room] = _converted[i];
            _ring[place++ % Room] = _converted[i + channels - 1];
        }

        Volatile.Write(ref _written, place);
    }
}
