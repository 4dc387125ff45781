/*
 * Turns PNG files with 8-bit RGB or RGBA into rows of four-byte pixels, lowest first. Read walks
 * the chunks, checks the header, joins the compressed data and, at the end chunk, hands it to
 * Decompress, which restores each row from its filter and the row above. Formats it doesn't take,
 * and files whose chunks are cut short, give null, but broken pixel data throws.
 */
using System.Buffers.Binary;
using System.IO;
using System.IO.Compression;
using System.Runtime.CompilerServices;

namespace Orrin.Engine.Drawing;

/// <summary>
/// Reads PNG files of the usual kind: 8 bits for each of three or four channels. The runtime decompresses them natively, which is faster
/// than the general decoder.
/// </summary>
internal static class PngReader
{
    /// <summary>
    /// Chunk types are four ASCII letters read as one big-endian number, so 0x49484452 is "IHDR".
    /// </summary>
    private const int Header = 0x49484452, Data = 0x49444154, End = 0x49454E44, Transparency = 0x74524E53;
    /// <summary>
    /// Keeps the size of the pixel array within an int: 16384 × 16384 × 4 is 2^30.
    /// </summary>
    private const int MaxSide = 1 << 14;

    private static ReadOnlySpan<byte> Signature => [0x89, (byte)'P', (byte)'N', (byte)'G', 0x0D, 0x0A, 0x1A, 0x0A];

    /// <summary>Reads the picture's size without decompressing it; false if it isn't a PNG, or too large.</summary>
    public static bool TryReadSize(ReadOnlySpan<byte> file, out int width, out int height)
    {
        (width, height) = (0, 0);
        // The signature takes 8 bytes and the header chunk 25: length, type, 13 bytes of data and
        // checksum. So the type is at 12, the width at 16 and the height at 20.
        if (file.Length < 33 || !file.StartsWith(Signature) || BinaryPrimitives.ReadInt32BigEndian(file[12..]) != Header)
            return false;
        (width, height) = (BinaryPrimitives.ReadInt32BigEndian(file[16..]), BinaryPrimitives.ReadInt32BigEndian(file[20..]));
        // A size out of range is still passed out, along with false.
        return width is > 0 and <= MaxSide && height is > 0 and <= MaxSide;
    }

    /// <summary>Red, green, blue and opacity, lowest row first; null if the file is left to the general decoder.</summary>
    public static byte[]? Read(ReadOnlySpan<byte> file, out int width, out int height)
    {
        (width, height) = (0, 0);
        if (!file.StartsWith(Signature))
            return null;
        int channels = 0;
        // The data chunks are pieces of a single compressed stream, so they are joined before
        // decompression. Together they are shorter than the file, so the buffer needn't grow.
        using var compressed = new MemoryStream(file.Length);
        for (var rest = file[Signature.Length..]; rest.Length >= 12;)
        {
            int size = BinaryPrimitives.ReadInt32BigEndian(rest);
            // Lengths from 2^31 read as negative. With both checks, the chunk and the step to the
            // next one stay within the file.
            if (size < 0 || size > rest.Length - 12)
                return null;
            var chunk = rest.Slice(8, size);
            switch (BinaryPrimitives.ReadInt32BigEndian(rest[4..]))
            {
                case Header when size == 13:
                    (width, height) = (BinaryPrimitives.ReadInt32BigEndian(chunk), BinaryPrimitives.ReadInt32BigEndian(chunk[4..]));
                    channels = ChannelsOf(chunk[8..]);
                    if (channels == 0 || width is <= 0 or > MaxSide || height is <= 0 or > MaxSide)
                        return null;
                    break;
                // In a file without an opacity channel this chunk names a transparent colour,
                // while AddAlpha makes every pixel opaque.
                case Transparency:
                    return null;
                case Data:
                    compressed.Write(chunk);
                    break;
                case End:
                    compressed.Position = 0;
                    // Zero channels means that no header of the right length came before.
                    return channels == 0 ? null : Decompress(compressed, width, height, channels);
            }
            rest = rest[(size + 12)..];
        }
        return null;
    }

