using System.IO;
using System.Linq;
using System.Text.RegularExpressions;

namespace Orrin.Packer;

/// <summary>
/// Finds the files of the packer that take part in an importer's work, by the names that they mention: some importers make their assets in
/// code, and a change in one must not cost the time of all.
/// </summary>
internal sealed partial class ImporterCode
{
    private const string Folder = "tools/Packer/";

    /// <summary>What decides over every asset.</summary>
    private static readonly string[] s_common = [Folder + "PackJob.cs", Folder + "BundleLayout.cs", "src/Engine/Storage/"];

    private readonly Dictionary<string, string> _texts;
    private readonly ILookup<string, string> _homes;

    public ImporterCode(SourceTree sources)
    {
        // The files directly in the folder only run the jobs.
        _texts = sources.Find(Folder, ".cs")
            .Where(file => file.LastIndexOf('/') >= Folder.Length)
            .ToDictionary(file => file, file => File.ReadAllText(sources.FullPath(file)));
        _homes = _texts
            .SelectMany(file => Declaration().Matches(file.Value), (file, match) => (Name: match.Groups["name"].Value, File: file.Key))
            .ToLookup(found => found.Name, found => found.File);
    }

    public IEnumerable<string> Of(Type importer)
    {
        var found = _homes[importer.Name].ToHashSet();
        var rest = new Queue<string>(found);
        while (rest.TryDequeue(out string? file))
            foreach (string other in Name().Matches(_texts[file])
                .SelectMany(name => _homes[name.Value])
                .Where(home => Sees(file, home) && found.Add(home)))
                rest.Enqueue(other);
        return found.Concat(s_common);
    }

    /// <summary>
    /// Many members are named like a type elsewhere. Only a file that speaks of the other's namespace, which is named after its
    /// folder, can mean the type.
    /// </summary>
    private bool Sees(string file, string home)
    {
        string space = home.Split('/')[^2];
        return _texts[file].Contains(space + ".", StringComparison.Ordinal) || _texts[file].Contains(space + ";", StringComparison.Ordinal);
    }

    /// <summary>Types and extension methods.</summary>
    [GeneratedRegex(
        @"\b(class|struct|record|enum|interface)\s+((struct|class)\s+)?(?<name>[A-Z]\w*)|\s(?<name>[A-Z]\w*)(<[^>()]*>)?\(this\s")]
    private static partial Regex Declaration();

    [GeneratedRegex(@"\b[A-Z]\w*\b")]
    private static partial Regex Name();
}
