using System.IO;
using System.Linq;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Orrin.Data.Tables;

/// <summary>Reads a file of rows: JSON, or lines of keys and values for texts.</summary>
internal static class RowFile
{
    private static readonly JsonDocumentOptions s_fileOptions = new()
    {
        CommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        AllowDuplicateProperties = false,
    };

    private static readonly JsonSerializerOptions s_rowOptions = new()
    {
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        RespectNullableAnnotations = true,
        ReadCommentHandling = s_fileOptions.CommentHandling,
        AllowTrailingCommas = s_fileOptions.AllowTrailingCommas,
        Converters = { new JsonStringEnumConverter(), new PointConverter(), new ColourConverter() },
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { KeepWrittenColumns } },
    };

    /// <summary>
    /// For each row, returns a function that reads it, so that one invalid row doesn't hide the others. Call each function before
    /// requesting the next.
    /// </summary>
    /// <exception cref="JsonException">The file isn't a list of rows.</exception>
    public static IEnumerable<Func<ITemplate>> Read(string file, Type rowType)
    {
        if (rowType == typeof(TxtTemplate))
        {
            foreach (var text in TxtTemplate.Read(File.ReadAllText(file)))
                yield return () => text;
            yield break;
        }

        using var stream = File.OpenRead(file);
        using var list = JsonDocument.Parse(stream, s_fileOptions);
        if (list.RootElement.ValueKind != JsonValueKind.Array)
            throw new JsonException("The rows must stand between [ and ].");
        foreach (var row in list.RootElement.EnumerateArray())
            yield return () => (ITemplate)row.Deserialize(rowType, s_rowOptions)!;
    }

    /// <summary>Describes an error for the author of the row, if possible without the terms of the parser.</summary>
    public static string Explain(JsonException fault, Type rowType)
    {
        string column = fault.Path?.TrimStart('$', '.') ?? "";
        string reason = fault.Message.Split(" Path: ")[0];
        if (column.AsSpan().ContainsAny('.', '['))
            return $"{column}: {reason}";

        var known = s_rowOptions.GetTypeInfo(rowType).Properties.FirstOrDefault(property => property.Name == column);
        return $"{column}: {(known is null ? "there is no such column" : ExpectedValue(known.PropertyType) ?? reason)}";
    }

    private static string? ExpectedValue(Type column) => Type.GetTypeCode(column) switch
    {
        _ when column.IsEnum => $"one of {string.Join(", ", Enum.GetNames(column))} is needed",
        TypeCode.String => "a text in quotes is needed",
        TypeCode.Boolean => "true or false is needed",
        TypeCode.Single or TypeCode.Double => "a number is needed",
        TypeCode.Object => null,
        _ => "a whole number is needed",
    };

    /// <summary>The line on which a row begins; 0 for texts.</summary>
    public static int LineOf(string file, Type rowType, int row)
    {
        if (rowType == typeof(TxtTemplate))
            return 0;
        ReadOnlySpan<byte> json = Encoding.UTF8.GetBytes(File.ReadAllText(file));
        var reader = new Utf8JsonReader(json,
            new JsonReaderOptions { CommentHandling = s_fileOptions.CommentHandling, AllowTrailingCommas = true });
        reader.Read();
        reader.Read();
        for (; row > 0; row--)
        {
            reader.Skip();
            reader.Read();
        }

        return 1 + json[..(int)reader.TokenStartIndex].Count((byte)'\n');
    }

    /// <summary>Removes derived columns and run-time values, so that they count as unknown columns in a file.</summary>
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
