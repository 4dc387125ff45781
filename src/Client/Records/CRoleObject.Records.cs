using Orrin.Client.Records;
using Orrin.Framework.Events;
using Orrin.Framework.Objects;

namespace Orrin.Client.Role;

// The player's record tables, and the objects that mirror them.
public partial class CRoleObject
{
    private readonly Dictionary<string, LiveList<IRecordListener>> _dictTableListeners = [];

    private readonly List<IRecordView> _views = [];

    /// <summary>The mirrors of the role's tables, in the order in which they were added.</summary>
    public IReadOnlyList<IRecordView> RecordViews => _views;

    /// <summary>Lets an object mirror its table until the role leaves.</summary>
    internal void AddView(IRecordView view)
    {
        _views.Add(view);
        RegistTableListener(view.TableName, view);
    }

    /// <summary>Notifies a listener of changes of a table. A listener that is registered twice is notified twice.</summary>
    public void RegistTableListener(string strTableName, IRecordListener listener)
    {
        if (!_dictTableListeners.TryGetValue(strTableName, out LiveList<IRecordListener>? listeners))
            _dictTableListeners.Add(strTableName, listeners = new LiveList<IRecordListener>());
        listeners.Add(listener);
        if (mDataObject?.GetTable(strTableName)?.GetRowCount() > 0)
            LogSystem.LogWarning($"Rows of {strTableName} arrived before their listener, which misses them");
    }

    /// <summary>
    /// As <see cref="RegistTableListener"/>, for a table that may already have rows. The listener is notified of these as well.
    /// </summary>
    public void ObserveTable(string table, IRecordListener listener)
    {
        if (!_dictTableListeners.TryGetValue(table, out LiveList<IRecordListener>? listeners))
            _dictTableListeners.Add(table, listeners = new LiveList<IRecordListener>());
        listeners.Add(listener);
        if (mDataObject?.GetTable(table) is { } existingTable)
            for (int row = 0; row < existingTable.GetRowCount(); row++)
                listener.OnRecordNewRow(existingTable, row);
    }

    public void UnRegistTableListener(string strTableName, IRecordListener listener)
    {
        if (!_dictTableListeners.TryGetValue(strTableName, out LiveList<IRecordListener>? listeners))
            return;
        listener.OnUnRegist();
        listeners.Remove(listener);
    }

    private void ForgetTables()
    {
        foreach (IRecordView view in _views)
            view.OnUnRegist();
        _dictTableListeners.Clear();
    }

    public override void OnTableNewRow(IGameObject obj, GameTable table, int nRow)
        => Notify(table, (table, nRow), static (listener, change) => listener.OnRecordNewRow(change.table, change.nRow));

    public override void OnTableRemovRow(IGameObject obj, GameTable table, int nRow)
        => Notify(table, (table, nRow), static (listener, change) => listener.OnRecordRemovRow(change.table, change.nRow));

    public override void OnTableValueChanged(IGameObject obj, GameTable table, int nRow, int nCol)
        => Notify(table, (table, nRow, nCol), static (listener, change) =>
            listener.OnRecordValueChanged(change.table, change.nRow, change.nCol));

    public override void OnTableClear(IGameObject obj, GameTable table)
        => Notify(table, table, static (listener, cleared) => listener.OnRecordClear(cleared));

    private void Notify<TChange>(GameTable table, TChange change, Action<IRecordListener, TChange> notify)
        => _dictTableListeners.GetValueOrDefault(table.GetName())?.ForEach(change, notify);
}
