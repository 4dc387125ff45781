/*
 * Maps a message's flags to one of three LogSystem severities, whose level threshold then applies.
 */
namespace Orrin.Framework.Tools;

[Flags]
public enum EmLogType
{
    EM_LOG_EXCEPTION = 1,
    EM_LOG_ERROR = 2,
    EM_LOG_WARNING = 4,
    EM_LOG_INFO = 8,
    EM_LOG_TRACE = 16,
    EM_LOG_DEBUG = 32,
}

/// <summary>Writes the messages of the framework's classes to the game's log.</summary>
public static class SysLogHelper
{
    public static void OnLog(EmLogType type, string message)
    {
        // The most severe flag wins: error with info (2 | 8 = 10) is logged once, as an error.
        if ((type & (EmLogType.EM_LOG_EXCEPTION | EmLogType.EM_LOG_ERROR)) != 0)
            LogSystem.LogError(message);
        else if ((type & EmLogType.EM_LOG_WARNING) != 0)
            LogSystem.LogWarning(message);
        else
            LogSystem.Log(message);
    }
}
