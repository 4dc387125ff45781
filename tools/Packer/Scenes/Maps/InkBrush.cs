/*
 * Draws shapes in a hand-painted look onto a canvas that the caller owns. Each public method
 * paints at once, later marks cover earlier ones, and nothing is remembered between calls, so the
 * caller must draw from north to south and leave the edge fade and the seal until last. Points
 * arrive in pixels with Y growing downwards, while heights arrive in metres and are multiplied by
 * the scale. The private helpers split into those that compute points and colours, those that
 * build paths and paints, and those that draw parts of a tree or house.
 */
using System.Linq;
using SkiaSharp;

namespace Orrin.Packer.Scenes.Maps;

/// <summary>Paints the mountains, trees and buildings of a map, seen from the south.</summary>
/// <param name="scale">The number of pixels for a metre.</param>
internal sealed class InkBrush(SKCanvas canvas, float scale)
{
    private static readonly SKColor s_ink = new(0x2C, 0x36, 0x36);
    /// <summary>
    /// This must stay equal to the silk colour in InkGround, because mountains and the edge fade
    /// blend into that background.
    /// </summary>
    private static readonly SKColor s_silk = new(0xE7, 0xDA, 0xBB);
    private static readonly SKColor s_azure = new(0x5B, 0x88, 0x9C);
    private static readonly SKColor s_malachite = new(0x86, 0xAC, 0x8C);

    /// <summary>Paints a mountain: blue at the top, green below, and fading out at the foot.</summary>
    public void Mountain(SKPoint foot, Peak peak)
    {
        // The seed makes a peak look the same in every run. Ridge takes its 17 numbers first, so a
        // change to how many it draws also changes the folds.
        var random = new Random(peak.Seed);
        float half = peak.Width * scale / 2, height = peak.Height * scale;
        var ridge = Ridge(random, half, height, foot);
        // The ridge runs from left to right, so the two added points close the shape from the
        // right foot back to the left, 4 pixels below foot level.
        using var shape = Closed([.. ridge, new(foot.X + half, foot.Y + 4), new(foot.X - half, foot.Y + 4)]);
        // Opaque silk goes first to hide whatever stands behind the upper part; the washes after
        // it are translucent and would let that show. Both fade to nothing at the foot, so the
        // mountain has no hard lower edge.
        FillGradient(shape, foot.Y - height, foot.Y, (0, s_silk), (0.55f, s_silk), (1, s_silk.WithAlpha(0)));
        FillGradient(shape, foot.Y - height, foot.Y, (0, s_azure.WithAlpha(235)), (0.4f, s_malachite.WithAlpha(200)),
            (0.8f, s_malachite.WithAlpha(60)), (1, s_malachite.WithAlpha(0)));

        // Folds run down from the ridge.
        using var fold = Stroke(s_ink.WithAlpha(70), 1.1f);
        for (int i = 2; i < ridge.Length - 2; i += 2)
        {
            var from = ridge[i];
            // A fold drops 35 to 75% of the way to the foot, so it ends above it, and leans away
            // from the middle, more so the further out it starts.
            float fall = (foot.Y - from.Y) * (0.35f + 0.4f * random.NextSingle()),
                lean = (from.X - foot.X) * 0.28f + (random.NextSingle() - 0.5f) * 5;
            using var line = Curve(from, new(from.X + lean * 0.2f, from.Y + fall * 0.5f), new(from.X + lean, from.Y + fall));
            canvas.DrawPath(line, fold);
        }

        // The outline is strong at the top and fades towards the foot.
        for (int i = 1; i < ridge.Length; i++)
        {
            // The share of the height at the middle of this piece sets both strength and width. At
            // 0.3 the alpha is 109 and the width 1.15 pixels; from about 0.59 upwards the alpha
            // stays at 215.
            float up = (foot.Y - (ridge[i].Y + ridge[i - 1].Y) / 2) / height;
            using var pen = Stroke(s_ink.WithAlpha((byte)(215 * Math.Clamp(up * 1.7f, 0, 1))), 0.7f + 1.5f * up);
            canvas.DrawLine(ridge[i - 1], ridge[i], pen);
        }
    }

