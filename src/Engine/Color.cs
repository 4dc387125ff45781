/*
 * Holds a colour as four floats and converts it from hexadecimal text and from and to bytes. The
 * arithmetic works on each channel by itself and doesn't limit the results, so values can leave
 * the range from 0 to 1 until ToBytes clamps them.
 */
using System.Globalization;
using System.Numerics;
using System.Runtime.Intrinsics;

namespace Orrin.Engine;

/// <summary>Red, green, blue and opacity, each from 0 to 1.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    public static Color FromBytes(byte r, byte g, byte b, byte a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    /// <summary>Reads "#RRGGBB" or "#RRGGBBAA".</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        // Callers get white when the text can't be read. The length is tested first, so empty text
        // never reaches text[0].
        color = White;
        if (text.Length is not (7 or 9) || text[0] != '#'
            || !uint.TryParse(text[1..], NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint value))
            return false;
        // Makes room for an opaque alpha: "#336699" becomes 0x336699FF, the same layout as the
        // long form.
        if (text.Length == 7)
            value = value << 8 | 0xFF;
        color = FromBytes((byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), (byte)value);
        return true;
    }

    public static Color Lerp(Color from, Color to, float progress)
    {
        progress = Math.Clamp(progress, 0, 1);
        return new(
            from.R + (to.R - from.R) * progress, from.G + (to.G - from.G) * progress,
            from.B + (to.B - from.B) * progress, from.A + (to.A - from.A) * progress);
    }

    public static Color operator *(Color left, Color right) => new(left.R * right.R, left.G * right.G, left.B * right.B, left.A * right.A);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public Vector4 ToVector() => new(R, G, B, A);

    /// <summary>Four bytes in the order red, green, blue, opacity, as graphics memory holds them.</summary>
    internal uint ToBytes()
    {
        // Conversion to integers cuts off the fraction, so adding a half rounds to the nearest
        // step: 0.5 becomes 127.5 + 0.5 = 128.
        var steps = Vector128.ClampNative(Vector128.Create(R, G, B, A), Vector128<float>.Zero, Vector128<float>.One) * 255
            + Vector128.Create(0.5f);
        // After clamping, each integer fits in its lowest byte. Picking bytes 0, 4, 8 and 12 packs
        // them with red lowest, so white with opacity 0 gives 0x00FFFFFF. The other entries don't
        // matter, as only the first 32 bits are returned.
        var lowestOfEach = Vector128.Create((byte)0, 4, 8, 12, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0);
        return Vector128.Shuffle(Vector128.ConvertToInt32Native(steps).AsByte(), lowestOfEach).AsUInt32().ToScalar();
    }
}
