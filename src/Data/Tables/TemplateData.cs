namespace Orrin.Data.Tables;

/// <summary>A table of the game's static data.</summary>
public abstract class TemplateData
{
    public abstract Type RowType { get; }

    /// <summary>Prepares the rows for lookups. It can be called again.</summary>
    public abstract void Init();

    /// <summary>All rows in stored order, also those that repeat a key.</summary>
    public abstract object[] GetAll();

    public bool isEmpty() => GetAll().Length == 0;

    /// <summary>Whether a row has the key that the text gives.</summary>
    public abstract bool HasKey(string text);

    /// <summary>Fills the table from the rows of its files. Each is a <see cref="RowType"/> whose derived columns are filled.</summary>
    public abstract void Build(IEnumerable<object> rows);

    /// <summary>
    /// Errors of the table beyond single columns, with the row in question: a repeated key, or a missing row that the game needs.
    /// </summary>
    public abstract IEnumerable<(object? Row, string Fault)> FindFaults();
}
