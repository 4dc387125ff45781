using System.Buffers;
using System.Runtime.InteropServices;
using Orrin.Engine.Sound;

namespace Orrin.Engine.Video;

/// <summary>The sound of a video on its way to the mixer.</summary>
internal sealed class VideoSound(Decoder decoder) : ISoundStream
{
    /// <summary>Of a piece, in bytes: a fiftieth of a second.</summary>
    public const int Size = Mixer.Rate / 50 * 2 * sizeof(float);

    private byte[]? _piece;
    private int _taken;

    public bool IsOver => _piece == null && decoder.IsOver;

    public ReadOnlySpan<float> Take(int count)
    {
        if (_piece != null && _taken == Size / sizeof(float))
        {
            ArrayPool<byte>.Shared.Return(_piece);
            _piece = null;
        }

        if (_piece == null)
        {
            if (!decoder.TryTake(out _piece))
                return default;
            _taken = 0;
        }

        var rest = MemoryMarshal.Cast<byte, float>(_piece.AsSpan(0, Size))[_taken..];
        rest = rest[..Math.Min(count, rest.Length)];
        _taken += rest.Length;
        return rest;
    }
}
