using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace Orrin.Framework.Values;

/// <summary>
/// Writes the little-endian bytes of a message. Its buffer is replaced when it grows, so take the result from
/// <see cref="Archive.GetData"/> and <see cref="Archive.GetOffset"/>.
/// </summary>
public class StoreArchive : Archive
{
    [ThreadStatic]
    private static StoreArchive? s_shared;

    /// <summary>A writer that has no buffer yet.</summary>
    public StoreArchive()
    {
    }

    public StoreArchive(int size) : this(new byte[size], size)
    {
    }

    /// <summary>Writes into the given buffer, whose first <paramref name="size"/> bytes are cleared.</summary>
    public StoreArchive(byte[] buffer, int size)
    {
        Array.Clear(buffer, 0, size);
        SetBuffer(buffer, 0, size);
    }

    /// <summary>This thread's shared writer, for one message at a time.</summary>
    public static StoreArchive ar => s_shared ??= new StoreArchive();

    /// <summary>Points the shared writer at a buffer and returns it.</summary>
    public static StoreArchive Load(byte[] buffer, int size) => Load(buffer, 0, size);

    /// <summary>Points the shared writer at a position of a buffer; <paramref name="size"/> is where the buffer ends.</summary>
    public static StoreArchive Load(byte[] buffer, int offset, int size)
    {
        ar.SetBuffer(buffer, offset, size);
        return ar;
    }

    /// <summary>Makes sure that there is space for <paramref name="length"/> more bytes.</summary>
    public bool RequireLength(int length)
    {
        int needed = checked(m_nCurPosi + length);
        if (needed <= m_nLength)
            return true;

        var larger = new byte[Math.Max((int)Math.Min(2L * m_nLength, Array.MaxLength), needed)];
        Array.Copy(m_pData, larger, m_nLength);
        m_pData = larger;
        m_nLength = larger.Length;
        return true;
    }

    public bool WriteUInt8(uint value)
    {
        Take(1)[0] = (byte)value;
        return true;
    }

    public bool WriteInt8(int value) => WriteUInt8((uint)value);

    public bool WriteUInt16(uint value)
    {
        BinaryPrimitives.WriteUInt16LittleEndian(Take(2), (ushort)value);
        return true;
    }

    public bool WriteInt16(int value) => WriteUInt16((uint)value);

    public bool WriteUInt32(uint value)
    {
        BinaryPrimitives.WriteUInt32LittleEndian(Take(4), value);
        return true;
    }

    public bool WriteInt32(int value) => WriteUInt32((uint)value);

    public bool WriteUInt64(ulong value)
    {
        BinaryPrimitives.WriteUInt64LittleEndian(Take(8), value);
        return true;
    }

    public bool WriteInt64(long value) => WriteUInt64((ulong)value);

    public bool WriteFloat(float value)
    {
        BinaryPrimitives.WriteSingleLittleEndian(Take(4), value);
        return true;
    }

    public bool WriteDouble(double value)
    {
        BinaryPrimitives.WriteDoubleLittleEndian(Take(8), value);
        return true;
    }

    /// <summary>Writes a text as UTF-8: its byte count with the closing zero, the bytes, the zero.</summary>
    public bool WriteUTF8String(string text)
    {
        int count = Encoding.UTF8.GetByteCount(text);
        RequireLength(count + 5);
        WriteInt32(count + 1);
        return WriteStringNoLen(text);
    }

    /// <inheritdoc cref="WriteUTF8String"/>
    public bool WriteString(string text) => WriteUTF8String(text);

    /// <summary>Writes a text as UTF-8 with a closing zero.</summary>
    public bool WriteStringNoLen(string text)
    {
        Span<byte> target = Take(Encoding.UTF8.GetByteCount(text) + 1);
        Encoding.UTF8.GetBytes(text, target);
        target[^1] = 0;
        return true;
    }

    /// <summary>Writes a text as UTF-16: its byte count with the closing zero unit, the units, the zero unit.</summary>
    public bool WriteWideStr(string text)
    {
        RequireLength(text.Length * 2 + 6);
        WriteInt32(text.Length * 2 + 2);
        return WriteWideStrNoLen(text);
    }

    /// <summary>Writes a text as UTF-16 with a closing zero unit.</summary>
    public bool WriteWideStrNoLen(string text) => WriteUnicodeLen(text, text.Length * 2 + 2);

    /// <summary>
    /// Writes a text as UTF-16 into a field of <paramref name="length"/> bytes, which is filled up with zeros. A text that doesn't fit is
    /// cut so that a zero unit closes it.
    /// </summary>
    public bool WriteUnicodeLen(string text, int length)
    {
        Span<byte> target = Take(length);
        target.Clear();
        ReadOnlySpan<char> units = text.AsSpan(0, Math.Clamp(length / 2 - 1, 0, text.Length));
        MemoryMarshal.AsBytes(units).CopyTo(target);
        return true;
    }

    public bool WriteObject(ObjectID id)
    {
        WriteUInt32(id.M_nIdent);
        return WriteUInt32(id.M_nSerial);
    }

    /// <summary>Writes bytes behind their count.</summary>
    public bool WriteUserData(byte[] data)
    {
        RequireLength(data.Length + 4);
        WriteInt32(data.Length);
        return WriteUserDataNoLen(data);
    }

    public bool WriteUserDataNoLen(byte[] data)
    {
        data.CopyTo(Take(data.Length));
        return true;
    }

    private Span<byte> Take(int count)
    {
        RequireLength(count);
        Span<byte> target = m_pData.AsSpan(m_nCurPosi, count);
        m_nCurPosi += count;
        return target;
    }
}
