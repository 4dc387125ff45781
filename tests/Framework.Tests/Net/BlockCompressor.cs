/*
 * Turns plain bytes into blocks made of a header and a body of literals and matches, which repeat
 * earlier bytes. Pack takes one of two ways: level 1 names a match by its slot in a hash table,
 * other levels by its distance. Both pass their items to AddItem, which groups them under control
 * words, and WithHeader puts the sizes in front. Store skips all this and only adds the header.
 */
using System.Buffers.Binary;

namespace Orrin.Framework.Tests.Net;

/// <summary>Compresses blocks in the servers' format.</summary>
internal sealed class BlockCompressor
{
    /// <summary>
    /// No match starts in or reaches into the last ten bytes, which are written as literals.
    /// </summary>
    private const int PlainTailBytes = 10;
    private const int ItemsPerControlWord = 31;

    private readonly byte[] _data;
    private readonly List<byte> _packed = [];
    private int _controlPosition;
    /// <summary>
    /// Starts as if a control word were full, so the first item opens one.
    /// </summary>
    private int _items = ItemsPerControlWord;

    private BlockCompressor(byte[] data) => _data = data;

    /// <summary>The kinds of match tokens written so far, so that tests can check that all were used.</summary>
    public static HashSet<string> KindsUsed { get; } = [];

    public static byte[] Pack(byte[] data, int level)
    {
        var compressor = new BlockCompressor(data);
        if (level == 1)
            compressor.PackHashed();
        else
            compressor.PackDistances();
        return WithHeader(compressor._packed.ToArray(), data.Length, 1 | level << 2);
    }

    public static byte[] Store(byte[] data, int level = 3) => WithHeader(data, data.Length, level << 2);

    private static byte[] WithHeader(byte[] body, int size, int flags)
    {
        // The short header needs both sizes to fit into a byte. 253 stored bytes make a block of
        // 256 and thus get the long header, marked by bit 1 of the flags.
        if (size <= byte.MaxValue && body.Length + 3 <= byte.MaxValue)
            return [(byte)flags, (byte)(body.Length + 3), (byte)size, .. body];

        byte[] block = new byte[9 + body.Length];
        block[0] = (byte)(flags | 2);
        BinaryPrimitives.WriteInt32LittleEndian(block.AsSpan(1), block.Length);
        BinaryPrimitives.WriteInt32LittleEndian(block.AsSpan(5), size);
        body.CopyTo(block, 9);
        return block;
    }

    private void PackDistances()
    {
        // Holds the latest position of each three bytes. A position is entered only after its own
        // search, so distances are at least 1.
        var lastSeen = new Dictionary<int, int>();
        for (int position = 0; position < _data.Length;)
        {
            int length = 1;
            if (position < _data.Length - PlainTailBytes && lastSeen.TryGetValue(ReadTriple(position), out int from))
                length = MatchLength(from, position, 258);
            else
                from = -1;

            if (length < 3)
                AddLiteral(_data[position]);
            else
                AddMatch(DistanceToken((uint)(position - from), (uint)length));

            for (int end = position + Math.Max(length, 1); position < end; position++)
                if (position + 2 < _data.Length)
                    lastSeen[ReadTriple(position)] = position;
        }
    }

    /// <summary>
    /// The two lowest bits tell the kinds apart. 3d and 3e share the value 3, but bits 2 to 6 hold
    /// 1 to 31 in 3d and 0 in 3e. The first fitting case is the shortest: distance 100 and length 5
    /// give 100 &lt;&lt; 6 | 2 &lt;&lt; 2 | 2 = 6410, in two bytes.
    /// </summary>
    private static byte[] DistanceToken(uint distance, uint length)
    {
        (string kind, int size, uint token) = (distance, length) switch
        {
            ( < 64, 3) => ("3a", 1, distance << 2),
            ( < 1 << 14, 3) => ("3b", 2, distance << 2 | 1),
            ( < 1 << 10, <= 18) => ("3c", 2, distance << 6 | (length - 3) << 2 | 2),
            ( < 1 << 17, <= 33) => ("3d", 3, distance << 7 | (length - 2) << 2 | 3),
            _ => ("3e", 4, distance << 15 | (length - 3) << 7 | 3),
        };
        KindsUsed.Add(kind);
        byte[] bytes = BitConverter.GetBytes(token);
        return bytes[..size];
    }

    private void PackHashed()
    {
        // Unused slots point to position 0. This does no harm, as MatchLength compares the actual
        // bytes.
        int[] positions = new int[4096];
        int hashed = 0;
        for (int position = 0; position < _data.Length;)
        {
            int length = 1, slot = 0;
            if (position < _data.Length - PlainTailBytes)
            {
                slot = Hash(position);
                if (positions[slot] < position)
                    length = MatchLength(positions[slot], position, 255);
            }

            int hashUpTo;
            if (length < 3)
            {
                AddLiteral(_data[position++]);
                // Only positions whose three bytes have all been written are entered, so the table
                // depends on nothing that a reader does not know yet.
                hashUpTo = position - 3;
            }
            else
            {
                KindsUsed.Add(length <= 17 ? "1a" : "1b");
                AddMatch(length <= 17
                    ? [(byte)(slot << 4 | length - 2), (byte)(slot >> 4)]
                    : [(byte)(slot << 4), (byte)(slot >> 4), (byte)length]);
                hashUpTo = position;
                position += length;
            }
            for (; hashed <= hashUpTo; hashed++)
                positions[Hash(hashed)] = hashed;
            // Positions inside a match are left out. After a match at 20 with length 6, entering
            // goes on at 26.
            if (length >= 3)
                hashed = position;
        }
    }

    /// <summary>
    /// The match may run past position itself, so a run of equal bytes can repeat from one byte
    /// before.
    /// </summary>
    private int MatchLength(int from, int position, int maxLength)
    {
        int limit = Math.Min(maxLength, _data.Length - PlainTailBytes - position);
        int length = 0;
        while (length < limit && _data[from + length] == _data[position + length])
            length++;
        return length;
    }

    private int ReadTriple(int position) => _data[position] | _data[position + 1] << 8 | _data[position + 2] << 16;

    /// <summary>
    /// Folds 24 bits into 12 for the 4096 slots: the bytes 61 62 63 (hex) give 636 ^ 261 = 457.
    /// </summary>
    private int Hash(int position) => (ReadTriple(position) >> 12 ^ ReadTriple(position)) & 0xFFF;

    private void AddLiteral(byte value) => AddItem(false, [value]);

    private void AddMatch(byte[] token) => AddItem(true, token);

    private void AddItem(bool isMatch, byte[] bytes)
    {
        if (_items == ItemsPerControlWord)
        {
            _controlPosition = _packed.Count;
            // Reserves the control word before its items, whose bits are set as they arrive: item
            // 9 is bit 1 of the second byte. The highest bit is set from the start, which leaves
            // 31 for items.
            _packed.AddRange([0, 0, 0, 0x80]);
            _items = 0;
        }
        if (isMatch)
            _packed[_controlPosition + _items / 8] |= (byte)(1 << _items % 8);
        _items++;
        _packed.AddRange(bytes);
    }
}
