namespace Orrin.Framework.Net.Transport;

/// <summary>Extracts messages from a stream of bytes, which may be split anywhere.</summary>
/// <param name="capacity">The initial size of the buffer, which grows for longer messages.</param>
/// <param name="limit">The maximum length of a message.</param>
public sealed class FrameReader(int capacity, int limit)
{
    private byte[] _buffer = new byte[capacity];
    private int _count;
    private bool _afterMark;
    private bool _complete;

    /// <summary>Contains the message from index 0 on after <see cref="Read"/> has returned true, until the next call.</summary>
    public byte[] Buffer => _buffer;

    public int Length { get; private set; }

    /// <summary>The current message is too long. Nothing more is read until <see cref="Clear"/>.</summary>
    public bool IsOverflown { get; private set; }

    /// <summary>Consumes bytes up to the end of a message. False if the message isn't complete yet.</summary>
    public bool Read(ref ReadOnlySpan<byte> bytes)
    {
        if (_complete)
            Clear();

        while (!bytes.IsEmpty && !IsOverflown)
        {
            if (_afterMark)
            {
                _afterMark = false;
                byte next = bytes[0];
                if (next is Framing.Mark or Framing.Stuffing)
                    bytes = bytes[1..];
                if (next == Framing.Mark)
                {
                    Length = _count - 1;
                    _complete = true;
                    return true;
                }
                continue;
            }

            int mark = bytes.IndexOf(Framing.Mark);
            int run = mark < 0 ? bytes.Length : mark + 1;
            Append(bytes[..run]);
            bytes = bytes[run..];
            _afterMark = mark >= 0;
        }
        return false;
    }

    /// <summary>Drops the current message.</summary>
    public void Clear()
    {
        _count = 0;
        _afterMark = false;
        _complete = false;
        IsOverflown = false;
    }

    private void Append(ReadOnlySpan<byte> bytes)
    {
        int needed = _count + bytes.Length;
        if (needed > limit + 1)
        {
            IsOverflown = true;
            return;
        }
        if (needed > _buffer.Length)
            Array.Resize(ref _buffer, Math.Max(needed, Math.Min(2 * _buffer.Length, limit + 1)));
        bytes.CopyTo(_buffer.AsSpan(_count));
        _count = needed;
    }
}
