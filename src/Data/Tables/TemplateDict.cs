using System.Globalization;
using System.Linq;
using Orrin.Framework.Tools;

namespace Orrin.Data.Tables;

/// <summary>A table whose rows are found by key. All users share the rows and see changes to them.</summary>
public abstract class TemplateDict<K, Row> : TemplateData
    where K : notnull
    where Row : class, ITemplate<K>
{
    private readonly OrderedDictionary<K, Row> _rowsByKey = [];

    /// <summary>The rows in stored order: all that is stored of a table.</summary>
    public Row[] data { get; set; } = [];

    public override Type RowType => typeof(Row);

    public override void Init()
    {
        _rowsByKey.Clear();
        foreach (var (index, row) in data.Index())
        {
            if (_rowsByKey.TryAdd(row.GetKey(), row))
                OnRowFinished(row);
            else
                LogSystem.LogWarningFormat("Dumplicated key {0} at {1} template, row {2}", row.GetKey(), typeof(Row).Name, index + 1);
        }

        OnFinished();
    }

    /// <summary>
    /// Runs for each row that <see cref="GetTemplate"/> can find, in stored order: the place to fill a table's own index.
    /// </summary>
    protected virtual void OnRowFinished(Row row) { }

    protected virtual void OnFinished() { }

    /// <summary>The row with the key, or null. Where a row may well be missing, use <see cref="Find"/>, which logs no warning.</summary>
    public Row? GetTemplate(K? entry)
    {
        var row = Find(entry);
        if (row is null && entry is not (null or ""))
            LogSystem.LogWarningFormat("Can't find data with {0} at {1} template", entry, typeof(Row).Name);
        return row;
    }

    public Row? Find(K? entry) => entry is null ? null : _rowsByKey.GetValueOrDefault(entry);

    public bool HasTemplate(K? entry) => entry is not null && _rowsByKey.ContainsKey(entry);

    public override Row[] GetAll() => data;

    /// <summary>The first row that fits. Of rows with the same key, only the first counts.</summary>
    public Row? Query(Func<Row, bool>? func) => func is null ? null : _rowsByKey.Values.FirstOrDefault(func);

    /// <summary>Every row that fits, in stored order. Of rows with the same key, only the first counts.</summary>
    public Row[] QueryAll(Func<Row, bool>? func) => func is null ? [] : [.. _rowsByKey.Values.Where(func)];

    /// <summary>Calls the action for every row, in stored order. Of rows with the same key, only the first counts.</summary>
    public void Visit(Action<Row>? func)
    {
        foreach (var row in _rowsByKey.Values)
            func?.Invoke(row);
    }

    /// <summary>Takes the rows from the standard XML form of a list of them.</summary>
    public void BuildString(string text) => data = [.. (List<Row>)PluginXmlUtil.Deserialize(typeof(List<Row>), text)!];

    public override bool HasKey(string text) => text is K key
        ? HasTemplate(key)
        : int.TryParse(text, CultureInfo.InvariantCulture, out int number) && number is K numeric && HasTemplate(numeric);

    public override void Build(IEnumerable<object> rows) => data = [.. rows.Cast<Row>()];

    public override IEnumerable<(object? Row, string Fault)> FindFaults() =>
        from same in data.GroupBy(row => row.GetKey())
        from repeated in same.Skip(1)
        select ((object?)repeated, $"the key \"{same.Key}\" is taken");
}
