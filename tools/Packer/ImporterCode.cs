using System.IO;
using System.Linq;
using System.Text.RegularExpressions;

namespace Orrin.Packer;

/// <summary>
/// Finds the packer's code files that an importer uses, by the type names in them. Some importers create their assets in code, and a change
/// of that code must not run all the others again.
/// </summary>
internal sealed partial class ImporterCode
{
    private const string Folder = "tools/Packer/";

    /// <summary>Code that affects every asset.</summary>
    private static readonly string[] s_common = [Folder + "PackJob.cs", Folder + "BundleLayout.cs", "src/Engine/Storage/"];

    private readonly Dictionary<string, string> _texts;
    private readonly ILookup<string, string> _declaringFiles;

    public ImporterCode(SourceTree sources)
    {
        // The files directly in the folder belong to no single importer.
        _texts = sources.Find(Folder, ".cs")
            .Where(file => file.LastIndexOf('/') >= Folder.Length)
            .ToDictionary(file => file, file => File.ReadAllText(sources.FullPath(file)));
        _declaringFiles = _texts
            .SelectMany(file => Declaration().Matches(file.Value), (file, match) => (Name: match.Groups["name"].Value, File: file.Key))
            .ToLookup(found => found.Name, found => found.File);
    }

    public IEnumerable<string> Of(Type importer)
    {
        var found = _declaringFiles[importer.Name].ToHashSet();
        var rest = new Queue<string>(found);
        while (rest.TryDequeue(out string? file))
            foreach (string other in Name().Matches(_texts[file])
                .SelectMany(name => _declaringFiles[name.Value])
                .Where(declaringFile => CanUse(file, declaringFile) && found.Add(declaringFile)))
                rest.Enqueue(other);
        return found.Concat(s_common);
    }

    /// <summary>
    /// Whether a file can use types of another one: it has to mention that file's namespace, which has the name of its folder. A name alone
    /// isn't enough, since many members are named like a type elsewhere.
    /// </summary>
    private bool CanUse(string file, string declaringFile)
    {
        string namespaceName = declaringFile.Split('/')[^2];
        return _texts[file].Contains(namespaceName + ".", StringComparison.Ordinal)
            || _texts[file].Contains(namespaceName + ";", StringComparison.Ordinal);
    }

    /// <summary>Types and extension methods.</summary>
    [GeneratedRegex(
        @"\b(class|struct|record|enum|interface)\s+((struct|class)\s+)?(?<name>[A-Z]\w*)|\s(?<name>[A-Z]\w*)(<[^>()]*>)?\(this\s")]
    private static partial Regex Declaration();

    [GeneratedRegex(@"\b[A-Z]\w*\b")]
    private static partial Regex Name();
}
