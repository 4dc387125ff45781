using System.Buffers.Binary;
using System.IO;
using System.IO.Compression;
using System.Runtime.CompilerServices;

namespace Orrin.Engine.Drawing;

/// <summary>Writes PNG files. The runtime packs them natively, a few times as fast as a general encoder.</summary>
internal static class PngWriter
{
    private const uint Polynomial = 0xEDB88320;

    private static readonly uint[] s_remainders = MakeRemainders();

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
        WritePart(file, "IHDR"u8, header);
        WritePart(file, "IDAT"u8, Pack(pixels, width * 4, height));
        WritePart(file, "IEND"u8, []);
        return file.ToArray();
    }

    private static ReadOnlySpan<byte> Pack(ReadOnlySpan<byte> pixels, int rowSize, int height)
    {
        using var packed = new MemoryStream();
        using (var bytes = new ZLibStream(packed, CompressionLevel.Fastest, leaveOpen: true))
        {
            ReadOnlySpan<byte> above = new byte[rowSize];
            var stored = new byte[rowSize + 1];
            for (int y = height - 1; y >= 0; y--)
            {
                var row = pixels.Slice(y * rowSize, rowSize);
                stored[0] = 2;
                Subtract(row, above, stored.AsSpan(1));
                bytes.Write(stored);
                above = row;
            }
        }
        return packed.GetBuffer().AsSpan(0, (int)packed.Length);
    }

    /// <summary>Rows are stored as differences to the one above.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void Subtract(ReadOnlySpan<byte> row, ReadOnlySpan<byte> above, Span<byte> stored)
    {
        for (int i = 0; i < row.Length; i++)
            stored[i] = (byte)(row[i] - above[i]);
    }

    private static void WritePart(Stream file, ReadOnlySpan<byte> kind, ReadOnlySpan<byte> content)
    {
        Span<byte> number = stackalloc byte[4];
        BinaryPrimitives.WriteInt32BigEndian(number, content.Length);
        file.Write(number);
        file.Write(kind);
        file.Write(content);
        BinaryPrimitives.WriteUInt32BigEndian(number, ~Check(Check(uint.MaxValue, kind), content));
        file.Write(number);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static uint Check(uint sum, ReadOnlySpan<byte> bytes)
    {
        foreach (byte value in bytes)
            sum = s_remainders[(byte)(sum ^ value)] ^ (sum >> 8);
        return sum;
    }

    private static uint[] MakeRemainders()
    {
        var remainders = new uint[256];
        for (uint i = 0; i < remainders.Length; i++)
        {
            uint rest = i;
            for (int bit = 0; bit < 8; bit++)
                rest = (rest & 1) == 0 ? rest >> 1 : (rest >> 1) ^ Polynomial;
            remainders[i] = rest;
        }
        return remainders;
    }
}
