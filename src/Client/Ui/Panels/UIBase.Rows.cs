namespace Orrin.Client.Ui;

/// <summary>
/// Long lists: <see cref="PoolRows{TRow}"/> takes a hidden row out of the layout, once, and <see cref="StartRows{TRow}"/> shows it for each
/// thing. Both end with the window.
/// </summary>
public abstract partial class UIBase
{
    private List<string>? _pools;

    /// <summary>Keeps copies of a row for the lists of this window.</summary>
    protected void PoolRows<TRow>(Node row) where TRow : SubPanelLogic, new()
    {
        UIManager.CreateUIPrefabPool<TRow>(PoolOf<TRow>(), row);
        (_pools ??= []).Add(PoolOf<TRow>());
    }

    /// <summary>Shows so many rows, from the first on. The action fills a row with the data of an index.</summary>
    protected void StartRows<TRow>(RecyclingList list, int count, Action<TRow, int> fill) where TRow : SubPanelLogic =>
        LoopScrollManager.Start(list, count, PoolOf<TRow>(), fill);

    /// <summary>The same, but whoever looks at the list already stays where he is, until it is cleared.</summary>
    protected void ShowRows<TRow>(RecyclingList list, int count, Action<TRow, int> fill) where TRow : SubPanelLogic =>
        LoopScrollManager.Show(list, count, PoolOf<TRow>(), fill);

    /// <summary>The rows go back first: they may hold cells out of other pools.</summary>
    private protected void DropRows()
    {
        if (_pools is null)
            return;
        var lists = new List<RecyclingList>();
        Node.GetComponentsBelow(lists, includeInactive: true);
        lists.ForEach(static list => list.Clear());
        _pools.ForEach(UIManager.DestroyPrefabPool);
        _pools = null;
    }

    private string PoolOf<TRow>() => $"{GetType().Name}.{typeof(TRow).Name}";
}
