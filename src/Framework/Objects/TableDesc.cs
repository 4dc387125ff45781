using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>The name and the column types of a record table.</summary>
public class TableDesc
{
    private readonly List<VarType> _colTypes = [];
    private string _strName = "";

    public void SetName(string name) => _strName = name;

    public string GetName() => _strName;

    /// <summary>Removes columns at the end, or appends columns without a type.</summary>
    public void ResizeCols(int count)
    {
        count = Math.Max(0, count);
        if (_colTypes.Count > count)
            _colTypes.RemoveRange(count, _colTypes.Count - count);
        while (_colTypes.Count < count)
            _colTypes.Add(VarType.VT_NONE);
    }

    public bool SetColType(int index, VarType type)
    {
        if (!HasColumn(index))
            return false;
        _colTypes[index] = type;
        return true;
    }

    public VarType GetColType(int index) => HasColumn(index) ? _colTypes[index] : VarType.VT_NONE;

    public int GetCols() => _colTypes.Count;

    /// <summary>A row of default values. A column without a type has no cell in it.</summary>
    public ValueList NewRow()
    {
        ValueList row = ValueList.Get();
        foreach (VarType type in _colTypes)
            row.Add(type);
        return row;
    }

    /// <summary>Clears a removed row. It isn't reused for another row, because other code may still hold it.</summary>
    public void FreeRow(ValueList row) => row.Clear();

    private bool HasColumn(int index) => (uint)index < (uint)_colTypes.Count;
}
