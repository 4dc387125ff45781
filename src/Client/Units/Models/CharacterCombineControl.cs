namespace Orrin.Client.Units;

/// <summary>Merges the parts of one character per frame, so that a crowd that arrives at once doesn't cause a stutter.</summary>
public sealed class CharacterCombineControl : Component
{
    private const int MaxCached = 21;

    private readonly List<CharacterCombineCustom> _tasks = [];
    private readonly Queue<SkinMeshInfoSet> _cache = new();

    public static Action<EngineObject?>? DestroyCache { get; set; }

    public void AddTask(CharacterCombineCustom machine)
    {
        if (!_tasks.Contains(machine))
            _tasks.Add(machine);
    }

    public void DeleteTask(CharacterCombineCustom machine) => _tasks.Remove(machine);

    /// <summary>Caches a set, since others often wear the same. The oldest one is released when the cache is full.</summary>
    public void UpdateCacheQue(SkinMeshInfoSet? set)
    {
        if (set == null)
            return;
        if (_cache.Count >= MaxCached && _cache.TryDequeue(out var oldest))
            DestroyCache?.Invoke(oldest);
        _cache.Enqueue(set);
    }

    /// <summary>Releases the cached sets. Pending merges continue, since some models outlive the scene, such as those in windows.</summary>
    public void Clear()
    {
        while (_cache.TryDequeue(out var set))
            DestroyCache?.Invoke(set);
    }

    protected override void OnCreated() => Instance.Set(this);

    protected override void OnFrame()
    {
        _tasks.RemoveAll(static machine => machine == null || machine.Node.IsDestroyed);
        if (_tasks.Count == 0)
            return;
        var next = _tasks[0];
        _tasks.RemoveAt(0);
        next.CombineSkinMesh();
    }
}
