/*
 * Runs the packer on small source trees in a temporary folder and checks what it imports again,
 * which bundle versions it leaves in the store and how it words its faults. Tests change the
 * sources with Write and then run the packer again on the same root and store, so each run meets
 * the results of the one before. NoteImporter makes prefabs that refer to each other, and
 * FileImporter stores a file as it is. Pointer carries the references and is also used by the
 * loading tests.
 */
using System.IO;
using System.IO.Compression;
using System.Linq;
using Orrin.Engine.Storage;
using Orrin.Packer;
using Orrin.Packer.Movement;

namespace Orrin.Client.Tests.Resources;

public sealed class PackRunTests : IDisposable
{
    private readonly string _root = Directory.CreateTempSubdirectory("pack").FullName;

    private string Store => Path.Combine(_root, "store");

    public void Dispose() => Directory.Delete(_root, recursive: true);

    /// <summary>The lines of a note name the assets that it refers to.</summary>
    private sealed class NoteImporter : Importer
    {
        public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find("content/Notes", ".note");

        public override void Import(PackJob job)
        {
            string[] lines = job.ReadText(job.Name).Split('\n');
            if (Array.FindIndex(lines, line => line.StartsWith('#')) is var errorLine and >= 0)
                throw new PackException(job.Name, "no line may begin with \"#\"", errorLine + 1);
            // An empty note splits into one empty line, which must not become a reference.
            var holder = new ComponentDraft(typeof(Orrin.Client.Tests.Resources.Pointer)) { ["Targets"] = lines
                .Where(line => line != "")
                .Select(line => new AssetPath(line)).ToArray() };
            job.AddTemplate($"Notes/{Path.GetFileNameWithoutExtension(job.Name)}.prefab", new("note") { Components = { holder } });
        }
    }

    /// <summary>
    /// Stores each file with the suffix under the same asset name, so a test may only have one such
    /// file at a time.
    /// </summary>
    private sealed class FileImporter(string suffix, string asset) : Importer
    {
        public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find("content/Notes", suffix);

        public override void Import(PackJob job) => job.Add(asset, job.ReadBytes(job.Name));
    }

    [Fact]
    public void OnlyPacksWhatHasChanged()
    {
        // The reference differs in letter case from the asset made of b.note and must still be
        // resolved.
        Write("a.note", "Notes/B.prefab");
        Write("b.note", "");
        // Two notes are imported, but both go into the one bundle "notes".
        Assert.Equal((2, 1), Pack());
        Assert.Equal((0, 0), Pack());
        Assert.Contains("Depends=\"2\"", File.ReadAllText(Path.Combine(Store, "ABVersions/1.all")));

        Write("b.note", "Notes/a.prefab");
        Write("c.note", "");
        // Imports b.note, which changed, and c.note, which is new, but not a.note.
        Assert.Equal((2, 1), Pack());
        File.Delete(Path.Combine(_root, "content/Notes/c.note"));
        // Nothing needs importing after a deletion, but the bundle must be written again without
        // the asset.
        Assert.Equal((0, 1), Pack());

        // Three of the four runs wrote the bundle, so this is version 3; the run without changes
        // used up no number.
        using var bundle = ZipFile.OpenRead(Path.Combine(Store, "ABVersions/notes.3"));
        Assert.Equal(["assets/assetdata/notes/a.prefab", "assets/assetdata/notes/b.prefab"],
            bundle.Entries.Select(entry => entry.FullName).Order());

        // A game that was started before the last run still needs the previous bundle.
        Assert.Equal(["notes.2", "notes.3"],
            Directory.GetFiles(Path.Combine(Store, "ABVersions"), "notes.*").Select(Path.GetFileName).Order());
    }

    [Fact]
    public void ReportsErrorsWithTheirLineUntilTheyAreFixed()
    {
        Write("a.note", "Notes/Gone.prefab");
        Write("b.note", "x\n#y");
        // The sources stay the same, so the second run shows that a failed import isn't taken for
        // finished. The note with the missing reference comes last, although its name sorts first.
        for (int run = 0; run < 2; run++)
            Assert.Equal(
                ["content/Notes/b.note(2,1): error : no line may begin with \"#\"",
                    "content/Notes/a.note: error : refers to \"notes/gone.prefab\", which no source file creates"],
                new PackRun(_root, Store, [new NoteImporter()]).Run().Faults);
    }

