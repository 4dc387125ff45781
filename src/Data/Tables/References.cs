/*
 * Walks the properties of a row by reflection and yields each key that a column marked with KeyOf
 * contains, with the column's path and the tables to search. ColumnsOf finds the columns, going
 * down into lists of records, and Keys takes the values apart. Both are lazy, so the row is read
 * while the caller enumerates.
 */
using System.Collections;
using System.Linq;
using System.Reflection;

namespace Orrin.Data.Tables;

/// <summary>Finds the keys of other tables in a row and in the records that it holds.</summary>
internal static class References
{
    public static IEnumerable<(string Column, string Key, IReadOnlyList<Type> Tables)> Of(object row) =>
        from found in ColumnsOf(row)
        let keyOf = found.Column.GetCustomAttribute<KeyOfAttribute>()
        where keyOf is not null
        from key in Keys(found.Column.GetValue(found.Owner))
        select (found.Path, key, keyOf.Tables);

    private static IEnumerable<(object Owner, PropertyInfo Column, string Path)> ColumnsOf(object record, string path = "")
    {
        foreach (var column in record.GetType().GetProperties().Where(column => column.CanWrite))
        {
            yield return (record, column, path + column.Name);
            if (!HoldsRecords(column.PropertyType) || column.GetValue(record) is not IEnumerable records)
                continue;

            // The index goes into the path, so a column inside the second record reads like
            // "childs[1].str".
            foreach (var (index, inner) in records.Cast<object>().Index())
            {
                foreach (var found in ColumnsOf(inner, $"{path}{column.Name}[{index}]."))
                    yield return found;
            }
        }
    }

    /// <summary>
    /// Strings are classes too, but their lists hold plain values, which Keys handles.
    /// </summary>
    private static bool HoldsRecords(Type type)
    {
        var element = type.IsArray ? type.GetElementType() : type.GetGenericArguments().FirstOrDefault();
        return element is { IsClass: true } && element != typeof(string);
    }

    /// <summary>
    /// Zero means no reference. "a:2,b;c" gives a, b and c, as the part after a colon is dropped.
    /// Strings must be matched before IEnumerable, or they would be taken apart into characters.
    /// </summary>
    private static IEnumerable<string> Keys(object? value) => value switch
    {
        null or 0 or "0" => [],
        string text => text.Split([',', ';'], StringSplitOptions.RemoveEmptyEntries).Select(entry => entry.Split(':')[0]),
        IEnumerable list => list.Cast<object?>().SelectMany(Keys),
        _ => [$"{value}"],
    };
}
