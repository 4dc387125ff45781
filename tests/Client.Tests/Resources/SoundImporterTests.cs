/*
 * Sends invalid sound recipes through a whole pack run and checks that the one fault names both
 * the file and the cause.
 */
using System.IO;
using Orrin.Packer;
using Orrin.Packer.Importers;

namespace Orrin.Client.Tests.Resources;

public sealed class SoundImporterTests : IDisposable
{
    private readonly string _root = Directory.CreateTempSubdirectory("sounds").FullName;

    public void Dispose() => Directory.Delete(_root, recursive: true);

    /// <summary>
    /// The cases are a note that doesn't exist, an unknown instrument and an unknown property.
    /// </summary>
    [Theory]
    [InlineData("""{ "play": "zither", "notes": "D4 H4" }""", "\"H4\" is no note")]
    [InlineData("""{ "play": "trumpet", "notes": "D4" }""", "no instrument \"trumpet\"")]
    [InlineData("""{ "play": "zither", "loud": 1 }""", "loud")]
    public void ReportsInvalidSoundsWithTheirFile(string part, string fault)
    {
        // With two dollar signs only double braces insert a value, so the single ones remain JSON.
        // Assert.Single also rejects any further fault.
        string report = Assert.Single(Pack($$"""{ "wrong": { "parts": [{{part}}] } }"""));
        Assert.StartsWith("content/Sounds/Ui.json", report);
        Assert.Contains(fault, report);
    }

    private string[] Pack(string recipes)
    {
        // Has to lie in this folder beneath the root, as the expected report begins with the same
        // path.
        string file = Path.Combine(_root, "content/Sounds/Ui.json");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, recipes);
        return [.. new PackRun(_root, Path.Combine(_root, "store"), [new SoundImporter()]).Run().Faults];
    }
}
