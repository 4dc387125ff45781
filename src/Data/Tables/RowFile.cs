using System.IO;
using System.Linq;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Orrin.Data.Tables;

/// <summary>Reads a file of rows: JSON, or lines of keys and values for texts.</summary>
internal static class RowFile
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

    /// <summary>A function for each row that reads it, so that one wrong row doesn't hide the others.</summary>
    /// <exception cref="TableException">The file holds no rows at all.</exception>
    public static IEnumerable<Func<ITemplate>> Read(string file, Type rowType)
    {
        if (rowType == typeof(TxtTemplate))
            return TxtTemplate.Read(File.ReadAllText(file)).Select(text => (Func<ITemplate>)(() => text));

        try
        {
            using var stream = File.OpenRead(file);
            return JsonDocument.Parse(stream, _fileOptions).RootElement.EnumerateArray()
                .Select(row => (Func<ITemplate>)(() => (ITemplate)row.Deserialize(rowType, _rowOptions)!));
        }
        catch (Exception exception) when (exception is JsonException or InvalidOperationException)
        {
            throw new TableException([$"{Path.GetFileName(file)}: this is no list of rows. {exception.Message}"]);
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
}
