/*
 * Swaps the rows of the shared table T for a test's own: the constructor saves the present rows
 * before it fills in the given ones, and Dispose builds the table from the saved ones again.
 */
using System.Linq;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Tables;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Util;

/// <summary>Replaces the rows of a table until it is disposed.</summary>
internal sealed class TestTable<T> : IDisposable
    where T : TemplateData
{
    private readonly T _table;
    private readonly object[] _rows;

    public TestTable(params ITemplate[] rows)
    {
        AuthoredTables.Register();
        _table = TemplateManager.GetTemplateData<T>()!;
        _rows = [.. _table.GetAll()];
        Fill(rows);
    }

    public void Dispose() => Fill(_rows);

    private void Fill(IEnumerable<object> rows)
    {
        _table.Build(rows.ToArray());
        _table.Init();
    }
}
