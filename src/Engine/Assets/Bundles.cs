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
/// The opened bundles of a world. Files are read and decoded by workers; requests end in the frame's answer stage, within a budget.
/// </summary>
public sealed class Bundles
{
    private static readonly TimeSpan s_budget = TimeSpan.FromMilliseconds(4);

    /// <summary>Looked for at the first need. Tests and tools run without it.</summary>
    private readonly Lazy<Bundle?> _builtIn;
    private readonly BlockingCollection<Action> _answers = [];
    private Bundle[] _opened = [];
    private int _pending;

    internal Bundles(World world)
    {
        References = new(this);
        _builtIn = new(() => File.Exists(BuiltInFile) ? new Bundle(this, BuiltInFile) : null);
        world.At(FrameStage.Answers, Answer);
    }

    /// <summary>Whether a request is still without its answer.</summary>
    public bool IsLoading => _pending > 0;

    /// <summary>
    /// Ends every load in the frame that asked or the next, however long that takes: for pictures and tests, which
    /// must not depend on speed.
    /// </summary>
    public bool WaitsForWorkers { get; set; }

    /// <summary>A list of its own after each change, so that workers may walk through it.</summary>
    public IReadOnlyList<Bundle> Opened => _opened;

    /// <summary>Holds what is needed before any other bundle can be opened; null when it hasn't been packed.</summary>
    internal Bundle? BuiltIn => _builtIn.Value;

    internal BundleReferences References { get; }

    private static string Packed => Path.Combine(Folders.Packaged, "ABVersions");

    private static string BuiltInFile => Path.Combine(Packed, "builtin");

    /// <summary>For programs that can't even show a message without the built-in assets.</summary>
    /// <exception cref="IOException">They are missing or damaged; the message is for the player.</exception>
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
    public object? TakeBuiltIn(string name) => FindBuiltIn(name) is { } path ? BuiltIn!.Take(path) : null;

    /// <summary>Has workers read built-in assets that will be taken soon. Whoever takes one waits for its worker.</summary>
    public void PrepareBuiltIn(params ReadOnlySpan<string> names)
    {
        foreach (string name in names)
            Task.Run(() =>
            {
                if (FindBuiltIn(name) is { } path)
                    BuiltIn!.Find(path)?.Prepare([]);
            });
    }

    /// <summary>Opens a bundle file at once; null and a logged fault when it is missing or damaged.</summary>
    public Bundle? Open(string file)
    {
        try
        {
            return Join(new Bundle(this, file));
        }
        catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Faults.Report($"can't open bundle \"{file}\": {error.Message}");
            return null;
        }
    }

    /// <summary>
    /// Opens a packed bundle by its name, for stages that show something without a running game; null where there is none.
    /// </summary>
    public Bundle? OpenPacked(string name)
    {
        // The one before may still be there, for a game that was running while it was packed anew.
        string? newest = Directory.Exists(Packed)
            ? Directory.GetFiles(Packed, name + ".*").MaxBy(static file => int.Parse(Path.GetExtension(file)[1..]))
            : null;
        return newest == null ? null : Open(newest);
    }

    public LoadRequest<Bundle> OpenAsync(string file)
    {
        Bundle? bundle = null;
        return Run(() => bundle = new Bundle(this, file), () => bundle == null ? Open(file) : Join(bundle));
    }

    /// <summary>
    /// Memory is given back when the runtime finds it time, and not at each change of scene: for tests, which change so often that it
    /// takes a third of their time.
    /// </summary>
    public static bool KeepsMemory { get; set; }

    /// <summary>Asks for the memory of everything that nobody holds any more, without stopping the game for it.</summary>
    public static void Sweep()
    {
        if (!KeepsMemory)
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>
    /// Gives back what loading took for a while. It stops the game for a moment, so that its place is before the end of a loading window.
    /// </summary>
    public static void Compact()
    {
        if (KeepsMemory)
            return;
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        SystemMemory.Trim();
    }

    /// <summary>Lets a worker do the first part and the main thread the second, which gives the result.</summary>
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
                // The main thread meets the same error and reports it.
            }

            _answers.Add(() => request.Finish(Guarded(finish)));
        });
        return request;
    }

    private string? FindBuiltIn(string name)
    {
        string start = AssetNames.ToBundlePath(name) + ".";
        return BuiltIn.OrNull()?.Paths.FirstOrDefault(path => path.StartsWith(start, StringComparison.Ordinal));
    }

    internal void Forget(Bundle bundle) => _opened = Array.FindAll(_opened, opened => !ReferenceEquals(opened, bundle));

    private static T? Guarded<T>(Func<T?> finish) where T : class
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

    private void Answer()
    {
        long start = Stopwatch.GetTimestamp();
        while (_pending > 0 && (WaitsForWorkers || Stopwatch.GetElapsedTime(start) < s_budget))
        {
            if (!_answers.TryTake(out var answer, WaitsForWorkers ? Timeout.Infinite : 0))
                return;
            _pending--;
            answer();
        }
    }

    private Bundle Join(Bundle bundle)
    {
        _opened = [.. _opened, bundle];
        return bundle;
    }
}
