/*
 * Turns each JSON file below content/Data into one typed object for the game. The file's name
 * picks the type from s_types, so a new kind of data needs an entry there before its file can be
 * packed. An unknown name and malformed JSON both end the import with a PackException.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Orrin.Client.Movement.Leaps;

namespace Orrin.Packer.Importers;

/// <summary>Data that the game loads apart from its tables: each file of content/Data is one object.</summary>
internal sealed class RecordImporter : Importer
{
    private const string Folder = "content/Data/";
    private const string Suffix = ".json";

    private static readonly Dictionary<string, Type> s_types = new()
    {
        ["Qinggongs"] = typeof(QinggongInfoDist),
    };

    /// <summary>
    /// A misspelt property is an error here instead of being silently dropped.
    /// </summary>
    private static readonly JsonSerializerOptions s_options = new()
    {
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        Converters = { new JsonStringEnumConverter() },
    };

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find(Folder, Suffix);

    public override void Import(PackJob job)
    {
        string name = job.Name[Folder.Length..^Suffix.Length];
        if (!s_types.TryGetValue(name, out var type))
            throw new PackException(job.Name, $"no data is named \"{name}\"; there are {string.Join(", ", s_types.Keys)}");
        try
        {
            job.AddObject($"Configs/Tables/{name}.asset", JsonSerializer.Deserialize(job.ReadText(job.Name), type, s_options)!);
        }
        catch (JsonException error)
        {
            throw new PackException(job.Name, error.Message, (int)(error.LineNumber ?? 0) + 1, (int)(error.BytePositionInLine ?? 0) + 1);
        }
    }
}