    /// <summary>The number of channels; 0 for formats that aren't supported.</summary>
    /// <param name="format">The end of the header: bit depth, colour type, compression, filters, interlacing.</param>
    private static int ChannelsOf(ReadOnlySpan<byte> format) => format switch
    {
        [8, 2, 0, 0, 0] => 3,
        [8, 6, 0, 0, 0] => 4,
        _ => 0,
    };

    private static byte[] Decompress(Stream compressed, int width, int height, int channels)
    {
        byte[] pixels = new byte[width * height * 4];
        // The row above the first counts as zeros, which a new array already holds.
        byte[] previousRow = new byte[width * channels], row = new byte[width * channels];
        using var bytes = new ZLibStream(compressed, CompressionMode.Decompress);
        // The file starts with the top row, so the array is filled from its end: of three rows,
        // the first goes to y = 2.
        for (int y = height - 1; y >= 0; y--)
        {
            // This is −1 when the data has run out, but then ReadExactly throws before the filter
            // is used.
            int filter = bytes.ReadByte();
            bytes.ReadExactly(row);
            // Works in place, and has to precede the swap below: the next row's filter refers to
            // restored bytes, not stored ones.
            Unfilter(filter, row, previousRow, channels);
            var target = pixels.AsSpan(y * width * 4, width * 4);
            if (channels == 4)
                row.CopyTo(target);
            else
                AddAlpha(row, target);
            (row, previousRow) = (previousRow, row);
        }
        return pixels;
    }

    /// <summary>Reverses a row's filter: bytes may be stored as differences to neighbouring pixels.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void Unfilter(int filter, byte[] row, byte[] previousRow, int pixelSize)
    {
        // Sums wrap at 256, so 250 + 10 gives 4. The loops run upwards because the bytes to the
        // left must already be restored.
        switch (filter)
        {
            case 0:
                break;
            case 1:
                for (int i = pixelSize; i < row.Length; i++)
                    row[i] += row[i - pixelSize];
                break;
            case 2:
                for (int i = 0; i < row.Length; i++)
                    row[i] += previousRow[i];
                break;
            case 3:
                // The neighbours are added as int, so 200 and 101 give 150 without overflow;
                // halves are dropped.
                for (int i = 0; i < row.Length; i++)
                    row[i] += (byte)(((i < pixelSize ? 0 : row[i - pixelSize]) + previousRow[i]) / 2);
                break;
            // The first pixel has nothing to its left. With left and corner as 0, Paeth would
            // choose the byte above anyway.
            case 4:
                for (int i = 0; i < pixelSize; i++)
                    row[i] += previousRow[i];
                for (int i = pixelSize; i < row.Length; i++)
                    row[i] += Paeth(row[i - pixelSize], previousRow[i], previousRow[i - pixelSize]);
                break;
            default:
                throw new InvalidDataException($"unknown filter {filter}");
        }
    }

    /// <summary>The neighbour that is nearest to left + up − corner.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static byte Paeth(int left, int up, int corner)
    {
        // For left 100, up 50 and corner 60 the estimate is 90; the distances are 10, 40 and 30,
        // so left is chosen. Ties go to left, then up, as the format demands.
        int toLeft = Math.Abs(up - corner), toUp = Math.Abs(left - corner), toCorner = Math.Abs(left + up - 2 * corner);
        return (byte)(toLeft <= toUp && toLeft <= toCorner ? left : toUp <= toCorner ? up : corner);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void AddAlpha(byte[] row, Span<byte> target)
    {
        // Three bytes are read for four written, so the target needs room for four thirds of the
        // row.
        for (int from = 0, to = 0; from < row.Length; from += 3, to += 4)
            (target[to], target[to + 1], target[to + 2], target[to + 3]) = (row[from], row[from + 1], row[from + 2], byte.MaxValue);
    }
}
