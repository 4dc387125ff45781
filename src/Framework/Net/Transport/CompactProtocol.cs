/*
 * Rewrites a compact frame into a buffer of its own, where packed fields get their normal width.
 * Expand chooses the layout by the message id in the first byte. The layout methods then move two
 * shared cursors, _read in the frame and _written in _buffer, and append through Reserve, which
 * enlarges the buffer. Each call starts both cursors behind the id and overwrites the previous
 * result, so an instance serves one frame at a time.
 */
using System.Buffers.Binary;
using Orrin.Framework.Net.Messages;

namespace Orrin.Framework.Net.Transport;

/// <summary>Expands the compact forms of frequent server messages to the normal layout, which the message classes read.</summary>
internal sealed class CompactProtocol
{
    /// <summary>
    /// The id takes byte 0 and the identity bytes 1 to 8.
    /// </summary>
    private const int IdentityEnd = 9;
    private const int LocationValues = 4;
    private const int MovingValues = 8;

    private byte[] _buffer = new byte[4096];
    private int _read, _written;

    /// <summary>Replaces the frame by its normal form, which is valid until the next call. False if the frame is too short.</summary>
    public bool Expand(ref byte[] frame, ref int size)
    {
        _read = 1;
        _written = 1;
        ReadOnlySpan<byte> compact = frame.AsSpan(0, size);
        // Null means that the id has no compact form, so the frame stays as it is and the result
        // is true. The frame also stays unchanged if a layout returns false.
        bool? isValid = (GlobalServerMsg)frame[0] switch
        {
            GlobalServerMsg.SERVER_OBJECT_PROPERTY => ExpandOwner(compact, 14),
            GlobalServerMsg.SERVER_RECORD_ADDROW or GlobalServerMsg.SERVER_RECORD_DELROW => ExpandOwner(compact, 12),
            GlobalServerMsg.SERVER_RECORD_GRID => ExpandCells(compact),
            GlobalServerMsg.SERVER_LOCATION => ExpandPosition(compact, LocationValues, hasMode: false),
            GlobalServerMsg.SERVER_MOVING => ExpandPosition(compact, MovingValues, hasMode: true),
            GlobalServerMsg.SERVER_ALL_DEST => ExpandPositions(compact),
            _ => null,
        };
        if (isValid != true)
            return isValid == null;

        _buffer[0] = frame[0];
        frame = _buffer;
        size = _written;
        return true;
    }

    /// <summary>The 16-bit word behind the identity has the owner flag in its top bits and a number below.</summary>
    private bool ExpandOwner(ReadOnlySpan<byte> compact, int flagShift)
    {
        if (!TryReadWord(compact, out int word))
            return false;
        // With a flagShift of 14, the word 0x8005 becomes the flag 2 and the number 5. The result
        // is one byte longer than the frame, since the flag gets its own byte.
        WriteOwner(compact, word >> flagShift);
        WriteWord(word & (1 << flagShift) - 1);
        CopyRest(compact);
        return true;
    }

    private bool ExpandCells(ReadOnlySpan<byte> compact)
    {
        if (!TryReadWord(compact, out int word))
            return false;
        // The word has 2 bits for the flag, 8 for the first number and 6 for the second. 0x4083
        // gives 1, 2 and 3.
        WriteOwner(compact, word >> 14);
        WriteWord(word >> 6 & 0xFF);
        WriteWord(word & 0x3F);
        CopyRest(compact);
        return true;
    }

    private bool ExpandPositions(ReadOnlySpan<byte> compact)
    {
        if (compact.Length < 3)
            return false;
        // The count isn't compared with the frame's size here, because each entry checks its own
        // length. Bytes behind the last entry are dropped.
        int count = BinaryPrimitives.ReadUInt16LittleEndian(compact[1..]);
        Copy(compact, 2);
        for (int i = 0; i < count; i++)
        {
            if (!ExpandPosition(compact, MovingValues, hasMode: true))
                return false;
        }
        return true;
    }

    /// <summary>Positions, angles and speeds are sent in hundredths.</summary>
    private bool ExpandPosition(ReadOnlySpan<byte> compact, int values, bool hasMode)
    {
        // The whole entry is checked before any of it is read: 16 bytes for a location, 28 for a
        // moving entry. They become 24 and 44, as each short turns into a float, for example -50
        // into -0.5.
        int size = 8 + values * sizeof(short) + (hasMode ? sizeof(int) : 0);
        if (compact.Length - _read < size)
            return false;

        Copy(compact, 8);
        for (int i = 0; i < values; i++, _read += sizeof(short))
            BinaryPrimitives.WriteSingleLittleEndian(Reserve(sizeof(float)),
                BinaryPrimitives.ReadInt16LittleEndian(compact[_read..]) / 100f);
        if (hasMode)
            Copy(compact, sizeof(int));
        return true;
    }

    /// <summary>
    /// Reads ahead without moving _read, because the identity in front of the word must be copied
    /// first.
    /// </summary>
    private bool TryReadWord(ReadOnlySpan<byte> compact, out int word)
    {
        word = 0;
        if (compact.Length < IdentityEnd + sizeof(ushort))
            return false;
        word = BinaryPrimitives.ReadUInt16LittleEndian(compact[IdentityEnd..]);
        return true;
    }

    private void WriteOwner(ReadOnlySpan<byte> compact, int flag)
    {
        Reserve(1)[0] = (byte)flag;
        Copy(compact, IdentityEnd - 1);
        // Passes the word, which the caller has already read with TryReadWord.
        _read += sizeof(ushort);
    }

    private void WriteWord(int value) => BinaryPrimitives.WriteUInt16LittleEndian(Reserve(sizeof(ushort)), (ushort)value);

    private void CopyRest(ReadOnlySpan<byte> compact) => Copy(compact, compact.Length - _read);

    private void Copy(ReadOnlySpan<byte> compact, int length)
    {
        compact.Slice(_read, length).CopyTo(Reserve(length));
        _read += length;
    }

    /// <summary>
    /// The span must be filled before the next call, which may replace the array.
    /// </summary>
    private Span<byte> Reserve(int length)
    {
        // The size at least doubles, so that many small appends rarely copy the buffer. From 4096
        // bytes, a need of 5000 leads to 8192 and a need of 10000 to 10000.
        if (_written + length > _buffer.Length)
            Array.Resize(ref _buffer, Math.Max(2 * _buffer.Length, _written + length));
        _written += length;
        return _buffer.AsSpan(_written - length, length);
    }
}
