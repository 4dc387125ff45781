using System.Globalization;
using System.IO;
using System.Text.Json;
using System.Threading.Tasks;

namespace Orrin.LocalServer.Saving;

/// <summary>
/// The files in which a server remembers. Each is written beside the old one and then takes its place, so that a server that is killed leaves one of
/// them whole. One that can't be read is set aside, and nobody is kept out by it.
/// </summary>
/// <param name="path">The folder; null forgets everything.</param>
internal sealed class SaveFolder(string? path, Action<string> log) : IDisposable
{
    private const string Ending = ".json";

    private static readonly JsonSerializerOptions layout = new()
    {
        Converters = { new SavedValue() },
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
    };

    private readonly Dictionary<string, byte[]> written = [];
    private Task writing = Task.CompletedTask;

    /// <summary>Reads all files whose names begin like this. One that <paramref name="use"/> can't bear counts as damaged too.</summary>
    public void ReadAll<T>(string beginning, Action<T> use)
    {
        if (path is null || !Directory.Exists(path))
            return;
        foreach (string file in Directory.GetFiles(path, beginning + "*" + Ending))
            Read(file, use);
    }

    /// <summary>Writes soon, and only what has changed since the last time.</summary>
    public void Write<T>(string name, T content)
    {
        if (path is null)
            return;
        byte[] bytes = JsonSerializer.SerializeToUtf8Bytes(content, layout);
        if (written.TryGetValue(name, out byte[]? last) && last.AsSpan().SequenceEqual(bytes))
            return;
        written[name] = bytes;
        string file = Path.Combine(path, name + Ending);
        writing = writing.ContinueWith(_ => Replace(file, bytes), TaskScheduler.Default);
    }

    /// <summary>Waits until all is written.</summary>
    public void Dispose() => writing.Wait();

    private void Read<T>(string file, Action<T> use)
    {
        try
        {
            use(JsonSerializer.Deserialize<T>(File.ReadAllBytes(file), layout) ?? throw new JsonException("it is empty"));
        }
        catch (Exception error)
        {
            log($"{file} can't be read and is set aside: {error.Message}");
            SetAside(file);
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

    private void Replace(string file, byte[] bytes)
    {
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
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            log($"{file} can't be saved: {error.Message}");
        }
    }
}
