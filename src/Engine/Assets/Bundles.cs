using System.Collections.Concurrent;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Runtime;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Assets;

/// <summary>
/// The bundles of a world, and worker threads for slow work, whose results arrive in the frame's stage <see cref="FrameStage.Answers"/>.
/// </summary>
public sealed class Bundles
{
    private static readonly TimeSpan s_finishTimePerFrame = TimeSpan.FromMilliseconds(4);

    /// <summary>Tests and tools can run without it.</summary>
    private readonly Lazy<Bundle?> _builtIn;
    private readonly BlockingCollection<Action> _finishedWork = [];
    private Bundle[] _opened = [];
    private int _pending;

    internal Bundles(World world)
    {
        References = new(this);
        _builtIn = new(() => File.Exists(BuiltInFile) ? new Bundle(this, BuiltInFile) : null);
        world.At(FrameStage.Answers, FinishRequests);
    }

    public bool IsLoading => _pending > 0;

    /// <summary>
    /// Whether every load finishes in the same frame or the next one, however long that takes. Used for screenshots and tests, which must
    /// not depend on the machine's speed.
    /// </summary>
    public bool WaitsForWorkers { get; set; }

    /// <summary>Each change creates a new list, so that worker threads can enumerate it.</summary>
    public IReadOnlyList<Bundle> Opened => _opened;

    /// <summary>Can be opened without a version list, so the launch can use it; null if it hasn't been packed.</summary>
    internal Bundle? BuiltIn => _builtIn.Value;

    internal BundleReferences References { get; }

    private static string Packed => Path.Combine(Folders.Packaged, "ABVersions");

    private static string BuiltInFile => Path.Combine(Packed, "builtin");

    /// <exception cref="IOException">The built-in assets are missing or damaged; the message is for the player.</exception>
    public void RequireBuiltIn()
    {
        try
        {
            if (BuiltIn == null)
                throw new FileNotFoundException($"\"{BuiltInFile}\" is missing; please install the game again");
        }
        catch (InvalidDataException)
        {
            throw new IOException($"\"{BuiltInFile}\" is damaged; please install the game again");
        }
    }

    /// <summary>A built-in asset by its name without a suffix, such as "Local/Config/InitString"; null when there is none.</summary>
    public object? LoadBuiltIn(string name) => FindBuiltIn(name) is { } path ? BuiltIn!.Load(path) : null;

    /// <summary>Reads built-in assets in advance, on worker threads. Loading one of them waits until it has been read.</summary>
    public void PrepareBuiltIn(params ReadOnlySpan<string> names)
    {
        foreach (string name in names)
            Task.Run(() =>
            {
                if (FindBuiltIn(name) is { } path)
                    BuiltIn!.Find(path)?.Prepare([]);
            });
    }

    /// <summary>Opens a bundle file. If it is missing or damaged, an error is logged and the result is null.</summary>
    public Bundle? Open(string file)
    {
        try
        {
            return Add(new Bundle(this, file));
        }
        catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Faults.Report($"can't open bundle \"{file}\": {error.Message}");
            return null;
        }
    }

    /// <summary>
    /// Opens the newest version of a packed bundle by its name, for stages that run without the game; null if there is none.
    /// </summary>
    public Bundle? OpenPacked(string name)
    {
        // The previous version may still exist, for a game that was running when the bundle was packed.
        string? newest = Directory.Exists(Packed)
            ? Directory.GetFiles(Packed, name + ".*").MaxBy(static file => int.Parse(Path.GetExtension(file)[1..]))
            : null;
        return newest == null ? null : Open(newest);
    }

    public LoadRequest<Bundle> OpenAsync(string file)
    {
        Bundle? bundle = null;
        return Run(() => bundle = new Bundle(this, file), () => bundle == null ? Open(file) : Add(bundle));
    }

    /// <summary>
    /// Whether <see cref="CollectGarbage"/> and <see cref="Compact"/> do nothing. Tests change scenes so often that these would take a
    /// third of their time.
    /// </summary>
    public static bool SkipsGarbageCollection { get; set; }

    /// <summary>Starts to free unused memory in the background.</summary>
    public static void CollectGarbage()
    {
        if (!SkipsGarbageCollection)
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>
    /// Frees unused memory and returns it to the system. This stops the game for a moment, so it should be called before a loading window
    /// closes.
    /// </summary>
    public static void Compact()
    {
        if (SkipsGarbageCollection)
            return;
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        SystemMemory.Trim();
    }

    /// <summary>
    /// Runs <paramref name="work"/> on a worker thread. Then <paramref name="finish"/> returns the result on the main thread.
    /// </summary>
    public LoadRequest<T> Run<T>(Action work, Func<T?> finish) where T : class
    {
        var request = new LoadRequest<T>();
        _pending++;
        Task.Run(() =>
        {
            try
            {
                work();
            }
            catch (Exception)
            {
                // The error in a bundle or an asset comes up again on the main thread, and is reported there.
            }

            _finishedWork.Add(() => request.Finish(RunFinish(finish)));
        });
        return request;
    }

    private string? FindBuiltIn(string name)
    {
        string start = AssetNames.ToBundlePath(name) + ".";
        return BuiltIn.OrNull()?.Paths.FirstOrDefault(path => path.StartsWith(start, StringComparison.Ordinal));
    }

    internal void Remove(Bundle bundle) => _opened = Array.FindAll(_opened, opened => !ReferenceEquals(opened, bundle));

    private static T? RunFinish<T>(Func<T?> finish) where T : class
    {
        try
        {
            return finish();
        }
        catch (Exception error)
        {
            Faults.Report($"a load failed: {error.Message}");
            return null;
        }
    }

    private void FinishRequests()
    {
        long start = Stopwatch.GetTimestamp();
        while (_pending > 0 && (WaitsForWorkers || Stopwatch.GetElapsedTime(start) < s_finishTimePerFrame))
        {
            if (!_finishedWork.TryTake(out var finishRequest, WaitsForWorkers ? Timeout.Infinite : 0))
                return;
            _pending--;
            finishRequest();
        }
    }

    private Bundle Add(Bundle bundle)
    {
        _opened = [.. _opened, bundle];
        return bundle;
    }
}
