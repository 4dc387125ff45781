using System.Collections.Concurrent;
using System.Globalization;
using System.IO;
using System.Linq;
using System.Text.Json;
using System.Threading.Tasks;

namespace Orrin.LocalServer.Saving;

/// <summary>
/// The files in which a server remembers. Each is written beside the old one and then takes its place, so that a server that is killed leaves one of
/// them whole. One that makes no sense is set aside, and nobody is kept out by it. One that another program holds is read later, and
/// stays as it is until then. So does, for good, one with which this server can do nothing.
/// </summary>
/// <param name="path">The folder; null forgets everything.</param>
/// <param name="mayWrite">False while the folder belongs to another server.</param>
internal sealed class SaveFolder(string? path, Action<string> log, bool mayWrite = true) : IDisposable
{
    private const string Ending = ".json";

    private static readonly JsonSerializerOptions layout = new()
    {
        Converters = { new SavedValue() },
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
    };

    private readonly ConcurrentDictionary<string, byte[]> written = [];

    /// <summary>How to read the files that couldn't be read yet, by their names.</summary>
    private readonly Dictionary<string, Action> unread = [];

    private Task writing = Task.CompletedTask;

    /// <summary>The files that couldn't be written the last time. Where there is little room, others still can be.</summary>
    private readonly ConcurrentDictionary<string, bool> failed = [];

    /// <summary>Whether what happens now would be lost with the server.</summary>
    public bool Forgets => path is not null && (!mayWrite || !failed.IsEmpty);

    /// <summary>Whether anything is written at all.</summary>
    public bool Keeps => path is not null && mayWrite;

    /// <summary>Reads all files whose names begin like this.</summary>
    public void ReadAll<T>(string beginning, Action<T> use)
    {
        if (path is null || !Directory.Exists(path))
            return;
        // Where somebody has copied a file, the copy has the longer name.
        foreach (string file in Directory.GetFiles(path, beginning + "*" + Ending).OrderBy(static file => file.Length))
            Take(Path.GetFileNameWithoutExtension(file), use);
    }

    /// <summary>Reads the file of that name, if there is one.</summary>
    public void Read<T>(string name, Action<T> use)
    {
        if (path is not null && File.Exists(FileOf(name)))
            Take(name, use);
    }

    /// <summary>Tries again to read what other programs held until now.</summary>
    public void ReadRest()
    {
        foreach (Action read in (Action[])[.. unread.Values])
            read();
    }

    /// <summary>Whether there is such a file that couldn't be read yet.</summary>
    public bool IsUnread(string name) => unread.ContainsKey(name);

    /// <summary>Whether such a file has never been written, or couldn't be the last time.</summary>
    public bool Lacks(string name) => !written.ContainsKey(name);

    /// <summary>Writes soon, and only what has changed since the last time. What can't be written now is written the next time.</summary>
    public void Write<T>(string name, T content)
    {
        if (!Keeps || IsUnread(name))
            return;
        byte[] bytes = JsonSerializer.SerializeToUtf8Bytes(content, layout);
        if (written.TryGetValue(name, out byte[]? last) && last.AsSpan().SequenceEqual(bytes))
            return;
        written[name] = bytes;
        writing = writing.ContinueWith(_ => Replace(name, bytes), TaskScheduler.Default);
    }

    /// <summary>Waits until all is written.</summary>
    public void Finish() => writing.Wait();

    public void Dispose() => Finish();

    private string FileOf(string name) => Path.Combine(path!, name + Ending);

    private void Take<T>(string name, Action<T> use)
    {
        bool isNew = !unread.Remove(name);
        string file = FileOf(name);
        T content;
        try
        {
            byte[] bytes = File.ReadAllBytes(file);
            content = JsonSerializer.Deserialize<T>(bytes, layout) ?? throw new JsonException("it is empty");
            written[name] = bytes;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            unread.Add(name, () => Take(name, use));
            if (isNew)
                log($"{file} can't be read yet: {error.Message}");
            return;
        }
        catch (Exception error)
        {
            log($"{file} makes no sense and is set aside: {error.Message}");
            SetAside(file);
            return;
        }
        try
        {
            use(content);
        }
        catch (Exception error)
        {
            // Another server may know what to do with it.
            unread.Add(name, static () => { });
            log($"{file} is of no use and stays as it is: {error.Message}");
        }
    }

    private void SetAside(string file)
    {
        try
        {
            File.Move(file, file + DateTime.Now.ToString("'.damaged-'yyyyMMdd-HHmmss", CultureInfo.InvariantCulture), overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            log($"{file} stays where it is: {error.Message}");
        }
    }

    private void Replace(string name, byte[] bytes)
    {
        string file = FileOf(name);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            Directory.CreateDirectory(path!);
            using (var stream = new FileStream(file + ".new", options))
            {
                stream.Write(bytes);
                stream.Flush(flushToDisk: true);
            }
            File.Move(file + ".new", file, overwrite: true);
            failed.TryRemove(name, out _);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            written.TryRemove(new(name, bytes));
            if (failed.TryAdd(name, true))
                log($"{file} can't be saved: {error.Message}");
        }
    }
}