    public void Tree(SKPoint foot, Foliage foliage, Thing thing)
    {
        // The seed comes from the position in eighths of a metre, so a tree keeps its shape
        // between runs until it is moved. For X 10.3 and Z 5 it is 82 * 4099 + 40 = 336158.
        var random = new Random((int)(thing.Position.X * 8) * 4099 + (int)(thing.Position.Z * 8));
        float height = foliage.Height * thing.Scale * scale * (0.85f + 0.3f * random.NextSingle());
        switch (foliage.Shape)
        {
            case Foliage.Form.Pine:
                Trunk(foot, height);
                // Layers go from bottom to top, at 36, 56, 76 and 96% of the height, each narrower
                // and lighter than the one it overlaps.
                for (int layer = 0; layer < 4; layer++)
                    Dab(foot.X + (random.NextSingle() - 0.5f) * 1.5f, foot.Y - height * (0.36f + 0.2f * layer),
                        height * (0.34f - 0.065f * layer), height * 0.12f, Mix(foliage, layer / 3f));
                break;
            case Foliage.Form.Bamboo:
                Canes(foot, height, foliage, random);
                break;
            case Foliage.Form.Willow:
                Trunk(foot, height);
                for (int i = -5; i <= 5; i++)
                {
                    // The outermost branches start at 70% of the height, the middle one at 100%,
                    // which rounds the crown. The lower end is further out than the upper one, so
                    // the branches spread as they hang.
                    float top = height * (1 - 0.012f * i * i), offset = i * height * 0.075f;
                    using var branch = Stroke(Mix(foliage, random.NextSingle()), 1.6f);
                    canvas.DrawLine(foot.X + offset * 0.7f, foot.Y - top, foot.X + offset * 1.25f,
                        foot.Y - height * (0.22f + 0.25f * random.NextSingle()), branch);
                }
                break;
            default:
                Trunk(foot, height);
                for (int i = 0; i < 6; i++)
                    Dab(foot.X + (random.NextSingle() - 0.5f) * height * 0.5f, foot.Y - height * (0.48f + 0.085f * i),
                        height * 0.24f, height * 0.15f, Mix(foliage, i / 5f));
                break;
        }
    }

    /// <summary>Paints a floor, such as that of a bridge, from above.</summary>
    public void Floor(SKPoint[] corners)
    {
        using var area = Closed(corners);
        using var wood = Fill(new(0xC9, 0xA8, 0x7C));
        using var edge = Stroke(s_ink.WithAlpha(230), 1.3f);
        canvas.DrawPath(area, wood);
        canvas.DrawPath(area, edge);
    }

    /// <summary>Paints a building, storey by storey. The corners are those of the ground floor.</summary>
    public void Building(SKPoint[] corners, BuildingStyle style, float size)
    {
        float storeyHeight = style.Storey * size * scale, roofHeight = style.Roof * size * scale;
        using var shade = Fill(s_ink.WithAlpha(55));
        // The shadow falls to the south-east, in keeping with the north-western light of
        // InkGround, and is drawn first so that the house covers most of it.
        using var ground = Closed(Array.ConvertAll(corners, static corner => new SKPoint(corner.X + 2.4f, corner.Y + 1.4f)));
        canvas.DrawPath(ground, shade);
        using var line = Stroke(s_ink.WithAlpha(205), 0.9f);
        // Corners 0 and 2 are opposite each other, so this needs four corners in order around the
        // floor.
        var middle = Between(corners[0], corners[2], 0.5f);
        for (int storey = 0; storey < style.Storeys; storey++)
        {
            // Storeys measure 100, 80, 60, 40 and 20% of the ground floor. A sixth would shrink to
            // a point, so BuildingStyle's limit of five matters here.
            var floor = Array.ConvertAll(corners, corner => Between(middle, corner, 1 - 0.2f * storey));
            Box(floor, storeyHeight, style.Wall, line);
            floor = Array.ConvertAll(floor, corner => new SKPoint(corner.X, corner.Y - storeyHeight));
            // The next storey starts 45% of the way up this roof, so its walls rise out of the
            // tiles. With storeys of 2.6 m and roofs of 2 m, that is 3.5 m per storey. The centre
            // and the corners must move by the same amount, or the storeys would drift apart.
            float up = storeyHeight + roofHeight * 0.45f;
            middle.Y -= up;
            corners = Array.ConvertAll(corners, corner => new SKPoint(corner.X, corner.Y - up));
            // The floor is now at the top of the walls; the eaves reach 12% further out from its
            // centre.
            if (roofHeight > 0)
                Roof(Array.ConvertAll(floor, corner => Between(Between(floor[0], floor[2], 0.5f), corner, 1.12f)), roofHeight,
                    style.Tiles, line);
            else
                Top(floor, style.Tiles, line);
        }
    }

