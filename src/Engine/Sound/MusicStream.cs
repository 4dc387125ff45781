/*
 * Turns compressed Vorbis data into stereo samples at the mixer's rate, through a ring buffer
 * between two threads. The mixer's Read advances _readCount, while a thread pool work item fills
 * the buffer and advances _writtenCount. Both counts only grow: their difference is what is ready,
 * and their remainder by BufferLength is the index. Read also calls DecodeAhead, which queues the
 * worker when less than half the buffer is ready.
 */
using System.IO;
using System.Threading;
using NVorbis;

namespace Orrin.Engine.Sound;

/// <summary>Decodes a long clip on a worker thread, ahead of the mixer.</summary>
internal sealed class MusicStream(byte[] compressed, bool loops) : ISoundStream, IThreadPoolWorkItem
{
    /// <summary>In samples of both channels: 1.4 seconds.</summary>
    private const int BufferLength = 1 << 17;

    private readonly float[] _buffer = new float[BufferLength];
    private VorbisReader? _reader;
    private Resampler? _resampler;
    private float[] _decoded = [];
    private float[] _converted = [];
    private long _writtenCount;
    private long _readCount;
    /// <summary>
    /// 1 from queuing until the work item ends, so that only one worker at a time uses the reader,
    /// the resampler and _writtenCount.
    /// </summary>
    private int _isDecoding;
    private volatile bool _isOver;

    public bool IsOver => _isOver && Volatile.Read(ref _writtenCount) == _readCount;

    public ReadOnlySpan<float> Read(int count)
    {
        int start = (int)(_readCount % BufferLength);
        // Stops at the buffer's end, so a read can be short: from index 131,000 it returns at most
        // 72 samples, and the next one continues at index 0.
        count = (int)Math.Min(Math.Min(count, BufferLength - start), Volatile.Read(ref _writtenCount) - _readCount);
        Volatile.Write(ref _readCount, _readCount + count);
        DecodeAhead();
        return _buffer.AsSpan(start, count);
    }

    public void DecodeAhead()
    {
        bool isLow = Volatile.Read(ref _writtenCount) - _readCount < BufferLength / 2;
        if (isLow && !_isOver && Interlocked.Exchange(ref _isDecoding, 1) == 0)
            ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
    }

    void IThreadPoolWorkItem.Execute()
    {
        try
        {
            if (_reader == null)
                Open();

            // Stops before the buffer is full, since the mixer may still use the samples that it read last.
            while (!_isOver && _writtenCount - Volatile.Read(ref _readCount) < BufferLength * 3 / 4)
                DecodeBlock();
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

    /// <summary>Called on the worker thread, since reading a file's header would delay a frame.</summary>
    private void Open()
    {
        _reader = new(new MemoryStream(compressed));
        _resampler = new(_reader.Channels, _reader.SampleRate);
        _decoded = new float[4096 * _reader.Channels];
    }

    private void DecodeBlock()
    {
        int count = _reader!.ReadSamples(_decoded, 0, _decoded.Length);
        if (count == 0)
        {
            // A loop writes nothing in this pass; the loop in Execute then goes on from the start.
            _isOver = !loops;
            if (loops)
                _reader.SeekTo(0L);
            return;
        }

        int channels = _reader.Channels, converted = _resampler!.OutputCountOf(count);
        if (_converted.Length < converted)
            _converted = new float[converted * 2];
        _resampler.Resample(_decoded.AsSpan(0, count), _converted.AsSpan(0, converted));
        long position = _writtenCount;
        for (int i = 0; i < converted; i += channels)
        {
            // Mono goes to both sides; of more than two channels, only the first and the last are
            // used.
            _buffer[position++ % BufferLength] = _converted[i];
            _buffer[position++ % BufferLength] = _converted[i + channels - 1];
        }

        // Published only after the samples are stored, so the mixer doesn't read places that
        // aren't filled yet.
        Volatile.Write(ref _writtenCount, position);
    }
}
