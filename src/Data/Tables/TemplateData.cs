namespace Orrin.Data.Tables;

/// <summary>A table of the game's static data.</summary>
public abstract class TemplateData
{
    public abstract Type RowType { get; }

    /// <summary>Readies the rows for look-ups. Running it again gives the same result.</summary>
    public abstract void Init();

    /// <summary>All rows in stored order, also those that repeat a key.</summary>
    public abstract object[] GetAll();

    public bool isEmpty() => GetAll().Length == 0;

    /// <summary>Whether a row has the key that the text gives.</summary>
    public abstract bool HasKey(string text);

    /// <summary>Takes over rows as they were written, each a <see cref="RowType"/> with its derived columns filled.</summary>
    public abstract void Build(IEnumerable<object> rows);

    /// <summary>
    /// What is wrong with the table beyond its single columns, with the row in question: a repeated key, or a row that
    /// the game can't do without.
    /// </summary>
    public abstract IEnumerable<(object? Row, string Fault)> FindFaults();
}
