using System.IO;
using Orrin.Framework.Tools;

namespace Orrin.Engine.Platform;

/// <summary>The folders of the program's files.</summary>
public static class Folders
{
    private const string Program = "Orrin";

    private static readonly string s_defaultData =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            Program);

    private static string? s_preparedData;

    /// <summary>
    /// The folder for everything that the program writes for itself, private to the user. To keep a running copy of the program apart from
    /// others, set it before anything is read.
    /// </summary>
    public static string UserData
    {
        get
        {
            if (s_preparedData != field || !Directory.Exists(field))
                PrivateFolder.Open(s_preparedData = field);
            return Path.GetFullPath(field);
        }
        set;
    } = s_defaultData;

    /// <summary>Whether this copy doesn't use the player's data, as in tests and benchmarks.</summary>
    internal static bool HasSeparateData => UserData != s_defaultData;

    /// <summary>
    /// The folder of the installed files, for reading only: beside the program or, in a working copy, where builds put them.
    /// </summary>
    public static string Packaged { get; set; } = FindPackaged();

    /// <summary>The folder of the player's screenshots.</summary>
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
