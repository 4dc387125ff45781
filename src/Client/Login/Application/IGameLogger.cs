/*
 * Sends log lines to LogSystem by severity. The type is tested as bits, so the most severe match
 * wins, and a type without error, exception or warning bits becomes a plain entry.
 */
namespace Orrin.Client.Login;

public interface IGameLogger
{
    void TraceLog(EmLogType nLogType, string format, params object?[] args);
}

/// <summary>Writes into the game's log.</summary>
public sealed class OrrinLogger : IGameLogger
{
    public void TraceLog(EmLogType nLogType, string format, params object?[] args)
    {
        if ((nLogType & (EmLogType.EM_LOG_EXCEPTION | EmLogType.EM_LOG_ERROR)) != 0)
            LogSystem.LogErrorFormat(format, args);
        else if ((nLogType & EmLogType.EM_LOG_WARNING) != 0)
            LogSystem.LogWarningFormat(format, args);
        else
            LogSystem.LogFormat(format, args);
    }
}
