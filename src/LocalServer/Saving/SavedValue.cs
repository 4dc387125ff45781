/*
 * Keeps the exact type of values declared only as object through JSON, for the serializer options
 * of the save classes. TextOf chooses the letter and the switch in Read undoes it, so the two must
 * change together. Both use the invariant culture, so that a save reads the same under other
 * regional settings.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Orrin.Framework.Values;

namespace Orrin.LocalServer.Saving;

/// <summary>
/// Saves a value of a property or a cell with its type: 32-bit integers as they are, all others as a text that begins with a letter for the
/// type.
/// </summary>
internal sealed class SavedValue : JsonConverter<object>
{
    public override object Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
    {
        // Throws a FormatException beyond the 32-bit range; a long 5 arrives as "L5" instead.
        if (reader.TokenType == JsonTokenType.Number)
            return reader.GetInt32();
        CultureInfo culture = CultureInfo.InvariantCulture;
        // Guarantees that text[0] exists. A lone "T" passes and gives an empty string.
        string text = reader.GetString() is { Length: > 0 } any ? any : throw new JsonException("a value has no type");
        return text[0] switch
        {
            'L' => long.Parse(text.AsSpan(1), culture),
            'F' => float.Parse(text.AsSpan(1), culture),
            'D' => double.Parse(text.AsSpan(1), culture),
            'T' => text[1..],
            'W' => new WideStr(text[1..]),
            _ => throw new JsonException($"no type of values is called {text[0]}"),
        };
    }

    public override void Write(Utf8JsonWriter writer, object value, JsonSerializerOptions options)
    {
        if (value is int number)
            writer.WriteNumberValue(number);
        else
            writer.WriteStringValue(TextOf(value));
    }

    /// <summary>
    /// R lets floating-point numbers return unchanged: 0.1f becomes "F0.1". Another type throws,
    /// which ends the serialization of the whole document.
    /// </summary>
    private static string TextOf(object value) => value switch
    {
        long number => string.Create(CultureInfo.InvariantCulture, $"L{number}"),
        float number => string.Create(CultureInfo.InvariantCulture, $"F{number:R}"),
        double number => string.Create(CultureInfo.InvariantCulture, $"D{number:R}"),
        WideStr text => "W" + text.Content,
        string text => "T" + text,
        _ => throw new ArgumentException($"{value.GetType().Name} can't be saved"),
    };
}
