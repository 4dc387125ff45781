using System.Text.Encodings.Web;
using System.Text.Json;

namespace Orrin.Framework.Tools.Formats;

/// <summary>Flat parameters as a JSON object.</summary>
public static class JsonUtil
{
    private static readonly JsonSerializerOptions s_readable = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    public static string DictionaryToJsonParams(IDictionary<string, string> maps) => JsonSerializer.Serialize(maps, s_readable);

    /// <summary>
    /// All members as text: "True" or "False" for a boolean, the JSON text for a nested value. Throws if the text isn't a JSON object.
    /// </summary>
    public static Dictionary<string, string> JsonParamsToDictionary(string json)
    {
        using var document = JsonDocument.Parse(json);
        if (document.RootElement.ValueKind != JsonValueKind.Object)
            throw new JsonException("A JSON object is expected.");

        var values = new Dictionary<string, string>();
        foreach (JsonProperty member in document.RootElement.EnumerateObject())
        {
            values[member.Name] = member.Value.ValueKind switch
            {
                JsonValueKind.True => bool.TrueString,
                JsonValueKind.False => bool.FalseString,
                _ => member.Value.ToString(),
            };
        }
        return values;
    }
}
