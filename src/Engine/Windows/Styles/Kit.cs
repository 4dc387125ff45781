/*
 * Connects style names with painters, which draw a node's decoration from basic shapes. Callers
 * get a painter from Find and a default size from SizeOf, both of which read s_styles, so a style
 * exists only once it has an entry there. Painters keep no state: area, hover, press, selection
 * and fraction come from the Look on each call. What is drawn later covers what came before, hence
 * shadows and glows come first and outlines near the end. Rectangles start at the lower left, so Y
 * is the lower edge and Top the upper one.
 */
using System.Numerics;

namespace Orrin.Engine.Windows.Styles;

/// <summary>Paints the decoration of a node.</summary>
public delegate void StylePainter(Look look);

/// <summary>
/// The styles of all windows. A layout names a style, which draws the node's decoration in its current state, without additional nodes.
/// </summary>
public static partial class Kit
{
    /// <summary>Fades disabled controls that have a style.</summary>
    internal const float UnusableOpacity = 0.4f;

    /// <summary>
    /// Shapes that run parallel to a rounded edge derive their radius from this one: smaller by the
    /// distance inside it, larger outside.
    /// </summary>
    private const float CornerRadius = 6;

    /// <summary>
    /// Each entry holds the painter and the default width and height. A 0 means that the style has
    /// no default on that axis, as for "row", which sets only a height of 48. Names are compared
    /// exactly, including case.
    /// </summary>
    private static readonly Dictionary<string, (StylePainter Paint, float Width, float Height)> s_styles = new()
    {
        ["none"] = (static _ => { }, 0, 0),
        ["missing"] = (Missing, 64, 64),
        ["frame"] = (Frame, 0, 0),
        ["panel"] = (Panel, 0, 0),
        ["title"] = (Title, 0, 48),
        ["line"] = (Divider, 0, 8),
        ["shade"] = (Shade, 0, 0),
        ["tip"] = (Tip, 0, 0),
        ["band"] = (DarkBand, 0, 0),
        ["button"] = (Button, 160, 44),
        ["primary"] = (Primary, 160, 44),
        ["danger"] = (Danger, 160, 44),
        ["close"] = (Close, 36, 36),
        ["tab"] = (Tab, 120, 40),
        ["row"] = (Row, 0, 48),
        ["cell"] = (Cell, 64, 64),
        ["chosen"] = (Chosen, 0, 0),
        ["pointer"] = (Pointer, 0, 0),
        ["currency"] = (Currency, 136, 32),
        ["dot"] = (Dot, 14, 14),
        ["slider"] = (Slider, 200, 24),
        ["bar"] = (Bar, 200, 10),
        ["alarm-bar"] = (AlarmBar, 200, 10),
        ["field"] = (Field, 240, 40),
        ["check"] = (Check, 0, 28),
        ["switch"] = (Switch, 46, 24),
        ["scrollbar"] = (Scrollbar, 14, 0),
        ["joystick"] = (Joystick, 128, 128),
        ["orb"] = (Orb, 48, 48),
        ["slot"] = (Slot, 64, 64),
        ["meter"] = (Meter, 200, 12),
        ["plate"] = (Plate, 0, 0),
        ["entry"] = (Entry, 0, 0),
        ["drawer"] = (Drawer, 0, 0),
        ["footer"] = (Footer, 0, 52),
        ["alarm"] = (Alarm, 0, 0),
    };

    public static IEnumerable<string> Names => s_styles.Keys;

    /// <summary>
    /// An unknown name yields the default tuple, whose painter is null. That differs from "none",
    /// which has a painter that draws nothing.
    /// </summary>
    public static StylePainter? Find(string name) => s_styles.GetValueOrDefault(name).Paint;

    /// <summary>The default size of nodes with a style; 0 on an axis without a default.</summary>
    public static Vector2 SizeOf(string name) => s_styles.TryGetValue(name, out var style) ? new(style.Width, style.Height) : Vector2.Zero;

    /// <summary>Replaces a part of a layout that couldn't be read.</summary>
    private static void Missing(Look look)
    {
        look.Fill(look.Area, 0, Palette.Vermilion with { A = 0.4f });
        look.Line(look.Area, 0, Palette.Vermilion, 2);
        look.Sign('?', look.Area.Centre, 32, Color.White);
    }

