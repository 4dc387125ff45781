using System.IO;
using System.IO.Compression;
using Orrin.Client.App;
using Orrin.Engine.Platform;

namespace Orrin.Client.Resources;

/// <summary>Reads one entry of a zip archive in any order. If it is empty or can't be opened, <see cref="CanRead"/> is false.</summary>
public sealed class JamZStream(string zip, string file) : MemoryStream(ReadEntry(zip, file), writable: false)
{
    public override bool CanRead => base.CanRead && Length > 0;

    public override long Position
    {
        get => base.Position;
        set => Seek(value, SeekOrigin.Begin);
    }

    /// <summary>Reads from an archive that came with the program.</summary>
    public static JamZStream ReadAtStreaming(string zipPath, string fileName) =>
        new(Path.Combine(Config.mstrStreamedRootPath, zipPath), fileName);

    /// <summary>Reads from a downloaded archive; its path is relative to the writable folder or full.</summary>
    public static JamZStream ReadAtCache(string zipPath, string fileName) => new(Path.Combine(Folders.UserData, zipPath), fileName);

    /// <summary>With <see cref="SeekOrigin.End"/>, the offset counts backwards.</summary>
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
        return base.Position = target;
    }

    private static byte[] ReadEntry(string zip, string file)
    {
        try
        {
            using var archive = ZipFile.OpenRead(zip);
            using var entry = (archive.GetEntry(file) ?? throw new FileNotFoundException(file)).Open();
            using var content = new MemoryStream();
            entry.CopyTo(content);
            return content.ToArray();
        }
        catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            LogSystem.LogErrorFormat("Open Z Stream Failed zip:{0} file:{1} handle: {2}", zip, file, 0);
            return [];
        }
    }
}
