namespace Orrin.Framework.Net.Transport;

/// <summary>On the wire a message is its bytes with 00 after every EE, closed by EE EE.</summary>
public static class Framing
{
    public const byte Mark = 0xEE;
    public const byte Stuffing = 0x00;

    public static int FramedLength(ReadOnlySpan<byte> message) => message.Length + message.Count(Mark) + 2;

    /// <summary>Writes the message as a frame and returns the frame's length.</summary>
    public static int Write(ReadOnlySpan<byte> message, Span<byte> frame)
    {
        int written = 0;
        for (int mark; (mark = message.IndexOf(Mark)) >= 0; message = message[(mark + 1)..])
        {
            message[..(mark + 1)].CopyTo(frame[written..]);
            written += mark + 1;
            frame[written++] = Stuffing;
        }
        message.CopyTo(frame[written..]);
        written += message.Length;
        frame[written++] = Mark;
        frame[written++] = Mark;
        return written;
    }
}
