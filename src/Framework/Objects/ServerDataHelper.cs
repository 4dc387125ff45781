/*
 * Turns the contents of a server message into pooled values, properties and table rows. The
 * loaders all end in InnerParsePropValue, which reads one value of a given wire type; LoadVarList
 * takes that type from a tag in the message, the others from a property or record description. New
 * rows go from AddObjectTableRow, which creates a missing table, through LoadRecordRow to LoadRow
 * and StoreCell. Single cells go from LoadTableGridData straight to StoreCell. PropertyTables and
 * RecordTables must be filled before properties or rows can be loaded by index.
 */
using System.Diagnostics.CodeAnalysis;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>
/// Reads typed data from server messages into values and objects. A loader stops at the first invalid item, but keeps what it has loaded
/// until then.
/// </summary>
public static class ServerDataHelper
{
    /// <summary>
    /// Appends the next <paramref name="nArgNum"/> values. In the message, each one has its type before it. Returns the list's count.
    /// </summary>
    public static int LoadVarList(LoadArchive loadAr, int nArgNum, ValueList varList)
    {
        // LoadVar does the work in the loop's condition, so the first failure ends the loop. With
        // 1 entry in the list, 4 values wanted and the third invalid, 2 are added and 3 is
        // returned; a caller sees the shortfall only by comparing counts.
        for (int i = 0; i < nArgNum && LoadVar(loadAr, varList); i++)
        {
        }
        return varList.GetCount();
    }