    /// <summary>The body of a window.</summary>
    private static void Frame(Look look)
    {
        var area = look.Area;
        look.Shadow(area, CornerRadius, 28, 0.55f);
        look.Fill(area, CornerRadius, new(0.105f, 0.165f, 0.16f, 0.96f), new(0.055f, 0.09f, 0.088f, 0.97f));
        look.Line(area, CornerRadius, Color.Lerp(Palette.GoldDark, Palette.Gold, 0.4f), 1.5f);
        look.Line(area.Inset(5), 3, Palette.Gold with { A = 0.16f });
        // The same inset as the faint line above puts the angles exactly on its corners.
        Corners(look, area.Inset(5), 14);
    }

    /// <summary>Gold angles in the four corners.</summary>
    private static void Corners(Look look, Rect area, float length)
    {
        const float thickness = 1.5f;
        // The remainder of i / 2 selects left or right and the quotient bottom or top. The lengths
        // are subtracted at the far sides, so that the angles point inwards.
        ReadOnlySpan<float> lefts = [area.X, area.Right - length], bottoms = [area.Y, area.Top - length];
        for (int i = 0; i < 4; i++)
        {
            // For i = 3, the upper right corner, the horizontal piece starts at Right - 14 and Top
            // - 1.5, and the vertical one at Right - 1.5 and Top - 14.
            float left = lefts[i % 2], bottom = bottoms[i / 2];
            look.Fill(new(left, i < 2 ? area.Y : area.Top - thickness, length, thickness), 0, Palette.Gold);
            look.Fill(new(i % 2 == 0 ? area.X : area.Right - thickness, bottom, thickness, length), 0, Palette.Gold);
        }
    }

    /// <summary>A sunken part of a window.</summary>
    private static void Panel(Look look)
    {
        look.Fill(look.Area, CornerRadius, Palette.InkDark with { A = 0.55f }, Palette.InkDark with { A = 0.35f });
        look.Line(look.Area, CornerRadius, Palette.Gold with { A = 0.18f });
    }

    private static void Title(Look look)
    {
        var area = look.Area;
        look.Band(area, Palette.Gold with { A = 0.13f });
        // Changing only the height keeps Y, so this is a line along the lower edge.
        look.Band(area with { Height = 1 }, Palette.Gold with { A = 0.9f });
    }

    private static void Divider(Look look)
    {
        var area = look.Area;
        // The style is 8 high by default, but only a line of 1 in its middle is drawn. The rest
        // serves as distance.
        look.Band(area with { Y = area.Centre.Y, Height = 1 }, Palette.Gold with { A = 0.45f });
    }

    /// <summary>Darkens what lies behind it.</summary>
    private static void Shade(Look look) => look.Fill(look.Area, 0, Color.Black with { A = 0.6f });

    private static void Tip(Look look)
    {
        look.Shadow(look.Area, CornerRadius, 14, 0.5f);
        look.Fill(look.Area, CornerRadius, Palette.InkDark with { A = 0.95f });
        look.Line(look.Area, CornerRadius, Palette.Gold with { A = 0.5f });
    }

    /// <summary>A dark background that fades towards both sides.</summary>
    private static void DarkBand(Look look)
    {
        var area = look.Area;
        look.Band(area, Palette.InkDark with { A = 0.85f });
        look.Band(area with { Height = 1 }, Palette.Gold with { A = 0.5f });
        look.Band(area with { Y = area.Top - 1, Height = 1 }, Palette.Gold with { A = 0.5f });
    }

    private static void Button(Look look)
    {
        look.Shadow(look.Area, CornerRadius, 6, 0.35f);
        look.Fill(look.Area, CornerRadius, look.Lit(new(0.2f, 0.29f, 0.28f)), look.Lit(new(0.125f, 0.19f, 0.185f)));
        look.Line(look.Area, CornerRadius, look.Lit(Palette.Gold with { A = 0.75f }));
        TopHighlight(look, 0.1f);
    }

    /// <summary>
    /// Primary and Danger differ only in their two colours; Raised does the drawing for both.
    /// </summary>
    private static void Primary(Look look) => Raised(look, Palette.GoldLight, new(0.71f, 0.53f, 0.27f));

    private static void Danger(Look look) => Raised(look, new(0.83f, 0.36f, 0.25f), new(0.6f, 0.19f, 0.12f));

