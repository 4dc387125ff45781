/*
 * Decompresses blocks that mix plain bytes with matches, which are copies of earlier output. A
 * block begins with a header of 3 or 9 bytes, whose first byte holds the flags and the level.
 * Callers get the size from sizeDecompressed, allocate the output and then call decompress, which
 * chooses a plain copy or the decoder of the level. Both decoders take one flag per step from a
 * control word, 0 for a plain byte and 1 for a match, and leave the last plain bytes to CopyTail.
 * No state is kept between calls.
 */
using System.Buffers.Binary;
using System.IO;

namespace Orrin.Framework.Net.Transport;

/// <summary>Decompresses blocks from servers. A damaged block may throw.</summary>
public static class BlockLZ
{
    private const int CompressedFlag = 1;
    private const int LongHeaderFlag = 2;
    private const int HashTableSize = 4096;
    private const int MinMatchLength = 3;

    /// <summary>The compressor stores the end of every block as plain bytes.</summary>
    private const int MaxTailLength = 10;

    // A control word has 31 flags, the lowest first, and then a 1. Used flags are shifted out, so that 1 is left at the end.
    private const uint EmptyControlWord = 1;
    private const uint FullControlWord = 1u << 31;

    /// <summary>
    /// Bit 1 of the first byte chooses the header. The short one has the decompressed size in byte
    /// 2, the long one in bytes 5 to 8. An empty block throws.
    /// </summary>
    public static int headerLen(ReadOnlySpan<byte> block) => (block[0] & LongHeaderFlag) != 0 ? 9 : 3;

    /// <summary>The decompressed size according to the block. Check it before allocating a buffer.</summary>
    public static uint sizeDecompressed(ReadOnlySpan<byte> block) =>
        headerLen(block) == 9 ? BinaryPrimitives.ReadUInt32LittleEndian(block[5..]) : block[2];

    /// <summary>Decompresses into <paramref name="output"/>, which must have the length from <see cref="sizeDecompressed"/>.</summary>
    public static void decompress(ReadOnlySpan<byte> block, Span<byte> output)
    {
        int level = (block[0] >> 2) & 3;
        if (level is not (1 or 3))
            throw new ArgumentException($"compression level {level} is unknown, only 1 and 3 are supported", nameof(block));

        ReadOnlySpan<byte> data = block[headerLen(block)..];
        // Without the flag, the data is the output itself. The slice throws if fewer bytes are
        // left than the output needs.
        if ((block[0] & CompressedFlag) == 0)
            data[..output.Length].CopyTo(output);
        else if (level == 1)
            DecompressLevel1(data, output);
        else
            DecompressLevel3(data, output);
    }

    /// <summary>Level 3: a match gives its distance.</summary>
    private static void DecompressLevel3(ReadOnlySpan<byte> data, Span<byte> output)
    {
        uint control = EmptyControlWord;
        int read = 0, written = 0;

        while (written < output.Length)
        {
            if (control == EmptyControlWord)
                control = ReadControlWord(data, ref read);

            if ((control & 1) == 0)
            {
                // A plain byte this close to the end starts the tail, in which flags are no longer
                // evaluated. An output of 10 bytes or less is all tail if its first flag is 0.
                if (written >= output.Length - MaxTailLength)
                {
                    CopyTail(data, read, control, output[written..]);
                    return;
                }
                output[written++] = data[read++];
            }
            else
            {
                (int distance, int length) = ReadDistanceToken(data, ref read);
                CopyMatch(output, written - distance, written, length);
                written += length;
            }
            control >>= 1;
        }
    }

    private static (int Distance, int Length) ReadDistanceToken(ReadOnlySpan<byte> data, ref int read)
    {
        // The low two bits give the form of the token, and form 3 with zeros in bits 2 to 6 is the
        // longest. Four bytes are read even for a short token, so the data must still have them.
        // The bytes 46 01 make 0x0146: form 2, size 2, distance 0x146 >> 6 = 5 and length (0x51 &
        // 0xF) + 3 = 4.
        uint token = BinaryPrimitives.ReadUInt32LittleEndian(data[read..]);
        (int size, uint distance, uint length) = (token & 3) switch
        {
            0 => (1, (token & 0xFF) >> 2, 3u),
            1 => (2, (token & 0xFFFF) >> 2, 3u),
            2 => (2, (token & 0xFFFF) >> 6, ((token >> 2) & 0xF) + 3),
            _ when (token & 0x7F) != 3 => (3, (token >> 7) & 0x1FFFF, ((token >> 2) & 0x1F) + 2),
            _ => (4, token >> 15, ((token >> 7) & 0xFF) + 3),
        };
        read += size;
        return ((int)distance, (int)length);
    }

