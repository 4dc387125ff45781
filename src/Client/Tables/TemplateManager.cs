using Orrin.Data.Tables;

namespace Orrin.Client.Tables;

/// <summary>Holds the static tables for the whole run, one for each table class.</summary>
public static class TemplateManager
{
    private static readonly Dictionary<Type, TemplateData> _tables = [];

    public static IReadOnlyDictionary<Type, TemplateData> TemplateDataDic => _tables;

    /// <summary>The table, or null when it isn't loaded.</summary>
    public static T? GetTemplateData<T>() where T : TemplateData => (T?)_tables.GetValueOrDefault(typeof(T));

    /// <summary>Adds a table that is ready for look-ups. The first of a class stays.</summary>
    public static void Register(TemplateData table) => _tables.TryAdd(table.GetType(), table);
}
