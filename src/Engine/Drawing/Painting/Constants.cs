using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>All constants that the draws of one camera read, in one buffer that goes to the device in one piece.</summary>
internal sealed class Constants(GraphicsDevice device)
{
    /// <summary>Every device allows blocks of this size, and shaders may read a block to its end.</summary>
    public const int LargestBlock = 16384;

    private static long s_rounds;

    private readonly DeviceResource _buffer = new(device, ResourceKind.Buffer, device.CreateBuffer());
    private byte[] _bytes = new byte[1 << 18];
    private int _used;

    public int Buffer => _buffer.Id;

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
        int size = _used + LargestBlock;
        if (size > _bytes.Length)
            Array.Resize(ref _bytes, size * 2);
        device.WriteBuffer(Buffer, BufferUse.Streamed, _bytes.AsSpan(0, size));
    }
}
