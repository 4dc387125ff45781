/*
 * Stores rows of typed cells, where a column description makes each new row and takes back each
 * removed one. Cells are reached in two ways: SetValue and GetValue copy a whole Value by its
 * type, while the typed getters and setters go through Read and Write with a small delegate. Both
 * check the indices first, turn exceptions from the cell access into a log entry and false, and
 * tell the listener only after a successful write. FindRow searches one column by comparing
 * according to its type.
 */
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>
/// A record table of a server object, with typed columns and the rows that it owns. Changes of rows and cells reach the listener. A getter
/// or setter of a cell returns false if it fails.
/// </summary>
public class GameTable
{
    /// <summary>
    /// Holds the name and the columns, and is the source of the rows: a row from NewRow goes back
    /// through FreeRow when it is deleted or the table is cleared.
    /// </summary>
    private readonly TableDesc _tableDesc = new();
    private readonly List<ValueList> _rows = [];

    public GameTable(int colCount) => _tableDesc.ResizeCols(colCount);

    public ITableDataListener? Listener { get; set; }

    public void SetName(string name) => _tableDesc.SetName(name);

    public string GetName() => _tableDesc.GetName();

    public void SetColCount(int count) => _tableDesc.ResizeCols(count);

    public int GetColCount() => _tableDesc.GetCols();

    public bool SetColType(int index, VarType type) => _tableDesc.SetColType(index, type);

    public VarType GetColType(int col) => _tableDesc.GetColType(col);

    public int GetRowCount() => _rows.Count;

    /// <summary>The row itself, or null. Callers must not release it. It is empty once it has been removed.</summary>
    public ValueList? GetRow(int index) => HasRow(index) ? _rows[index] : null;

