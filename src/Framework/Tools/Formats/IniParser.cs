using System.Globalization;
using System.IO;

namespace Orrin.Framework.Tools.Formats;

/// <summary>An INI file. Sections and keys are case-insensitive.</summary>
public class IniParser
{
    private readonly Dictionary<string, string> _values = [];
    private string? _file;

    /// <summary>Reads the file. A missing file counts as empty.</summary>
    public IniParser(string file, string commentDelimiter = ";")
    {
        CommentDelimiter = commentDelimiter;
        TheFile = file;
    }

    public IniParser()
    {
    }

    /// <summary>A line that begins with it is a comment.</summary>
    public string CommentDelimiter { get; set; } = ";";

    /// <summary>The file; null if it was missing. Setting it reads the file.</summary>
    public string? TheFile
    {
        get => _file;
        set
        {
            _values.Clear();
            _file = File.Exists(value) ? value : null;
            if (_file != null)
                Read(File.ReadLines(_file));
        }
    }

    /// <summary>The value, or the empty text.</summary>
    public string this[string section, string key] => GetValue(section, key);

    public bool TryGetValue(string section, string key, out string value)
    {
        bool found = _values.TryGetValue(Key(section, key), out string? text);
        value = text ?? "";
        return found;
    }

    public string GetValue(string section, string key, string defaultValue = "") =>
        TryGetValue(section, key, out string value) ? value : defaultValue;

    /// <summary>The bounds limit a number from the file, but not the default.</summary>
    public int GetInteger(string section, string key, int defaultValue = 0, int minValue = int.MinValue, int maxValue = int.MaxValue)
    {
        if (!TryGetNumber(section, key, out double number))
            return defaultValue;
        return Math.Min(Math.Max((int)number, minValue), maxValue);
    }

    /// <summary>The bounds limit a number from the file, but not the default.</summary>
    public double GetDouble(
        string section, string key, double defaultValue = 0, double minValue = double.MinValue, double maxValue = double.MaxValue) =>
        TryGetNumber(section, key, out double number) ? Math.Min(Math.Max(number, minValue), maxValue) : defaultValue;

    /// <summary>Every value counts as true, except "0" and those that begin with an f.</summary>
    public bool GetBoolean(string section, string key, bool defaultValue = false)
    {
        if (!TryGetValue(section, key, out string value))
            return defaultValue;
        return value != "0" && !value.StartsWith('f') && !value.StartsWith('F');
    }

    /// <summary>All values of a repeated key, in the order of the file, or null.</summary>
    public string[]? GetAllValues(string section, string key)
    {
        string name = Key(section, key);
        if (!_values.TryGetValue(name, out string? value))
            return null;

        var all = new List<string>();
        for (int number = 2; value != null; number++)
        {
            all.Add(value);
            value = _values.GetValueOrDefault(RepeatedName(name, number));
        }
        return [.. all];
    }

    private void Read(IEnumerable<string> lines)
    {
        string section = "";
        foreach (string raw in lines)
        {
            string line = raw.Trim();
            if (line.Length == 0 || (CommentDelimiter.Length > 0 && line.StartsWith(CommentDelimiter, StringComparison.Ordinal)))
                continue;

            int end = line.IndexOf(']');
            if (line[0] == '[' && end > 0)
                section = line[1..end].Trim();
            else if (line.IndexOf('=') is >= 0 and int separator)
                Store($"[{section}]{line[..separator].Trim()}".ToLowerInvariant(), Unquote(line[(separator + 1)..].Trim()));
        }
    }

    private void Store(string name, string value)
    {
        string free = name;
        for (int number = 2; !_values.TryAdd(free, value); number++)
            free = RepeatedName(name, number);
    }

    private bool TryGetNumber(string section, string key, out double number) =>
        double.TryParse(GetValue(section, key), NumberStyles.Float, CultureInfo.InvariantCulture, out number) && !double.IsNaN(number);

    private static string Key(string section, string key) =>
        (section.StartsWith('[') ? section + key : $"[{section}]{key}").ToLowerInvariant();

    private static string RepeatedName(string name, int number) => $"{name}~{number}";

    private static string Unquote(string value) => value.Length > 1 && value[0] == '"' && value[^1] == '"' ? value[1..^1] : value;
}
