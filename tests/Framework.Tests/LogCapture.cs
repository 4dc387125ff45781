using System.Linq;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Tests;

/// <summary>Takes the log while it lives.</summary>
internal sealed class LogCapture : IDisposable
{
    private readonly EnumLogLevel m_level = LogSystem.mDebugLevel;
    private readonly Action<EnumLogLevel, string> m_output = LogSystem.Output;
    private readonly List<(EnumLogLevel Level, string Text)> m_entries = [];

    public LogCapture()
    {
        LogSystem.mDebugLevel = EnumLogLevel.NoLog;
        LogSystem.LogError(""); // so that no message counts as a repeat of an earlier test's
        LogSystem.mDebugLevel = EnumLogLevel.Log;
        LogSystem.Output = (level, text) => m_entries.Add((level, text));
    }

    public IEnumerable<string> Texts => m_entries.Select(entry => entry.Text);

    public IEnumerable<string> Errors => m_entries.Where(entry => entry.Level == EnumLogLevel.Error).Select(entry => entry.Text);

    public IEnumerable<string> Warnings => m_entries.Where(entry => entry.Level == EnumLogLevel.Warning).Select(entry => entry.Text);

    public void Dispose()
    {
        LogSystem.mDebugLevel = m_level;
        LogSystem.Output = m_output;
    }
}
