namespace Orrin.Client.Ui;

/// <summary>Lists of any length: only the rows in view have cells. A call for a list that isn't there does nothing.</summary>
public static class LoopScrollManager
{
    /// <summary>Shows the data of an index in a cell.</summary>
    /// <param name="bRefresh">The cell shows that index already, and its data may have changed.</param>
    public delegate void LoopScrollCallBack(Node item, int index, bool bRefresh);

    /// <summary>Takes a cell that has left the view out of the list, back to where it came from.</summary>
    public delegate void DespawnCallBack(Node item, int index);

    /// <summary>Gives a node for one more cell.</summary>
    public delegate Node? SpawnCallBack();

    /// <summary>Hears towards which end a list is dragged beyond its rows.</summary>
    public delegate void MoveDirCallback(DragDirection dir);

    /// <summary>Shows rows out of a pool. The action fills a row with the data of an index.</summary>
    /// <param name="poolKey">A pool that <see cref="UIManager.CreateUIPrefabPool{T}(string, Node?, Action?)"/> has made.</param>
    public static void Start<TRow>(RecyclingList? component, int totalCount, string poolKey, Action<TRow, int> fill)
        where TRow : SubPanelLogic =>
        Start(
            component,
            totalCount,
            (item, index, _) => fill(item.GetComponent<TRow>()!, index),
            (item, _) => UIManager.RecycleCommonUI<TRow>(poolKey, item),
            () => UIManager.LoadCommonUIs<TRow>(poolKey).OrNull()?.Node);

    /// <summary>The same, but whoever looks at the list already stays where he is, until it is cleared.</summary>
    public static void Show<TRow>(RecyclingList component, int totalCount, string poolKey, Action<TRow, int> fill)
        where TRow : SubPanelLogic
    {
        if (component.Cells.Count == 0)
        {
            Start(component, totalCount, poolKey, fill);
            return;
        }
        component.Fill = (item, index, _) => fill(item.GetComponent<TRow>()!, index);
        component.Renew(totalCount);
    }

    /// <summary>Shows so many rows, from the first on.</summary>
    public static void Start(
        RecyclingList? component,
        int totalCount,
        LoopScrollCallBack? callBack,
        DespawnCallBack? despawnCall,
        SpawnCallBack? spawnCall,
        MoveDirCallback? moveCall = null)
    {
        if (component == null)
            return;
        component.Clear();
        component.Count = totalCount;
        component.Fill = callBack == null ? null : callBack.Invoke;
        component.Despawn = despawnCall == null ? null : despawnCall.Invoke;
        component.Spawn = spawnCall == null ? null : () => spawnCall()!;
        component.Overdragged = moveCall == null ? null : moveCall.Invoke;
        component.Node.GetComponent<GridSizeFitter>()?.StartFit();
        component.Enabled = true;
    }

    /// <summary>Takes all cells back.</summary>
    public static void Clear(RecyclingList? component)
    {
        if (component != null)
            component.Clear();
    }

    /// <summary>Has the cells in view filled anew.</summary>
    public static void RefreshData(RecyclingList? component)
    {
        if (component != null)
            component.RefreshCells();
    }
}
