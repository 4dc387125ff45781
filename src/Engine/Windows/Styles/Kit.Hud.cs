namespace Orrin.Engine.Windows.Styles;

/// <summary>Styles that also work directly over the game world.</summary>
public static partial class Kit
{
    /// <summary>A disc, such as for a button. If the node is taller than wide, there is space for a name below the disc.</summary>
    private static void Orb(Look look)
    {
        var disc = DiscOf(look.Area);
        float radius = disc.Width / 2;
        look.Shadow(disc, radius, 5, 0.35f);
        look.Fill(disc, radius, look.Lit(Palette.InkLight with { A = 0.72f }), look.Lit(Palette.Ink with { A = 0.8f }));
        look.Line(disc, radius, look.Lit(Palette.Gold with { A = 0.45f + 0.55f * Math.Max(look.Hover, look.On) }));
    }

    /// <summary>A strong ring around a dark ground, such as for a skill or a portrait.</summary>
    private static void Slot(Look look)
    {
        var disc = DiscOf(look.Area);
        float radius = disc.Width / 2;
        look.Shadow(disc, radius, 7, 0.45f);
        look.Fill(disc, radius, look.Lit(Palette.InkLight with { A = 0.85f }), look.Lit(Palette.InkDark with { A = 0.9f }));
        look.Line(disc, radius, look.Lit(Color.Lerp(Palette.GoldDark, Palette.GoldLight, 0.35f + 0.65f * look.Hover)), 2);
        look.Line(disc.Inset(4), radius, Palette.Gold with { A = 0.18f });
        if (look.On > 0)
            look.Line(disc.Inset(-5), radius + 5, Palette.GoldLight with { A = look.On }, 3);
    }

    /// <summary>Shows how full something is, in the colour of the image.</summary>
    private static void Meter(Look look)
    {
        var track = look.Area;
        float radius = track.Height / 2;
        look.Ground(track, radius, Palette.InkDark with { A = 0.75f });
        if (look.Fraction > 0)
            look.Fill((track with { Width = Math.Max(track.Height, track.Width * look.Fraction) }).Inset(1), radius,
                Color.White, new(0.72f, 0.72f, 0.72f));
    }

    /// <summary>A background for texts that fades from left to right.</summary>
    private static void Plate(Look look)
    {
        look.Fading(look.Area, Palette.InkDark with { A = 0.62f });
        look.Fading(look.Area, Palette.Gold with { A = 0.22f * look.Hover });
    }

    /// <summary>A plate that is also dark at its right end.</summary>
    private static void Entry(Look look)
    {
        look.Fill(look.Area, 0, Palette.InkDark with { A = 0.4f });
        Plate(look);
    }

    /// <summary>A dark panel with a gold lower edge.</summary>
    private static void Drawer(Look look)
    {
        var area = look.Area;
        look.Shadow(area, 0, 24, 0.5f);
        look.Fill(area, 0, Palette.InkDark with { A = 0.99f }, Palette.Ink with { A = 0.99f });
        look.Fill(area with { Height = 1.5f }, 0, Palette.Gold);
    }

    /// <summary>A background along the lower edge of the screen.</summary>
    private static void Footer(Look look)
    {
        var area = look.Area;
        look.Fill(area, 0, Palette.Ink with { A = 0.8f }, Palette.InkDark with { A = 0.94f });
        look.Band(area with { Y = area.Top - 1, Height = 1 }, Palette.Gold with { A = 0.8f });
    }

    /// <summary>A glow from the edges of the screen, which leaves the middle free.</summary>
    private static void Alarm(Look look)
    {
        var (area, color) = (look.Area, Palette.Vermilion with { A = 0.42f });
        var transparent = color with { A = 0 };
        float reach = area.Height * 0.14f;
        look.Fill(area with { Y = area.Top - reach, Height = reach }, 0, color, transparent);
        look.Fill(area with { Height = reach }, 0, transparent, color);
        look.Fading(area with { Width = reach }, color);
        look.Rising(area with { X = area.Right - reach, Width = reach }, color);
    }

    private static Rect DiscOf(Rect area)
    {
        float size = Math.Min(area.Width, area.Height);
        return new(area.Centre.X - size / 2, area.Top - size, size, size);
    }
}
