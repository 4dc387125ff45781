using Orrin.Framework.Tools;

namespace Orrin.Engine;

/// <summary>Logs errors that don't end the frame, such as those of hooks and routines.</summary>
public static class Faults
{
    /// <summary>Raised for every fault, so that tests can fail on it.</summary>
    public static event Action<string>? Reported;

    public static void Report(Exception error, string where) => Report($"{where}: {error}");

    public static void Report(string message)
    {
        LogSystem.LogError(message);
        Reported?.Invoke(message);
    }
}
