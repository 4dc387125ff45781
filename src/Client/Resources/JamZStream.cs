using System.IO;
using System.IO.Compression;
using Orrin.Client.App;
using Orrin.Engine.Platform;

namespace Orrin.Client.Resources;

/// <summary>Reads one entry of a zip archive in any order. What can't be opened can't be read.</summary>
public sealed class JamZStream : Stream
{
    private readonly MemoryStream? _content;

    public JamZStream(string zip, string file)
    {
        try
        {
            using var archive = ZipFile.OpenRead(zip);
            using var entry = (archive.GetEntry(file) ?? throw new FileNotFoundException(file)).Open();
            _content = new MemoryStream();
            entry.CopyTo(_content);
            _content.Position = 0;
        }
        catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            LogSystem.LogErrorFormat("Open Z Stream Failed zip:{0} file:{1} handle: {2}", zip, file, 0);
            _content = null;
        }
    }

    public override bool CanRead => _content != null;

    public override bool CanSeek => true;

    public override bool CanWrite => false;

    public override long Length => _content?.Length ?? 0;

    public override long Position
    {
        get => _content?.Position ?? 0;
        set => Seek(value, SeekOrigin.Begin);
    }

    /// <summary>Opens an archive that came with the program.</summary>
    public static JamZStream ReadAtStreaming(string zipPath, string fileName) => new(Path.Combine(Config.mstrStreamedRootPath, zipPath), fileName);

    /// <summary>Opens a downloaded archive; its path is relative to the writable folder or full.</summary>
    public static JamZStream ReadAtCache(string zipPath, string fileName) => new(Path.Combine(Folders.UserData, zipPath), fileName);

    public override int Read(byte[] buffer, int offset, int count) => _content?.Read(buffer, offset, count) ?? 0;

    /// <summary>From the end, the offset counts backwards.</summary>
    public override long Seek(long offset, SeekOrigin origin)
    {
        long target = origin switch
        {
            SeekOrigin.Begin => offset,
            SeekOrigin.Current => Position + offset,
            _ => Length - offset,
        };
        if (target < 0)
            throw new IndexOutOfRangeException($"seek pos:{target} less than zero");
        if (target > Length)
            throw new IndexOutOfRangeException($"seek pos:{target} over than fsize:{Length}");
        return _content == null ? 0 : _content.Position = target;
    }

    public override void Flush() => throw new NotImplementedException();

    public override void SetLength(long value) => throw new NotImplementedException();

    public override void Write(byte[] buffer, int offset, int count) => throw new NotImplementedException();
}
