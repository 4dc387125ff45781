/*
 * Keeps a fixed table of named text formats whose colours come from Palette. Find looks up a name
 * that may be unknown, while Body returns the entry that has to exist. The entries are immutable
 * records shared by their users, so a variation is made as a copy using a with expression.
 */
using Orrin.Engine.Windows.Typography;

namespace Orrin.Engine.Windows.Styles;

/// <summary>The formatting of a text.</summary>
public sealed record TextStyle(float Size, FontWeight Weight, Color Color, Alignment Align = Alignment.TopLeft)
{
    /// <summary>See <see cref="Text.Outline"/>.</summary>
    public Color Outline { get; init; } = Color.Clear;
}

/// <summary>The text styles of all windows. A layout can name one and override its values.</summary>
public static class TextStyles
{
    /// <summary>
    /// Keys are case-sensitive. A repeated key would silently replace the earlier entry, because
    /// the initializer assigns through the indexer.
    /// </summary>
    private static readonly Dictionary<string, TextStyle> s_styles = new()
    {
        ["body"] = new(18, FontWeight.Regular, Palette.Paper),
        ["title"] = new(22, FontWeight.SemiBold, Palette.GoldLight, Alignment.Centre),
        ["heading"] = new(18, FontWeight.SemiBold, Palette.Gold),
        ["label"] = new(18, FontWeight.Medium, Palette.Paper, Alignment.Centre),
        ["dark-label"] = new(18, FontWeight.SemiBold, Palette.InkDark, Alignment.Centre),
        ["note"] = new(15, FontWeight.Regular, Palette.PaperDim),
        ["small"] = new(14, FontWeight.Regular, Palette.PaperDim),
        ["count"] = new(15, FontWeight.SemiBold, Palette.Paper, Alignment.BottomRight) { Outline = Palette.InkDark with { A = 0.9f } },
        ["plate"] = new(15, FontWeight.Medium, Palette.Paper, Alignment.Centre) { Outline = Palette.InkDark with { A = 0.85f } },
        ["map"] = new(14, FontWeight.SemiBold, Palette.InkDark, Alignment.Centre) { Outline = Palette.Paper with { A = 0.8f } },
        ["number"] = new(16, FontWeight.Medium, Palette.Paper, Alignment.Right),
    };

    public static IEnumerable<string> Names => s_styles.Keys;

    /// <summary>
    /// Throws a KeyNotFoundException if the table loses this entry.
    /// </summary>
    public static TextStyle Body => s_styles["body"];

    /// <summary>
    /// Null for an unknown name, so the caller needs a fallback.
    /// </summary>
    public static TextStyle? Find(string name) => s_styles.GetValueOrDefault(name);
}