    /// <summary>
    /// Inserts a row of default values and returns its index. An index past the end appends the row, a negative one returns -1.
    /// </summary>
    public int InsertRow(int index)
    {
        if (index < 0)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, $"insert row:{index} table:{GetName()} is out of range");
            return -1;
        }

        // Clamps to the end: with 3 rows, index 10 becomes 3 and the row is appended. The listener
        // and the caller get 3, not 10.
        index = Math.Min(index, _rows.Count);
        _rows.Insert(index, _tableDesc.NewRow());
        Listener?.OnTableNewRow(this, index);
        return index;
    }

    public bool DeleteRow(int index)
    {
        if (!HasRow(index))
            return false;

        try
        {
            // The listener is told first, while the index still leads to the row's contents. If it
            // throws, the row stays and the result is false.
            Listener?.OnTableRemovRow(this, index);
            // The reference is taken before the removal, because afterwards the index means the
            // next row or none. The row is freed only once the list no longer holds it.
            ValueList row = _rows[index];
            _rows.RemoveAt(index);
            _tableDesc.FreeRow(row);
            return true;
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, $"delete row:{index} table:{GetName()} exp:{exception}");
            return false;
        }
    }

    public void Clear()
    {
        try
        {
            foreach (ValueList row in _rows)
                _tableDesc.FreeRow(row);
            _rows.Clear();
            // Runs after the rows are gone, so the listener sees a row count of 0. An exception
            // from it is logged and the table stays empty.
            Listener?.OnTableClear(this);
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, exception.ToString());
        }
    }

    /// <summary>
    /// The first row from <paramref name="begRow"/> on whose column equals the key, or -1. The key must have the column's type.
    /// </summary>
    public int FindRow(int col, Value key, int begRow = 0, bool ignoreCase = false)
    {
        if (col >= GetColCount())
            return LogMissingColumn(col);
        // A start equal to the row count passes this check, and the loop then ends at once with
        // -1.
        if (begRow > _rows.Count)
            return -1;

        VarType type = GetColType(col);
        // The column's type decides how cells are compared, so a column without a valid type can't
        // be searched.
        if (!VarTypeHelper.IsValid((int)type))
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_WARNING, $"param nCol type error[table:{GetName()} type:{(int)type} param col:{col}]");
            return -1;
        }

        // A negative start counts as 0.
        for (int row = Math.Max(0, begRow); row < _rows.Count; row++)
        {
            // A row without this column ends the whole search with -1, even if a later row would
            // match.
            if (_rows[row].GetValue(col) is not { } cell)
                return LogMissingColumn(col);
            if (Matches(type, cell, key, ignoreCase))
                return row;
        }
        return -1;
    }

    /// <summary>Copies a value's payload into a cell of the same type.</summary>
    public bool SetValue(int row, int col, Value value)
    {
        // The order matters: RowHasColumn indexes the row list without a check of its own, so
        // HasCell must have accepted the row before.
        if (!HasCell(row, col) || !RowHasColumn(row, col))
            return false;

        try
        {
            // The type comes from the value here, while GetValue takes it from the column. A type
            // that Assign doesn't list is logged and leaves the cell as it was.
            if (!Assign(_rows[row].GetValue(col)!, value, value.ValueType))
                return LogWrongType(value.ValueType, row, col);
        }
        catch (Exception exception)
        {
            return LogFailure(row, col, exception);
        }
        // Outside the try, so an exception from the listener reaches the caller, with the cell
        // already changed.
        Listener?.OnTableValueChanged(this, row, col);
        return true;
    }

    /// <summary>Copies a cell's payload into a value of the same type. False for an empty identity and for empty data.</summary>
    public bool GetValue(int row, int col, Value result)
    {
        if (!HasCell(row, col) || !RowHasColumn(row, col))
            return false;

        try
        {
            Value cell = _rows[row].GetValue(col)!;
            VarType type = GetColType(col);
            // The empty cases are caught before the copy, so the result value keeps what it held.
            if (type == VarType.VT_OBJECT && cell.GetObject().IsNull())
                return LogEmptyCell("object", row, col);
            if (type == VarType.VT_DATA && cell.GetUserData() is not { Length: > 0 })
                return LogEmptyCell("user data", row, col);
            return Assign(result, cell, type) || LogWrongType(type, row, col);
        }
        catch (Exception exception)
        {
            return LogFailure(row, col, exception);
        }
    }

    /// <summary>
    /// This and the following getters differ only in the fallback and in the row method they pass
    /// to Read. The lambdas are static, so they capture nothing and no closure is allocated per
    /// call.
    /// </summary>
    public bool GetInt(int row, int col, out int result)
        => Read(row, col, 0, static (values, index, fallback) => values.GetInt32(index, fallback), out result);

    public bool GetFloat(int row, int col, out float result)
        => Read(row, col, 0, static (values, index, fallback) => values.GetFloat(index, fallback), out result);

    public bool GetDouble(int row, int col, out double result)
        => Read(row, col, 0, static (values, index, fallback) => values.GetDouble(index, fallback), out result);

    public bool GetBool(int row, int col, out bool result)
        => Read(row, col, false, static (values, index, fallback) => values.GetBool(index, fallback), out result);

    public bool GetInt64(int row, int col, out long result)
        => Read(row, col, 0, static (values, index, fallback) => values.GetInt64(index, fallback), out result);

    public bool GetString(int row, int col, out string result)
        => Read(row, col, "", static (values, index, fallback) => values.GetString(index, fallback), out result);

    public bool GetWideStr(int row, int col, out string result)
        => Read(row, col, "", static (values, index, fallback) => values.GetWideStr(index, fallback), out result);

    public bool GetObject(int row, int col, out ObjectID result)
        => Read(row, col, ObjectID.zero, static (values, index, fallback) => values.GetObject(index, fallback), out result);

    /// <summary>
    /// The setters pass their value through Write as an argument for the same reason: a static
    /// lambda can't capture it.
    /// </summary>
    public bool SetInt(int row, int col, int value)
        => Write(row, col, value, static (values, index, payload) => values.SetInt(index, payload));

    public bool SetFloat(int row, int col, float value)
        => Write(row, col, value, static (values, index, payload) => values.SetFloat(index, payload));

    public bool SetDouble(int row, int col, double value)
        => Write(row, col, value, static (values, index, payload) => values.SetDouble(index, payload));

    public bool SetBool(int row, int col, bool value)
        => Write(row, col, value, static (values, index, payload) => values.SetBool(index, payload));

    public bool SetInt64(int row, int col, long value)
        => Write(row, col, value, static (values, index, payload) => values.SetInt64(index, payload));

    public bool SetString(int row, int col, string value)
        => Write(row, col, value, static (values, index, payload) => values.SetString(index, payload));

    public bool SetWideStr(int row, int col, string value)
        => Write(row, col, value, static (values, index, payload) => values.SetWideStr(index, payload));

    public bool SetObject(int row, int col, ObjectID value)
        => Write(row, col, value, static (values, index, payload) => values.SetObject(index, payload));

    private static bool Matches(VarType type, Value cell, Value key, bool ignoreCase)
    {
        // Affects only the two string types. Both comparisons are ordinal, so the culture of the
        // machine doesn't change which row is found.
        StringComparison comparison = ignoreCase ? StringComparison.OrdinalIgnoreCase : StringComparison.Ordinal;
        // Floating-point cells go through the helpers instead of ==. Data is compared byte by
        // byte, and a null array becomes an empty span, so null and empty data count as equal.
        return type switch
        {
            VarType.VT_BOOL => cell.GetBool() == key.GetBool(),
            VarType.VT_INT32 => cell.GetInt32() == key.GetInt32(),
            VarType.VT_INT64 => cell.GetInt64() == key.GetInt64(),
            VarType.VT_F32 => Values.Tools.FloatEqual(cell.GetFloat(), key.GetFloat()),
            VarType.VT_F64 => Values.Tools.DoubleEqual(cell.GetDouble(), key.GetDouble()),
            VarType.VT_STRING => string.Equals(cell.GetString(), key.GetString(), comparison),
            VarType.VT_WIDESTR => string.Equals(cell.GetWideStr(), key.GetWideStr(), comparison),
            VarType.VT_OBJECT => cell.GetObject() == key.GetObject(),
            VarType.VT_DATA => cell.GetUserData().AsSpan().SequenceEqual(key.GetUserData()),
            _ => false,
        };
    }

    /// <summary>
    /// Picks the getter and setter pair for the type. It returns false without touching the target
    /// for a type that has no pair, which callers log as a wrong type.
    /// </summary>
    private static bool Assign(Value target, Value source, VarType type)
    {
        switch (type)
        {
            case VarType.VT_BOOL:
                target.SetBool(source.GetBool());
                return true;
            case VarType.VT_INT32:
                target.SetInt32(source.GetInt32());
                return true;
            case VarType.VT_INT64:
                target.SetInt64(source.GetInt64());
                return true;
            case VarType.VT_F32:
                target.SetFloat(source.GetFloat());
                return true;
            case VarType.VT_F64:
                target.SetDouble(source.GetDouble());
                return true;
            case VarType.VT_STRING:
                target.SetString(source.GetString());
                return true;
            case VarType.VT_WIDESTR:
                target.SetWideStr(source.GetWideStr());
                return true;
            case VarType.VT_OBJECT:
                target.SetObject(source.GetObject());
                return true;
            case VarType.VT_DATA:
                target.SetUserData(source.GetUserData());
                return true;
            default:
                return false;
        }
    }

    private bool Read<T>(int row, int col, T fallback, Func<ValueList, int, T, T> read, out T result)
    {
        // Set before any check, so the caller gets the fallback whenever the result is false, also
        // after an exception in the reader.
        result = fallback;
        if (!HasCell(row, col))
            return false;

        try
        {
            result = read(_rows[row], col, fallback);
            return true;
        }
        catch (Exception exception)
        {
            return LogFailure(row, col, exception);
        }
    }

    private bool Write<T>(int row, int col, T value, Func<ValueList, int, T, bool> write)
    {
        if (!HasCell(row, col))
            return false;

        try
        {
            // A refusal by the row ends here without a log entry or a notification.
            if (!write(_rows[row], col, value))
                return false;
        }
        catch (Exception exception)
        {
            return LogFailure(row, col, exception);
        }
        // Called for each accepted write, even if the new value equals the old one, because
        // nothing is compared. As in SetValue, exceptions from the listener are not caught.
        Listener?.OnTableValueChanged(this, row, col);
        return true;
    }

    /// <summary>
    /// One comparison covers both bounds: cast to uint, -1 becomes 4294967295, which is above any
    /// row count. An empty table has no valid index.
    /// </summary>
    private bool HasRow(int index) => (uint)index < (uint)_rows.Count;

    private bool HasCell(int row, int col)
    {
        // Checks the column against the table's description, not against the row itself, whose
        // length RowHasColumn checks.
        if (HasRow(row) && (uint)col < (uint)GetColCount())
            return true;
        SysLogHelper.OnLog(EmLogType.EM_LOG_WARNING,
            $"param nCol greater col count or row greater row count[table:{GetName()} rows:{_rows.Count} cols:{GetColCount()} param row:{row} param col:{col}]");
        return false;
    }

    // A row is shorter than the table if a column has no type.
    private bool RowHasColumn(int row, int col)
    {
        int cols = _rows[row].GetCount();
        if (col < cols)
            return true;
        SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"row has cols:{cols} param row:{row} param col:{col} table:{GetName()}");
        return false;
    }

    /// <summary>
    /// Returns -1, the "not found" result of FindRow, so that FindRow can log and leave in one
    /// statement. The helpers below return false for the same purpose.
    /// </summary>
    private int LogMissingColumn(int col)
    {
        SysLogHelper.OnLog(EmLogType.EM_LOG_WARNING,
            $"param nCol greater col count[table:{GetName()} count:{GetColCount()} param col:{col}]");
        return -1;
    }

    private bool LogWrongType(VarType type, int row, int col)
    {
        SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"typer error type:{(int)type} param row:{row} param col:{col} table:{GetName()}");
        return false;
    }

    private bool LogEmptyCell(string content, int row, int col)
    {
        SysLogHelper.OnLog(EmLogType.EM_LOG_WARNING,
            $"table get value col error({content} is null)[param row:{row} param col:{col} table:{GetName()}]");
        return false;
    }

    /// <summary>
    /// Takes the whole exception into the log text, since the caller sees only false and can't tell
    /// a failure from a bad index.
    /// </summary>
    private bool LogFailure(int row, int col, Exception exception)
    {
        SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, $"table:{GetName()} param row:{row} param col:{col} ex:{exception}");
        return false;
    }
}
