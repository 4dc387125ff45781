/*
 * Hands out the decoder's pooled blocks as floats without copying, so a span from Read is only
 * valid until the next Read, which may give its block back.
 */
using System.Buffers;
using System.Runtime.InteropServices;
using Orrin.Engine.Sound;

namespace Orrin.Engine.Video;

/// <summary>The sound of a video on its way to the mixer.</summary>
internal sealed class VideoSound(Decoder decoder) : ISoundStream
{
    /// <summary>In bytes: a fiftieth of a second.</summary>
    public const int BlockSize = Mixer.SampleRate / 50 * 2 * sizeof(float);

    private byte[]? _block;
    /// <summary>
    /// In floats, not bytes.
    /// </summary>
    private int _readCount;

    public bool IsOver => _block == null && decoder.IsOver;

    public ReadOnlySpan<float> Read(int count)
    {
        if (_block != null && _readCount == BlockSize / sizeof(float))
        {
            ArrayPool<byte>.Shared.Return(_block);
            _block = null;
        }

        if (_block == null)
        {
            // An empty result can also mean that decoding lags behind; IsOver tells the
            // difference.
            if (!decoder.TryRead(out _block))
                return default;
            _readCount = 0;
        }

        // The pool may rent out a longer array, whose rest isn't sound.
        var samples = MemoryMarshal.Cast<byte, float>(_block.AsSpan(0, BlockSize))[_readCount..];
        samples = samples[..Math.Min(count, samples.Length)];
        _readCount += samples.Length;
        return samples;
    }
}
