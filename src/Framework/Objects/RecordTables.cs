using System.Diagnostics.CodeAnalysis;

namespace Orrin.Framework.Objects;

/// <summary>A record table as the server describes it.</summary>
public class RecData
{
    public string strName = "";
    public int nCols;

    /// <summary>The type of each column, one of <see cref="OuterDataType"/>.</summary>
    public Dictionary<int, int> ColTypes = [];

    /// <summary>Sets a column's type. False if it already has one.</summary>
    public bool AddRecColType(int index, int type) => ColTypes.TryAdd(index, type);

    public int GetColType(int index) => ColTypes.GetValueOrDefault(index, OuterDataType.OUTER_TYPE_UNKNOWN);
}

/// <summary>The record tables that objects can have. Server messages refer to them by their index here.</summary>
public class RecordTables
{
    private string? _recordMd5;
    private List<RecData>? _recList;

    public static RecordTables Instance { get; } = new();

    public void Initilize(string digest, List<RecData> records)
    {
        _recordMd5 = digest;
        _recList = records;
    }

    /// <inheritdoc cref="PropertyTables.GetMd5"/>
    public string? GetMd5() => _recordMd5;

    public List<RecData>? GetRecTables() => _recList;

    public bool GetRecByIndex(int index, [NotNullWhen(true)] out RecData? record)
    {
        record = (uint)index < (uint)(_recList?.Count ?? 0) ? _recList![index] : null;
        return record != null;
    }
}
