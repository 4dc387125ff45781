namespace Orrin.Client.Ui;

/// <summary>Lists of any length, in which only rows in or near the view have cells.</summary>
public static class LoopScrollManager
{
    /// <summary>Fills a cell with the data of an index.</summary>
    /// <param name="bRefresh">The cell shows this index already, but the data may have changed.</param>
    public delegate void LoopScrollCallBack(Node item, int index, bool bRefresh);

    /// <summary>Gives back a cell that the list no longer needs.</summary>
    public delegate void DespawnCallBack(Node item, int index);

    /// <summary>Provides a node for another cell.</summary>
    public delegate Node? SpawnCallBack();

    /// <summary>Called at each step of a drag in an elastic list, with the way in which it goes beyond an end, or None.</summary>
    public delegate void MoveDirCallback(DragDirection dir);

    /// <summary>Shows a list whose rows come from a pool. The action fills a row with the data of an index.</summary>
    /// <param name="poolKey">A pool made by <see cref="UIManager.CreateUIPrefabPool{T}(string, Node?, Action?)"/>.</param>
    public static void Start<TRow>(RecyclingList? component, int totalCount, string poolKey, Action<TRow, int> fill)
        where TRow : SubPanelLogic =>
        Start(
            component,
            totalCount,
            (item, index, _) => fill(item.GetComponent<TRow>()!, index),
            (item, _) => UIManager.RecycleCommonUI<TRow>(poolKey, item),
            () => UIManager.LoadCommonUIs<TRow>(poolKey).OrNull()?.Node);

    /// <summary>As Start, but keeps the position to which the player has scrolled, until the list is cleared.</summary>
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

    /// <summary>Shows a list of this length from its start.</summary>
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

    public static void Clear(RecyclingList? component)
    {
        if (component != null)
            component.Clear();
    }

    public static void RefreshData(RecyclingList? component)
    {
        if (component != null)
            component.RefreshCells();
    }
}
