using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>All constants that the draws of one camera read, in one buffer that goes to the device in one piece.</summary>
internal sealed class Constants(GraphicsDevice device)
{
    /// <summary>Every device allows blocks of this size, and shaders may read a block to its end.</summary>
    public const int LargestBlock = 16384;

    private static long s_rounds;

    /// <summary>
    /// By their sizes. Drivers keep the memory of a buffer that is rewritten in the size that it has; another size costs
    /// them new memory each time.
    /// </summary>
    private readonly Dictionary<int, DeviceResource> _buffers = [];
    private byte[] _bytes = new byte[1 << 18];
    private int _used;

    /// <summary>Where the last <see cref="Send"/> has put everything.</summary>
    public int Buffer { get; private set; }

    /// <summary>Where the last block ends by now.</summary>
    public int End => _used;

    /// <summary>Where the next block would begin.</summary>
    public int NextBlock => (_used + device.ConstantsAlignment - 1) / device.ConstantsAlignment * device.ConstantsAlignment;

    /// <summary>Tells what was written since the last <see cref="Clear"/> from what is gone. Differs between all painters.</summary>
    public long Round { get; private set; }

    public void Clear()
    {
        _used = 0;
        Round = ++s_rounds;
    }

    /// <summary>Begins a block and returns where it lies.</summary>
    public int Begin() => _used = NextBlock;

    /// <summary>Room for more of the block that was begun last. Valid until the next call.</summary>
    public Span<Vector4> Add(int vectors)
    {
        int size = vectors * 16;
        if (_used + size > _bytes.Length)
            Array.Resize(ref _bytes, Math.Max(_bytes.Length * 2, _used + size));
        var room = MemoryMarshal.Cast<byte, Vector4>(_bytes.AsSpan(_used, size));
        _used += size;
        return room;
    }

    /// <summary>Gives the last block up when an earlier one begins with the same.</summary>
    public bool TakeBackRepeated(int block, int earlier)
    {
        if (!_bytes.AsSpan(earlier, _used - block).SequenceEqual(_bytes.AsSpan(block, _used - block)))
            return false;
        _used = block;
        return true;
    }

    public void Send()
    {
        // Eight sizes from each power of two to the next, so that little is sent in vain.
        int size = _used + LargestBlock, step = Math.Max(LargestBlock, (int)BitOperations.RoundUpToPowerOf2((uint)size) / 16);
        size = (size + step - 1) / step * step;
        if (size > _bytes.Length)
            Array.Resize(ref _bytes, size * 2);
        if (!_buffers.TryGetValue(size, out var buffer))
            _buffers[size] = buffer = new(device, ResourceKind.Buffer, device.CreateBuffer());
        Buffer = buffer.Id;
        device.WriteBuffer(Buffer, BufferUse.Streamed, _bytes.AsSpan(0, size));
    }
}
