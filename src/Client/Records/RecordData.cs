using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>
/// The rows of a record table of the role by key, in the order of the table. If several rows have the same key, the first one counts, and
/// the next one replaces it when it is removed.
/// </summary>
/// <param name="tableName">The server's name of the table.</param>
/// <param name="cols">The number of columns. Shorter rows are left out.</param>
/// <param name="getKey">Reads the key of a row. The key may change later.</param>
public abstract class RecordData<K, V>(string tableName, int cols, Func<ValueList, K> getKey) : IRecordView where K : notnull
{
    private readonly Dictionary<ValueList, (K Key, GameTable Table)> _held = [];
    private bool _hasComplained;

    protected readonly OrderedDictionary<K, V> datas = [];

    /// <summary>Called when a row is added, changed or removed.</summary>
    public Listeners<RecordChange<K, V>> Changed { get; } = new();

    public string TableName => tableName;

    public int Count => datas.Count;

    IEnumerable<(ValueList Row, object Item)> IRecordView.Items => _held.Select(row => (row.Key, (object)datas[row.Value.Key]!));

    public bool HasKey(K key) => datas.ContainsKey(key);

    /// <summary>The item with this key. If there is none, null or an item whose values are 0 and empty texts.</summary>
    public V? GetValue(K key) => datas.GetValueOrDefault(key);

    /// <summary>All items, for reading only.</summary>
    public OrderedDictionary<K, V> GetAllData() => datas;

    /// <inheritdoc cref="GetAllData"/>
    public OrderedDictionary<K, V> GetData() => datas;

    public void OnRecordNewRow(GameTable table, int nRow) => TakeIn(table, nRow);

    public void OnRecordRemovRow(GameTable table, int nRow)
    {
        if (_held.TryGetValue(table.GetRow(nRow)!, out var entry))
            LetGo(table, nRow, entry.Key);
    }

    public void OnRecordValueChanged(GameTable table, int nRow, int nCol)
    {
        ValueList row = table.GetRow(nRow)!;
        if (!_held.TryGetValue(row, out var entry))
        {
            TakeIn(table, nRow);
        }
        else if (entry.Key.Equals(getKey(row)))
        {
            ReadChange(datas[entry.Key], row, nCol);
            OnItemChanged(entry.Key, datas[entry.Key], nCol);
        }
        else
        {
            LetGo(table, nRow, entry.Key);
            TakeIn(table, nRow);
        }
    }

    /// <summary>
    /// Called when a table is cleared. If the object mirrors several tables, the rows of the others stay. Listeners get the keys of the
    /// removed rows, whose other values are gone.
    /// </summary>
    public virtual void OnRecordClear(GameTable table)
    {
        List<(K Key, V Item)> gone = [];
        foreach (var (row, entry) in _held.Where(row => row.Value.Table == table).ToArray())
        {
            _held.Remove(row);
            if (datas.Remove(entry.Key, out V? item))
                gone.Add((entry.Key, item));
        }
        foreach (var (key, item) in gone)
            SendCallBack(RecordMode.REMOVE, key, item);
    }

    public virtual void OnUnRegist()
    {
    }

    /// <summary>Makes the item of a row. False leaves the row out.</summary>
    protected abstract bool LoadRowData(ValueList row, out V item);

    /// <summary>Only needed for items that copy the values of their row.</summary>
    protected virtual void ReadChange(V item, ValueList row, int nCol)
    {
    }

    protected virtual void OnItemAdded(K key, V item) => SendCallBack(RecordMode.ADD, key, item);

    /// <summary>Called before an item is removed.</summary>
    protected virtual void OnItemRemoving(K key, V item)
    {
    }

    protected virtual void OnItemRemoved(K key, V item) => SendCallBack(RecordMode.REMOVE, key, item);

    protected virtual void OnItemChanged(K key, V item, int nCol) => SendCallBack(RecordMode.UPDATE, key, item);

    protected void SendCallBack(RecordMode mode, K itemKey, V itemData) => Changed.Raise(new(mode, itemKey, itemData));

    /// <summary>Removes all items without telling the listeners.</summary>
    protected void Clear()
    {
        _held.Clear();
        datas.Clear();
    }

    /// <summary>The index of the row with this key in the server's table; -1 if there is none.</summary>
    protected int RowOf(K key)
    {
        var (row, (_, table)) = _held.FirstOrDefault(row => row.Value.Key.Equals(key));
        return row is null ? -1 : Enumerable.Range(0, table.GetRowCount()).First(index => table.GetRow(index) == row);
    }

    private void TakeIn(GameTable table, int nRow)
    {
        ValueList row = table.GetRow(nRow)!;
        if (row.GetCount() < cols)
        {
            Complain($"has {row.GetCount()} columns instead of {cols}");
            return;
        }
        if (!LoadRowData(row, out V item))
            return;
        K key = getKey(row);
        if (datas.ContainsKey(key))
        {
            Complain($"repeats the key {key}");
            return;
        }

        datas.Insert(PlaceOf(table, nRow), key, item);
        _held.Add(row, (key, table));
        OnItemAdded(key, item);
    }

    /// <summary>Only logged once, because usually all rows have the same fault.</summary>
    private void Complain(string fault)
    {
        if (!_hasComplained)
            LogSystem.LogWarning($"A row of {tableName} is left out: it {fault}");
        _hasComplained = true;
    }

    private void LetGo(GameTable table, int nRow, K key)
    {
        V item = datas[key];
        OnItemRemoving(key, item);
        _held.Remove(table.GetRow(nRow)!);
        datas.Remove(key);
        OnItemRemoved(key, item);

        for (int other = 0; other < table.GetRowCount() && !datas.ContainsKey(key); other++)
        {
            if (other != nRow && key.Equals(getKey(table.GetRow(other)!)))
                TakeIn(table, other);
        }
    }

    private int PlaceOf(GameTable table, int nRow)
    {
        if (nRow == table.GetRowCount() - 1)
            return datas.Count;
        int place = 0;
        for (int row = 0; row < nRow; row++)
        {
            if (_held.ContainsKey(table.GetRow(row)!))
                place++;
        }
        return place;
    }
}