    /// <summary>Fades the picture out towards its edge.</summary>
    public void FadeEdge(int side)
    {
        float depth = 15 * scale;
        foreach (var (from, to) in ((SKPoint, SKPoint)[])[(new(0, 0), new(0, depth)), (new(0, side), new(0, side - depth)),
            (new(0, 0), new(depth, 0)), (new(side, 0), new(side - depth, 0))])
        {
            // Clamping carries the clear end of the gradient across the rest of the picture, so a
            // rectangle of full size changes only the band along one side.
            using var shader = SKShader.CreateLinearGradient(from, to,
                [s_silk, s_silk.WithAlpha(200), s_silk.WithAlpha(0)], [0, 0.35f, 1], SKShaderTileMode.Clamp);
            using var paint = new SKPaint { Shader = shader };
            canvas.DrawRect(0, 0, side, side, paint);
        }
    }

    /// <summary>Paints the painter's seal.</summary>
    public void Seal(SKPoint corner)
    {
        // Sizes here are in pixels and ignore the scale; the caller's corner position leaves 28
        // pixels to the right and below.
        using var red = Fill(new(0xB8, 0x42, 0x2C, 225));
        using var cut = Stroke(s_silk, 2.6f);
        canvas.DrawRoundRect(corner.X, corner.Y, 34, 38, 4, 4, red);
        foreach (var (x, y, toX, toY) in ((int, int, int, int)[])[(8, 8, 26, 8), (17, 8, 17, 17), (9, 17, 25, 17), (9, 24, 9, 31),
            (17, 22, 17, 31), (25, 24, 25, 31), (9, 31, 25, 31)])
            canvas.DrawLine(corner.X + x, corner.Y + y, corner.X + toX, corner.Y + toY, cut);
    }

    private void Box(SKPoint[] floor, float height, SKColor color, SKPaint line)
    {
        using var wall = Fill(color);
        for (int i = 0; i < 4; i++)
        {
            // The remainder joins the last corner to the first. The line paint belongs to
            // Building, which disposes of it after the last storey.
            var (corner, next) = (floor[i], floor[(i + 1) % 4]);
            using var side = Closed([corner, next, new(next.X, next.Y - height), new(corner.X, corner.Y - height)]);
            canvas.DrawPath(side, wall);
            canvas.DrawPath(side, line);
        }
    }

    private void Top(SKPoint[] corners, SKColor color, SKPaint line)
    {
        using var area = Closed(corners);
        using var paint = Fill(color);
        canvas.DrawPath(area, paint);
        canvas.DrawPath(area, line);
    }

