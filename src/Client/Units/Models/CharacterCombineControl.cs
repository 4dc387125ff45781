namespace Orrin.Client.Units;

/// <summary>Merges the parts of one body a frame, so that a crowd that arrives at once doesn't hold up the game.</summary>
public sealed class CharacterCombineControl : Component
{
    private const int MostRecent = 21;

    private readonly List<CharacterCombineCustom> _tasks = [];
    private readonly Queue<SkinMeshInfoSet> _recent = new();

    public static Action<EngineObject?>? DestroyCache { get; set; }

    public void AddTask(CharacterCombineCustom machine)
    {
        if (!_tasks.Contains(machine))
            _tasks.Add(machine);
    }

    public void DeleteTask(CharacterCombineCustom machine) => _tasks.Remove(machine);

    /// <summary>Keeps a set at hand, since others often wear the same, until enough newer ones have come.</summary>
    public void UpdateCacheQue(SkinMeshInfoSet? set)
    {
        if (set == null)
            return;
        if (_recent.Count >= MostRecent && _recent.TryDequeue(out var oldest))
            DestroyCache?.Invoke(oldest);
        _recent.Enqueue(set);
    }

    /// <summary>
    /// Gives back the sets that were kept at hand. Bodies that outlive the scene, such as those in windows, keep their turn.
    /// </summary>
    public void Clear()
    {
        while (_recent.TryDequeue(out var set))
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
