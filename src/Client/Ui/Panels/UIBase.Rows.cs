namespace Orrin.Client.Ui;

/// <summary>
/// Long lists. Call <see cref="CreateRowPool{TRow}"/> once, which takes a hidden row out of the layout, and then
/// <see cref="ShowRowsFromStart{TRow}"/> to show the items. Pools and rows are released when the window closes, unless it is kept hidden.
/// </summary>
public abstract partial class UIBase
{
    private List<string>? _pools;

    /// <summary>Makes a pool of copies of a row, for the lists of this window.</summary>
    protected void CreateRowPool<TRow>(Node row) where TRow : SubPanelLogic, new()
    {
        UIManager.CreateUIPrefabPool<TRow>(PoolKeyOf<TRow>(), row);
        (_pools ??= []).Add(PoolKeyOf<TRow>());
    }

    /// <summary>Shows this many rows and scrolls to the first. The action fills a row with the data of an index.</summary>
    protected void ShowRowsFromStart<TRow>(RecyclingList list, int count, Action<TRow, int> fill) where TRow : SubPanelLogic =>
        LoopScrollManager.Start(list, count, PoolKeyOf<TRow>(), fill);

    /// <summary>
    /// As <see cref="ShowRowsFromStart{TRow}"/>, but keeps the position to which the player has scrolled, until the list is cleared.
    /// </summary>
    protected void ShowRows<TRow>(RecyclingList list, int count, Action<TRow, int> fill) where TRow : SubPanelLogic =>
        LoopScrollManager.Show(list, count, PoolKeyOf<TRow>(), fill);

    /// <summary>The rows are given back first, because they may contain cells from other pools.</summary>
    private protected void ReleaseRows()
    {
        if (_pools is null)
            return;
        var lists = new List<RecyclingList>();
        Node.GetComponentsBelow(lists, includeInactive: true);
        lists.ForEach(static list => list.Clear());
        _pools.ForEach(UIManager.DestroyPrefabPool);
        _pools = null;
    }

    private string PoolKeyOf<TRow>() => $"{GetType().Name}.{typeof(TRow).Name}";
}
