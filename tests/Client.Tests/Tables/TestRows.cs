using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Tables;

internal static class TestRows
{
    /// <summary>The row with its derived columns.</summary>
    public static T Built<T>(T row) where T : ITemplate
    {
        row.Init();
        return row;
    }

    /// <summary>A table of the rows, ready for look-ups.</summary>
    public static T Table<T>(params object[] rows) where T : TemplateData, new()
    {
        var table = new T();
        table.Build(rows);
        table.Init();
        return table;
    }
}
