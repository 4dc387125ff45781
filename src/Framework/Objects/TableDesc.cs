using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>The name and the column kinds of a record table.</summary>
public class TableDesc
{
    private readonly List<VarType> m_colTypes = [];
    private string m_strName = "";

    public void SetName(string name) => m_strName = name;

    public string GetName() => m_strName;

    /// <summary>Cuts columns off the end, or appends columns that have no kind yet.</summary>
    public void ResizeCols(int count)
    {
        count = Math.Max(0, count);
        if (m_colTypes.Count > count)
            m_colTypes.RemoveRange(count, m_colTypes.Count - count);
        while (m_colTypes.Count < count)
            m_colTypes.Add(VarType.VT_NONE);
    }

    public bool SetColType(int index, VarType type)
    {
        if (!Holds(index))
            return false;
        m_colTypes[index] = type;
        return true;
    }

    public VarType GetColType(int index) => Holds(index) ? m_colTypes[index] : VarType.VT_NONE;

    public int GetCols() => m_colTypes.Count;

    /// <summary>A row of zero values. A column without a kind contributes none.</summary>
    public ValueList NewRow()
    {
        ValueList row = ValueList.Get();
        foreach (VarType type in m_colTypes)
            row.Add(type);
        return row;
    }

    /// <summary>Empties a row that has left its table. Others may still hold the list, so it never becomes another row.</summary>
    public void FreeRow(ValueList row) => row.Clear();

    private bool Holds(int index) => (uint)index < (uint)m_colTypes.Count;
}
