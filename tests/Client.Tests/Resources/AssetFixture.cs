/*
 * Packs a few generated assets into a temporary store, points the client's static folders and
 * settings at it and starts the loader, so that derived tests load from packed bundles. The
 * folders are set before the pack run, and Dispose clears the loader before it restores them.
 * Loading only advances while the world is stepped, so the helpers run frames until answers have
 * arrived or unused bundles are closed.
 */
using System.IO;
using System.Linq;
using System.Threading;
using Orrin.Client.App;
using Orrin.Client.Resources;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Storage;
using Orrin.Packer;

namespace Orrin.Client.Tests.Resources;

/// <summary>For tests that load assets of their own, from a small store.</summary>
public abstract class AssetFixture : IDisposable
{
    private readonly string _root = Directory.CreateTempSubdirectory("store").FullName;

    /// <summary>
    /// Field initializers run before the constructor's body, so this still gets the folders that
    /// the constructor is about to replace.
    /// </summary>
    private readonly (string Streamed, string Local) _defaultFolders = (Folders.Packaged, Config.mstrLocalRootPath);

    protected AssetFixture(params SampleImporter.Sample[] samples) : this(new SampleImporter(samples))
    {
    }

    protected AssetFixture(Importer importer)
    {
        World = new World();
        Folders.Packaged = Path.Combine(_root, "store");
        Config.mstrLocalRootPath = Path.Combine(_root, "downloaded");
        Config.assetLoadFrom = AssetLoadFrom.Bundle;
        Config.mbDynamicRes = true;
        // A packing fault stops the test here, instead of showing up later as an asset that is
        // null.
        Assert.Empty(new PackRun(_root, Config.mstrStreamedRootPath, [importer]).Run().Faults);
        // File.Copy doesn't overwrite, so the importer given to the constructor must not create a
        // builtin bundle itself.
        File.Copy(Path.Combine(_defaultFolders.Streamed, Config.assetbundleDirName, "builtin"), Path.Combine(Bundles, "builtin"));
        GameLoader.Create();
    }

    protected World World { get; }

    protected string Bundles => Path.Combine(Config.mstrStreamedRootPath, Config.assetbundleDirName);

    public virtual void Dispose()
    {
        GC.SuppressFinalize(this);
        BundleManager.Init();
        ResourceManager.Clear();
        (Folders.Packaged, Config.mstrLocalRootPath) = _defaultFolders;
        Directory.Delete(_root, recursive: true);
    }

    protected object? Load(string name)
    {
        // Stays null if the load fails, because the receiver then gets null as its first argument.
        object? asset = null;
        ResourceManager.LoadAsset(name, args => asset = args[0], LoadedWeight.High);
        FinishLoading();
        return asset;
    }

    /// <summary>Runs frames until nothing is loading any more. Something that has loaded may request more in the next frame.</summary>
    protected void FinishLoading()
    {
        // Ends after three idle frames in a row. A busy frame sets the counter to -1, which the
        // loop raises to 0, so idle, busy, idle, idle, idle takes five frames. There is no time
        // limit.
        for (int idleFrames = 0; idleFrames < 3; idleFrames++)
        {
            World.Step(0.02);
            if (!World.Bundles.IsLoading)
                continue;
            idleFrames = -1;
            Thread.Sleep(1);
        }
    }

    /// <summary>Runs frames until unused bundles have been closed.</summary>
    protected void CloseUnusedBundles()
    {
        // Sixty frames of 0.02 seconds are 1.2 seconds of game time.
        for (int i = 0; i < 60; i++)
            World.Step(0.02);
    }

    /// <summary>
    /// Cuts the version off, so "shared.1" becomes "shared", and sorts the names so that tests
    /// don't depend on the order of opening.
    /// </summary>
    protected string[] OpenBundles() => [.. World.Bundles.Opened.Select(bundle => bundle.Name.Split('.')[0]).Order()];
}

public sealed class SampleImporter(SampleImporter.Sample[] samples) : Importer
{
    public sealed record Sample(string Name, string Bundle, params string[] Needs);

    /// <summary>
    /// One job is enough, and its name needn't be a file, since Import takes the samples from
    /// memory.
    /// </summary>
    public override IEnumerable<string> FindJobs(SourceTree sources) => ["notes"];

    public override void Import(PackJob job)
    {
        foreach (var sample in samples)
        {
            // Only prefabs get this component, so the Needs of other samples have no effect.
            var pointer = new ComponentDraft(typeof(Pointer)) { ["Targets"] = sample.Needs.Select(name => new AssetPath(name)).ToArray() };
            if (sample.Name.EndsWith(".prefab"))
                job.AddTemplate(sample.Name, new("note") { Components = { pointer } }, sample.Bundle);
            else
                job.Add(sample.Name, "text"u8.ToArray(), sample.Bundle);
        }
    }
}
