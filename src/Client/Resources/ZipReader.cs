using System.IO;
using System.IO.Compression;
using Orrin.Client.App;
using Orrin.Engine.Platform;

namespace Orrin.Client.Resources;

/// <summary>
/// Reads one entry of a zip archive from front to back, with a few steps back allowed. If the entry can't be opened,
/// <see cref="CanRead"/> is false.
/// </summary>
public sealed class ZipReader : Stream
{
    private readonly ZipArchive? _archive;
    private readonly Stream? _entryStream;
    private readonly long _length;

    /// <summary>The last bytes that were read; the byte at position p has the index p modulo the buffer's length.</summary>
    private readonly byte[] _cacheBuffer;
    private long _position;
    private long _readPosition;

    /// <param name="password">Not used, since the archives have no password.</param>
    /// <param name="cacheSize">The number of bytes by which the reader can step back.</param>
    public ZipReader(string zipFile, string fileName, string? password, int cacheSize)
    {
        _cacheBuffer = new byte[Math.Max(1, cacheSize)];
        try
        {
            _archive = ZipFile.OpenRead(zipFile);
            if (_archive.Entries.FirstOrDefault(entry => entry.FullName == fileName) is not { } found)
                return;
            _length = found.Length;
            _entryStream = found.Open();
        }
        catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException or NotSupportedException)
        {
            _archive?.Dispose();
        }
    }

    public override bool CanRead => _entryStream?.CanRead == true;

    public override bool CanSeek => false;

    public override bool CanWrite => false;

    public override long Length => _length;

    /// <summary>Can be set back by as many bytes as are cached.</summary>
    public override long Position
    {
        get => _readPosition;
        set
        {
            if (value > _position || _position - value > Math.Min(_position, _cacheBuffer.Length))
                throw new IOException("don't support seek forward or backward overflow cache size");
            _readPosition = value;
        }
    }

    /// <summary>Opens a downloaded archive. Its path is absolute, or relative to the user's data folder.</summary>
    public static ZipReader ReadAtCache(string zipPath, string fileName, string? password, int cacheSize) =>
        new(Path.GetFullPath(Path.Combine(Folders.UserData, zipPath)), fileName, password, cacheSize);

    /// <summary>Opens an archive that came with the program.</summary>
    public static ZipReader ReadAtStreaming(string zipPath, string fileName, string? password, int cacheSize) =>
        new(Path.Combine(Config.mstrStreamedRootPath, zipPath), fileName, password, cacheSize);

    public override int Read(byte[] buffer, int offset, int count) => Read(buffer.AsSpan(offset, count));

    public override int Read(Span<byte> buffer)
    {
        int cachedCount = (int)Math.Min(buffer.Length, _position - _readPosition);
        for (int i = 0; i < cachedCount; i++)
            buffer[i] = _cacheBuffer[_readPosition++ % _cacheBuffer.Length];
        if (cachedCount == buffer.Length || !CanRead)
            return cachedCount;

        int read = _entryStream!.Read(buffer[cachedCount..]);
        AddToCache(buffer.Slice(cachedCount, read));
        return cachedCount + read;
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

    private void AddToCache(ReadOnlySpan<byte> read)
    {
        int first = Math.Max(0, read.Length - _cacheBuffer.Length);
        for (int i = first; i < read.Length; i++)
            _cacheBuffer[(_position + i) % _cacheBuffer.Length] = read[i];
        _position += read.Length;
        _readPosition = _position;
    }

    protected override void Dispose(bool disposing)
    {
        _entryStream?.Dispose();
        _archive?.Dispose();
        base.Dispose(disposing);
    }
}
