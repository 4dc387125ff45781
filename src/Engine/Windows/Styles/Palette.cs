namespace Orrin.Engine.Windows.Styles;

/// <summary>The main colours of the windows.</summary>
public static class Palette
{
    /// <summary>The lightness that a text needs to be readable on a dark background.</summary>
    private const float MinTextLightness = 0.58f;

    public static readonly Color Ink = Color.FromBytes(0x14, 0x20, 0x1F);
    public static readonly Color InkLight = Color.FromBytes(0x2B, 0x3F, 0x3D);
    public static readonly Color InkDark = Color.FromBytes(0x0A, 0x11, 0x11);
    public static readonly Color Gold = Color.FromBytes(0xCD, 0xA4, 0x5E);
    public static readonly Color GoldLight = Color.FromBytes(0xEC, 0xCF, 0x93);
    public static readonly Color GoldDark = Color.FromBytes(0x8F, 0x6C, 0x37);
    public static readonly Color Paper = Color.FromBytes(0xEF, 0xE6, 0xD2);
    public static readonly Color PaperDim = Color.FromBytes(0xB4, 0xAD, 0x9B);

    /// <summary>Suits bars, and good things such as gains.</summary>
    public static readonly Color Jade = Color.FromBytes(0x5F, 0xA8, 0x8A);

    /// <summary>Suits alarms, notifications and health.</summary>
    public static readonly Color Vermilion = Color.FromBytes(0xC4, 0x47, 0x2D);

    /// <summary>For red texts, because thin letters in vermilion are hard to read on a dark background.</summary>
    public static readonly Color VermilionLight = Color.FromBytes(0xF0, 0x7A, 0x5C);

    /// <summary>Lightens a colour until text in it is readable on a dark background.</summary>
    public static Color OnInk(Color color)
    {
        float lightness = LightnessOf(color);
        return lightness >= MinTextLightness ? color : Color.Lerp(color, Color.White, (MinTextLightness - lightness) / (1 - lightness));
    }

    internal static float LightnessOf(Color color) => 0.3f * color.R + 0.59f * color.G + 0.11f * color.B;
}
