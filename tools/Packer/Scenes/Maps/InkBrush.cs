using System.Linq;
using SkiaSharp;

namespace Orrin.Packer.Scenes.Maps;

/// <summary>Paints what stands on a map, as one sees it from the south.</summary>
/// <param name="scale">Pixels for a metre.</param>
internal sealed class InkBrush(SKCanvas canvas, float scale)
{
    private static readonly SKColor s_ink = new(0x2C, 0x36, 0x36);
    private static readonly SKColor s_silk = new(0xE7, 0xDA, 0xBB);
    private static readonly SKColor s_azure = new(0x5B, 0x88, 0x9C);
    private static readonly SKColor s_malachite = new(0x86, 0xAC, 0x8C);

    /// <summary>Blue above and green below, and mist at the foot.</summary>
    public void Mountain(SKPoint foot, Peak peak)
    {
        var random = new Random(peak.Seed);
        float half = peak.Width * scale / 2, high = peak.Height * scale;
        var ridge = Ridge(random, half, high, foot);
        using var shape = Closed([.. ridge, new(foot.X + half, foot.Y + 4), new(foot.X - half, foot.Y + 4)]);
        FillDown(shape, foot.Y - high, foot.Y, (0, s_silk), (0.55f, s_silk), (1, s_silk.WithAlpha(0)));
        FillDown(shape, foot.Y - high, foot.Y, (0, s_azure.WithAlpha(235)), (0.4f, s_malachite.WithAlpha(200)),
            (0.8f, s_malachite.WithAlpha(60)), (1, s_malachite.WithAlpha(0)));

        // Folds run down from the ridge.
        using var fold = Stroke(s_ink.WithAlpha(70), 1.1f);
        for (int i = 2; i < ridge.Length - 2; i += 2)
        {
            var from = ridge[i];
            float fall = (foot.Y - from.Y) * (0.35f + 0.4f * random.NextSingle()),
                lean = (from.X - foot.X) * 0.28f + (random.NextSingle() - 0.5f) * 5;
            using var line = Curve(from, new(from.X + lean * 0.2f, from.Y + fall * 0.5f), new(from.X + lean, from.Y + fall));
            canvas.DrawPath(line, fold);
        }

        // The line of the ridge is strong at the top, and gone at the foot.
        for (int i = 1; i < ridge.Length; i++)
        {
            float up = (foot.Y - (ridge[i].Y + ridge[i - 1].Y) / 2) / high;
            using var pen = Stroke(s_ink.WithAlpha((byte)(215 * Math.Clamp(up * 1.7f, 0, 1))), 0.7f + 1.5f * up);
            canvas.DrawLine(ridge[i - 1], ridge[i], pen);
        }
    }

    public void Tree(SKPoint foot, Foliage foliage, Thing thing)
    {
        var random = new Random((int)(thing.Place.X * 8) * 4099 + (int)(thing.Place.Z * 8));
        float high = foliage.Height * thing.Scale * scale * (0.85f + 0.3f * random.NextSingle());
        switch (foliage.Shape)
        {
            case Foliage.Form.Pine:
                Trunk(foot, high);
                for (int layer = 0; layer < 4; layer++)
                    Dab(foot.X + (random.NextSingle() - 0.5f) * 1.5f, foot.Y - high * (0.36f + 0.2f * layer),
                        high * (0.34f - 0.065f * layer), high * 0.12f, Mix(foliage, layer / 3f));
                break;
            case Foliage.Form.Bamboo:
                Canes(foot, high, foliage, random);
                break;
            case Foliage.Form.Willow:
                Trunk(foot, high);
                for (int i = -5; i <= 5; i++)
                {
                    float top = high * (1 - 0.012f * i * i), aside = i * high * 0.075f;
                    using var branch = Stroke(Mix(foliage, random.NextSingle()), 1.6f);
                    canvas.DrawLine(foot.X + aside * 0.7f, foot.Y - top, foot.X + aside * 1.25f,
                        foot.Y - high * (0.22f + 0.25f * random.NextSingle()), branch);
                }
                break;
            default:
                Trunk(foot, high);
                for (int i = 0; i < 6; i++)
                    Dab(foot.X + (random.NextSingle() - 0.5f) * high * 0.5f, foot.Y - high * (0.48f + 0.085f * i),
                        high * 0.24f, high * 0.15f, Mix(foliage, i / 5f));
                break;
        }
    }

    /// <summary>A bridge or a terrace, from above.</summary>
    public void Floor(SKPoint[] corners)
    {
        using var area = Closed(corners);
        using var wood = Fill(new(0xC9, 0xA8, 0x7C));
        using var edge = Stroke(s_ink.WithAlpha(230), 1.3f);
        canvas.DrawPath(area, wood);
        canvas.DrawPath(area, edge);
    }

