/*
 * Checks that text colors can be read on the window background, by comparing the relative
 * luminance of both as a contrast ratio.
 */
using System.Linq;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Tests.Windows;

public class PaletteTests
{
    /// <summary>The minimum contrast ratio for normal text according to common guidelines.</summary>
    private const double MinContrast = 4.5;

    /// <summary>The top of a window, where its background is brightest.</summary>
    private static readonly Color s_background = Color.FromBytes(0x1B, 0x2A, 0x29);

    /// <summary>
    /// The palette's colors are tested as they are, the others after OnInk has adapted them to the
    /// dark background.
    /// </summary>
    public static TheoryData<Color> TextColors =>
    [
        Palette.Paper, Palette.PaperDim, Palette.Gold, Palette.GoldLight, Palette.Jade, Palette.VermilionLight,
        .. new[] { "#000000", "#258838", "#0871FE", "#0036FF", "#9B20D0", "#AD6E1D", "#FF0000", "#DC2C10", "#777777" }.Select(ForPaper),
    ];

    /// <summary>
    /// The background has a luminance of about 0.02, so a color needs about 0.27 to pass. 21 is the
    /// ratio of white to black.
    /// </summary>
    [Theory]
    [MemberData(nameof(TextColors))]
    public void TextColorsHaveEnoughContrast(Color color) =>
        Assert.InRange((LuminanceOf(color) + 0.05) / (LuminanceOf(s_background) + 0.05), MinContrast, 21);

    private static Color ForPaper(string color) =>
        Color.TryParse(color, out var parsed) ? Palette.OnInk(parsed) : throw new FormatException(color);

    private static double LuminanceOf(Color color) => 0.2126 * Linear(color.R) + 0.7152 * Linear(color.G) + 0.0722 * Linear(color.B);

    /// <summary>
    /// Undoes the sRGB curve for a part from 0 to 1. For example, 0x1B is 0.106 and becomes about
    /// 0.011.
    /// </summary>
    private static double Linear(double part) => part <= 0.04045 ? part / 12.92 : Math.Pow((part + 0.055) / 1.055, 2.4);
}
