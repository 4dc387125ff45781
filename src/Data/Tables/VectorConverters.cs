/*
 * Turns JSON arrays into vectors for table columns. Both converters let the serializer read a
 * whole float array and then match its exact length, so a shorter or longer array, or a null one,
 * ends in a JsonException. They serve only for reading.
 */
using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Orrin.Data.Tables;

/// <summary>Points are written as [right, up, forwards].</summary>
internal sealed class PointConverter : JsonConverter<Vector3>
{
    /// <summary>
    /// [1, 2.5, 3] gives x = 1, y = 2.5 and z = 3, while [1, 2] throws.
    /// </summary>
    public override Vector3 Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
        JsonSerializer.Deserialize<float[]>(ref reader, options) is [var x, var y, var z]
            ? new(x, y, z)
            : throw new JsonException("three numbers are needed");

    /// <summary>
    /// Rows with points can be loaded but not saved with this converter.
    /// </summary>
    public override void Write(Utf8JsonWriter writer, Vector3 value, JsonSerializerOptions options) => throw new NotSupportedException();
}

/// <summary>Colours are written as [red, green, blue, opacity], up to 1.</summary>
internal sealed class ColourConverter : JsonConverter<Vector4>
{
    public override Vector4 Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
        JsonSerializer.Deserialize<float[]>(ref reader, options) is [var r, var g, var b, var a]
            ? new(r, g, b, a)
            : throw new JsonException("four numbers are needed");

    public override void Write(Utf8JsonWriter writer, Vector4 value, JsonSerializerOptions options) => throw new NotSupportedException();
}
