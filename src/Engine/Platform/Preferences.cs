using System.IO;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Orrin.Engine.Platform;

/// <summary>
/// Small values that the program remembers on this machine. Each change is saved at once, beside those that other running games have made.
/// Secrets belong into <see cref="SecretStore"/>.
/// </summary>
public static class Preferences
{
    private static readonly JsonSerializerOptions s_layout = new() { WriteIndented = true };

    /// <summary>Nobody could say which of two values with one name holds.</summary>
    private static readonly JsonDocumentOptions s_strict = new() { AllowDuplicateProperties = false };

    private static JsonObject? s_values;
    private static string s_file = "";

    private static JsonObject Values
    {
        get
        {
            string file = Path.Combine(Folders.UserData, "preferences.json");
            if (s_values == null || s_file != file)
                (s_file, s_values) = (file, Read(file));
            return s_values;
        }
    }

    public static bool Has(string key) => Values.ContainsKey(key);

    /// <summary>The default stands for a missing value and for one of another kind.</summary>
    public static int GetInt(string key, int otherwise = 0) =>
        Values[key] is JsonValue value && value.TryGetValue(out int number) ? number : otherwise;

    /// <inheritdoc cref="GetInt"/>
    public static float GetFloat(string key, float otherwise = 0) =>
        Values[key] is JsonValue value && value.TryGetValue(out float number) ? number : otherwise;

    /// <inheritdoc cref="GetInt"/>
    public static string GetText(string key, string otherwise = "") =>
        Values[key] is JsonValue value && value.TryGetValue(out string? text) ? text : otherwise;

    /// <summary>A text that is made once for all games that run here: the first to ask for it decides.</summary>
    public static string GetOrAdd(string key, string first)
    {
        if (GetText(key).Length == 0)
            Change(values => values[key] = GetText(key) is { Length: > 0 } known ? known : first);
        return GetText(key, first);
    }

    /// <summary>False when it can't be saved, and so lasts only until the program ends.</summary>
    public static bool Set(string key, int value) => Store(key, value);

    /// <inheritdoc cref="Set(string, int)"/>
    public static bool Set(string key, float value) => Store(key, value);

    /// <inheritdoc cref="Set(string, int)"/>
    public static bool Set(string key, string value) => Store(key, value);

    public static void Delete(string key)
    {
        if (Has(key))
            Change(values => values.Remove(key));
    }

    private static bool Store(string key, JsonNode value) =>
        JsonNode.DeepEquals(Values[key], value) || Change(values => values[key] = value);

    /// <summary>Another game may have written since we have read.</summary>
    private static bool Change(Action<JsonObject> change)
    {
        using var turn = FileTurn.Take(s_file);
        s_values = Read(s_file);
        change(s_values);
        return Save();
    }

    /// <summary>Through a second file, so that a crash leaves the old values or the new ones.</summary>
    private static bool Save()
    {
        try
        {
            File.WriteAllText(s_file + ".new", Values.ToJsonString(s_layout));
            File.Move(s_file + ".new", s_file, overwrite: true);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Faults.Report($"preferences can't be saved: {error.Message}");
            return false;
        }
    }

    private static JsonObject Read(string file)
    {
        try
        {
            return File.Exists(file) ? JsonNode.Parse(File.ReadAllText(file), documentOptions: s_strict) as JsonObject ?? [] : [];
        }
        catch (JsonException error)
        {
            // Somebody may still save what is in it.
            File.Move(file, file + ".damaged", overwrite: true);
            Faults.Report($"preferences can't be read and begin anew: {error.Message}");
            return [];
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Faults.Report($"preferences can't be read: {error.Message}");
            return s_file == file && s_values != null ? s_values : [];
        }
    }
}
