using System.Globalization;
using System.IO;
using System.Numerics;
using System.Security.Cryptography;
using System.Text;

namespace Orrin.Framework.Values;

/// <summary>MD5 digests as texts, and the parsing of numbers, which gives 0 for an invalid text.</summary>
public static class StringUtil
{
    public static string BytesToString(byte[] bytes) => Convert.ToHexString(bytes);

    public static string GetMD5String(string text) => Convert.ToHexString(MD5.HashData(Encoding.UTF8.GetBytes(text)));

    /// <summary>The digest of a file's content, or empty text when it can't be read.</summary>
    public static string GetMD5File(string fileName)
    {
        try
        {
            using FileStream file = File.OpenRead(fileName);
            return Convert.ToHexString(MD5.HashData(file));
        }
        catch (Exception)
        {
            return "";
        }
    }

    public static int StringToInt(string? text) => Parse<int>(text, NumberStyles.Integer);
    public static long StringToLong(string? text) => Parse<long>(text, NumberStyles.Integer);
    public static float StringToFloat(string? text) => Parse<float>(text, NumberStyles.Float);
    public static double StringToDouble(string? text) => Parse<double>(text, NumberStyles.Float);

    private static T Parse<T>(string? text, NumberStyles styles) where T : struct, INumber<T>
        => T.TryParse(text, styles, CultureInfo.InvariantCulture, out T number) && T.IsFinite(number) ? number : default;
}
