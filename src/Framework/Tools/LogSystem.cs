using System.Globalization;
using System.IO;
using System.Threading;

namespace Orrin.Framework.Tools;

public enum EnumLogLevel
{
    Log = 0,
    Warning = 1,
    Error = 2,
    NoLog = 3,
}

/// <summary>The game's log. Any thread may write to it. A warning or an error equal to the one before is dropped.</summary>
public static class LogSystem
{
    /// <summary>The lowest severity that reaches <see cref="Output"/>.</summary>
    public static EnumLogLevel mDebugLevel = EnumLogLevel.NoLog;

    /// <summary>Whether messages also go to the trace file.</summary>
    public static bool mbFileLog;

    /// <summary>Lines that <see cref="TraceAllLine"/> writes out.</summary>
    public static readonly List<string> mLines = [];

    private const int miLogCountMax = 256;

    private static readonly Lock Gate = new();

    private static string mstrLastFileLog = "";
    private static StreamWriter? mStreamFileWtiter;
    private static int miLogCount;

    /// <summary>Where messages go, one at a time: the console, unless a test or a window listens.</summary>
    public static Action<EnumLogLevel, string> Output { get; set; } = WriteToConsole;

    /// <summary>Logs the texts of the values, joined.</summary>
    public static void Log(params ReadOnlySpan<object?> values) => Write(EnumLogLevel.Log, string.Concat(values));

    /// <inheritdoc cref="Log"/>
    public static void LogWarning(params ReadOnlySpan<object?> values) => Write(EnumLogLevel.Warning, string.Concat(values));

    /// <inheritdoc cref="Log"/>
    public static void LogError(params ReadOnlySpan<object?> values) => Write(EnumLogLevel.Error, string.Concat(values));

    public static void LogFormat(string format, params ReadOnlySpan<object?> values)
        => Log(string.Format(CultureInfo.InvariantCulture, format, values));

    public static void LogWarningFormat(string format, params ReadOnlySpan<object?> values)
        => LogWarning(string.Format(CultureInfo.InvariantCulture, format, values));

    public static void LogErrorFormat(string format, params ReadOnlySpan<object?> values)
        => LogError(string.Format(CultureInfo.InvariantCulture, format, values));

    /// <summary>Starts a trace file. After some 250 lines it is written over from its start, so it never grows large.</summary>
    public static void OpenTraceFile(Stream file)
    {
        lock (Gate)
        {
            mStreamFileWtiter = new StreamWriter(file);
            miLogCount = 0;
            mbFileLog = true;
        }
    }

    public static void TraceAllLine()
    {
        lock (Gate)
        {
            if (mStreamFileWtiter == null)
                return;
            foreach (string line in mLines)
                mStreamFileWtiter.WriteLine(line);
            mStreamFileWtiter.Flush();
        }
    }

    private static void Write(EnumLogLevel level, string message)
    {
        lock (Gate)
        {
            if (level != EnumLogLevel.Log)
            {
                if (message.Length > 0 && message == mstrLastFileLog)
                    return;
                mstrLastFileLog = message;
            }
            if (level >= mDebugLevel)
                Output(level, message);
            if (mbFileLog && mStreamFileWtiter != null)
                TraceFile(mStreamFileWtiter, level, message);
        }
    }

    private static void TraceFile(StreamWriter writer, EnumLogLevel level, string message)
    {
        string kind = level switch
        {
            EnumLogLevel.Log => "Info",
            EnumLogLevel.Warning => "Warn",
            _ => "Error",
        };
        try
        {
            writer.WriteLine($"[{kind} {DateTime.Now:MM-dd HH:mm:ss}]{message}");
            writer.Flush();
            if (miLogCount++ <= miLogCountMax)
                return;
            writer.BaseStream.Seek(0, SeekOrigin.Begin);
            miLogCount = 0;
        }
        catch (IOException)
        {
            // A full disk must not stop the game.
        }
    }

    private static void WriteToConsole(EnumLogLevel level, string message)
        => (level == EnumLogLevel.Log ? Console.Out : Console.Error).WriteLine(message);
}
