using System.IO;
using System.Linq;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Orrin.Engine.Platform;

/// <summary>
/// Small values that the program keeps on this machine. Each change is saved at once and keeps the changes of other running copies. Secrets
/// belong in <see cref="SecretStore"/>.
/// </summary>
public static class Preferences
{
    private static readonly JsonSerializerOptions s_writeOptions = new() { WriteIndented = true };

    /// <summary>Rejects duplicate names, since it would be unclear which value applies.</summary>
    private static readonly JsonDocumentOptions s_readOptions = new() { AllowDuplicateProperties = false };

    private static JsonObject? s_values;
    private static string s_file = "";
    private static bool s_hasSaveFailed;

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

    /// <summary>Returns the default if there is no value of this type.</summary>
    public static int GetInt(string key, int defaultValue = 0) =>
        Values[key] is JsonValue value && value.TryGetValue(out int number) ? number : defaultValue;

    /// <inheritdoc cref="GetInt"/>
    public static float GetFloat(string key, float defaultValue = 0) =>
        Values[key] is JsonValue value && value.TryGetValue(out float number) ? number : defaultValue;

    /// <inheritdoc cref="GetInt"/>
    public static string GetText(string key, string defaultValue = "") =>
        Values[key] is JsonValue value && value.TryGetValue(out string? text) ? text : defaultValue;

    /// <summary>A text that all running copies share: the first one that asks for it sets it.</summary>
    public static string GetOrAdd(string key, string first)
    {
        if (GetText(key).Length == 0)
            Change(values => values[key] = GetText(key) is { Length: > 0 } existing ? existing : first);
        return GetText(key, first);
    }

    /// <summary>Returns false if saving fails. The value then gets lost, at the latest when the program ends.</summary>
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

    /// <summary>Copies all values whose keys begin or end with a name, such as a role's, for its new name.</summary>
    public static void CopyToNewName(string name, string newName) => Change(values =>
    {
        foreach (var (key, value) in values.ToArray())
        {
            if (key.StartsWith(name, StringComparison.Ordinal))
                values[newName + key[name.Length..]] = value?.DeepClone();
            else if (key.EndsWith(name, StringComparison.Ordinal))
                values[key[..^name.Length] + newName] = value?.DeepClone();
        }
    });

    private static bool Store(string key, JsonNode value) =>
        (JsonNode.DeepEquals(Values[key], value) && !s_hasSaveFailed) || Change(values => values[key] = value);

    /// <summary>Reads the file again first, since other copies may have changed it.</summary>
    private static bool Change(Action<JsonObject> change)
    {
        using var fileLock = FileLock.Acquire(s_file);
        s_values = Read(s_file);
        change(s_values);
        s_hasSaveFailed = !Save();
        return !s_hasSaveFailed;
    }

    /// <summary>Writes a second file first, so that a crash leaves either the old values or the new ones.</summary>
    private static bool Save()
    {
        try
        {
            File.WriteAllText(s_file + ".new", Values.ToJsonString(s_writeOptions));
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
            return File.Exists(file) ? JsonNode.Parse(File.ReadAllText(file), documentOptions: s_readOptions) as JsonObject ?? [] : [];
        }
        catch (JsonException error)
        {
            Faults.Report($"preferences can't be read and are reset: {error.Message}");
            KeepDamaged(file);
            return [];
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Faults.Report($"preferences can't be read: {error.Message}");
            return s_file == file && s_values != null ? s_values : [];
        }
    }

    /// <summary>Renames a damaged file, since its values may be rescued.</summary>
    private static void KeepDamaged(string file)
    {
        try
        {
            File.Move(file, file + ".damaged", overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Faults.Report($"damaged preferences can't be renamed: {error.Message}");
        }
    }
}