    /// <summary>Level 1: a match refers to a hash table that both sides build from the decompressed bytes.</summary>
    private static void DecompressLevel1(ReadOnlySpan<byte> data, Span<byte> output)
    {
        Span<int> positions = stackalloc int[HashTableSize];
        uint control = EmptyControlWord;
        int read = 0, written = 0, hashed = 0;

        while (written < output.Length)
        {
            if (control == EmptyControlWord)
                control = ReadControlWord(data, ref read);

            if ((control & 1) == 0)
            {
                if (written >= output.Length - MaxTailLength)
                {
                    CopyTail(data, read, control, output[written..]);
                    return;
                }
                output[written++] = data[read++];
                // A position can only be entered when its three bytes are written, so the table
                // lags behind the output. After the first five plain bytes, positions 0 to 2 are
                // entered.
                for (; hashed <= written - MinMatchLength; hashed++)
                    positions[Hash(output, hashed)] = hashed;
            }
            else
            {
                // The upper 12 bits are the hash and the lower 4 bits the length less 2. Token
                // 0x1234 copies 6 bytes from positions[0x123]. If the lower bits are 0, a third
                // byte has the whole length.
                int token = data[read] | data[read + 1] << 8;
                bool isShort = (token & 0xF) != 0;
                int length = isShort ? (token & 0xF) + 2 : data[read + 2];
                read += isShort ? 2 : 3;

                int start = written;
                CopyMatch(output, positions[token >> 4], start, length);
                written += length;
                // The match has just supplied the bytes that the positions before it lacked, so
                // these and its start can be entered. This must follow the lookup above, which
                // relies on the table as it was before the match.
                for (; hashed <= start; hashed++)
                    positions[Hash(output, hashed)] = hashed;
                // Positions inside the match are skipped and never enter the table.
                hashed = written;
            }
            control >>= 1;
        }
    }

    private static int Hash(ReadOnlySpan<byte> output, int index)
    {
        // The three bytes form a 24-bit number, whose upper and lower halves are combined. The
        // bytes 61 62 63 give 0x636261, and 0x636 ^ 0x261 = 0x457.
        int bytes = output[index] | output[index + 1] << 8 | output[index + 2] << 16;
        return (bytes >> 12 ^ bytes) & (HashTableSize - 1);
    }

    private static uint ReadControlWord(ReadOnlySpan<byte> data, ref int read)
    {
        uint word = BinaryPrimitives.ReadUInt32LittleEndian(data[read..]);
        read += sizeof(uint);
        return word;
    }

    /// <summary>A match may overlap its own output, which repeats a short pattern.</summary>
    private static void CopyMatch(Span<byte> output, int from, int to, int length)
    {
        // The source must begin in bytes already written, which also rejects a distance of 0.
        // Comparing the length with the space left avoids an overflow of to + length.
        if (from < 0 || from >= to || length < MinMatchLength || length > output.Length - to)
            throw new InvalidDataException("a match lies outside the block");

        // CopyTo treats overlapping ranges as if the source were saved first, so it can't repeat a
        // pattern. With distance 1 and length 5, the loop writes the previous byte five times.
        if (from + length <= to)
            output.Slice(from, length).CopyTo(output[to..]);
        else
            for (int i = 0; i < length; i++)
                output[to + i] = output[from + i];
    }

    /// <summary>The tail also has control words, but they have no meaning and are skipped.</summary>
    private static void CopyTail(ReadOnlySpan<byte> data, int read, uint control, Span<byte> tail)
    {
        foreach (ref byte target in tail)
        {
            // The flags left in the current word still count, one for each byte. After them, 4
            // bytes are skipped before each further 31 bytes.
            if (control == EmptyControlWord)
            {
                read += sizeof(uint);
                control = FullControlWord;
            }
            target = data[read++];
            control >>= 1;
        }
    }
}
