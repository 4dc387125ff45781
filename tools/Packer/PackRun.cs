/*
 * Brings the store up to date by running the import jobs whose inputs have changed. Run asks the
 * importers for their jobs, wraps each job in a Plan, and lets the plans run in parallel against
 * the records of the old manifest. The resulting records, old or new, are checked against each
 * other, then go to StoreWriter and into the next manifest. The manifest lies beside the store and
 * vouches for it: without a readable one, everything is packed anew. Run holds a lock file
 * throughout, as it reads the manifest at its start and replaces it at its end.
 */
using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Client.Resources;
using Orrin.Data.Tables;
using Orrin.Engine.Storage;

namespace Orrin.Packer;

/// <param name="Faults">The errors of this run. A job that fails leaves its assets in the store as they were before.</param>
/// <param name="Warnings">Faults that don't keep files from being packed.</param>
/// <param name="Ran">How many jobs have run.</param>
public sealed record PackResult(IReadOnlyList<string> Faults, IReadOnlyList<string> Warnings, int Ran, int Jobs, int WrittenBundles);

/// <summary>Updates the store of packaged files from a project's source files.</summary>
public sealed class PackRun(string root, string store, IReadOnlyList<Importer>? importers = null)
{
    private readonly IReadOnlyList<Importer> _importers = importers ?? FindImporters();
    private readonly string _manifestFile = ManifestOf(store);

    public PackResult Run()
    {
        // Classes are found by name only in assemblies that are loaded.
        foreach (var part in (Type[])[typeof(ResourceVersionListInfo), typeof(TableSource)])
            RuntimeHelpers.RunModuleConstructor(part.Module.ModuleHandle);
        Directory.CreateDirectory(store);
        using var storeLock = LockStore();
        var sources = new SourceTree(root);
        var code = new ImporterCode(sources);
        var old = ReadManifest(store);
        var known = old.Jobs.ToDictionary(job => job.Name);

        var plans = (from importer in _importers from name in importer.FindJobs(sources) select new Plan(importer, name)).ToArray();
        // Each plan sets only its own properties, so the results need no lock, but sources and
        // code are shared by all threads.
        Parallel.ForEach(plans, plan => plan.Run(sources, code, known.GetValueOrDefault(plan.FullName)));

        // Faults become text before Distinct, so that two with the same wording count once.
        string[] faults = [.. plans.SelectMany(plan => plan.Faults).Concat(FindMissing(plans)).Select(fault => $"{fault}").Distinct()];
        string[] warnings = [.. plans.SelectMany(plan => plan.Warnings).Select(warning => $"{warning}")];
        var jobs = plans.Select(plan => plan.Record).OfType<JobRecord>().ToList();
        int ran = plans.Count(plan => plan.HasRun);
        // If nothing ran, each record is an old one, and equal counts mean that none has gone. If
        // 10 jobs were known and one source was deleted, 9 records remain, and the store is
        // written although no job ran.
        if (ran == 0 && jobs.Count == old.Jobs.Count)
            return new(faults, warnings, 0, plans.Length, 0);

        // The manifest goes before the first bundle is touched. If writing breaks off, the next
        // run finds no manifest and packs everything, instead of relying on a half-written store.
        File.Delete(_manifestFile);
        var writer = new StoreWriter(store, old);
        var bundles = writer.Write([.. jobs.SelectMany(job => job.Outputs)]);
        File.WriteAllBytes(_manifestFile, StoredObjects.Write(new Manifest { Jobs = jobs, Bundles = bundles }));
        return new(faults, warnings, ran, plans.Length, writer.Written);
    }

    /// <summary>The content of the store. Empty if the manifest can't be read, or if files are missing.</summary>
    internal static Manifest ReadManifest(string store)
    {
        string file = ManifestOf(store);
        try
        {
            var manifest = StoredObjects.Read<Manifest>(File.ReadAllBytes(file), file);
            return StoreWriter.FilesOf(store, manifest).All(File.Exists) ? manifest : new();
        }
        catch (Exception error) when (error is IOException or InvalidDataException)
        {
            return new();
        }
    }

