/*
 * Makes an Ogg file from each recipe in the JSON files below content/Sounds. Import parses a whole
 * file first, has Play synthesise and encode the recipes in parallel, and takes the results one by
 * one. Malformed JSON ends the import, whereas a faulty recipe is only reported and the others
 * still become sounds.
 */
using System.IO;
using System.Linq;
using System.Text.Json;
using System.Text.Json.Serialization;
using Orrin.Packer.Sounds;

namespace Orrin.Packer.Importers;

/// <summary>Sounds that are synthesised from recipes. Each file contains the recipes for one folder, by name.</summary>
public sealed class SoundImporter : Importer
{
    internal const string Folder = "content/Sounds";

    private static readonly JsonSerializerOptions s_options = new(JsonSerializerDefaults.Web)
    {
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
    };

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find(Folder, ".json");

    public override void Import(PackJob job)
    {
        string folder = Path.GetFileNameWithoutExtension(job.Name);
        // Play runs on several threads, but this loop body runs on the calling one, so the job
        // isn't used concurrently. AsOrdered keeps sounds and faults in the order of the recipes.
        foreach (var (name, sound, fault) in Read(job).AsParallel().AsOrdered().Select(Play))
        {
            if (sound != null)
                job.Add($"Sounds/{folder}/{name}.ogg", sound);
            else
                job.Fail(job.Name, $"{name}: {fault}");
        }
    }

    /// <summary>The recipes of a file by name.</summary>
    internal static Dictionary<string, SoundRecipe> Parse(string text) =>
        JsonSerializer.Deserialize<Dictionary<string, SoundRecipe>>(text, s_options)!;

    /// <summary>
    /// Returns a fault as text with a null Sound, since an exception would end the whole parallel
    /// query.
    /// </summary>
    private static (string Name, byte[]? Sound, string Fault) Play(KeyValuePair<string, SoundRecipe> entry)
    {
        try
        {
            return (entry.Key, VorbisWriter.Write(Synthesizer.Play(entry.Value, entry.Key), Instruments.Rate, entry.Value.Loops), "");
        }
        catch (FormatException error)
        {
            return (entry.Key, null, error.Message);
        }
    }

    private static Dictionary<string, SoundRecipe> Read(PackJob job)
    {
        try
        {
            return Parse(job.ReadText(job.Name));
        }
        catch (JsonException error)
        {
            throw new PackException(job.Name, error.Message, (int)(error.LineNumber ?? 0) + 1, (int)(error.BytePositionInLine ?? 0) + 1);
        }
    }
}
