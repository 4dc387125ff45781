using System.Linq;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>A table of rows that belongs to an object.</summary>
public sealed class Record
{
    private readonly Replica _owner;
    private readonly List<object[]> _rows = [];

    internal Record(Replica owner, string name)
    {
        _owner = owner;
        Name = name;
    }

    public string Name { get; }

    public int Count => _rows.Count;

    internal IReadOnlyList<object[]> Rows => _rows;

    /// <summary>Whether the rows may have changed since this was last reset.</summary>
    internal bool HasChanged { get; set; }

    public T Get<T>(int row, int column) => (T)_rows[row][column];

    /// <summary>The first row that has this value in the column, or -1.</summary>
    public int Find(int column, object value) => _rows.FindIndex(row => row[column].Equals(value));

    /// <summary>A value of the row with this key. Keys are in the first column.</summary>
    /// <param name="defaultValue">Returned if there is no such row.</param>
    public T ValueOf<T>(object key, int column, T defaultValue) => Find(0, key) is >= 0 and var row ? Get<T>(row, column) : defaultValue;

    /// <summary>Replaces the row with the same key, or adds it. Keys are in the first column.</summary>
    public void Put(params object[] row)
    {
        int index = Find(0, row[0]);
        if (index < 0)
        {
            Add(row);
            return;
        }
        object[] converted = _owner.Descriptions.FitRow(Name, row);
        for (int column = 1; column < row.Length; column++)
        {
            if (!converted[column].Equals(_rows[index][column]))
                Set(index, column, converted[column]);
        }
    }

    public void Add(params object[] row)
    {
        _rows.Add(_owner.Descriptions.FitRow(Name, row));
        _owner.RecordChanged(this, () => ServerMessages.RecordRows(_owner, this, _rows.Count - 1, 1));
    }

    public void Set(int row, int column, object value)
    {
        int[] types = _owner.Descriptions.Record(Name).Types;
        _rows[row][column] = WireValue.Fit(value, types[column], Name);
        _owner.RecordChanged(this, () => ServerMessages.RecordCell(_owner, this, row, column));
    }

    public void RemoveAt(int row)
    {
        _rows.RemoveAt(row);
        _owner.RecordChanged(this, () => ServerMessages.RecordRowRemoved(_owner, this, row));
    }

    /// <summary>Replaces all rows, or changes nothing if one of the new rows doesn't fit.</summary>
    internal void Replace(object[][] newRows)
    {
        object[][] converted = Array.ConvertAll(newRows, row => _owner.Descriptions.FitRow(Name, row));
        if (converted.Length == _rows.Count && converted.Zip(_rows).All(static pair => pair.First.SequenceEqual(pair.Second)))
            return;
        Clear();
        _rows.AddRange(converted);
        if (_rows.Count > 0)
            _owner.RecordChanged(this, () => ServerMessages.RecordRows(_owner, this, 0, _rows.Count));
    }

    public void Clear()
    {
        if (_rows.Count == 0)
            return;
        _rows.Clear();
        _owner.RecordChanged(this, () => ServerMessages.RecordCleared(_owner, this));
    }
}