    /// <summary>What people have built, in its storeys. Its corners are those of the ground floor.</summary>
    public void Building(SKPoint[] corners, Craft craft, float size)
    {
        float storeyHeight = craft.Storey * size * scale, roofHeight = craft.Roof * size * scale;
        using var shade = Fill(s_ink.WithAlpha(55));
        using var ground = Closed(Array.ConvertAll(corners, static corner => new SKPoint(corner.X + 2.4f, corner.Y + 1.4f)));
        canvas.DrawPath(ground, shade);
        using var line = Stroke(s_ink.WithAlpha(205), 0.9f);
        var middle = Between(corners[0], corners[2], 0.5f);
        for (int storey = 0; storey < craft.Storeys; storey++)
        {
            var floor = Array.ConvertAll(corners, corner => Between(middle, corner, 1 - 0.2f * storey));
            Box(floor, storeyHeight, craft.Wall, line);
            floor = Array.ConvertAll(floor, corner => new SKPoint(corner.X, corner.Y - storeyHeight));
            float up = storeyHeight + roofHeight * 0.45f;
            middle.Y -= up;
            corners = Array.ConvertAll(corners, corner => new SKPoint(corner.X, corner.Y - up));
            if (roofHeight > 0)
                Roof(Array.ConvertAll(floor, corner => Between(Between(floor[0], floor[2], 0.5f), corner, 1.12f)), roofHeight,
                    craft.Tiles, line);
            else
                Top(floor, craft.Tiles, line);
        }
    }

    /// <summary>Lets everything end before the edge of the silk.</summary>
    public void FadeEdge(int side)
    {
        float depth = 15 * scale;
        foreach (var (from, to) in ((SKPoint, SKPoint)[])[(new(0, 0), new(0, depth)), (new(0, side), new(0, side - depth)),
            (new(0, 0), new(depth, 0)), (new(side, 0), new(side - depth, 0))])
        {
            using var shader = SKShader.CreateLinearGradient(from, to,
                [s_silk, s_silk.WithAlpha(200), s_silk.WithAlpha(0)], [0, 0.35f, 1], SKShaderTileMode.Clamp);
            using var paint = new SKPaint { Shader = shader };
            canvas.DrawRect(0, 0, side, side, paint);
        }
    }

    /// <summary>The painter's seal.</summary>
    public void Seal(SKPoint corner)
    {
        using var red = Fill(new(0xB8, 0x42, 0x2C, 225));
        using var cut = Stroke(s_silk, 2.6f);
        canvas.DrawRoundRect(corner.X, corner.Y, 34, 38, 4, 4, red);
        foreach (var (x, y, toX, toY) in ((int, int, int, int)[])[(8, 8, 26, 8), (17, 8, 17, 17), (9, 17, 25, 17), (9, 24, 9, 31),
            (17, 22, 17, 31), (25, 24, 25, 31), (9, 31, 25, 31)])
            canvas.DrawLine(corner.X + x, corner.Y + y, corner.X + toX, corner.Y + toY, cut);
    }