    /// <summary>Sets <paramref name="nCount"/> properties of an object, each given by its index in <see cref="PropertyTables"/>.</summary>
    public static bool LoadProperty(IGameObject? obj, LoadArchive? loadAr, int nCount)
    {
        if (obj == null || loadAr == null)
            return false;

        try
        {
            for (int i = 0; i < nCount; i++)
            {
                // Each property is a 16-bit index and then a value without a type tag. An index
                // without a description leaves the value's length unknown, so the loader can't
                // skip it and must stop.
                if (!loadAr.ReadInt16(out int index)
                    || !PropertyTables.Instance.GetPropByIndex(index, out PropData prop)
                    || !InnerParsePropValue(loadAr, prop.nType, out Value? value))
                    return false;
                // SetProp takes the value over only when it returns true; a refused one, say of
                // another type than the stored property, must be released here.
                if (!obj.SetProp(prop.strName, value))
                {
                    value.Release();
                    return false;
                }
            }
            return true;
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, $"load property exception:{exception}");
            return false;
        }
    }

    /// <summary>Reads a value of a wire type, one of <see cref="OuterDataType"/>. The value belongs to the caller.</summary>
    public static bool InnerParsePropValue(LoadArchive loadAr, int type, [NotNullWhen(true)] out Value? v)
    {
        // Integers of 8, 16 and 32 bits all become Int32 values, so a property sent as a byte is
        // stored like one sent as a DWORD. A failed read or an unlisted type gives null and so
        // false.
        v = type switch
        {
            OuterDataType.OUTER_TYPE_BYTE => loadAr.ReadInt8(out int number) ? Pooled.Int32(number) : null,
            OuterDataType.OUTER_TYPE_WORD => loadAr.ReadInt16(out int number) ? Pooled.Int32(number) : null,
            OuterDataType.OUTER_TYPE_DWORD => loadAr.ReadInt32(out int number) ? Pooled.Int32(number) : null,
            OuterDataType.OUTER_TYPE_QWORD => loadAr.ReadInt64(out long number) ? Pooled.Int64(number) : null,
            OuterDataType.OUTER_TYPE_FLOAT => loadAr.ReadFloat(out float number) ? Pooled.Float(number) : null,
            OuterDataType.OUTER_TYPE_DOUBLE => loadAr.ReadDouble(out double number) ? Pooled.Double(number) : null,
            OuterDataType.OUTER_TYPE_STRING => loadAr.ReadString(out string text) ? Pooled.String(text) : null,
            OuterDataType.OUTER_TYPE_WIDESTR => loadAr.ReadWideStr(out string text) ? Pooled.WideStr(text) : null,
            OuterDataType.OUTER_TYPE_OBJECT => loadAr.ReadObject(out ObjectID id) ? Pooled.Object(id) : null,
            _ => null,
        };
        return v != null;
    }

    /// <summary>Creates a table from its description and adds it to the object.</summary>
    public static GameTable? AddObjectTable(IGameObject obj, RecData data)
    {
        // Name and columns are set before AddTable, so a listener is told of a table whose columns
        // are already described.
        var table = new GameTable(data.nCols);
        table.SetName(data.strName);
        for (int col = 0; col < data.nCols; col++)
        {
            VarType type = VarTypeOf(data.GetColType(col));
            if (type == VarType.VT_NONE)
                SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"unknown type when add new record:{data.strName} col:{col}");
            table.SetColType(col, type);
        }
        return obj.AddTable(data.strName, table) ? table : null;
    }

    /// <summary>Loads new rows into an object's table, and creates the table if it is missing.</summary>
    public static bool AddObjectTableRow(IGameObject obj, int nRecIndex, int nRow, int nRows, LoadArchive loadAr)
    {
        if (!RecordTables.Instance.GetRecByIndex(nRecIndex, out RecData? data))
            return false;

        GameTable? table = obj.GetTable(data.strName) ?? AddObjectTable(obj, data);
        if (table == null)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"unknown type when add new record:{data.strName} object:{obj.GetIdent()} failed");
            return false;
        }
        return LoadRecordRow(table, loadAr, nRow, nRows, data);
    }

    /// <summary>Inserts rows and fills them. The table's listener is notified once per row, after it is filled.</summary>
    public static bool LoadRecordRow(GameTable rec, LoadArchive loadAr, int row, int count, RecData desc)
    {
        if (row < 0 || count < 0)
            return false;

        try
        {
            for (int i = 0; i < count; i++)
            {
                // Rows go in one after another: row 5 and count 3 ask for 5, 6 and 7. The index
                // that InsertRow returned is the one announced. If one fails, the rows before it
                // stay.
                if (!LoadRow(rec, loadAr, row + i, desc, out int index))
                    return false;
                rec.Listener?.OnTableNewRow(rec, index);
            }
            return true;
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, $"add new record:{rec.GetName()} exception:{exception}");
            return false;
        }
    }

    /// <summary>Sets single cells. The table's listener is notified of each.</summary>
    public static bool LoadTableGridData(GameTable rec, int nGridCount, LoadArchive loadAr, RecData desc)
    {
        try
        {
            for (int i = 0; i < nGridCount; i++)
            {
                // A cell is sent as a 16-bit row, an 8-bit column and the value. With 4 columns,
                // column 3 is the last accepted; the row is left to SetValue.
                if (!loadAr.ReadInt16(out int row) || !loadAr.ReadInt8(out int col) || col >= rec.GetColCount())
                    return false;
                // The wire type must come from the description: the table has VT_INT32 for BYTE,
                // WORD and DWORD alike, which doesn't tell how many bytes to read.
                if (!InnerParsePropValue(loadAr, desc.GetColType(col), out Value? value))
                {
                    SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"parse grid data error(record:{rec.GetName()}) ");
                    return false;
                }
                if (!StoreCell(rec, row, col, value))
                {
                    SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"set value error(record:{rec.GetName()}) ");
                    return false;
                }
            }
            return true;
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, $"set value error(record:{rec.GetName()}) exception:{exception}");
            return false;
        }
    }

    private static bool LoadVar(LoadArchive loadAr, ValueList varList)
    {
        if (!loadAr.ReadUInt8(out uint tag))
            return false;

        // The tag is a VarType, mapped to the wire type that InnerParsePropValue expects. VT_INT32
        // is read as a DWORD here, never as a byte or word.
        int wireType = (VarType)tag switch
        {
            VarType.VT_INT32 => OuterDataType.OUTER_TYPE_DWORD,
            VarType.VT_INT64 => OuterDataType.OUTER_TYPE_QWORD,
            VarType.VT_F32 => OuterDataType.OUTER_TYPE_FLOAT,
            VarType.VT_F64 => OuterDataType.OUTER_TYPE_DOUBLE,
            VarType.VT_STRING => OuterDataType.OUTER_TYPE_STRING,
            VarType.VT_WIDESTR => OuterDataType.OUTER_TYPE_WIDESTR,
            VarType.VT_OBJECT => OuterDataType.OUTER_TYPE_OBJECT,
            _ => OuterDataType.OUTER_TYPE_UNKNOWN,
        };
        if (wireType == OuterDataType.OUTER_TYPE_UNKNOWN)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, "parse custom message unknown type");
            return false;
        }

        if (!InnerParsePropValue(loadAr, wireType, out Value? value))
            return false;
        varList.AddValue(value);
        return true;
    }

    private static bool LoadRow(GameTable rec, LoadArchive loadAr, int row, RecData desc, out int index)
    {
        // Without the listener, filling a row raises no notification for the insertion or its
        // cells; LoadRecordRow sends one when the row is complete. The finally block puts the
        // listener back after a failure or exception too.
        ITableDataListener? listener = rec.Listener;
        rec.Listener = null;
        try
        {
            index = rec.InsertRow(row);
            // The message has one value for each column, in column order and without column
            // numbers.
            for (int col = 0; col < rec.GetColCount(); col++)
            {
                if (!InnerParsePropValue(loadAr, desc.GetColType(col), out Value? value))
                    return LogRowFailure("read", rec, row, col);
                if (!StoreCell(rec, index, col, value))
                    return LogRowFailure("set", rec, row, col);
            }
            return true;
        }
        finally
        {
            rec.Listener = listener;
        }
    }

    private static bool LogRowFailure(string step, GameTable rec, int row, int col)
    {
        SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"{step} row data failed when add new record:{rec.GetName()} row:{row} col:{col}");
        return false;
    }

    // The cell takes a copy, so the value goes straight back to its pool.
    private static bool StoreCell(GameTable rec, int row, int col, Value value)
    {
        // The value is released whether or not the cell accepted it, so callers must not use it
        // afterwards.
        bool stored = rec.SetValue(row, col, value);
        value.Release();
        return stored;
    }

    /// <summary>
    /// Must agree with InnerParsePropValue: a column's type has to be that of the values parsed for
    /// it. WORD, for example, gives VT_INT32 because its number is wrapped by Pooled.Int32.
    /// </summary>
    private static VarType VarTypeOf(int wireType) => wireType switch
    {
        OuterDataType.OUTER_TYPE_BYTE or OuterDataType.OUTER_TYPE_WORD or OuterDataType.OUTER_TYPE_DWORD => VarType.VT_INT32,
        OuterDataType.OUTER_TYPE_QWORD => VarType.VT_INT64,
        OuterDataType.OUTER_TYPE_FLOAT => VarType.VT_F32,
        OuterDataType.OUTER_TYPE_DOUBLE => VarType.VT_F64,
        OuterDataType.OUTER_TYPE_STRING => VarType.VT_STRING,
        OuterDataType.OUTER_TYPE_WIDESTR => VarType.VT_WIDESTR,
        OuterDataType.OUTER_TYPE_OBJECT => VarType.VT_OBJECT,
        _ => VarType.VT_NONE,
    };
}