    private static void Raised(Look look, Color top, Color bottom)
    {
        look.Shadow(look.Area, CornerRadius, 6, 0.4f);
        look.Fill(look.Area, CornerRadius, look.Lit(top), look.Lit(bottom));
        // The outline is the lower colour, darkened by 35 percent, so it suits whichever pair of
        // colours is passed.
        look.Line(look.Area, CornerRadius, look.Lit(Color.Lerp(bottom, Color.Black, 0.35f)));
        TopHighlight(look, 0.3f);
    }

    /// <summary>
    /// Draws a thin light line just below the upper edge. It leaves out the corner radius on both
    /// sides, as it would otherwise stick out of the rounded corners, and vanishes as Press
    /// approaches 1, which makes the button look pushed in.
    /// </summary>
    private static void TopHighlight(Look look, float strength)
    {
        look.Fill(new(look.Area.X + CornerRadius, look.Area.Top - 2, look.Area.Width - 2 * CornerRadius, 1), 0,
            Color.White with { A = strength * (1 - look.Press) });
    }

    private static void Close(Look look)
    {
        var area = look.Area;
        // The shorter side sets the diameter, so the button stays a centred circle in an area of
        // any proportions.
        float size = Math.Min(area.Width, area.Height);
        var disc = new Rect(area.Centre.X - size / 2, area.Centre.Y - size / 2, size, size);
        look.Fill(disc, size / 2, look.Lit(Palette.InkLight), look.Lit(Palette.Ink));
        look.Line(disc, size / 2, look.Lit(Palette.Gold));
        look.Sign('×', disc.Centre, size * 0.86f, look.Lit(Palette.GoldLight));
    }

    private static void Tab(Look look)
    {
        var area = look.Area;
        // The hover tint decreases as On rises, so a selected tab doesn't react to the pointer.
        look.Fill(area, 4, Color.White with { A = 0.06f * look.Hover * (1 - look.On) });
        look.Fill(area with { Height = 1 }, 0, Palette.Gold with { A = 0.25f });
        if (look.On <= 0)
            return;
        look.Fill(area, 4, Palette.Gold with { A = 0.1f * look.On }, Palette.Gold with { A = 0.26f * look.On });
        // The underline grows from the centre while On rises: on a tab 120 wide, it is 60 wide at
        // 0.5 and begins 30 left of the centre.
        float width = area.Width * look.On;
        look.Fill(new(area.Centre.X - width / 2, area.Y, width, 2), 0, Palette.GoldLight);
    }

    private static void Row(Look look)
    {
        var area = look.Area;
        // The opacity is 0.04 at rest, 0.09 under the pointer and 0.06 when also pressed. It can't
        // fall below 0.01.
        look.Fill(area, 4, Color.White with { A = 0.04f + 0.05f * look.Hover - 0.03f * look.Press });
        if (look.On <= 0)
            return;
        look.Fill(area, 4, Palette.Gold with { A = 0.16f * look.On });
        look.Line(area, 4, Palette.Gold with { A = 0.7f * look.On });
    }

    /// <summary>A place for a picture, such as that of an item. A tint can mark it as valuable.</summary>
    private static void Cell(Look look)
    {
        var area = look.Area;
        // Only pure white counts as no tint. A tinted cell gets greys in place of the green and
        // gold, so that its own colours don't compete with the tint.
        bool isPlain = look.Tint == Color.White;
        look.Fill(area, 5, new(0.05f, 0.075f, 0.072f), isPlain ? new(0.085f, 0.12f, 0.115f) : new(0.34f, 0.34f, 0.33f));
        look.Line(area, 5, isPlain ? Palette.Gold with { A = 0.22f } : new(0.9f, 0.9f, 0.9f));
        // The stronger of selection and hover sets the opacity, and nothing is drawn if both are
        // 0. The ring lies 2 outside the cell, hence its radius of 7 instead of 5.
        if (Math.Max(look.On, look.Hover) is > 0 and var strength)
            look.Line(area.Inset(-2), 7, Palette.GoldLight with { A = strength }, 2);
    }

    /// <summary>Marks one of several things, such as a selected button. It stays within the edge, so that a list doesn't clip it.</summary>
    private static void Chosen(Look look)
    {
        look.Fill(look.Area, CornerRadius, Palette.Gold with { A = 0.12f });
        look.Line(look.Area.Inset(1), CornerRadius - 1, Palette.GoldLight, 2.5f);
    }

