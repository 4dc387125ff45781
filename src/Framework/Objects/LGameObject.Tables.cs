/*
 * Stores an object's record tables by name and gives typed access to their cells. Reads and writes
 * find the table through GetTable and hand the work to it; a missing table gives false, null, 0,
 * -1 or VT_NONE instead of an exception. AddTable makes the object the table's listener, so a
 * change the table reports comes back to the OnTable methods, which pass it on to Notify. Notify,
 * shared with the properties, drops it while notifications are off or no listener is set.
 */
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

// The record tables of an object. It listens to them itself and forwards their changes to its own listener.
public partial class LGameObject : ITableDataListener
{
    private readonly Dictionary<string, GameTable> _tables = [];

    public bool AddTable(string name, GameTable table)
    {
        if (string.IsNullOrEmpty(name))
            return false;

        // The table is stored and linked before the notification, so a listener can already find
        // it by name in OnTableAdd. A table already stored under the name is replaced.
        _tables[name] = table;
        table.Listener = this;
        Notify(table, static (listener, self, added) => listener.OnTableAdd(self, added));
        return true;
    }

    /// <summary>
    /// The check comes first because a Dictionary throws on a null key. The other lookups by name
    /// rely on it.
    /// </summary>
    public GameTable? GetTable(string name) => string.IsNullOrEmpty(name) ? null : _tables.GetValueOrDefault(name);

    public bool FindTable(string name) => GetTable(name) != null;

    public int GetTableCols(string name) => GetTable(name)?.GetColCount() ?? 0;

    public int GetTableRows(string name) => GetTable(name)?.GetRowCount() ?? 0;

    public VarType GetTableColType(string name, int col) => GetTable(name)?.GetColType(col) ?? VarType.VT_NONE;

    public int FindTableRowCI(string name, int col, Value key, int begRow = 0)
        => GetTable(name)?.FindRow(col, key, begRow, ignoreCase: true) ?? -1;

    public int FindTableRow(string name, int col, Value key, int begRow = 0)
        => GetTable(name)?.FindRow(col, key, begRow, ignoreCase: false) ?? -1;

    public Value? QueryTableData(string name, int row, int col) => GetTable(name)?.GetRow(row)?.GetValue(col);

    /// <summary>
    /// The default is assigned first because ?. skips the call, and with it the out argument, when
    /// the table is missing. The other typed reads do the same.
    /// </summary>
    public bool QueryTableBool(string name, int row, int col, out bool result)
    {
        result = false;
        return GetTable(name)?.GetBool(row, col, out result) ?? false;
    }

    public bool QueryTableInt(string name, int row, int col, out int result)
    {
        result = 0;
        return GetTable(name)?.GetInt(row, col, out result) ?? false;
    }

    public bool QueryTableInt64(string name, int row, int col, out long result)
    {
        result = 0;
        return GetTable(name)?.GetInt64(row, col, out result) ?? false;
    }

    public bool QueryTableFloat(string name, int row, int col, out float result)
    {
        result = 0;
        return GetTable(name)?.GetFloat(row, col, out result) ?? false;
    }

    public bool QueryTableDouble(string name, int row, int col, out double result)
    {
        result = 0;
        return GetTable(name)?.GetDouble(row, col, out result) ?? false;
    }

    public bool QueryTableString(string name, int row, int col, out string result)
    {
        result = "";
        return GetTable(name)?.GetString(row, col, out result) ?? false;
    }

    public bool QueryTableWideStr(string name, int row, int col, out string result)
    {
        result = "";
        return GetTable(name)?.GetWideStr(row, col, out result) ?? false;
    }

    public bool QueryTableObject(string name, int row, int col, out ObjectID result)
    {
        result = ObjectID.zero;
        return GetTable(name)?.GetObject(row, col, out result) ?? false;
    }

    /// <summary>
    /// The setters don't create a table, unlike SetProp, which adds a missing property. They don't
    /// notify either: that is left to the table and its listener.
    /// </summary>
    public bool SetTableBool(string name, int row, int col, bool value) => GetTable(name)?.SetBool(row, col, value) ?? false;
    public bool SetTableInt(string name, int row, int col, int value) => GetTable(name)?.SetInt(row, col, value) ?? false;
    public bool SetTableInt64(string name, int row, int col, long value) => GetTable(name)?.SetInt64(row, col, value) ?? false;
    public bool SetTableFloat(string name, int row, int col, float value) => GetTable(name)?.SetFloat(row, col, value) ?? false;
    public bool SetTableDouble(string name, int row, int col, double value) => GetTable(name)?.SetDouble(row, col, value) ?? false;
    public bool SetTableString(string name, int row, int col, string value) => GetTable(name)?.SetString(row, col, value) ?? false;
    public bool SetTableWideStr(string name, int row, int col, string value) => GetTable(name)?.SetWideStr(row, col, value) ?? false;
    public bool SetTableObject(string name, int row, int col, ObjectID value) => GetTable(name)?.SetObject(row, col, value) ?? false;

    public void GetTableList(ValueList list)
    {
        foreach (string name in _tables.Keys)
            list.AddString(name);
    }

    /// <summary>
    /// The dictionary itself, not a copy: a table put in directly is neither linked to this object
    /// nor announced.
    /// </summary>
    public Dictionary<string, GameTable> GetGameTables() => _tables;

    /// <summary>
    /// Notify carries one payload, so table and row travel as a tuple. The lambda is static and
    /// captures nothing, which saves a closure for each change.
    /// </summary>
    public void OnTableNewRow(GameTable table, int row)
        => Notify((table, row), static (listener, self, change) => listener.OnTableNewRow(self, change.table, change.row));

    public void OnTableRemovRow(GameTable table, int row)
        => Notify((table, row), static (listener, self, change) => listener.OnTableRemovRow(self, change.table, change.row));

    public void OnTableValueChanged(GameTable table, int row, int col)
        => Notify((table, row, col), static (listener, self, change) =>
            listener.OnTableValueChanged(self, change.table, change.row, change.col));

    public void OnTableClear(GameTable table)
        => Notify(table, static (listener, self, cleared) => listener.OnTableClear(self, cleared));
}
