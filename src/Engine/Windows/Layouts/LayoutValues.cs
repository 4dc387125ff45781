/*
 * Converts the text of an attribute to the type of the member it is meant for. Read chooses the
 * conversion by type and leaves numbers, colours and enum names to the helpers. Text that doesn't
 * fit ends in a FormatException with a message such as "must be a number", which LayoutReader puts
 * behind the attribute's name and value.
 */
using System.Globalization;
using System.Linq;
using System.Numerics;
using Orrin.Engine.Storage;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Windows.Layouts;

/// <summary>Reads the values of attributes.</summary>
public static class LayoutValues
{
    /// <summary>The atlas for sprites that are named without one.</summary>
    private const string IconAtlas = "Local/Icons.atlas#";

    private static readonly Dictionary<string, Color> s_colors = typeof(Palette).GetFields()
        .Where(field => field.FieldType == typeof(Color))
        .ToDictionary(field => field.Name, field => (Color)field.GetValue(null)!, StringComparer.OrdinalIgnoreCase);

    /// <exception cref="FormatException">The text isn't a valid value.</exception>
    public static object Read(string text, Type type)
    {
        // A nullable type would fail the checks below, such as IsPrimitive, so its inner type is
        // used.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string))
            return text;
        if (type == typeof(bool))
            return text switch { "true" => true, "false" => false, _ => throw new FormatException("must be true or false") };
        if (type == typeof(Color))
            return ReadColor(text);
        if (type == typeof(Margins))
            return ReadMargins(text);
        if (type.IsEnum)
            return ReadName(text, type);
        // "coin" becomes "Local/Icons.atlas#coin". A name with # states its own atlas and is left
        // to the next check.
        if (type == typeof(Sprite) && !text.Contains('#'))
            return new AssetPath(IconAtlas + text);
        if (type.IsAssignableTo(typeof(EngineObject)))
            return new AssetPath(text);
        if (type.IsPrimitive)
            return ReadNumber(text, type);
        // One number counts for both axes: "64" gives (64, 64).
        if (type == typeof(Vector2))
            return ReadNumbers(text, 1, 2) is [var x, var y] ? new Vector2(x, y) : new Vector2(ReadNumbers(text, 1, 2)[0]);
        // Commas separate the points here, so only spaces can separate the numbers of a point: "0
        // 0, 10 5" gives two points, but "0,0,10,5" gives four, each from one number.
        if (type == typeof(Vector2[]))
            return text.Split(',').Select(static point => (Vector2)Read(point, typeof(Vector2))).ToArray();
        if (type == typeof(Vector3))
            return new Vector3(ReadNumbers(text, 3));
        if (type == typeof(Vector4))
            return new Vector4(ReadNumbers(text, 4));
        throw new FormatException($"can't be written in a layout: it is a {type.Name}");
    }

    /// <summary>One number for all sides, two for left and right and for top and bottom, or four, clockwise from the left.</summary>
    public static Margins ReadMargins(string text) => ReadNumbers(text, 1, 2, 4) switch
    {
        [var all] => new(all),
        [var across, var upright] => new(across, upright, across, upright),
        [var left, var top, var right, var bottom] => new(left, bottom, right, top),
        _ => default,
    };

    /// <summary>
    /// The counts are the lengths allowed, and callers rely on getting one of them. Spaces and
    /// commas are equal and empty parts are dropped, so "1, 2" has two numbers.
    /// </summary>
    public static float[] ReadNumbers(string text, params int[] counts)
    {
        string[] parts = text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
        float[] numbers = [.. parts.Select(part => (float)ReadNumber(part, typeof(float)))];
        return Array.IndexOf(counts, numbers.Length) >= 0 ? numbers
            : throw new FormatException($"must be {string.Join(" or ", counts)} numbers");
    }

    private static object ReadNumber(string text, Type type)
    {
        try
        {
            return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        }
        catch (Exception error) when (error is FormatException or OverflowException)
        {
            // An overflow, such as 300 for a byte, becomes a FormatException too, the only kind
            // that LayoutReader reports as a fault.
            throw new FormatException("must be a number", error);
        }
    }

    /// <summary>
    /// Hyphens and case don't matter, so "top-left" fits a member TopLeft. Enum.TryParse also
    /// accepts numbers, and IsDefined refuses those that match no member.
    /// </summary>
    private static object ReadName(string text, Type type) =>
        Enum.TryParse(type, text.Replace("-", ""), ignoreCase: true, out object? value) && Enum.IsDefined(type, value)
            ? value
            : throw new FormatException($"must be one of {string.Join(", ", Enum.GetNames(type))}");

    /// <summary>"#RRGGBB", "#RRGGBBAA" or a name of the palette, which can be followed by an opacity: "gold 0.5".</summary>
    private static Color ReadColor(string text)
    {
        if (Color.TryParse(text, out var color))
            return color;
        string[] parts = text.Split(' ');
        if (parts.Length > 2 || !s_colors.TryGetValue(parts[0].Replace("-", ""), out color))
            throw new FormatException($"must be #RRGGBB, #RRGGBBAA or one of {string.Join(", ", s_colors.Keys)}");
        // Without an opacity the colour keeps the alpha it has in the palette. A written one
        // replaces that alpha and isn't multiplied with it.
        return parts.Length == 1 ? color : color with { A = (float)ReadNumber(parts[1], typeof(float)) };
    }
}
