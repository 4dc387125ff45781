/*
 * Holds one GameTable that a test edits, and passes its notifications on to the record listeners
 * given to the constructor. The first Insert creates the table and takes the number and types of
 * its columns from that row's values, so Set, Remove and Clear need a row to have been inserted
 * before. Changes made by those three are reported through the table's Listener, which is this
 * object. An insertion stays silent while its cells are filled and is then reported once.
 */
using Orrin.Client.Records;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.Records;

/// <summary>A record table that a test changes as the server does. Its listeners are called as they are for the role's tables.</summary>
internal sealed class ServerTable : ITableDataListener
{
    private readonly IRecordListener[] _listeners;
    private GameTable? _table;

    public ServerTable(params IRecordListener[] listeners) => _listeners = listeners;

    /// <summary>
    /// Before the first row there is no table, so the index is 0; afterwards the row count is the
    /// index just behind the last row.
    /// </summary>
    public void Add(params object[] cells) => Insert(_table?.GetRowCount() ?? 0, cells);

    public void Insert(int row, params object[] cells)
    {
        _table ??= TableFor(cells);
        // Detached so that no listener hears of the row while its cells are still missing.
        _table.Listener = null;
        _table.InsertRow(row);
        for (int column = 0; column < cells.Length; column++)
            Write(row, column, cells[column]);
        _table.Listener = this;
        OnTableNewRow(_table, row);
    }

    public void Set(int row, int column, object value) => Write(row, column, value);

    public void Remove(int row) => _table!.DeleteRow(row);

    public void Clear() => _table!.Clear();

    public void OnTableNewRow(GameTable table, int row) => Array.ForEach(_listeners, listener => listener.OnRecordNewRow(table, row));

    public void OnTableRemovRow(GameTable table, int row) => Array.ForEach(_listeners, listener => listener.OnRecordRemovRow(table, row));

    public void OnTableValueChanged(GameTable table, int row, int col)
        => Array.ForEach(_listeners, listener => listener.OnRecordValueChanged(table, row, col));

    public void OnTableClear(GameTable table) => Array.ForEach(_listeners, listener => listener.OnRecordClear(table));

    private static GameTable TableFor(object[] cells)
    {
        var table = new GameTable(cells.Length);
        for (int column = 0; column < cells.Length; column++)
        {
            // The first row fixes the types: the cells 0, 5 and 7L give two VT_INT32 columns and a
            // VT_INT64 column.
            table.SetColType(column, cells[column] switch
            {
                int => VarType.VT_INT32,
                long => VarType.VT_INT64,
                float => VarType.VT_F32,
                double => VarType.VT_F64,
                _ => VarType.VT_STRING,
            });
        }
        return table;
    }

    /// <summary>
    /// The setter follows the type of the value, not that of the column. A value that is neither
    /// one of the four number types nor a string fails in the cast.
    /// </summary>
    private void Write(int row, int column, object value) => _ = value switch
    {
        int number => _table!.SetInt(row, column, number),
        long number => _table!.SetInt64(row, column, number),
        float number => _table!.SetFloat(row, column, number),
        double number => _table!.SetDouble(row, column, number),
        _ => _table!.SetString(row, column, (string)value),
    };
}