    /// <summary>
    /// Both "out/store" and "out/store/" give "out/store.manifest". Without the trim, the second
    /// would put the file inside the store.
    /// </summary>
    private static string ManifestOf(string store) => store.TrimEnd('/', '\\') + ".manifest";

    /// <summary>
    /// Each importer needs a public constructor without parameters. Sorting by name keeps the order
    /// of jobs steady, and with it which of two jobs FindMissing takes for the first maker.
    /// </summary>
    private static Importer[] FindImporters() =>
        [.. typeof(Importer).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Importer)) && !type.IsAbstract)
            .OrderBy(type => type.Name).Select(type => (Importer)Activator.CreateInstance(type)!)];

    private static IEnumerable<PackException> FindMissing(Plan[] plans)
    {
        var outputs = plans
            .Where(plan => plan.Record != null)
            .SelectMany(plan => plan.Record!.Outputs, (plan, output) => (plan.Name, Output: output)).ToArray();
        var makers = new Dictionary<(string, string), string>();
        foreach (var (name, output) in outputs)
            if (!makers.TryAdd((output.Bundle, output.Path), name))
                yield return new(name, $"creates \"{output.Path}\", and so does {makers[(output.Bundle, output.Path)]}");

        // Old records count here too, so a reference is also reported when the job that made its
        // target has gone, even if the job that refers to it didn't run.
        var assets = outputs.Select(made => made.Output.Asset).ToHashSet();
        foreach (var (name, output) in outputs)
            foreach (string missing in output.Needs.Where(need => !assets.Contains(need)))
                yield return new(name, $"refers to \"{missing}\", which no source file creates");
    }

    /// <summary>Two builds at once must not write into one store.</summary>
    private FileStream LockStore()
    {
        // Waits without limit. A missing folder is an IOException as well and would be waited for
        // in the same way, so the store's parent folder must exist; Run creates the store before
        // it comes here.
        while (true)
        {
            try
            {
                return new FileStream(store.TrimEnd('/', '\\') + ".lock", FileMode.Create, FileAccess.Write,
                    FileShare.None, 1, FileOptions.DeleteOnClose);
            }
            catch (IOException)
            {
                Thread.Sleep(50);
            }
        }
    }

    /// <summary>A job, and whether it had to run.</summary>
    private sealed class Plan(Importer importer, string name)
    {
        public string Name => name;

        public string FullName => $"{importer.GetType().Name} {name}";

        public JobRecord? Record { get; private set; }

        public IReadOnlyList<PackException> Faults { get; private set; } = [];

        public IReadOnlyList<PackException> Warnings { get; private set; } = [];

        public bool HasRun { get; private set; }

        public void Run(SourceTree sources, ImporterCode code, JobRecord? old)
        {
            // A job that is skipped or fails keeps its old record. That record still holds the old
            // stamps, so a failed job runs again until it succeeds or its inputs are back as they
            // were.
            Record = old;
            if (old != null && old.Inputs.All(input => sources.StampOf(input.Key) == input.Value)
                && old.Outputs.All(output => output.Classes.All(StoredObjects.HasClass)))
                return;

            var job = new PackJob(sources, name);
            try
            {
                importer.Import(job);
            }
            catch (PackException fault)
            {
                job.Fail(fault);
            }
            catch (Exception error)
            {
                // Other errors of an importer become a fault of this one job, so they don't end
                // the parallel loop for the rest.
                job.Fail(name, $"{importer.GetType().Name} can't pack this: {error}");
            }

            HasRun = true;
            Faults = job.Faults;
            Warnings = job.Warnings;
            if (Faults.Count > 0)
                return;
            // The importer's code counts as input, so changing it runs the job again. Distinct is
            // needed because ToDictionary throws on a repeated key.
            var inputs = job.Inputs.Concat(importer.Code.Select(folder => folder.TrimEnd('/') + "/")).Concat(code.Of(importer.GetType()));
            Record = new()
            {
                Name = FullName,
                Inputs = inputs.Distinct().ToDictionary(input => input, sources.StampOf),
                Outputs = [.. job.Outputs]
            };
        }
    }
}
