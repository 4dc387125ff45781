using System.Linq;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Tests.Windows;

public class PaletteTests
{
    /// <summary>What thin letters need over their ground, by the usual measure.</summary>
    private const double LeastContrast = 4.5;

    /// <summary>The upper end of a window, where it is lightest.</summary>
    private static readonly Color s_ground = Color.FromBytes(0x1B, 0x2A, 0x29);

    public static TheoryData<Color> Letters =>
    [
        Palette.Paper, Palette.PaperDim, Palette.Gold, Palette.GoldLight, Palette.Jade, Palette.VermilionLight,
        .. new[] { "#000000", "#258838", "#0871FE", "#0036FF", "#9B20D0", "#AD6E1D", "#FF0000", "#DC2C10", "#777777" }.Select(ForPaper),
    ];

    [Theory]
    [MemberData(nameof(Letters))]
    public void LettersCanBeReadOnWindows(Color color) =>
        Assert.InRange((LightOf(color) + 0.05) / (LightOf(s_ground) + 0.05), LeastContrast, 21);

    private static Color ForPaper(string color) =>
        Color.TryParse(color, out var parsed) ? Palette.OnInk(parsed) : throw new FormatException(color);

    private static double LightOf(Color color) => 0.2126 * Linear(color.R) + 0.7152 * Linear(color.G) + 0.0722 * Linear(color.B);

    private static double Linear(double part) => part <= 0.04045 ? part / 12.92 : Math.Pow((part + 0.055) / 1.055, 2.4);
}
