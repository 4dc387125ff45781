using System.Linq;
using Orrin.Client.Tables;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Util;

/// <summary>Gives a table of the game other rows until disposed.</summary>
internal sealed class TestTable<T> : IDisposable
    where T : TemplateData, new()
{
    private readonly T _table = TemplateManager.GetTemplateData<T>() ?? new T();
    private readonly object[] _rows;

    public TestTable(params ITemplate[] rows)
    {
        TemplateManager.Register(_table);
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