    /// <summary>
    /// Returns points from the left foot to the right one, scaled to the mountain's width and
    /// height.
    /// </summary>
    private static SKPoint[] Ridge(Random random, float half, float height, SKPoint foot)
    {
        const int points = 15;
        float summit = 0.38f + 0.24f * random.NextSingle(), shoulder = 0.5f + 0.3f * random.NextSingle();
        var ridge = new SKPoint[points];
        for (int i = 0; i < points; i++)
        {
            // The distance from the summit is 0 at the summit and 1 at both ends. The summit lies
            // between 0.38 and 0.62, so neither division can be by zero.
            float along = i / (points - 1f), away = along < summit ? 1 - along / summit : (along - summit) / (1 - summit);
            // The exponent is between 1.1 and 1.25, which makes the flanks steepen towards the
            // summit. The second sine brings ripples and roughness down to zero at both ends, so
            // the ridge meets the foot there.
            float up = MathF.Pow(1 - away, 0.85f + 0.5f * shoulder)
                + 0.07f * MathF.Sin(along * 23 + shoulder * 9) * MathF.Sin(along * MathF.PI);
            float rough = (random.NextSingle() - 0.5f) * 0.07f * MathF.Sin(along * MathF.PI);
            ridge[i] = new(foot.X + (along * 2 - 1) * half, foot.Y - height * Math.Clamp(up + rough, 0, 1));
        }
        return ridge;
    }

    /// <summary>Paints a roof: eaves that turn up at the corners, lines of tiles, and a dark ridge parallel to the longer sides.</summary>
    private void Roof(SKPoint[] eaves, float rise, SKColor tiles, SKPaint line)
    {
        bool isLong = SKPoint.Distance(eaves[0], eaves[1]) >= SKPoint.Distance(eaves[1], eaves[2]);
        // Turning the corners by one makes the side from 0 to 1 a long one, so the rest needs to
        // handle only one direction.
        SKPoint[] turned = isLong ? eaves : [eaves[1], eaves[2], eaves[3], eaves[0]];
        // The ridge starts as the line between the middles of the short sides, loses 20% at each
        // end and is then raised. On a roof 10 long it runs from 2 to 8.
        SKPoint left = Between(turned[3], turned[0], 0.5f), right = Between(turned[1], turned[2], 0.5f);
        (left, right) = (Between(left, right, 0.2f), Between(right, left, 0.2f));
        (left.Y, right.Y) = (left.Y - rise, right.Y - rise);
        using var light = Fill(tiles);
        using var dark = Fill(Darker(tiles, 0.78f));
        using var tile = Stroke(s_ink.WithAlpha(60), 0.7f);
        (SKPoint From, SKPoint To, SKPoint Above, SKPoint Before)[] slopes =
            [(turned[0], turned[1], right, left), (turned[1], turned[2], right, right), (turned[2], turned[3], left, right),
                (turned[3], turned[0], left, left)];
        // Slopes with the northernmost eaves come first, so those in front cover them. The short
        // sides have the same ridge point twice and become triangles.
        foreach (var (from, to, above, before) in slopes.OrderBy(static slope => slope.From.Y + slope.To.Y))
        {
            // The curve passes halfway to this control point, so the eaves dip by 11% of the rise
            // and the corners seem to turn up.
            var sag = Between(from, to, 0.5f) + new SKSize(0, rise * 0.22f);
            using var slope = new SKPathBuilder();
            slope.MoveTo(from);
            slope.QuadTo(sag, to);
            slope.LineTo(above);
            slope.LineTo(before);
            slope.Close();
            using var area = slope.Detach();
            // A slope is dark only if the middle of its eaves is no lower than half the rise below
            // the ridge. With the ridge at Y 80 and a rise of 20, eaves at 110 are light and those
            // at 85 dark.
            canvas.DrawPath(area, from.Y + to.Y > left.Y + right.Y + rise ? light : dark);
            for (float along = 0.15f; along < 0.95f; along += 0.2f)
                canvas.DrawLine(Between(from, to, along), Between(before, above, along), tile);
            canvas.DrawPath(area, line);
        }
        using var ridge = Stroke(Darker(tiles, 0.45f), 1.8f);
        canvas.DrawLine(left, right, ridge);
    }

