using System.Collections.Concurrent;
using System.Globalization;
using System.IO;
using Orrin.Engine.Platform;

namespace Orrin.Client.App;

/// <summary>Copies the log to a file. A new file begins at each start, and when the last one is full. A few old files are kept.</summary>
public sealed class LogRedirect : Component
{
    private const string Prefix = "Message";
    private const string Suffix = ".Log";
    private const int MaxFiles = 5;
    private const long MaxFileBytes = 4 << 20;

    /// <summary>The number of stack traces that are remembered as written.</summary>
    private const int MaxTraces = 1000;
    private readonly ConcurrentDictionary<int, bool> _traces = [];

    /// <summary>
    /// The maximum of unwritten lines. Further ones are dropped, or they would fill the memory while the file can't be opened.
    /// </summary>
    private const int MaxPendingLines = 1000;

    private readonly ConcurrentQueue<string> _pendingLines = [];
    private string _path = "";
    private Action<EnumLogLevel, string>? _previousOutput;

    protected override void OnCreated()
    {
        BeginFile();
        _previousOutput = LogSystem.Output;
        LogSystem.Output = OnLogged;
    }

    protected override void OnLateFrame() => Write();

    protected override void OnDestroyed()
    {
        Write();
        if (_previousOutput != null && LogSystem.Output == OnLogged)
            LogSystem.Output = _previousOutput;
    }

    private void Write()
    {
        if (_pendingLines.IsEmpty)
            return;
        try
        {
            using var file = new StreamWriter(_path, append: true) { AutoFlush = true };
            while (_pendingLines.TryPeek(out string? line))
            {
                file.WriteLine(line);
                _pendingLines.TryDequeue(out _);
            }
            if (file.BaseStream.Length > MaxFileBytes)
                BeginFile();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // The next frame tries again with the lines that are left in the queue. Logging the error would only add to them.
        }
    }

    private void BeginFile()
    {
        DeleteOldFiles();
        _traces.Clear();
        _path = Path.Combine(Folders.UserData, string.Create(CultureInfo.InvariantCulture, $"{Prefix}{DateTime.Now:yyyyMdHms}{Suffix}"));
    }

    /// <summary>Leaves out a trace that the file has already. Only a limited number of traces is remembered.</summary>
    private string Shorten(string message)
    {
        int end = message.IndexOf('\n');
        if (end < 0)
            return message;
        int trace = string.GetHashCode(message.AsSpan(end));
        return _traces.ContainsKey(trace) || (_traces.Count < MaxTraces && !_traces.TryAdd(trace, true)) ? message[..end] : message;
    }

    private static void DeleteOldFiles()
    {
        try
        {
            foreach (var file in new DirectoryInfo(Folders.UserData).GetFiles($"{Prefix}*{Suffix}")
                .OrderByDescending(file => file.LastWriteTimeUtc).Skip(MaxFiles - 1))
                file.Delete();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            LogSystem.LogWarning("an old log can't be deleted: ", error.Message);
        }
    }

    private void OnLogged(EnumLogLevel level, string message)
    {
        _previousOutput!(level, message);
        if (_pendingLines.Count >= MaxPendingLines)
            return;
        message = Shorten(message);
        _pendingLines.Enqueue(level == EnumLogLevel.Error ? $"[{DateTime.Now}]  {message}\n" : message + "\n");
    }
}
