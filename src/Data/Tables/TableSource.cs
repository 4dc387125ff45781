using System.IO;
using System.Linq;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Orrin.Data.Tables;

/// <summary>
/// The tables as people write them: a folder with a JSON file for each, which lists the rows. A table without a file has no rows.
/// The packer stores these tables for the game; the local server reads them as they are.
/// </summary>
public sealed class TableSource(string folder)
{
    private static readonly JsonDocumentOptions _fileOptions = new()
    {
        CommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        AllowDuplicateProperties = false,
    };

    private static readonly JsonSerializerOptions _rowOptions = new()
    {
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        RespectNullableAnnotations = true,
        Converters = { new JsonStringEnumConverter() },
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { KeepWrittenColumns } },
    };

    private readonly Dictionary<Type, TemplateData> _tables = [];

    /// <summary>Every table that is stored for the game, with the name of its asset.</summary>
    public static IReadOnlyDictionary<Type, string> Assets { get; } =
        (from type in typeof(TableSource).Assembly.GetTypes()
         let asset = type.GetCustomAttribute<AssetAttribute>()
         where asset is not null
         orderby asset.Name
         select (type, asset.Name)).ToDictionary();

    public T Get<T>() where T : TemplateData => (T)Get(typeof(T));

    /// <summary>The table, ready for look-ups. It is read on first use.</summary>
    /// <exception cref="TableException">The file is wrong.</exception>
    public TemplateData Get(Type type)
    {
        if (!_tables.TryGetValue(type, out var table))
        {
            table = Read(type);
            table.Init();
            _tables.Add(type, table);
        }

        return table;
    }

    /// <summary>Reads all tables and answers what is wrong with them: a line for each fault, with file, row and column.</summary>
    public IReadOnlyList<string> FindFaults() => [.. Assets.Keys.SelectMany(FindFaults).Distinct()];

    private IEnumerable<string> FindFaults(Type type)
    {
        try
        {
            var table = Get(type);
            return [.. table.FindFaults().Select(fault => $"{FileOf(type)}: {fault}"), .. FindMissingRows(table)];
        }
        catch (TableException exception)
        {
            return exception.Faults;
        }
    }

    private IEnumerable<string> FindMissingRows(TemplateData table) =>
        from row in table.GetAll().Index()
        from reference in References.Of(row.Item)
        where !reference.Tables.Any(other => Get(other).HasKey(reference.Key))
        select Fault(table.GetType(), row.Index, reference.Column,
            $"\"{reference.Key}\" is no key of {string.Join(" or ", reference.Tables.Select(FileOf))}");

    private TemplateData Read(Type type)
    {
        var table = (TemplateData)Activator.CreateInstance(type)!;
        string path = Path.Combine(folder, FileOf(type));
        if (!File.Exists(path))
            return table;

        var rows = new List<object>();
        var faults = new List<string>();
        foreach (var (index, written) in ReadRows(path, FileOf(type)).Index())
        {
            try
            {
                var row = (ITemplate)(written.Deserialize(table.RowType, _rowOptions) ?? throw new JsonException("a row must be an object."));
                row.Init();
                rows.Add(row);
            }
            catch (JsonException exception)
            {
                faults.Add(Fault(type, index, exception.Path?.TrimStart('$', '.'), exception.Message.Split(" Path: ")[0]));
            }
            catch (Exception exception)
            {
                faults.Add(Fault(type, index, null, $"the derived columns can't be filled. {exception.Message}"));
            }
        }

        if (faults.Count > 0)
            throw new TableException(faults);
        table.Build(rows);
        return table;
    }

    private static JsonElement.ArrayEnumerator ReadRows(string path, string name)
    {
        try
        {
            using var file = File.OpenRead(path);
            return JsonDocument.Parse(file, _fileOptions).RootElement.EnumerateArray();
        }
        catch (Exception exception) when (exception is JsonException or InvalidOperationException)
        {
            throw new TableException([$"{name}: this is no list of rows. {exception.Message}"]);
        }
    }

    /// <summary>Derived columns and run-time values are not for authors: to the reader they are unknown columns.</summary>
    private static void KeepWrittenColumns(JsonTypeInfo type)
    {
        foreach (var column in type.Properties.ToArray())
        {
            var attributes = column.AttributeProvider;
            if (column.Set is null || attributes is null
                || attributes.IsDefined(typeof(DerivedAttribute), true) || attributes.IsDefined(typeof(RunTimeAttribute), true))
                type.Properties.Remove(column);
        }
    }

    private static string FileOf(Type table) => Assets.GetValueOrDefault(table, table.Name) + ".json";

    private static string Fault(Type table, int index, string? column, string what) =>
        $"{FileOf(table)}: row {index + 1}{(string.IsNullOrEmpty(column) ? "" : $", {column}")}: {what}";
}
