using System.Globalization;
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

    private static readonly Lock s_lock = new();

    private static string s_lastProblem = "";

    /// <summary>Where messages go; by default to the console.</summary>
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

    private static void Write(EnumLogLevel level, string message)
    {
        lock (s_lock)
        {
            if (level != EnumLogLevel.Log)
            {
                if (message.Length > 0 && message == s_lastProblem)
                    return;
                s_lastProblem = message;
            }
            if (level >= mDebugLevel)
                Output(level, message);
        }
    }

    private static void WriteToConsole(EnumLogLevel level, string message)
        => (level == EnumLogLevel.Log ? Console.Out : Console.Error).WriteLine(message);
}
