using System.Globalization;
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Util;

/// <summary>Reads values from texts in tables and messages.</summary>
public static partial class UtilTools
{
    public static int IntParse(string? value, int defaultValue = 0) => TemplateUtilTools.IntParse(value, defaultValue);

    public static long LongParse(string? value, long defaultValue = 0) =>
        long.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out long number) ? number : defaultValue;

    public static float FloatParse(string? value, float defaultValue = 0) => TryFloat(value, out float number) ? number : defaultValue;

    /// <summary>Reads "true" and "false" in upper or lower case, and numbers, of which only 1 is true.</summary>
    public static bool BoolParse(string? value, bool defaultValue = false)
    {
        if (bool.TryParse(value, out bool word))
            return word;
        return int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) ? number == 1 : defaultValue;
    }

    public static bool isEmpty(string? value) => string.IsNullOrEmpty(value);

    public static string[] Split(string value, char separator) => value.Split(separator);

    /// <summary>The parts between commas, without empty ones. An empty text gives one empty part.</summary>
    public static string[] FormatStringDot(string? value) => TemplateUtilTools.FormatStringDot(value);

    /// <summary>The parts between semicolons, without empty ones. An empty text gives one empty part.</summary>
    public static string[] FormatStringDot1(string? value) =>
        string.IsNullOrEmpty(value) ? [""] : value.Split(';', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>The vectors of a text such as "1,2,3;4,5,6". Vectors with fewer numbers are left out.</summary>
    public static List<Vector3> FormatStringVector3(string? value)
    {
        var vectors = new List<Vector3>();
        foreach (string entry in (value ?? "").Split(';', StringSplitOptions.RemoveEmptyEntries))
        {
            if (entry.Split(',', StringSplitOptions.RemoveEmptyEntries) is [string x, string y, string z, ..])
                vectors.Add(new Vector3(FloatParse(x), FloatParse(y), FloatParse(z)));
        }
        return vectors;
    }

    /// <summary>The numbers by key. Numbers of a repeated key add up; an entry with only one part is left out.</summary>
    public static Dictionary<string, int> FormatKeyNumber(string? value, char[] first, char[] second) =>
        TemplateUtilTools.FormatKeyNumber(value, first, second);

    /// <summary>Reads "key;number,key;number".</summary>
    public static Dictionary<string, int> FormatKeyNumber(string? value) => FormatKeyNumber(value, [','], [';']);

    /// <inheritdoc cref="FormatKeyNumber(string)"/>
    public static Dictionary<string, int> FormatKeyNumberDot(string? value) => FormatKeyNumber(value);

    /// <summary>Reads "key:number,key:number".</summary>
    public static Dictionary<string, int> FormatKeyNumberDot2(string? value) => FormatKeyNumber(value, [','], [':']);

    /// <summary>Reads "key:number;key:number".</summary>
    public static Dictionary<string, int> FormatKeyNumberDot3(string? value) => FormatKeyNumber(value, [';'], [':']);

    /// <summary>The texts by key. If a key is repeated, the last text counts.</summary>
    public static Dictionary<string, string> FormatKeyString(string? value, char[] first, char[] second)
    {
        var texts = new Dictionary<string, string>();
        foreach (string entry in (value ?? "").Split(first, StringSplitOptions.RemoveEmptyEntries))
        {
            if (entry.Split(second, StringSplitOptions.RemoveEmptyEntries) is [string key, string text, ..])
                texts[key] = text;
        }
        return texts;
    }

    /// <summary>Zero unless the text holds exactly two numbers.</summary>
    public static Vector2 ParseVector2(string? value) => Floats(value) is [float x, float y] ? new Vector2(x, y) : default;

    /// <summary>Zero unless the text holds exactly three numbers.</summary>
    public static Vector3 ParseVector3(string? value) => TryParseVector3(value, out Vector3 vector) ? vector : default;

    /// <summary>Zero unless the text holds exactly four numbers.</summary>
    public static Vector4 ParseVector4(string? value) =>
        Floats(value) is [float x, float y, float z, float w] ? new Vector4(x, y, z, w) : default;

    public static bool TryParseVector3(string? value, out Vector3 vector)
    {
        vector = default;
        if (Floats(value) is not [float x, float y, float z])
            return false;
        vector = new Vector3(x, y, z);
        return true;
    }

    /// <summary>Two vectors. With only three numbers, the second one is zero. With any other count but six, both are.</summary>
    public static Vector3[] Parse2Vector3(string? value) => Floats(value) switch
    {
        [float x, float y, float z] => [new(x, y, z), default],
        [float x, float y, float z, float x2, float y2, float z2] => [new(x, y, z), new(x2, y2, z2)],
        _ => [default, default],
    };

    /// <summary>A rectangle from its centre "x,z", its heading in degrees and its size "width,height".</summary>
    public static Rectangle2D ParseRect(string? pos, float rot, string? size) =>
        Floats(size) is [float width, float height]
            ? new Rectangle2D(ParseVector2(pos), MathUtils.Rad3Deg(rot), width, height)
            : default;

    public static Cricle2D ParseCricle(string? pos, string? radius) =>
        Floats(radius) is [float number] ? new Cricle2D(ParseVector2(pos), number) : default;

    /// <summary>Rows of two numbers each; null if there are none or one is left over.</summary>
    public static int[,]? ParseInts(string? value)
    {
        int[] numbers = Ints(value, ',');
        if (numbers.Length == 0 || numbers.Length % 2 != 0)
            return null;

        int[,] rows = new int[numbers.Length / 2, 2];
        Buffer.BlockCopy(numbers, 0, rows, 0, Buffer.ByteLength(numbers));
        return rows;
    }

    /// <summary>The cost of a text such as "Item2010001:5".</summary>
    public static CapitalInfo GetCapital(string value)
    {
        if (value.Split(':') is not [string id, string count, ..])
            return new CapitalInfo();
        return new CapitalInfo
        {
            iteminfo = UtilsProp.GetItemInfo(id, 0),
            name = TextManager.GetNameString(id),
            count = IntParse(count),
        };
    }

    /// <summary>Converts a cost in copper such as "0:100" to "CapitalCopper:100". Null for any other cost.</summary>
    public static string? GetCapitalString(string value) => value.Split(':')[0] == "0" ? value.Replace("0:", "CapitalCopper:") : null;

    /// <summary>Finds the position for a scene in a list of "scene,x,z".</summary>
    public static bool GetWorship(string? strScene, string? strScenePos, out Vector3 pos)
    {
        pos = default;
        if (string.IsNullOrEmpty(strScene) || string.IsNullOrEmpty(strScenePos))
            return false;

        string[]? found = strScenePos.Split(',').Chunk(3).FirstOrDefault(triple => triple.Length == 3 && triple[0] == strScene);
        if (found == null)
            return false;
        pos = new Vector3(IntParse(found[1]), 0, IntParse(found[2]));
        return true;
    }

    private static bool TryFloat(string? text, out float number) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && float.IsFinite(number);

    /// <summary>All numbers between the commas. Empty if one of the parts isn't a number.</summary>
    private static float[] Floats(string? text) => Numbers<float>(text, ',', TryFloat);

    private static int[] Ints(string? text, char separator) => Numbers<int>(text, separator, static (string? part, out int number) =>
        int.TryParse(part, NumberStyles.Integer, CultureInfo.InvariantCulture, out number));

    private static T[] Numbers<T>(string? text, char separator, Reader<T> read)
    {
        if (string.IsNullOrEmpty(text))
            return [];

        string[] parts = text.Split(separator);
        var numbers = new T[parts.Length];
        for (int i = 0; i < parts.Length; i++)
        {
            if (read(parts[i], out numbers[i]))
                continue;
            LogSystem.LogWarning("\"", text, "\" should be numbers");
            return [];
        }
        return numbers;
    }

    private delegate bool Reader<T>(string? text, out T number);
}
