namespace Orrin.Framework.Net.Transport;

/// <summary>Puts messages together from a stream of bytes that may be cut anywhere.</summary>
/// <param name="capacity">Bytes to hold at first; a longer message makes the buffer grow.</param>
/// <param name="limit">The longest message that is accepted.</param>
public sealed class FrameReader(int capacity, int limit)
{
    private byte[] m_buffer = new byte[capacity];
    private int m_count;
    private bool m_afterMark;
    private bool m_complete;

    /// <summary>Holds the message from index 0 on after <see cref="Read"/> has returned true, until its next call.</summary>
    public byte[] Buffer => m_buffer;

    public int Length { get; private set; }

    /// <summary>The message in the making passed the limit. Nothing more is read until <see cref="Clear"/>.</summary>
    public bool IsOverflown { get; private set; }

    /// <summary>Takes bytes off the front up to the end of a message. False when they ran out before it.</summary>
    public bool Read(ref ReadOnlySpan<byte> bytes)
    {
        if (m_complete)
            Clear();

        while (!bytes.IsEmpty && !IsOverflown)
        {
            if (m_afterMark)
            {
                m_afterMark = false;
                byte next = bytes[0];
                if (next is Framing.Mark or Framing.Stuffing)
                    bytes = bytes[1..];
                if (next == Framing.Mark)
                {
                    Length = m_count - 1;
                    m_complete = true;
                    return true;
                }
                continue;
            }

            int mark = bytes.IndexOf(Framing.Mark);
            int run = mark < 0 ? bytes.Length : mark + 1;
            Append(bytes[..run]);
            bytes = bytes[run..];
            m_afterMark = mark >= 0;
        }
        return false;
    }

    /// <summary>Forgets the message in the making.</summary>
    public void Clear()
    {
        m_count = 0;
        m_afterMark = false;
        m_complete = false;
        IsOverflown = false;
    }

    private void Append(ReadOnlySpan<byte> bytes)
    {
        int needed = m_count + bytes.Length;
        if (needed > limit + 1)
        {
            IsOverflown = true;
            return;
        }
        if (needed > m_buffer.Length)
            Array.Resize(ref m_buffer, Math.Max(needed, Math.Min(2 * m_buffer.Length, limit + 1)));
        bytes.CopyTo(m_buffer.AsSpan(m_count));
        m_count = needed;
    }
}
