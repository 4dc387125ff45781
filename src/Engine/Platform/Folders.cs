using System.IO;
using Orrin.Framework.Tools;

namespace Orrin.Engine.Platform;

/// <summary>Where the program finds and keeps its files.</summary>
public static class Folders
{
    private const string Program = "Orrin";

    private static readonly string s_usualData =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            Program);

    private static string? s_opened;

    /// <summary>
    /// Whatever the program writes for itself, for its user alone. Set it before anything is read, to run beside other copies.
    /// </summary>
    public static string UserData
    {
        get
        {
            if (s_opened != field || !Directory.Exists(field))
                PrivateFolder.Open(s_opened = field);
            return Path.GetFullPath(field);
        }
        set;
    } = s_usualData;

    /// <summary>Whether this copy keeps its data apart from the player's, as tests and benchmarks do.</summary>
    internal static bool RunsApart => UserData != s_usualData;

    /// <summary>The files that came with the program, for reading only: beside it or, in a working copy, where builds put them.</summary>
    public static string Packaged { get; set; } = FindPackaged();

    /// <summary>Pictures that players take.</summary>
    public static string Pictures =>
        Directory.CreateDirectory(Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures,
            Environment.SpecialFolderOption.DoNotVerify), Program)).FullName;

    private static string FindPackaged()
    {
        string beside = Path.Combine(AppContext.BaseDirectory, "assets");
        string built = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../../assets"));
        return !Directory.Exists(beside) && Directory.Exists(built) ? built : beside;
    }
}
