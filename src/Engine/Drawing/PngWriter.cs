/*
 * Turns raw pixels into a complete PNG in memory: the signature, then the chunks IHDR, IDAT and
 * IEND in that order. Write takes the lowest row first while PNG starts with the top one, so
 * Compress walks the rows backwards, filters each against the one above and deflates the result.
 * WriteChunk frames each part with its length and a checksum from the shared CRC table.
 */
using System.Buffers.Binary;
using System.IO;
using System.IO.Compression;
using System.Runtime.CompilerServices;

namespace Orrin.Engine.Drawing;

/// <summary>Writes PNG files. The runtime compresses them natively, which is fast.</summary>
internal static class PngWriter
{
    private const uint Polynomial = 0xEDB88320;

    private static readonly uint[] s_crcTable = MakeCrcTable();

    private static ReadOnlySpan<byte> Signature => [0x89, (byte)'P', (byte)'N', (byte)'G', 0x0D, 0x0A, 0x1A, 0x0A];

    /// <param name="pixels">Red, green, blue and opacity, lowest row first.</param>
    public static byte[] Write(ReadOnlySpan<byte> pixels, int width, int height)
    {
        using var file = new MemoryStream();
        file.Write(Signature);
        var header = new byte[13];
        BinaryPrimitives.WriteInt32BigEndian(header, width);
        BinaryPrimitives.WriteInt32BigEndian(header.AsSpan(4), height);
        (header[8], header[9]) = (8, 6);
        WriteChunk(file, "IHDR"u8, header);
        WriteChunk(file, "IDAT"u8, Compress(pixels, width * 4, height));
        WriteChunk(file, "IEND"u8, []);
        return file.ToArray();
    }

    private static ReadOnlySpan<byte> Compress(ReadOnlySpan<byte> pixels, int rowSize, int height)
    {
        using var compressed = new MemoryStream();
        // Disposing the ZLibStream writes the last compressed bytes, so the length is read only
        // after this block; leaveOpen keeps the buffer usable until then.
        using (var bytes = new ZLibStream(compressed, CompressionLevel.Fastest, leaveOpen: true))
        {
            // The top row has none above it, so it is filtered against zeros and stored as it is.
            ReadOnlySpan<byte> previousRow = new byte[rowSize];
            var filtered = new byte[rowSize + 1];
            for (int y = height - 1; y >= 0; y--)
            {
                var row = pixels.Slice(y * rowSize, rowSize);
                filtered[0] = 2;
                Filter(row, previousRow, filtered.AsSpan(1));
                bytes.Write(filtered);
                previousRow = row;
            }
        }
        return compressed.GetBuffer().AsSpan(0, (int)compressed.Length);
    }

    /// <summary>Stores a row as differences to the one above.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void Filter(ReadOnlySpan<byte> row, ReadOnlySpan<byte> previousRow, Span<byte> filtered)
    {
        // Differences wrap at 256, and a reader undoes that by adding: 3 − 5 is stored as 254.
        for (int i = 0; i < row.Length; i++)
            filtered[i] = (byte)(row[i] - previousRow[i]);
    }

    private static void WriteChunk(Stream file, ReadOnlySpan<byte> type, ReadOnlySpan<byte> content)
    {
        Span<byte> number = stackalloc byte[4];
        BinaryPrimitives.WriteInt32BigEndian(number, content.Length);
        file.Write(number);
        file.Write(type);
        file.Write(content);
        // The checksum covers type and content but not the length; the first result seeds the
        // second call, and only the end is inverted.
        BinaryPrimitives.WriteUInt32BigEndian(number, ~UpdateCrc(UpdateCrc(uint.MaxValue, type), content));
        file.Write(number);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static uint UpdateCrc(uint crc, ReadOnlySpan<byte> bytes)
    {
        foreach (byte value in bytes)
            crc = s_crcTable[(byte)(crc ^ value)] ^ (crc >> 8);
        return crc;
    }

    private static uint[] MakeCrcTable()
    {
        var table = new uint[256];
        // Each entry carries one byte through eight shifts: 128 becomes 1 after seven, and the
        // eighth leaves Polynomial itself.
        for (uint i = 0; i < table.Length; i++)
        {
            uint crc = i;
            for (int bit = 0; bit < 8; bit++)
                crc = (crc & 1) == 0 ? crc >> 1 : (crc >> 1) ^ Polynomial;
            table[i] = crc;
        }
        return table;
    }
}
