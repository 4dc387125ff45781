using System.IO;
using System.IO.Compression;
using System.Linq;
using System.Text;
using System.Threading;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Storage;

namespace Orrin.Engine.Tests.Assets;

public sealed class BundleTests : EngineFixture
{
    private readonly string _folder = Directory.CreateTempSubdirectory("bundles").FullName;

    public sealed class Holder : Component
    {
        public TextAsset? Text { get; set; }
        public Node? Other { get; set; }
    }

    public sealed class Table
    {
        public string[]? Rows { get; set; }
    }

    [Fact]
    public void FindsAssetsInAnyLetterCaseAndReturnsTheSameObjectTwice()
    {
        var bundle = World.Bundles.Open(Pack("a.1", ("assets/Data/Rows.asset", StoredObjects.Write(new Table { Rows = ["x"] })),
            ("assets/readme.txt", "\uFEFFhello"u8.ToArray())))!;

        var table = (Table)bundle.Load("Assets/data/rows.ASSET")!;
        Assert.Equal("x", table.Rows![0]);
        Assert.Same(table, bundle.Load("assets/data/rows.asset"));
        Assert.Equal(("readme", "hello"), bundle.Load("assets/readme.txt") is TextAsset text ? (text.Name, text.Text) : default);
    }

    [Fact]
    public void CompletesRequestsLaterOnTheMainThread()
    {
        int thread = Environment.CurrentManagedThreadId;
        var answers = new List<object?>();
        var opening = World.Bundles.OpenAsync(Pack("a.1", ("a.txt", "a"u8.ToArray()), ("broken.asset", "ORRN\u0001\u00FF"u8.ToArray())));
        var missing = World.Bundles.OpenAsync(Path.Combine(_folder, "missing"));
        missing.Then(answers.Add);
        Assert.False(opening.IsDone || missing.IsDone);
        StepUntilLoaded();
        Assert.Equal([null], answers);
        ExpectFaults("can't open bundle");

        foreach (string path in new[] { "a.txt", "b.txt", "broken.asset" })
            opening.Result!.LoadAsync(path)
                .Then(answer => answers.Add(Environment.CurrentManagedThreadId == thread ? answer : "wrong thread"));
        Assert.Single(answers);
        StepUntilLoaded();
        Assert.Equal((4, "a"), (answers.Count, answers.OfType<TextAsset>().Single().Name));
        Faulted.Sort();
        ExpectFaults("b.txt from bundle:a.1, there is no such entry", "\"broken.asset\" can't be read: it ends too early");
    }

    [Fact]
    public void FindsTheReferencesOfTemplatesInOtherBundles()
    {
        var hand = new ComponentDraft(typeof(Holder)) { ["Text"] = new AssetPath("note.txt"), ["Other"] = new AssetPath("sword.prefab") };
        var bundle = World.Bundles.Open(
            Pack("a.1", (AssetNames.ToBundlePath("body.prefab"), StoredTemplate.Write(new("body") { Components = { hand } }))))!;
        World.Bundles.Open(Pack("b.1", (AssetNames.ToBundlePath("Note.txt"), "n"u8.ToArray()),
            (AssetNames.ToBundlePath("sword.prefab"), StoredTemplate.Write(new("x")))));

        var request = bundle.LoadAsync(AssetNames.ToBundlePath("body.prefab"));
        StepUntilLoaded();

        var holder = ((Node)request.Result!).GetComponent<Holder>()!;
        Assert.Equal(("n", "sword"), (holder.Text!.Text, holder.Other!.Name));
    }

    [Fact]
    public void StoresMeshesAndMaterials()
    {
        var mesh = new Mesh
        {
            Positions = [new(1, 2, 3)],
            BoneWeights = [new(1, 0, 0, 7, 0.5f, 0, 0, 0.5f)],
            SubMeshes = [[0, 0, 0], [], [0]],
            Bounds = new(new(1), new(2))
        };
        var material = new StoredMaterial { Shader = "Vururodidi/Diffuse", Values = { ["_Color"] = new(1, 0, 0, 1) }, Queue = 7 };
        var bundle = World.Bundles.Open(Pack("a.1", ("a.mesh", StoredObjects.Write(mesh)), ("b.mat", StoredObjects.Write(material))))!;

        var loaded = (Mesh)bundle.Load("a.mesh")!;
        Assert.Equal(("a", mesh.Positions[0], mesh.BoneWeights[0], 3, mesh.Bounds),
            (loaded.Name, loaded.Positions[0], loaded.BoneWeights![0], loaded.SubMeshCount, loaded.Bounds));
        var made = (Material)bundle.Load("b.mat")!;
        Assert.Equal(("Vururodidi/Diffuse", new Color(1, 0, 0), 7), (made.Shader.Name, made.Color, made.Queue));
    }

    [Fact]
    public void ReportsCircularReferences()
    {
        var self = new ComponentDraft(typeof(Holder)) { ["Other"] = new AssetPath("a.prefab") };
        var bundle = World.Bundles.Open(
            Pack("a.1", (AssetNames.ToBundlePath("a.prefab"), StoredTemplate.Write(new("a") { Components = { self } }))))!;
        Assert.Null(((Node)bundle.Load(AssetNames.ToBundlePath("a.prefab"))!).GetComponent<Holder>()!.Other);
        ExpectFaults("points back at itself");
    }

    [Fact]
    public void ReportsDamagedBundles()
    {
        byte[] intact = File.ReadAllBytes(Pack("a.1", ("a.txt", new byte[5000])));
        for (int position = 0; position < intact.Length; position += 3)
        {
            byte[] damaged = (byte[])intact.Clone();
            damaged[position] ^= 0xFF;
            string file = Path.Combine(_folder, $"damaged.{position}");
            File.WriteAllBytes(file, damaged);
            if (World.Bundles.Open(file) is { } bundle)
            {
                bundle.Load("a.txt");
                bundle.Unload();
            }
        }

        Assert.All(Faulted, fault => Assert.StartsWith("can", fault, StringComparison.OrdinalIgnoreCase));
        Assert.NotEmpty(Faulted);
        Faulted.Clear();
    }

    private string Pack(string name, params (string Path, byte[] Bytes)[] entries)
    {
        string file = Path.Combine(_folder, name);
        using var archive = ZipFile.Open(file, ZipArchiveMode.Create, Encoding.UTF8);
        foreach (var (path, bytes) in entries)
        {
            using var entry = archive.CreateEntry(path).Open();
            entry.Write(bytes);
        }

        return file;
    }

    private void StepUntilLoaded()
    {
        while (World.Bundles.IsLoading)
        {
            World.Step(0.02);
            Thread.Sleep(1);
        }
    }
}
