using System.IO;
using System.IO.Compression;
using Orrin.Client.App;
using Orrin.Engine.Platform;

namespace Orrin.Client.Resources;

/// <summary>
/// Reads one entry of a zip archive from front to back, with a few steps back allowed. It never fails on opening: what can't be opened
/// can't be read.
/// </summary>
public sealed class ZipReader : Stream
{
    private readonly ZipArchive? zFile;
    private readonly Stream? realStream;
    private readonly long length;

    /// <summary>The last bytes that were read; the byte at position p lies at p modulo its size.</summary>
    private readonly byte[] cacheBuffer;
    private long position;
    private long readPosition;

    /// <param name="password">The archives have none; it is not used.</param>
    /// <param name="cacheSize">How many bytes the reader may step back.</param>
    public ZipReader(string zipFile, string fileName, string? password, int cacheSize)
    {
        cacheBuffer = new byte[Math.Max(1, cacheSize)];
        try
        {
            zFile = ZipFile.OpenRead(zipFile);
            if (zFile.Entries.FirstOrDefault(entry => entry.FullName == fileName) is not { } found)
                return;
            length = found.Length;
            realStream = found.Open();
        }
        catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException or NotSupportedException)
        {
            zFile?.Dispose();
        }
    }

    public override bool CanRead => realStream?.CanRead == true;

    public override bool CanSeek => false;

    public override bool CanWrite => false;

    public override long Length => length;

    /// <summary>Can be set back as far as the reader remembers.</summary>
    public override long Position
    {
        get => readPosition;
        set
        {
            if (value > position || position - value > Math.Min(position, cacheBuffer.Length))
                throw new IOException("don't support seek forward or backward overflow cache size");
            readPosition = value;
        }
    }

    /// <summary>Opens a downloaded archive; its path is relative to the writable folder or full.</summary>
    public static ZipReader ReadAtCache(string zipPath, string fileName, string? password, int cacheSize) =>
        new(Path.GetFullPath(Path.Combine(Folders.UserData, zipPath)), fileName, password, cacheSize);

    /// <summary>Opens an archive that came with the program.</summary>
    public static ZipReader ReadAtStreaming(string zipPath, string fileName, string? password, int cacheSize) =>
        new(Path.Combine(Config.mstrStreamedRootPath, zipPath), fileName, password, cacheSize);

    public override int Read(byte[] buffer, int offset, int count) => Read(buffer.AsSpan(offset, count));

    public override int Read(Span<byte> buffer)
    {
        int again = (int)Math.Min(buffer.Length, position - readPosition);
        for (int i = 0; i < again; i++)
            buffer[i] = cacheBuffer[readPosition++ % cacheBuffer.Length];
        if (again == buffer.Length || !CanRead)
            return again;

        int read = realStream!.Read(buffer[again..]);
        Remember(buffer.Slice(again, read));
        return again + read;
    }

    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException("don't support seek");

    public override void Flush()
    {
    }

    public override void SetLength(long value)
    {
    }

    public override void Write(byte[] buffer, int offset, int count)
    {
    }

    private void Remember(ReadOnlySpan<byte> read)
    {
        int first = Math.Max(0, read.Length - cacheBuffer.Length);
        for (int i = first; i < read.Length; i++)
            cacheBuffer[(position + i) % cacheBuffer.Length] = read[i];
        position += read.Length;
        readPosition = position;
    }

    protected override void Dispose(bool disposing)
    {
        realStream?.Dispose();
        zFile?.Dispose();
        base.Dispose(disposing);
    }
}
