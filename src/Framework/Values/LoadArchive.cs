using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Orrin.Framework.Values;

/// <summary>Reads the little-endian bytes of a message. A failed read returns false and leaves the caller's variable unchanged.</summary>
public class LoadArchive : Archive
{
    [ThreadStatic]
    private static LoadArchive? s_shared;

    /// <summary>Reads an empty message.</summary>
    public LoadArchive()
    {
    }

    /// <summary>Reads the given buffer in place.</summary>
    public LoadArchive(byte[] buffer, int length) => SetBuffer(buffer, 0, length);

    /// <summary>Reads a copy of a part of the buffer.</summary>
    public LoadArchive(byte[] buffer, int start, int length) => SetBuffer(buffer.AsSpan(start, length).ToArray(), 0, length);

    /// <summary>Reads a copy of native memory.</summary>
    public LoadArchive(IntPtr address, int length)
    {
        var copy = new byte[length];
        Marshal.Copy(address, copy, 0, length);
        SetBuffer(copy, 0, length);
    }

    /// <summary>This thread's shared reader, for one message at a time.</summary>
    public static LoadArchive ar => s_shared ??= new LoadArchive();

    /// <summary>Points the shared reader at a buffer and returns it.</summary>
    public static LoadArchive Load(byte[] buffer, int length) => Load(buffer, 0, length);

    /// <summary>Points the shared reader at the bytes of a buffer from an offset up to an end.</summary>
    public static LoadArchive Load(byte[] buffer, int offset, int end)
    {
        ar.SetBuffer(buffer, offset, end);
        return ar;
    }

    public bool ReadUInt8(out uint value)
    {
        if (!Read(out byte number))
            return Fail(out value);
        value = number;
        return true;
    }

    /// <summary>Reads a byte as 0 to 255; it has no sign.</summary>
    public bool ReadInt8(out int value)
    {
        if (!Read(out byte number))
            return Fail(out value);
        value = number;
        return true;
    }

    public bool ReadUInt16(out uint value)
    {
        if (!Read(out ushort number))
            return Fail(out value);
        value = number;
        return true;
    }

    public bool ReadInt16(out int value)
    {
        if (!Read(out short number))
            return Fail(out value);
        value = number;
        return true;
    }

    public bool ReadUInt32(out uint value) => Read(out value);

    public bool ReadInt32(out int value) => Read(out value);

    public bool ReadUInt64(out ulong value) => Read(out value);

    public bool ReadInt64(out long value) => Read(out value);

    public bool ReadFloat(out float value) => Read(out value);

    public bool ReadDouble(out double value) => Read(out value);

    /// <summary>Reads a UTF-8 text behind its byte count, which includes a closing zero.</summary>
    public bool ReadUTF8String(out string text)
    {
        if (!ReadUInt32(out uint count) || count == 0 || !Take(count, out ReadOnlySpan<byte> bytes))
            return Fail(out text);
        text = Encoding.UTF8.GetString(bytes[..^1]);
        return true;
    }

    /// <inheritdoc cref="ReadUTF8String"/>
    public bool ReadString(out string text) => ReadUTF8String(out text);

    /// <summary>Reads a UTF-8 text up to its closing zero.</summary>
    public bool ReadUTF8StringNoLen(out string text)
    {
        int length = Rest().IndexOf((byte)0);
        if (length < 0)
            return Fail(out text);
        text = Encoding.UTF8.GetString(Rest()[..length]);
        m_nCurPosi += length + 1;
        return true;
    }

    /// <inheritdoc cref="ReadUTF8StringNoLen"/>
    public bool ReadStringNoLen(out string text) => ReadUTF8StringNoLen(out text);

    /// <summary>Reads a UTF-16 text behind its byte count, which includes a closing zero unit.</summary>
    public bool ReadWideStr(out string text)
    {
        if (!ReadUInt32(out uint count) || count < 2 || !Take(count, out ReadOnlySpan<byte> bytes))
            return Fail(out text);
        text = TextUpToZero(bytes);
        return true;
    }

    /// <summary>Reads a UTF-16 text up to its closing zero unit.</summary>
    public bool ReadWideStrNoLen(out string text)
    {
        int length = Units(Rest()).IndexOf('\0');
        if (length < 0)
            return Fail(out text);
        text = new string(Units(Rest())[..length]);
        m_nCurPosi += length * 2 + 2;
        return true;
    }

    /// <summary>Reads a UTF-16 text from a field of <paramref name="length"/> bytes, all of which are consumed.</summary>
    public bool ReadUnicodeLen(out string text, int length)
    {
        if (length < 0 || !Take((uint)length, out ReadOnlySpan<byte> bytes))
            return Fail(out text);
        text = TextUpToZero(bytes);
        return true;
    }

    /// <summary>Reads an identity and creates its text, which is used as key.</summary>
    public bool ReadObject(out ObjectID id)
    {
        if (!ReadUInt32(out uint ident) || !ReadUInt32(out uint serial))
            return Fail(out id);
        id = default;
        id.Set(ident, serial);
        return true;
    }

    /// <summary>Reads bytes behind their count.</summary>
    public bool ReadUserData(out byte[] data)
    {
        if (!ReadUInt32(out uint count) || !Take(count, out ReadOnlySpan<byte> bytes))
            return Fail(out data);
        data = bytes.ToArray();
        return true;
    }

    public bool ReadUserDataNoLen(out byte[] data, int length)
    {
        if (length < 0 || !Take((uint)length, out ReadOnlySpan<byte> bytes))
            return Fail(out data);
        data = bytes.ToArray();
        return true;
    }

    private bool Read<T>(out T number) where T : unmanaged
    {
        if (!Take((uint)Unsafe.SizeOf<T>(), out ReadOnlySpan<byte> bytes))
            return Fail(out number);
        number = MemoryMarshal.Read<T>(bytes);
        return true;
    }

    // Keeps the value of the caller's variable, which an assignment would replace.
    private static bool Fail<T>(out T value)
    {
        Unsafe.SkipInit(out value);
        return false;
    }

    private static ReadOnlySpan<char> Units(ReadOnlySpan<byte> bytes) => MemoryMarshal.Cast<byte, char>(bytes);

    private static string TextUpToZero(ReadOnlySpan<byte> bytes)
    {
        ReadOnlySpan<char> units = Units(bytes);
        int length = units.IndexOf('\0');
        return new string(length < 0 ? units : units[..length]);
    }

    private ReadOnlySpan<byte> Rest() => m_nCurPosi < m_nLength ? m_pData.AsSpan(m_nCurPosi, m_nLength - m_nCurPosi) : default;

    private bool Take(uint count, out ReadOnlySpan<byte> bytes)
    {
        ReadOnlySpan<byte> rest = Rest();
        if (count > rest.Length)
        {
            bytes = default;
            return false;
        }
        bytes = rest[..(int)count];
        m_nCurPosi += (int)count;
        return true;
    }
}
