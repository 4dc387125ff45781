namespace Orrin.Engine.Windows.Styles;

/// <summary>The colours of the windows: ink and gold.</summary>
public static class Palette
{
    /// <summary>So light, letters stand out from a window's ground for weak eyes, too.</summary>
    private const float LeastLight = 0.58f;

    public static readonly Color Ink = Color.FromBytes(0x14, 0x20, 0x1F);
    public static readonly Color InkLight = Color.FromBytes(0x2B, 0x3F, 0x3D);
    public static readonly Color InkDark = Color.FromBytes(0x0A, 0x11, 0x11);
    public static readonly Color Gold = Color.FromBytes(0xCD, 0xA4, 0x5E);
    public static readonly Color GoldLight = Color.FromBytes(0xEC, 0xCF, 0x93);
    public static readonly Color GoldDark = Color.FromBytes(0x8F, 0x6C, 0x37);
    public static readonly Color Paper = Color.FromBytes(0xEF, 0xE6, 0xD2);
    public static readonly Color PaperDim = Color.FromBytes(0xB4, 0xAD, 0x9B);

    /// <summary>What is good or yours.</summary>
    public static readonly Color Jade = Color.FromBytes(0x5F, 0xA8, 0x8A);

    /// <summary>Alarm and what waits for the player.</summary>
    public static readonly Color Vermilion = Color.FromBytes(0xC4, 0x47, 0x2D);

    /// <summary>Alarm in letters: thin strokes of vermilion would drown in the ink.</summary>
    public static readonly Color VermilionLight = Color.FromBytes(0xF0, 0x7A, 0x5C);

    /// <summary>Colours in texts may be meant for paper. On dark ground they are lifted until they can be read.</summary>
    public static Color OnInk(Color color)
    {
        float light = LightOf(color);
        return light >= LeastLight ? color : Color.Lerp(color, Color.White, (LeastLight - light) / (1 - light));
    }

    internal static float LightOf(Color color) => 0.3f * color.R + 0.59f * color.G + 0.11f * color.B;
}
