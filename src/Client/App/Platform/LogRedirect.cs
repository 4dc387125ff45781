using System.Collections.Concurrent;
using System.Globalization;
using System.IO;
using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>Copies the log into a file of its own for each start, and a new one when that is full. A few older files stay.</summary>
public sealed class LogRedirect : Component
{
    private const string Prefix = "Message";
    private const string Suffix = ".Log";
    private const int MostFiles = 5;
    private const long LongestFile = 4 << 20;

    /// <summary>Traces of errors that have been written. So many are remembered.</summary>
    private const int MostTraces = 1000;
    private readonly ConcurrentDictionary<int, bool> _traces = [];

    /// <summary>While the disk is full, lines must not fill the memory.</summary>
    private const int MostWaiting = 1000;

    private readonly ConcurrentQueue<string> _writeTxt = [];
    private string _outpath = "";
    private Action<EnumLogLevel, string>? _before;

    protected override void OnCreated()
    {
        BeginFile();
        _before = LogSystem.Output;
        LogSystem.Output = Keep;
    }

    protected override void OnLateFrame() => Write();

    protected override void OnDestroyed()
    {
        Write();
        if (_before != null && LogSystem.Output == Keep)
            LogSystem.Output = _before;
    }

    private void Write()
    {
        if (_writeTxt.IsEmpty)
            return;
        try
        {
            using var file = new StreamWriter(_outpath, append: true);
            while (_writeTxt.TryPeek(out string? line))
            {
                file.WriteLine(line);
                _writeTxt.TryDequeue(out _);
            }
            file.Flush();
            if (file.BaseStream.Length > LongestFile)
                BeginFile();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Tried again in the next frame; a word about it in the log would only add to what waits.
        }
    }

    private void BeginFile()
    {
        DropOldest();
        _outpath = Path.Combine(Folders.UserData, string.Create(CultureInfo.InvariantCulture, $"{Prefix}{DateTime.Now:yyyyMdHms}{Suffix}"));
    }

    /// <summary>An error that comes again and again is written whole once; then its first line does.</summary>
    private string Shorten(string message)
    {
        int end = message.IndexOf('\n');
        if (end < 0)
            return message;
        int trace = string.GetHashCode(message.AsSpan(end));
        return _traces.ContainsKey(trace) || (_traces.Count < MostTraces && !_traces.TryAdd(trace, true)) ? message[..end] : message;
    }

    private static void DropOldest()
    {
        try
        {
            foreach (var file in new DirectoryInfo(Folders.UserData).GetFiles($"{Prefix}*{Suffix}")
                .OrderByDescending(file => file.LastWriteTimeUtc).Skip(MostFiles - 1))
                file.Delete();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            LogSystem.LogWarning("an old log can't be deleted: ", error.Message);
        }
    }

    private void Keep(EnumLogLevel level, string message)
    {
        _before!(level, message);
        if (_writeTxt.Count >= MostWaiting)
            return;
        message = Shorten(message);
        _writeTxt.Enqueue(level == EnumLogLevel.Error ? $"[{DateTime.Now}]  {message}\n" : message + "\n");
    }
}
