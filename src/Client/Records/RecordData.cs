using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>
/// The rows of a record table of the role by key, in the order of the table. If several rows have the same key, only one of them counts.
/// When it is removed, another one replaces it.
/// </summary>
/// <param name="tableName">The server's name of the table.</param>
/// <param name="cols">The columns that a row must have at least. Shorter rows are skipped.</param>
/// <param name="getKey">Reads the key of a row. The key may change later.</param>
public abstract class RecordData<K, V>(string tableName, int cols, Func<ValueList, K> getKey) : IRecordView where K : notnull
{
    private readonly Dictionary<ValueList, (K Key, GameTable Table)> _rows = [];
    private bool _hasLoggedFault;

    protected readonly OrderedDictionary<K, V> datas = [];

    /// <summary>Raised when a row is added, changed or removed.</summary>
    public Listeners<RecordChange<K, V>> Changed { get; } = new();

    public string TableName => tableName;

    public int Count => datas.Count;

    IEnumerable<(ValueList Row, object Item)> IRecordView.Items => _rows.Select(row => (row.Key, (object)datas[row.Value.Key]!));

    public bool HasKey(K key) => datas.ContainsKey(key);

    /// <summary>The item with this key. If there is none, null or, for a struct, an item without a row.</summary>
    public V? GetValue(K key) => datas.GetValueOrDefault(key);

    /// <summary>All items, for reading only.</summary>
    public OrderedDictionary<K, V> GetAllData() => datas;

    /// <inheritdoc cref="GetAllData"/>
    public OrderedDictionary<K, V> GetData() => datas;

    public void OnRecordNewRow(GameTable table, int nRow) => AddRow(table, nRow);

    public void OnRecordRemovRow(GameTable table, int nRow)
    {
        if (_rows.TryGetValue(table.GetRow(nRow)!, out var entry))
            RemoveRow(table, nRow, entry.Key);
    }

    public void OnRecordValueChanged(GameTable table, int nRow, int nCol)
    {
        ValueList row = table.GetRow(nRow)!;
        if (!_rows.TryGetValue(row, out var entry))
        {
            AddRow(table, nRow);
        }
        else if (entry.Key.Equals(getKey(row)))
        {
            ReadChange(datas[entry.Key], row, nCol);
            OnItemChanged(entry.Key, datas[entry.Key], nCol);
        }
        else
        {
            RemoveRow(table, nRow, entry.Key);
            AddRow(table, nRow);
        }
    }

    /// <summary>Called when a table is cleared. If the object mirrors several tables, the rows of the others stay.</summary>
    public virtual void OnRecordClear(GameTable table)
    {
        List<(K Key, V Item)> removed = [];
        foreach (var (row, entry) in _rows.Where(row => row.Value.Table == table).ToArray())
        {
            _rows.Remove(row);
            if (datas.Remove(entry.Key, out V? item))
                removed.Add((entry.Key, item));
        }
        foreach (var (key, item) in removed)
            SendCallBack(RecordMode.REMOVE, key, item);
    }

    public virtual void OnUnRegist()
    {
    }

    /// <summary>Creates the item for a row. Returns false to skip the row.</summary>
    protected abstract bool LoadRowData(ValueList row, out V item);

    /// <summary>Only needed for items that copy the values of their row.</summary>
    protected virtual void ReadChange(V item, ValueList row, int nCol)
    {
    }

    protected virtual void OnItemAdded(K key, V item) => SendCallBack(RecordMode.ADD, key, item);

    /// <summary>Called before a single item is removed, but not when the table is cleared.</summary>
    protected virtual void OnItemRemoving(K key, V item)
    {
    }

    protected virtual void OnItemRemoved(K key, V item) => SendCallBack(RecordMode.REMOVE, key, item);

    protected virtual void OnItemChanged(K key, V item, int nCol) => SendCallBack(RecordMode.UPDATE, key, item);

    protected void SendCallBack(RecordMode mode, K itemKey, V itemData) => Changed.Raise(new(mode, itemKey, itemData));

    /// <summary>Removes all items without notifying the listeners.</summary>
    protected void Clear()
    {
        _rows.Clear();
        datas.Clear();
    }

    /// <summary>The index of the row with this key in the server's table; -1 if there is none.</summary>
    protected int RowOf(K key)
    {
        var (row, (_, table)) = _rows.FirstOrDefault(row => row.Value.Key.Equals(key));
        return row is null ? -1 : Enumerable.Range(0, table.GetRowCount()).First(index => table.GetRow(index) == row);
    }

    private void AddRow(GameTable table, int nRow)
    {
        ValueList row = table.GetRow(nRow)!;
        if (row.GetCount() < cols)
        {
            LogFault($"has {row.GetCount()} columns instead of {cols}");
            return;
        }
        if (!LoadRowData(row, out V item))
            return;
        K key = getKey(row);
        if (datas.ContainsKey(key))
        {
            LogFault($"repeats the key {key}");
            return;
        }

        datas.Insert(FindItemIndex(table, nRow), key, item);
        _rows.Add(row, (key, table));
        OnItemAdded(key, item);
    }

    /// <summary>Only logged once, because usually all rows have the same fault.</summary>
    private void LogFault(string fault)
    {
        if (!_hasLoggedFault)
            LogSystem.LogWarning($"A row of {tableName} is left out: it {fault}");
        _hasLoggedFault = true;
    }

    private void RemoveRow(GameTable table, int nRow, K key)
    {
        V item = datas[key];
        OnItemRemoving(key, item);
        _rows.Remove(table.GetRow(nRow)!);
        datas.Remove(key);
        OnItemRemoved(key, item);

        for (int otherRow = 0; otherRow < table.GetRowCount() && !datas.ContainsKey(key); otherRow++)
        {
            if (otherRow != nRow && key.Equals(getKey(table.GetRow(otherRow)!)))
                AddRow(table, otherRow);
        }
    }

    private int FindItemIndex(GameTable table, int nRow)
    {
        if (nRow == table.GetRowCount() - 1)
            return datas.Count;
        int itemIndex = 0;
        for (int row = 0; row < nRow; row++)
        {
            if (_rows.ContainsKey(table.GetRow(row)!))
                itemIndex++;
        }
        return itemIndex;
    }
}
