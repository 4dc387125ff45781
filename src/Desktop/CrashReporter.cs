using System.IO;
using System.Reflection;
using Orrin.Engine.Platform;

namespace Orrin.Desktop;

/// <summary>Reports an unhandled exception of any thread in one line, and ends the program with exit code 1.</summary>
internal static class CrashReporter
{
    /// <summary>Whether to show a message box as well, since a player may not see a terminal.</summary>
    public static bool ShowsMessageBox { get; set; }

    public static void Report(Exception error)
    {
        var cause = error;
        while (cause is AggregateException or TypeInitializationException or TargetInvocationException && cause.InnerException is { } inner)
            cause = inner;
        bool isExplained = cause is WindowException or IOException or UnauthorizedAccessException;
        string message = $"{cause.Message.Split('\n')[0]}{(isExplained ? "" : SaveDetails(error))}";
        Console.Error.WriteLine($"orrin: {message}");
        if (ShowsMessageBox)
            GameWindow.Alert("Orrin", $"The game can't go on: {message}");
        Environment.Exit(1);
    }

    /// <summary>Saves the whole error for developers. Returns a hint to the file.</summary>
    private static string SaveDetails(Exception error)
    {
        try
        {
            string file = Path.Combine(Folders.UserData, "crash.txt");
            File.WriteAllText(file, error.ToString());
            return $" (more in {file})";
        }
        catch (Exception)
        {
            return "";
        }
    }
}
