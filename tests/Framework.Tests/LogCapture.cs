/*
 * Redirects the static log to a list and restores the former level and output when disposed, so
 * nested captures must end in reverse order.
 */
using System.Linq;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Tests;

/// <summary>Records the log until it is disposed.</summary>
internal sealed class LogCapture : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so these two still see the former
    /// settings.
    /// </summary>
    private readonly EnumLogLevel _level = LogSystem.mDebugLevel;
    private readonly Action<EnumLogLevel, string> _output = LogSystem.Output;
    private readonly List<(EnumLogLevel Level, string Text)> _entries = [];

    public LogCapture()
    {
        LogSystem.mDebugLevel = EnumLogLevel.NoLog;
        LogSystem.LogError(""); // so that no message counts as a repetition from an earlier test
        LogSystem.mDebugLevel = EnumLogLevel.Log;
        LogSystem.Output = (level, text) => _entries.Add((level, text));
    }

    /// <summary>
    /// Evaluated anew on each enumeration, so it includes messages logged after the property was
    /// read.
    /// </summary>
    public IEnumerable<string> Texts => _entries.Select(entry => entry.Text);

    public IEnumerable<string> Errors => _entries.Where(entry => entry.Level == EnumLogLevel.Error).Select(entry => entry.Text);

    public IEnumerable<string> Warnings => _entries.Where(entry => entry.Level == EnumLogLevel.Warning).Select(entry => entry.Text);

    public void Dispose()
    {
        LogSystem.mDebugLevel = _level;
        LogSystem.Output = _output;
    }
}