    private void Box(SKPoint[] floor, float high, SKColor color, SKPaint line)
    {
        using var wall = Fill(color);
        for (int i = 0; i < 4; i++)
        {
            var (one, other) = (floor[i], floor[(i + 1) % 4]);
            using var side = Closed([one, other, new(other.X, other.Y - high), new(one.X, one.Y - high)]);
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

    private static SKPoint[] Ridge(Random random, float half, float high, SKPoint foot)
    {
        const int points = 15;
        float summit = 0.38f + 0.24f * random.NextSingle(), shoulder = 0.5f + 0.3f * random.NextSingle();
        var ridge = new SKPoint[points];
        for (int i = 0; i < points; i++)
        {
            float along = i / (points - 1f), away = along < summit ? 1 - along / summit : (along - summit) / (1 - summit);
            float up = MathF.Pow(1 - away, 0.85f + 0.5f * shoulder)
                + 0.07f * MathF.Sin(along * 23 + shoulder * 9) * MathF.Sin(along * MathF.PI);
            float rough = (random.NextSingle() - 0.5f) * 0.07f * MathF.Sin(along * MathF.PI);
            ridge[i] = new(foot.X + (along * 2 - 1) * half, foot.Y - high * Math.Clamp(up + rough, 0, 1));
        }
        return ridge;
    }

    /// <summary>Eaves that turn up at the corners, tiles that run down, and a dark ridge along the longer sides.</summary>
    private void Roof(SKPoint[] eaves, float rise, SKColor tiles, SKPaint line)
    {
        bool isLong = SKPoint.Distance(eaves[0], eaves[1]) >= SKPoint.Distance(eaves[1], eaves[2]);
        SKPoint[] turned = isLong ? eaves : [eaves[1], eaves[2], eaves[3], eaves[0]];
        SKPoint left = Between(turned[3], turned[0], 0.5f), right = Between(turned[1], turned[2], 0.5f);
        (left, right) = (Between(left, right, 0.2f), Between(right, left, 0.2f));
        (left.Y, right.Y) = (left.Y - rise, right.Y - rise);
        using var light = Fill(tiles);
        using var dark = Fill(Darker(tiles, 0.78f));
        using var tile = Stroke(s_ink.WithAlpha(60), 0.7f);
        (SKPoint From, SKPoint To, SKPoint Above, SKPoint Before)[] slopes =
            [(turned[0], turned[1], right, left), (turned[1], turned[2], right, right), (turned[2], turned[3], left, right),
                (turned[3], turned[0], left, left)];
        foreach (var (from, to, above, before) in slopes.OrderBy(static slope => slope.From.Y + slope.To.Y))
        {
            var sag = Between(from, to, 0.5f) + new SKSize(0, rise * 0.22f);
            using var slope = new SKPathBuilder();
            slope.MoveTo(from);
            slope.QuadTo(sag, to);
            slope.LineTo(above);
            slope.LineTo(before);
            slope.Close();
            using var area = slope.Detach();
            canvas.DrawPath(area, from.Y + to.Y > left.Y + right.Y + rise ? light : dark);
            for (float along = 0.15f; along < 0.95f; along += 0.2f)
                canvas.DrawLine(Between(from, to, along), Between(before, above, along), tile);
            canvas.DrawPath(area, line);
        }
        using var ridge = Stroke(Darker(tiles, 0.45f), 1.8f);
        canvas.DrawLine(left, right, ridge);
    }

    /// <summary>Leaves hang from the canes in strokes, three by three.</summary>
    private void Canes(SKPoint foot, float high, Foliage foliage, Random random)
    {
        using var cane = Stroke(foliage.DarkColor.WithAlpha(170), 0.8f);
        for (int i = 0; i < 3; i++)
        {
            var top = new SKPoint(foot.X + (i - 1) * high * 0.24f, foot.Y - high * (0.8f + 0.2f * random.NextSingle()));
            canvas.DrawLine(foot.X + (i - 1) * high * 0.1f, foot.Y, top.X, top.Y, cane);
            for (int tuft = 0; tuft < 3; tuft++)
            {
                using var leaf = Stroke(Mix(foliage, random.NextSingle()), 1.3f);
                var from = new SKPoint(top.X, top.Y + tuft * high * 0.2f);
                for (int side = -1; side <= 1; side++)
                    canvas.DrawLine(from.X, from.Y, from.X + side * high * 0.15f, from.Y + high * 0.17f, leaf);
            }
        }
    }

    private void Trunk(SKPoint foot, float high)
    {
        using var trunk = Stroke(s_ink.WithAlpha(190), Math.Max(0.8f, high * 0.07f));
        canvas.DrawLine(foot.X, foot.Y, foot.X, foot.Y - high * 0.5f, trunk);
    }

    private void Dab(float x, float y, float halfWidth, float halfHeight, SKColor color)
    {
        using var paint = Fill(color);
        canvas.DrawOval(x, y, halfWidth, halfHeight, paint);
    }

    private static SKColor Darker(SKColor color, float part) =>
        new((byte)(color.Red * part), (byte)(color.Green * part), (byte)(color.Blue * part), color.Alpha);

    private static SKColor Mix(Foliage foliage, float light)
    {
        var (from, to) = (foliage.DarkColor, foliage.LightColor);
        byte Part(byte low, byte high) => (byte)(low + (high - low) * light);
        return new(Part(from.Red, to.Red), Part(from.Green, to.Green), Part(from.Blue, to.Blue), 225);
    }

    private void FillDown(SKPath shape, float top, float bottom, params (float At, SKColor Color)[] colors)
    {
        using var shader = SKShader.CreateLinearGradient(
            new(0, top), new(0, bottom),
            Array.ConvertAll(colors, static one => one.Color), Array.ConvertAll(colors, static one => one.At), SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader, IsAntialias = true };
        canvas.DrawPath(shape, paint);
    }

    private static SKPoint Between(SKPoint from, SKPoint to, float part) =>
        new(from.X + (to.X - from.X) * part, from.Y + (to.Y - from.Y) * part);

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

    private static SKPaint Stroke(SKColor color, float width) =>
        new() { Color = color, IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width,
            StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
}
