using System.IO;
using System.Reflection;
using Orrin.Engine.Platform;

namespace Orrin.Desktop;

/// <summary>Ends the program after an error that nobody caught, on whatever thread: with one line, and exit code 1.</summary>
internal static class LastWords
{
    /// <summary>Whether somebody sits there, who may have started the game by a click and sees no terminal.</summary>
    public static bool HasReader { get; set; }

    public static void Say(Exception error)
    {
        var cause = error;
        while (cause is AggregateException or TypeInitializationException or TargetInvocationException && cause.InnerException is { } inner)
            cause = inner;
        bool speaksForItself = cause is WindowException or IOException or UnauthorizedAccessException;
        string words = $"{cause.Message.Split('\n')[0]}{(speaksForItself ? "" : KeepDetails(error))}";
        Console.Error.WriteLine($"orrin: {words}");
        if (HasReader)
            GameWindow.Alert("Orrin", $"The game can't go on: {words}");
        Environment.Exit(1);
    }

    /// <summary>Answers where a developer finds them.</summary>
    private static string KeepDetails(Exception error)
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
