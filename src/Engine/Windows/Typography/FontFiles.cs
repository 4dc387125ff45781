using System.IO;
using System.IO.MemoryMappedFiles;
using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using System.Text;

namespace Orrin.Engine.Windows.Typography;

/// <summary>Finds typefaces: Inter comes with the program, all others with the system.</summary>
internal static unsafe class FontFiles
{
    private const string InterResource = "Fonts.Inter";
    private const string PackedFilesResource = "!AvaloniaResources";

    /// <summary>The index of the simplified Chinese face in the collections of Noto Sans CJK.</summary>
    private const int SimplifiedChineseIndex = 2;

    private static readonly string[] s_folders =
    [
        "/usr/share/fonts", "/usr/local/share/fonts", "/System/Library/Fonts", "/Library/Fonts",
        Environment.GetFolderPath(Environment.SpecialFolder.Fonts),
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), ".fonts"),
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "fonts"),
    ];

    /// <summary>The file names of system fonts, in order of preference: first Chinese ones, then Korean ones, then others.</summary>
    private static readonly (string Regular, string Bold)[] s_systemFonts =
    [
        ("NotoSansCJK-Regular.ttc", "NotoSansCJK-Bold.ttc"),
        ("NotoSansSC-Regular.otf", "NotoSansSC-Bold.otf"),
        ("msyh.ttc", "msyhbd.ttc"),
        ("PingFang.ttc", "PingFang.ttc"),
        ("Hiragino Sans GB.ttc", "Hiragino Sans GB.ttc"),
        ("wqy-microhei.ttc", "wqy-microhei.ttc"),
        ("wqy-zenhei.ttc", "wqy-zenhei.ttc"),
        ("malgun.ttf", "malgunbd.ttf"),
        ("AppleSDGothicNeo.ttc", "AppleSDGothicNeo.ttc"),
        ("NanumGothic.ttf", "NanumGothicBold.ttf"),
        ("DejaVuSans.ttf", "DejaVuSans-Bold.ttf"),
        ("seguisym.ttf", "seguisym.ttf"),
    ];

    private static Dictionary<string, string>? s_files;

    /// <summary>One of the weights of Inter: "Regular", "Medium", "SemiBold", "Bold".</summary>
    public static FontFace OpenInter(string weight)
    {
        using var stream = (UnmanagedMemoryStream)typeof(FontFiles).Assembly.GetManifestResourceStream(InterResource)!;
        using var package = new PEReader(stream.PositionPointer, (int)stream.Length);
        var reader = package.GetMetadataReader();
        foreach (var handle in reader.ManifestResources)
        {
            var resource = reader.GetManifestResource(handle);
            if (reader.GetString(resource.Name) != PackedFilesResource)
                continue;
            var section = package.GetSectionData(package.PEHeaders.CorHeader!.ResourcesDirectory.RelativeVirtualAddress);
            return TrueTypeFace.Open(FindPacked(section.Pointer + resource.Offset, $"Inter-{weight}.ttf"))!;
        }

        throw new InvalidDataException("the program's own typeface is missing");
    }

    /// <summary>The system's faces in order of preference.</summary>
    public static List<FontFace> OpenSystemFaces(bool bold)
    {
        var faces = new List<FontFace>();
        foreach (var (regular, heavy) in s_systemFonts)
            if (FindFile(bold ? heavy : regular) is { } path && Open(path) is { } face)
                faces.Add(face);
        return faces;
    }

    /// <summary>
    /// The resource begins with its own size and that of the list of files. The list (path, offset, size) and the files follow.
    /// </summary>
    private static byte* FindPacked(byte* resource, string name)
    {
        const int lengthFields = 2 * sizeof(int);
        int listSize = *(int*)(resource + sizeof(int));
        byte* list = resource + lengthFields;
        using var reader = new BinaryReader(new UnmanagedMemoryStream(list, listSize), Encoding.UTF8);
        reader.ReadInt32();
        for (int remaining = reader.ReadInt32(); remaining > 0; remaining--)
        {
            string path = reader.ReadString();
            int offset = reader.ReadInt32();
            reader.ReadInt32();
            if (path.EndsWith(name, StringComparison.Ordinal))
                return list + listSize + offset;
        }

        throw new FileNotFoundException(name);
    }

    private static string? FindFile(string name)
    {
        s_files ??= ListFiles();
        return s_files.GetValueOrDefault(name);
    }

    private static Dictionary<string, string> ListFiles()
    {
        var files = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        var options = new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true };
        foreach (string folder in s_folders)
            if (folder.Length > 0 && Directory.Exists(folder))
                foreach (string path in Directory.EnumerateFiles(folder, "*.?t?", options))
                    files.TryAdd(Path.GetFileName(path), path);
        return files;
    }

    /// <summary>Maps the file, so that only the parts in use take memory. It stays mapped as long as the program runs.</summary>
    private static TrueTypeFace? Open(string path)
    {
        try
        {
            var view = MemoryMappedFile.CreateFromFile(path, FileMode.Open, null, 0, MemoryMappedFileAccess.Read)
                .CreateViewAccessor(0, 0, MemoryMappedFileAccess.Read);
            byte* data = null;
            view.SafeMemoryMappedViewHandle.AcquirePointer(ref data);
            int index = path.Contains("CJK", StringComparison.Ordinal) ? SimplifiedChineseIndex : 0;
            return TrueTypeFace.Open(data, index);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Faults.Report($"the font \"{path}\" can't be read: {error.Message}");
            return null;
        }
    }
}
