using System.IO;
using Orrin.Engine.Platform;

namespace Orrin.Desktop;

/// <summary>Ends the program after an error that nobody caught, on whatever thread: with one line, and exit code 1.</summary>
internal static class LastWords
{
    public static void Say(Exception error)
    {
        var cause = error.GetBaseException();
        bool speaksForItself = cause is WindowException or IOException or UnauthorizedAccessException;
        Console.Error.WriteLine($"orrin: {cause.Message.Split('\n')[0]}{(speaksForItself ? "" : KeepDetails(error))}");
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
