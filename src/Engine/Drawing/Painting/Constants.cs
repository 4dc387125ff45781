using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>Uniform blocks that are uploaded together, in one buffer.</summary>
internal sealed class Constants(GraphicsDevice device)
{
    /// <summary>In bytes. Every device allows blocks of this size. Shorter ones can be bound with this size, too.</summary>
    public const int MaxBlockSize = 16384;

    private static long s_lastContentId;

    /// <summary>
    /// By size. Drivers reuse the memory of a buffer that is written again in the same size; another size costs new memory each time.
    /// </summary>
    private readonly Dictionary<int, DeviceResource> _buffers = [];
    private byte[] _bytes = new byte[1 << 18];
    private int _used;

    /// <summary>The buffer that the last <see cref="Upload"/> has written.</summary>
    public int Buffer { get; private set; }

    /// <summary>The offset at which <see cref="Add"/> continues.</summary>
    public int End => _used;

    public int NextBlockOffset => (_used + device.ConstantsAlignment - 1) / device.ConstantsAlignment * device.ConstantsAlignment;

    /// <summary>Identifies what was written since the last <see cref="Clear"/>. Unique among all instances.</summary>
    public long ContentId { get; private set; }

    public void Clear()
    {
        _used = 0;
        ContentId = ++s_lastContentId;
    }

    /// <summary>Begins a block and returns its offset.</summary>
    public int Begin() => _used = NextBlockOffset;

    /// <summary>Extends the last block. The result is valid until the next call.</summary>
    public Span<Vector4> Add(int vectors)
    {
        int size = vectors * 16;
        if (_used + size > _bytes.Length)
            Array.Resize(ref _bytes, Math.Max(_bytes.Length * 2, _used + size));
        var added = MemoryMarshal.Cast<byte, Vector4>(_bytes.AsSpan(_used, size));
        _used += size;
        return added;
    }

    /// <summary>Drops the last block if an earlier one begins with the same bytes.</summary>
    public bool DropIfEqual(int block, int earlier)
    {
        if (!_bytes.AsSpan(earlier, _used - block).SequenceEqual(_bytes.AsSpan(block, _used - block)))
            return false;
        _used = block;
        return true;
    }

    public void Upload()
    {
        // At most eight sizes from each power of two to the next, so that little is sent in vain.
        int size = _used + MaxBlockSize, step = Math.Max(MaxBlockSize, (int)BitOperations.RoundUpToPowerOf2((uint)size) / 16);
        size = (size + step - 1) / step * step;
        if (size > _bytes.Length)
            Array.Resize(ref _bytes, size * 2);
        if (!_buffers.TryGetValue(size, out var buffer))
            _buffers[size] = buffer = new(device, ResourceKind.Buffer, device.CreateBuffer());
        Buffer = buffer.Id;
        device.WriteBuffer(Buffer, BufferUse.Streamed, _bytes.AsSpan(0, size));
    }
}