    /// <summary>Paints canes with leaves in groups of three strokes.</summary>
    private void Canes(SKPoint foot, float height, Foliage foliage, Random random)
    {
        using var cane = Stroke(foliage.DarkColor.WithAlpha(170), 0.8f);
        for (int i = 0; i < 3; i++)
        {
            // Canes fan out: the outer ones stand 10% of the height from the middle and end 24%
            // from it.
            var top = new SKPoint(foot.X + (i - 1) * height * 0.24f, foot.Y - height * (0.8f + 0.2f * random.NextSingle()));
            canvas.DrawLine(foot.X + (i - 1) * height * 0.1f, foot.Y, top.X, top.Y, cane);
            for (int tuft = 0; tuft < 3; tuft++)
            {
                using var leaf = Stroke(Mix(foliage, random.NextSingle()), 1.3f);
                var from = new SKPoint(top.X, top.Y + tuft * height * 0.2f);
                for (int side = -1; side <= 1; side++)
                    canvas.DrawLine(from.X, from.Y, from.X + side * height * 0.15f, from.Y + height * 0.17f, leaf);
            }
        }
    }

    private void Trunk(SKPoint foot, float height)
    {
        // The minimum width keeps trunks visible on trees less than about 11 pixels high. The
        // crown is painted afterwards and hides the trunk's upper end.
        using var trunk = Stroke(s_ink.WithAlpha(190), Math.Max(0.8f, height * 0.07f));
        canvas.DrawLine(foot.X, foot.Y, foot.X, foot.Y - height * 0.5f, trunk);
    }

    private void Dab(float x, float y, float halfWidth, float halfHeight, SKColor color)
    {
        using var paint = Fill(color);
        canvas.DrawOval(x, y, halfWidth, halfHeight, paint);
    }

    private static SKColor Darker(SKColor color, float share) =>
        new((byte)(color.Red * share), (byte)(color.Green * share), (byte)(color.Blue * share), color.Alpha);

    /// <summary>
    /// Goes from the dark colour at 0 to the light one at 1; values outside that range could
    /// overflow a byte. Red from 156 to 216 at 0.4 gives 180. The alpha of 225 lets overlapping
    /// dabs show through a little.
    /// </summary>
    private static SKColor Mix(Foliage foliage, float light)
    {
        var (from, to) = (foliage.DarkColor, foliage.LightColor);
        byte Blend(byte start, byte end) => (byte)(start + (end - start) * light);
        return new(Blend(from.Red, to.Red), Blend(from.Green, to.Green), Blend(from.Blue, to.Blue), 225);
    }

    /// <summary>
    /// Stops run from 0 at the top to 1 at the bottom, in rising order. Beyond the bottom the last
    /// colour continues, which is clear for mountains, so the strip below their foot stays
    /// unpainted.
    /// </summary>
    private void FillGradient(SKPath shape, float top, float bottom, params (float At, SKColor Color)[] colors)
    {
        using var shader = SKShader.CreateLinearGradient(
            new(0, top), new(0, bottom),
            Array.ConvertAll(colors, static stop => stop.Color), Array.ConvertAll(colors, static stop => stop.At), SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader, IsAntialias = true };
        canvas.DrawPath(shape, paint);
    }

    /// <summary>
    /// A share above 1 goes beyond the second point, which Building uses to widen the eaves.
    /// </summary>
    private static SKPoint Between(SKPoint from, SKPoint to, float share) =>
        new(from.X + (to.X - from.X) * share, from.Y + (to.Y - from.Y) * share);

    /// <summary>
    /// The caller must dispose of the returned path; only the builder is released here.
    /// </summary>
    private static SKPath Closed(SKPoint[] points)
    {
        using var path = new SKPathBuilder();
        path.AddPoly(points, close: true);
        return path.Detach();
    }

    private static SKPath Curve(SKPoint from, SKPoint by, SKPoint to)
    {
        using var path = new SKPathBuilder();
        path.MoveTo(from);
        path.QuadTo(by, to);
        return path.Detach();
    }

    private static SKPaint Fill(SKColor color) => new() { Color = color, IsAntialias = true };

    /// <summary>
    /// Round ends close the gaps between lines drawn one by one, such as the pieces of a mountain's
    /// outline. Widths are in pixels, and the caller disposes of the paint.
    /// </summary>
    private static SKPaint Stroke(SKColor color, float width) =>
        new() { Color = color, IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width,
            StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
}
