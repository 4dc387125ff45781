/*
 * Packs and unpacks LZMA data. A compressed block is a header of 13 bytes, with five for the
 * coder's properties and eight for the unpacked length, followed by the data. An archive is a
 * plain sequence of records, each with a name, the block's size and the block, without a count or
 * an index, so MultiUnzip reads until the bytes run out.
 */
using System.Buffers.Binary;
using System.IO;
using System.Text;
using SharpCompress.Compressors.LZMA;

namespace Orrin.Client.Resources;

/// <summary>
/// Compresses streams in the format of ".lzma" files. Several files become one archive, with the name and the compressed content of each.
/// </summary>
public static class StreamZip
{
    private const int PropertiesSize = 5;

    /// <summary>
    /// No end mark is written, so the length in the header tells Unzip where the content ends. The
    /// dictionary has 8 MiB.
    /// </summary>
    private static readonly LzmaEncoderProperties s_settings = new(eos: false, dictionary: 1 << 23, numFastBytes: 128);

    /// <summary>Compresses the rest of a stream.</summary>
    public static void Zip(Stream inStream, Stream outStream)
    {
        Span<byte> size = stackalloc byte[sizeof(long)];
        BinaryPrimitives.WriteInt64LittleEndian(size, inStream.Length - inStream.Position);
        // The coder writes its last data when it is disposed at the end of the method, so the
        // output is complete only after the return.
        using var coder = LzmaStream.Create(s_settings, isLzma2: false, outStream);
        outStream.Write(coder.Properties);
        outStream.Write(size);
        inStream.CopyTo(coder);
    }

    public static void Unzip(Stream inStream, Stream outStream)
    {
        byte[] properties = new byte[PropertiesSize];
        if (inStream.ReadAtLeast(properties, PropertiesSize, throwOnEndOfStream: false) < PropertiesSize)
            throw new InvalidDataException("input .lzma is too short");
        byte[] size = new byte[sizeof(long)];
        if (inStream.ReadAtLeast(size, size.Length, throwOnEndOfStream: false) < size.Length)
            throw new InvalidDataException("Can't Read 1");

        long length = BinaryPrimitives.ReadInt64LittleEndian(size);
        if (length == 0)
            return;
        // Everything up to the end of the input counts as compressed data, so the stream must end
        // with this block.
        using var coder = LzmaStream.Create(properties, inStream, inStream.Length - inStream.Position, length, leaveOpen: true);
        coder.CopyTo(outStream);
    }

    public static void MultiZip(IEnumerable<string> filePaths, BinaryWriter outStream)
    {
        foreach (string path in filePaths)
        {
            using var packed = new MemoryStream();
            using (var file = File.OpenRead(path))
                Zip(file, packed);
            outStream.Write(Path.GetFileName(path));
            outStream.Write((int)packed.Length);
            // The buffer can be longer than its content, so the length is passed along.
            outStream.Write(packed.GetBuffer(), 0, (int)packed.Length);
        }
    }

    /// <summary>Writes the files into a folder.</summary>
    /// <exception cref="InvalidDataException">A name isn't a plain file name, or a file's content is incomplete.</exception>
    public static void MultiUnzip(byte[] zipbytes, string dir)
    {
        Directory.CreateDirectory(dir);
        using var reader = new BinaryReader(new MemoryStream(zipbytes), Encoding.UTF8);
        while (reader.BaseStream.Position < zipbytes.Length)
        {
            string name = reader.ReadString();
            int size = reader.ReadInt32();
            int start = (int)reader.BaseStream.Position;
            // The name must stay a single part below the folder. Comparing with the rest avoids an
            // overflow in start + size: with 100 bytes and a start of 40, a size up to 60 passes.
            if (name is "" or "." or ".." || name.AsSpan().ContainsAny('/', '\\', ':') || size < 0 || size > zipbytes.Length - start)
                throw new InvalidDataException($"the archive is damaged at \"{name}\"");

            using (var file = File.Create(Path.Combine(dir, name)))
                Unzip(new MemoryStream(zipbytes, start, size), file);
            // Unzip read through a stream of its own, so this reader still stands at the block's
            // start.
            reader.BaseStream.Position = start + size;
        }
    }
}
