using Orrin.Client.Records;
using Orrin.Framework.Events;
using Orrin.Framework.Objects;

namespace Orrin.Client.Role;

// The player's record tables, and the objects that mirror them.
public partial class CRoleObject
{
    private readonly Dictionary<string, LiveList<IRecordListener>> _dictTableListeners = [];

    private readonly List<IRecordView> _views = [];

    /// <summary>The mirrors of the role's tables, in the order in which they are told about changes.</summary>
    public IReadOnlyList<IRecordView> RecordViews => _views;

    /// <summary>Lets an object mirror its table until the role leaves.</summary>
    internal void AddView(IRecordView view)
    {
        _views.Add(view);
        RegistTableListener(view.TableName, view);
    }

    /// <summary>Tells a listener about changes of a table. If it is registered twice, it is told twice.</summary>
    public void RegistTableListener(string strTableName, IRecordListener listener)
    {
        if (!_dictTableListeners.TryGetValue(strTableName, out LiveList<IRecordListener>? listeners))
            _dictTableListeners.Add(strTableName, listeners = new LiveList<IRecordListener>());
        listeners.Add(listener);
        if (mDataObject?.GetTable(strTableName)?.GetRowCount() > 0)
            LogSystem.LogWarning($"Rows of {strTableName} came before their view, which goes without them");
    }

    /// <summary>
    /// As <see cref="RegistTableListener"/>, for a table whose name wasn't known before. The listener is also told about the rows that are
    /// there already.
    /// </summary>
    public void ObserveTable(string table, IRecordListener listener)
    {
        if (!_dictTableListeners.TryGetValue(table, out LiveList<IRecordListener>? listeners))
            _dictTableListeners.Add(table, listeners = new LiveList<IRecordListener>());
        listeners.Add(listener);
        if (mDataObject?.GetTable(table) is { } known)
            for (int row = 0; row < known.GetRowCount(); row++)
                listener.OnRecordNewRow(known, row);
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
        => Tell(table, (table, nRow), static (listener, news) => listener.OnRecordNewRow(news.table, news.nRow));

    public override void OnTableRemovRow(IGameObject obj, GameTable table, int nRow)
        => Tell(table, (table, nRow), static (listener, news) => listener.OnRecordRemovRow(news.table, news.nRow));

    public override void OnTableValueChanged(IGameObject obj, GameTable table, int nRow, int nCol)
        => Tell(table, (table, nRow, nCol), static (listener, news) => listener.OnRecordValueChanged(news.table, news.nRow, news.nCol));

    public override void OnTableClear(IGameObject obj, GameTable table)
        => Tell(table, table, static (listener, cleared) => listener.OnRecordClear(cleared));

    private void Tell<TNews>(GameTable table, TNews news, Action<IRecordListener, TNews> tell)
        => _dictTableListeners.GetValueOrDefault(table.GetName())?.ForEach(news, tell);
}
