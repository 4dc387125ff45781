using Orrin.Framework.Events;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>
/// The rows of one of the role's record tables by key, in the table's order, and those who want to hear of their changes. Of
/// several rows with one key the first to come counts, and another takes its place when it leaves.
/// </summary>
/// <param name="tableName">The server's name of the table.</param>
/// <param name="cols">Shorter rows are left out.</param>
/// <param name="getKey">Reads the key of a row. It may change while the row stays.</param>
public abstract class RecordData<K, V>(string tableName, int cols, Func<ValueList, K> getKey) : IRecordView where K : notnull
{
    private readonly LiveList<RecordCallbac<K, V>> callbacks = new();
    private readonly Dictionary<ValueList, K> keys = [];

    protected readonly OrderedDictionary<K, V> datas = [];

    public string TableName => tableName;

    public int Count => datas.Count;

    public int GetCols() => cols;

    public bool HasKey(K key) => datas.ContainsKey(key);

    /// <summary>The item of a key. Without one, null or an item that reads as zeros and empty texts.</summary>
    public V? GetValue(K key) => datas.GetValueOrDefault(key);

    /// <summary>The live items, for reading.</summary>
    public OrderedDictionary<K, V> GetAllData() => datas;

    /// <summary>Adds a listener, once.</summary>
    public void RegistCallback(RecordCallbac<K, V> callback) => callbacks.AddOnce(callback);

    public void UnRegistCallback(RecordCallbac<K, V> callback) => callbacks.Remove(callback);

    public void OnRecordNewRow(GameTable table, int nRow) => TakeIn(table, nRow);

    public void OnRecordRemovRow(GameTable table, int nRow)
    {
        if (keys.TryGetValue(table.GetRow(nRow)!, out K? key))
            LetGo(table, nRow, key);
    }

    public void OnRecordValueChanged(GameTable table, int nRow, int nCol)
    {
        ValueList row = table.GetRow(nRow)!;
        if (!keys.TryGetValue(row, out K? key))
        {
            TakeIn(table, nRow);
        }
        else if (key.Equals(getKey(row)))
        {
            ReadChange(datas[key], row, nCol);
            OnItemChanged(key, datas[key], nCol);
        }
        else
        {
            LetGo(table, nRow, key);
            TakeIn(table, nRow);
        }
    }

    public virtual void OnRecordClear()
    {
        keys.Clear();
        datas.Clear();
    }

    public virtual void OnUnRegist()
    {
    }

    /// <summary>Makes the item of a row; false leaves the row out.</summary>
    protected abstract bool LoadRowData(ValueList row, out V item);

    /// <summary>For items that copy their row.</summary>
    protected virtual void ReadChange(V item, ValueList row, int nCol)
    {
    }

    protected virtual void OnItemAdded(K key, V item) => SendCallBack(RecordMode.ADD, key, item);

    /// <summary>The item is about to go, and can still be looked up.</summary>
    protected virtual void OnItemLeaving(K key, V item)
    {
    }

    protected virtual void OnItemRemoved(K key, V item) => SendCallBack(RecordMode.REMOVE, key, item);

    protected virtual void OnItemChanged(K key, V item, int nCol) => SendCallBack(RecordMode.UPDATE, key, item);

    protected void SendCallBack(RecordMode mode, K itemKey, V itemData)
        => callbacks.Tell((mode, itemKey, itemData), static (callback, news) => callback(news.mode, news.itemKey, news.itemData));

    private void TakeIn(GameTable table, int nRow)
    {
        ValueList row = table.GetRow(nRow)!;
        if (row.GetCount() < cols || !LoadRowData(row, out V item))
            return;
        K key = getKey(row);
        if (datas.ContainsKey(key))
            return;

        datas.Insert(PlaceOf(table, nRow), key, item);
        keys.Add(row, key);
        OnItemAdded(key, item);
    }

    private void LetGo(GameTable table, int nRow, K key)
    {
        V item = datas[key];
        OnItemLeaving(key, item);
        keys.Remove(table.GetRow(nRow)!);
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
            if (keys.ContainsKey(table.GetRow(row)!))
                place++;
        }
        return place;
    }
}
