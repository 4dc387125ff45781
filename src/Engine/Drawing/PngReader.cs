using System.Buffers.Binary;
using System.IO;
using System.IO.Compression;
using System.Runtime.CompilerServices;

namespace Orrin.Engine.Drawing;

/// <summary>
/// Reads PNG files of the usual kind: 8 bits for each of three or four channels. The runtime unpacks them natively, which spares each start
/// a second of work; others are left to the general decoder.
/// </summary>
internal static class PngReader
{
    private const int Header = 0x49484452, Data = 0x49444154, End = 0x49454E44, Transparency = 0x74524E53;
    private const int LargestSide = 1 << 14;

    private static ReadOnlySpan<byte> Signature => [0x89, (byte)'P', (byte)'N', (byte)'G', 0x0D, 0x0A, 0x1A, 0x0A];

    /// <summary>Finds the picture's size without unpacking it; false for files of another kind.</summary>
    public static bool TryMeasure(ReadOnlySpan<byte> file, out int width, out int height)
    {
        (width, height) = (0, 0);
        if (file.Length < 33 || !file.StartsWith(Signature) || BinaryPrimitives.ReadInt32BigEndian(file[12..]) != Header)
            return false;
        (width, height) = (BinaryPrimitives.ReadInt32BigEndian(file[16..]), BinaryPrimitives.ReadInt32BigEndian(file[20..]));
        return width is > 0 and <= LargestSide && height is > 0 and <= LargestSide;
    }

    /// <summary>Red, green, blue and opacity, lowest row first; null for files of another kind.</summary>
    public static byte[]? Read(ReadOnlySpan<byte> file, out int width, out int height)
    {
        (width, height) = (0, 0);
        if (!file.StartsWith(Signature))
            return null;
        int channels = 0;
        using var packed = new MemoryStream(file.Length);
        for (var rest = file[Signature.Length..]; rest.Length >= 12;)
        {
            int size = BinaryPrimitives.ReadInt32BigEndian(rest);
            if (size < 0 || size > rest.Length - 12)
                return null;
            var part = rest.Slice(8, size);
            switch (BinaryPrimitives.ReadInt32BigEndian(rest[4..]))
            {
                case Header when size == 13:
                    (width, height) = (BinaryPrimitives.ReadInt32BigEndian(part), BinaryPrimitives.ReadInt32BigEndian(part[4..]));
                    channels = ChannelsOf(part[8..]);
                    if (channels == 0 || width is <= 0 or > LargestSide || height is <= 0 or > LargestSide)
                        return null;
                    break;
                case Transparency:
                    return null;
                case Data:
                    packed.Write(part);
                    break;
                case End:
                    packed.Position = 0;
                    return channels == 0 ? null : Unpack(packed, width, height, channels);
            }
            rest = rest[(size + 12)..];
        }
        return null;
    }

    /// <summary>
    /// What the header says behind the size: bits, kind of colours, compression, filters, order of the rows. 0 for what we don't read.
    /// </summary>
    private static int ChannelsOf(ReadOnlySpan<byte> format) => format switch
    {
        [8, 2, 0, 0, 0] => 3,
        [8, 6, 0, 0, 0] => 4,
        _ => 0,
    };

    private static byte[] Unpack(Stream packed, int width, int height, int channels)
    {
        byte[] pixels = new byte[width * height * 4];
        byte[] above = new byte[width * channels], row = new byte[width * channels];
        using var bytes = new ZLibStream(packed, CompressionMode.Decompress);
        for (int y = height - 1; y >= 0; y--)
        {
            int filter = bytes.ReadByte();
            bytes.ReadExactly(row);
            Restore(filter, row, above, channels);
            var shown = pixels.AsSpan(y * width * 4, width * 4);
            if (channels == 4)
                row.CopyTo(shown);
            else
                AddOpacity(row, shown);
            (row, above) = (above, row);
        }
        return pixels;
    }

    /// <summary>Rows are stored as differences to their neighbours: those before, above, or both.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void Restore(int filter, byte[] row, byte[] above, int pixel)
    {
        switch (filter)
        {
            case 0:
                break;
            case 1:
                for (int i = pixel; i < row.Length; i++)
                    row[i] += row[i - pixel];
                break;
            case 2:
                for (int i = 0; i < row.Length; i++)
                    row[i] += above[i];
                break;
            case 3:
                for (int i = 0; i < row.Length; i++)
                    row[i] += (byte)(((i < pixel ? 0 : row[i - pixel]) + above[i]) / 2);
                break;
            case 4:
                for (int i = 0; i < pixel; i++)
                    row[i] += above[i];
                for (int i = pixel; i < row.Length; i++)
                    row[i] += Nearest(row[i - pixel], above[i], above[i - pixel]);
                break;
            default:
                throw new InvalidDataException($"unknown filter {filter}");
        }
    }

    /// <summary>The neighbour that is nearest to left + up − corner.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static byte Nearest(int left, int up, int corner)
    {
        int toLeft = Math.Abs(up - corner), toUp = Math.Abs(left - corner), toCorner = Math.Abs(left + up - 2 * corner);
        return (byte)(toLeft <= toUp && toLeft <= toCorner ? left : toUp <= toCorner ? up : corner);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void AddOpacity(byte[] row, Span<byte> shown)
    {
        for (int from = 0, to = 0; from < row.Length; from += 3, to += 4)
            (shown[to], shown[to + 1], shown[to + 2], shown[to + 3]) = (row[from], row[from + 1], row[from + 2], byte.MaxValue);
    }
}