    [Fact]
    public void StoresVideosUnchanged()
    {
        // Changed content gives the next version. The file is read as plain text, which would fail
        // if the video were wrapped in a zip archive.
        foreach (int version in (int[])[1, 2])
        {
            Write("Rain.mp4", $"cutscene {version}");
            Assert.Equal(1, new PackRun(_root, Store, [new FileImporter(".mp4", "Movies/Rain.mp4")]).Run().WrittenBundles);
            Assert.Equal($"cutscene {version}", File.ReadAllText(Path.Combine(Store, $"ABVersions/movies/rain.mp4.{version}")));
        }
    }

    [Fact]
    public void ReplacesTheBuiltInBundleWhileAGameHasItOpen()
    {
        // This bundle has no version in its name, so the second run must replace a file that is
        // open. Both are read only afterwards, when the first archive must still give the old
        // text.
        using var former = PackSign("old");
        using var current = PackSign("new");
        Assert.Equal(("old", "new"), (ReadSign(former), ReadSign(current)));

        ZipArchive PackSign(string text)
        {
            Write("Gate.sign", text);
            new PackRun(_root, Store, [new FileImporter(".sign", "Local/Gate.sign")]).Run();
            return ZipFile.OpenRead(Path.Combine(Store, "ABVersions/builtin"));
        }

        static string ReadSign(ZipArchive bundle)
        {
            using var reader = new StreamReader(bundle.Entries.Single().Open());
            return reader.ReadToEnd();
        }
    }

    /// <summary>A bundle that stays the same isn't written again, so that players needn't download it again.</summary>
    [Fact]
    public void ImportsAgainWhenTheCodeOfTheImporterChanges()
    {
        Write("a.note", "");
        // Write starts in content/Notes, so two steps up lead to the tools folder beneath the
        // temporary root. The file has the name of the importer that Pack uses.
        Write("../../tools/Packer/Notes/NoteImporter.cs",
            "using Orrin.Packer.Pens; namespace Orrin.Packer.Notes; class NoteImporter { Pen Pen; int Ink; }");
        Write("../../tools/Packer/Pens/Pen.cs", "namespace Orrin.Packer.Pens; class Pen { }");
        // Not a dependency: the importer has a property called Ink, but it is an int, and this
        // namespace isn't imported.
        Write("../../tools/Packer/Bottles/Ink.cs", "namespace Orrin.Packer.Bottles; class Ink { }");
        Assert.Equal((1, 1), Pack());
        Write("../../tools/Packer/Bottles/Ink.cs", "namespace Orrin.Packer.Bottles; class Ink { int Colour; }");
        Assert.Equal(0, Pack().Ran);
        // The importer uses this class, so its notes are imported again. The result is the same as
        // before, so no bundle is written.
        Write("../../tools/Packer/Pens/Pen.cs", "namespace Orrin.Packer.Pens; class Pen { int Width; }");
        Assert.Equal((1, 0), Pack());
    }

    [Fact]
    public void RefusesClipEventsWithoutAHandler()
    {
        var fault = Assert.Throws<PackException>(static () => ClipEvents.Check("0 OnSkillHit\n\n9 OnSkilHit", "strike.events"));
        Assert.Equal("strike.events(3,1): error : the clip \"strike\" calls \"OnSkilHit\", which nobody hears", $"{fault}");
    }

    private void Write(string name, string text)
    {
        string path = Path.Combine(_root, "content/Notes", name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }

    /// <summary>
    /// Fails on any fault, so callers only compare how many imports ran and how many bundles were
    /// written.
    /// </summary>
    private (int Ran, int Written) Pack()
    {
        var result = new PackRun(_root, Store, [new NoteImporter()]).Run();
        Assert.Empty(result.Faults);
        return (result.Ran, result.WrittenBundles);
    }
}

public sealed class Pointer : Engine.Component
{
    /// <summary>
    /// The importers set this through a draft by the string "Targets", so renaming the property
    /// breaks them without a compiler error.
    /// </summary>
    public Engine.EngineObject[]? Targets { get; set; }
}
