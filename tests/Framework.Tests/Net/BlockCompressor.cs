using System.Buffers.Binary;

namespace Orrin.Framework.Tests.Net;

/// <summary>Packs blocks as the server does, greedily, with every kind of token that fits.</summary>
internal sealed class BlockCompressor
{
    private const int TailLength = 10;
    private const int ItemsPerControlWord = 31;

    private readonly byte[] _data;
    private readonly List<byte> _packed = [];
    private int _controlAt;
    private int _items = ItemsPerControlWord;

    private BlockCompressor(byte[] data) => _data = data;

    /// <summary>The sizes of the match tokens written, for tests that want to see all kinds.</summary>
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
        var lastSeen = new Dictionary<int, int>();
        for (int at = 0; at < _data.Length;)
        {
            int length = 1;
            if (at < _data.Length - TailLength && lastSeen.TryGetValue(Triple(at), out int from))
                length = MatchLength(from, at, 258);
            else
                from = -1;

            if (length < 3)
                Literal(_data[at]);
            else
                Match(DistanceToken((uint)(at - from), (uint)length));

            for (int end = at + Math.Max(length, 1); at < end; at++)
                if (at + 2 < _data.Length)
                    lastSeen[Triple(at)] = at;
        }
    }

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
        int[] positions = new int[4096];
        int hashed = 0;
        for (int at = 0; at < _data.Length;)
        {
            int length = 1, slot = 0;
            if (at < _data.Length - TailLength)
            {
                slot = Hash(at);
                if (positions[slot] < at)
                    length = MatchLength(positions[slot], at, 255);
            }

            int hashUpTo;
            if (length < 3)
            {
                Literal(_data[at++]);
                hashUpTo = at - 3;
            }
            else
            {
                KindsUsed.Add(length <= 17 ? "1a" : "1b");
                Match(length <= 17
                    ? [(byte)(slot << 4 | length - 2), (byte)(slot >> 4)]
                    : [(byte)(slot << 4), (byte)(slot >> 4), (byte)length]);
                hashUpTo = at;
                at += length;
            }
            for (; hashed <= hashUpTo; hashed++)
                positions[Hash(hashed)] = hashed;
            if (length >= 3)
                hashed = at;
        }
    }

    private int MatchLength(int from, int at, int most)
    {
        int limit = Math.Min(most, _data.Length - TailLength - at);
        int length = 0;
        while (length < limit && _data[from + length] == _data[at + length])
            length++;
        return length;
    }

    private int Triple(int at) => _data[at] | _data[at + 1] << 8 | _data[at + 2] << 16;

    private int Hash(int at) => (Triple(at) >> 12 ^ Triple(at)) & 0xFFF;

    private void Literal(byte value) => Item(false, [value]);

    private void Match(byte[] token) => Item(true, token);

    private void Item(bool isMatch, byte[] bytes)
    {
        if (_items == ItemsPerControlWord)
        {
            _controlAt = _packed.Count;
            _packed.AddRange([0, 0, 0, 0x80]);
            _items = 0;
        }
        if (isMatch)
            _packed[_controlAt + _items / 8] |= (byte)(1 << _items % 8);
        _items++;
        _packed.AddRange(bytes);
    }
}