    /// <summary>A frame that directs the player's attention to something.</summary>
    private static void Pointer(Look look)
    {
        // The wide, faint line lies 4 outside the area and is drawn first, as a halo for the sharp
        // line on the edge itself.
        look.Line(look.Area.Inset(-4), CornerRadius + 4, Palette.GoldLight with { A = 0.3f }, 6);
        look.Line(look.Area, CornerRadius, Palette.GoldLight, 2.5f);
    }

    private static void Currency(Look look)
    {
        // Half the height as radius turns the ends into semicircles.
        float radius = look.Area.Height / 2;
        look.Fill(look.Area, radius, Palette.InkDark with { A = 0.8f });
        look.Line(look.Area, radius, Palette.Gold with { A = 0.4f });
    }

    private static void Dot(Look look)
    {
        float size = Math.Min(look.Area.Width, look.Area.Height);
        var dot = new Rect(look.Area.Centre.X - size / 2, look.Area.Centre.Y - size / 2, size, size);
        // The glow spreads by a third of the dot's size, so it keeps its proportions when the dot
        // is scaled.
        look.Glow(dot, size / 2, size / 3, Palette.Vermilion with { A = 0.5f });
        look.Fill(dot, size / 2, new(0.93f, 0.4f, 0.28f), Palette.Vermilion);
        look.Line(dot, size / 2, new(1, 0.85f, 0.75f, 0.8f));
    }

    private static void Slider(Look look)
    {
        const float thickness = 6;
        var area = look.Area;
        // The upper limit is taken from the control class, so a change there also changes the
        // drawing. A lower area shrinks the knob to its height.
        float knob = Math.Min(Windows.Slider.MaxKnobWidth, area.Height);
        // The track is shorter by half a knob at each end, which keeps the knob within the area at
        // 0 and 1. In an area 200 wide with a knob of 24, the track runs from 12 to 188, and at
        // 0.5 the knob begins at 88.
        var track = new Rect(area.X + knob / 2, area.Centre.Y - thickness / 2, area.Width - knob, thickness);
        Groove(look, track, look.Fraction, Palette.GoldLight, Palette.GoldDark);
        var disc = new Rect(track.X + track.Width * look.Fraction - knob / 2, area.Centre.Y - knob / 2, knob, knob);
        if (look.Hover > 0)
            look.Glow(disc, knob / 2, 7 * look.Hover, Palette.Gold with { A = 0.35f + 0.25f * look.Press });
        look.Shadow(disc, knob / 2, 5, 0.5f);
        look.Fill(disc, knob / 2, look.Lit(Palette.GoldLight), look.Lit(new(0.71f, 0.53f, 0.27f)));
        look.Fill(disc.Inset(knob * 0.3f), knob / 2, Palette.Ink);
    }

    /// <summary>Shows how full something is.</summary>
    private static void Bar(Look look) => Groove(look, look.Area, look.Fraction, Palette.Jade, new(0.25f, 0.47f, 0.38f));

    private static void AlarmBar(Look look) => Groove(look, look.Area, look.Fraction, Palette.Vermilion, new(0.5f, 0.15f, 0.1f));

    /// <summary>
    /// Draws the track for sliders and bars, filled from the left up to the fraction.
    /// </summary>
    private static void Groove(Look look, Rect track, float fraction, Color top, Color bottom)
    {
        float radius = track.Height / 2;
        look.Fill(track, radius, Palette.InkDark with { A = 0.9f });
        // The filled part is at least as wide as it is high, since its round ends need that room:
        // at 0.02, a bar of 200 by 10 gets 10 instead of 4. At 0 it is left out altogether.
        if (fraction > 0)
            look.Fill(track with { Width = Math.Max(track.Height, track.Width * fraction) }, radius, top, bottom);
        look.Line(track, radius, Palette.Gold with { A = 0.35f });
    }

    private static void Field(Look look)
    {
        var area = look.Area;
        if (look.On > 0)
            look.Glow(area, 4, 6 * look.On, Palette.Gold with { A = 0.3f });
        look.Fill(area, 4, Palette.InkDark with { A = 0.85f }, Palette.InkDark with { A = 0.6f + 0.3f * look.On });
        // Hover moves the outline from paper towards gold, and On then moves the result to full
        // gold. Hover therefore makes no difference once On is 1.
        var rest = Color.Lerp(Palette.Paper with { A = 0.25f }, Palette.Gold with { A = 0.6f }, look.Hover);
        look.Line(area, 4, Color.Lerp(rest, Palette.Gold, look.On));
    }

