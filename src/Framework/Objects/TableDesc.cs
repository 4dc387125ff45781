using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>The name and the column kinds of a record table.</summary>
public class TableDesc
{
    private readonly List<VarType> _colTypes = [];
    private string _strName = "";

    public void SetName(string name) => _strName = name;

    public string GetName() => _strName;

    /// <summary>Cuts columns off the end, or appends columns that have no kind yet.</summary>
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
        if (!Holds(index))
            return false;
        _colTypes[index] = type;
        return true;
    }

    public VarType GetColType(int index) => Holds(index) ? _colTypes[index] : VarType.VT_NONE;

    public int GetCols() => _colTypes.Count;

    /// <summary>A row of zero values. A column without a kind contributes none.</summary>
    public ValueList NewRow()
    {
        ValueList row = ValueList.Get();
        foreach (VarType type in _colTypes)
            row.Add(type);
        return row;
    }

    /// <summary>Empties a row that has left its table. Others may still hold the list, so it never becomes another row.</summary>
    public void FreeRow(ValueList row) => row.Clear();

    private bool Holds(int index) => (uint)index < (uint)_colTypes.Count;
}
