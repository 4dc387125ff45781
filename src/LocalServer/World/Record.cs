using System.Linq;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>A table of rows that belongs to an object. Its first row settles the types of its columns.</summary>
public sealed class Record
{
    private readonly Replica owner;
    private readonly List<object[]> rows = [];

    internal Record(Replica owner, string name)
    {
        this.owner = owner;
        Name = name;
    }

    public string Name { get; }

    public int Count => rows.Count;

    internal IReadOnlyList<object[]> Rows => rows;

    /// <summary>Whether any row has changed since that was last taken back.</summary>
    internal bool HasChanged { get; set; }

    public T Get<T>(int row, int column) => (T)rows[row][column];

    /// <summary>The first row whose column holds the value, or -1.</summary>
    public int Find(int column, object value) => rows.FindIndex(row => row[column].Equals(value));

    /// <summary>What stands in the row of a key, which is in the first column.</summary>
    /// <param name="missing">The answer when there is no such row.</param>
    public T Of<T>(object key, int column, T missing) => Find(0, key) is >= 0 and var row ? Get<T>(row, column) : missing;

    /// <summary>Puts a row in place of the one with the same key, which is in the first column, or adds it.</summary>
    public void Put(params object[] row)
    {
        int place = Find(0, row[0]);
        if (place < 0)
        {
            Add(row);
            return;
        }
        object[] fitting = owner.Descriptions.FitRow(Name, row);
        for (int column = 1; column < row.Length; column++)
        {
            if (!fitting[column].Equals(rows[place][column]))
                Set(place, column, fitting[column]);
        }
    }

    public void Add(params object[] row)
    {
        rows.Add(owner.Descriptions.FitRow(Name, row));
        owner.RecordChanged(this, () => ServerMessages.RecordRows(owner, this, rows.Count - 1, 1));
    }

    public void Set(int row, int column, object value)
    {
        int[] types = owner.Descriptions.Record(Name).Types;
        rows[row][column] = WireValue.Fit(value, types[column], Name);
        owner.RecordChanged(this, () => ServerMessages.RecordCell(owner, this, row, column));
    }

    public void RemoveAt(int row)
    {
        rows.RemoveAt(row);
        owner.RecordChanged(this, () => ServerMessages.RecordRowRemoved(owner, this, row));
    }

    /// <summary>Puts other rows in place of all that are there, or changes nothing if one of them doesn't fit.</summary>
    internal void Replace(object[][] others)
    {
        object[][] fitting = Array.ConvertAll(others, row => owner.Descriptions.FitRow(Name, row));
        if (fitting.Length == rows.Count && fitting.Zip(rows).All(static pair => pair.First.SequenceEqual(pair.Second)))
            return;
        Clear();
        rows.AddRange(fitting);
        if (rows.Count > 0)
            owner.RecordChanged(this, () => ServerMessages.RecordRows(owner, this, 0, rows.Count));
    }

    public void Clear()
    {
        if (rows.Count == 0)
            return;
        rows.Clear();
        owner.RecordChanged(this, () => ServerMessages.RecordCleared(owner, this));
    }
}
