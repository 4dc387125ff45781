using System.IO;
using System.IO.Compression;
using System.Linq;
using System.Threading;
using Orrin.Engine;
using Orrin.Engine.Sound;
using Orrin.Packer;
using Orrin.Packer.Importers;

namespace Orrin.Client.Tests.Resources;

public sealed class SoundImporterTests : IDisposable
{
    private readonly string _root = Directory.CreateTempSubdirectory("sounds").FullName;

    public void Dispose() => Directory.Delete(_root, recursive: true);

    [Theory]
    [InlineData("""{ "play": "zither", "notes": "D4 H4" }""", "\"H4\" is no note")]
    [InlineData("""{ "play": "trumpet", "notes": "D4" }""", "no instrument \"trumpet\"")]
    [InlineData("""{ "play": "zither", "loud": 1 }""", "loud")]
    public void WrongRecipesAreToldWithTheirFile(string part, string fault)
    {
        string told = Assert.Single(Pack($$"""{ "wrong": { "parts": [{{part}}] } }"""));
        Assert.StartsWith("content/Sounds/Ui.json", told);
        Assert.Contains(fault, told);
    }

    [Fact]
    public void MusicIsDecodedWhileItPlaysAndGoesOnWithoutAGap()
    {
        Assert.Empty(Pack("""{ "music": { "beat": 1, "loops": true, "parts": [{ "play": "pad", "notes": "A3", "times": 13 }] } }"""));
        var world = new World();
        world.Sound.HasOutput = true;
        var source = new Node("music").AddComponent<AudioSource>();
        (source.Clip, source.Loops) = (Read("music"), true);
        Assert.Equal(13, source.Clip.Seconds, 3);
        source.Play();

        float[] buffer = new float[960];
        while (buffer.All(static sample => sample == 0))
            world.Sound.Mix(buffer);
        for (int i = 0; i < 1500; i++)
        {
            // The output takes its time, so that the worker can keep ahead.
            if (i % 50 == 0)
                Thread.Sleep(5);
            world.Sound.Mix(buffer);
            Assert.True(buffer.Max() > 0.02f, $"silence after {i / 100.0} s");
        }
    }

    private string[] Pack(string recipes)
    {
        string file = Path.Combine(_root, "content/Sounds/Ui.json");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, recipes);
        return [.. new PackRun(_root, Path.Combine(_root, "store"), [new SoundImporter()]).Run().Faults];
    }

    private AudioClip Read(string name)
    {
        using var bundle = ZipFile.OpenRead(Directory.GetFiles(Path.Combine(_root, "store/ABVersions"), "sounds.*").Single());
        using var packed = bundle.Entries.Single(entry => entry.Name == name + ".ogg").Open();
        var bytes = new MemoryStream();
        packed.CopyTo(bytes);
        return AudioClip.Decode(bytes.ToArray(), name);
    }
}