    private static void Check(Look look)
    {
        var area = look.Area;
        const float boxSize = 22;
        // The box keeps its size at the left end, centred in height, however wide the area is.
        var box = new Rect(area.X, area.Centre.Y - boxSize / 2, boxSize, boxSize);
        look.Fill(box, 4, look.Lit(Palette.InkDark with { A = 0.85f }));
        look.Line(box, 4, look.Lit(Palette.Gold with { A = 0.5f + 0.5f * Math.Max(look.On, look.Hover) }));
        // The tick grows from 10 to 18 while it fades in.
        if (look.On > 0)
            look.Sign('✓', box.Centre, 10 + 8 * look.On, Palette.GoldLight with { A = look.On });
    }

    private static void Switch(Look look)
    {
        const float width = 46, height = 24;
        var area = look.Area;
        // The track doesn't grow with the area: it keeps its size and stays at the left.
        var track = new Rect(area.X, area.Centre.Y - height / 2, width, height);
        look.Fill(track, height / 2, Color.Lerp(Palette.InkDark with { A = 0.85f }, Palette.Jade, look.On));
        look.Line(track, height / 2,
            Color.Lerp(Palette.Gold with { A = 0.4f + 0.4f * look.Hover }, Palette.InkDark with { A = 0.4f }, look.On));
        // The knob is 18 wide and has a margin of 3. It travels 46 - 24 = 22, from 3 to 25, and so
        // ends 3 before the right end of the track.
        var knob = new Rect(track.X + 3 + (width - height) * look.On, track.Y + 3, height - 6, height - 6);
        look.Shadow(knob, height / 2, 3, 0.4f);
        look.Fill(knob, height / 2, look.Lit(Color.Lerp(Palette.PaperDim, Palette.Paper, look.On)));
    }

    /// <summary>
    /// Narrows a bar across its longer side and keeps it centred, so that one painter serves
    /// upright and horizontal scrollbars. A square counts as upright.
    /// </summary>
    private static Rect Slim(Rect bar, float width) => bar.Height >= bar.Width
        ? new(bar.Centre.X - width / 2, bar.Y, width, bar.Height)
        : new(bar.X, bar.Centre.Y - width / 2, bar.Width, width);

    private static void Joystick(Look look)
    {
        // KnobSize is the knob's fraction of the ring and belongs to the control class.
        float size = Math.Min(look.Area.Width, look.Area.Height), knob = size * Windows.Joystick.KnobSize;
        var centre = look.Area.Centre;
        var ring = new Rect(centre.X - size / 2, centre.Y - size / 2, size, size);
        look.Fill(ring, size / 2, Palette.InkDark with { A = 0.3f }, Palette.InkDark with { A = 0.5f });
        look.Line(ring, size / 2, Palette.Gold with { A = 0.5f + 0.3f * look.Press }, 2);
        look.Line(ring.Inset(size * 0.14f), size / 2, Palette.Gold with { A = 0.15f });
        // Half the difference between ring and knob is the farthest the knob can move without
        // leaving the ring. A knob of 64 in a ring of 128 moves by 32 when Lean has a length of 1.
        centre += look.Lean * (size - knob) / 2;
        var disc = new Rect(centre.X - knob / 2, centre.Y - knob / 2, knob, knob);
        look.Shadow(disc, knob / 2, 8, 0.5f);
        look.Fill(disc, knob / 2, look.Lit(Palette.GoldLight with { A = 0.9f }), look.Lit(Palette.GoldDark with { A = 0.9f }));
        look.Line(disc.Inset(4), knob / 2, Palette.InkDark with { A = 0.35f });
    }

    private static void Scrollbar(Look look)
    {
        // A handle without width means that there is nothing to draw, so the groove is left out
        // too.
        var handle = look.Handle;
        if (handle.Width <= 0)
            return;

        // The bar looks thin, but its whole area can be clicked.
        float width = 5 + 3 * look.Hover;
        // Groove and handle get the same width, 5 at rest and 8 under the pointer, so they grow
        // together.
        look.Fill(Slim(look.Area, width), width / 2, Color.Black with { A = 0.3f });
        // The three parts add up to an opacity of exactly 1 when the handle is both under the
        // pointer and pressed.
        look.Fill(Slim(handle, width), width / 2, Palette.Gold with { A = 0.45f + 0.25f * look.Hover + 0.3f * look.Press });
    }
}
