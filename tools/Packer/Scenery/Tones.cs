using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>The colours that buildings share, so that a street looks like one place.</summary>
internal static class Tones
{
    public static readonly Color Stone = Rgb(0xC2B9A8);
    public static readonly Color Lacquer = Rgb(0xA5402E);
    public static readonly Color Oak = Rgb(0x9B6E4A);
    public static readonly Color DarkOak = Rgb(0x7A5440);
    public static readonly Color Plaster = Rgb(0xF6ECDA);
    public static readonly Color Gold = Rgb(0xE0B255);
    public static readonly Color Paper = Rgb(0xFF6A3C);

    public static readonly Color GreyTiles = Rgb(0x627884);
    public static readonly Color GreenTiles = Rgb(0x4F7F74);
    public static readonly Color GoldTiles = Rgb(0xC98F3A);
    public static readonly Color Straw = Rgb(0xCFAE70);

    /// <summary>The colour of a surface that glows at night. Shaders read the glow from its alpha.</summary>
    /// <param name="glow">The strength of the glow, from 0 to 1.</param>
    public static Color Lit(uint color, float glow = 1) => Rgb(color).WithAlpha(1 - (0.5f * glow));
}
