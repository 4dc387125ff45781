/*
 * Draws one square texture of leaves and plants with Skia and serves it in two ways: Paint encodes
 * it as a PNG through Grain, and IsOpaque tests single points of it. Both read s_pixels, which
 * draws the picture on first use and keeps it. One Draw fills the sixteen cells through the other,
 * which moves the canvas to a cell, clips it and hands a plant method its own random numbers.
 * Plant methods work in pixels with y pointing down, while the public cells run from 0 to 1 with y
 * pointing up.
 */
using System.Numerics;
using Orrin.Engine;
using SkiaSharp;

namespace Orrin.Packer.Scenery;

/// <summary>The texture of leaves and meadow plants: square cells, each with one kind.</summary>
internal static class LeafPicture
{
    private const int Columns = 4;
    private const int CellSize = 256;
    private const int Size = Columns * CellSize;

    public static readonly Rect Broad = CellAt(0, 0), Needles = CellAt(1, 0), Willow = CellAt(2, 0), Bamboo = CellAt(3, 0);
    public static readonly Rect Maple = CellAt(0, 1), Blossom = CellAt(1, 1), Bush = CellAt(2, 1), Reed = CellAt(3, 1);
    public static readonly Rect Grass = CellAt(0, 2), TallGrass = CellAt(1, 2), Flowers = CellAt(2, 2), Fern = CellAt(3, 2);
    public static readonly Rect Lotus = CellAt(0, 3), Vine = CellAt(1, 3), Clover = CellAt(2, 3), Wheat = CellAt(3, 3);

    /// <summary>
    /// Drawing waits for the first read, by which time the cells above are set. Lazy lets one
    /// thread draw while others wait, which matters since Grain.Paint calls its painter from
    /// several threads.
    /// </summary>
    private static readonly Lazy<SKColor[]> s_pixels = new(Draw);

    public static byte[] Paint() => Grain.Paint(Size, Size, (x, y) =>
    {
        // Transparent pixels have the colour of leaves, since mipmaps mix it into the edges.
        var pixel = s_pixels.Value[y * Size + x];
        // Only fully clear pixels, whose colour is lost by premultiplying, take the fill colour;
        // soft edges keep their own.
        return pixel.Alpha == 0 ? new(0.55f, 0.58f, 0.5f, 0) : Color.FromBytes(pixel.Red, pixel.Green, pixel.Blue, pixel.Alpha);
    });

    /// <summary>Whether the texture is opaque at a point.</summary>
    public static bool IsOpaque(Vector2 uv) =>
        s_pixels.Value[Math.Clamp((int)((1 - uv.Y) * Size), 0, Size - 1) * Size + Math.Clamp((int)(uv.X * Size), 0, Size - 1)].Alpha > 110;

    private static SKColor[] Draw()
    {
        using var picture = new SKBitmap(new SKImageInfo(Size, Size, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(picture))
        {
            Draw(canvas, Broad, (pen, random) => Bunch(pen, random, 150, 0.46f, (15, 26), 0.5f));
            Draw(canvas, Maple, (pen, random) => Bunch(pen, random, 190, 0.46f, (11, 20), 0.65f));
            Draw(canvas, Blossom, (pen, random) => Bunch(pen, random, 420, 0.47f, (8, 13), 0.95f));
            Draw(canvas, Bush, (pen, random) => Bunch(pen, random, 150, 0.46f, (9, 17), 0.5f));
            Draw(canvas, Needles, Needle);
            Draw(canvas, Willow, Strands);
            Draw(canvas, Bamboo, Spray);
            Draw(canvas, Vine, (pen, random) => Bunch(pen, random, 120, 0.46f, (10, 16), 0.7f));
            Draw(canvas, Reed, (pen, random) => Blades(pen, random, 16, 0.95f, 7, 0.25f));
            Draw(canvas, Grass, (pen, random) => Blades(pen, random, 44, 0.9f, 9, 0.75f, isOnGround: true));
            Draw(canvas, TallGrass, (pen, random) => Blades(pen, random, 30, 0.97f, 7, 0.5f, isOnGround: true));
            Draw(canvas, Wheat, (pen, random) => Blades(pen, random, 24, 0.9f, 5, 0.2f));
            Draw(canvas, Flowers, Flower);
            Draw(canvas, Fern, Fronds);
            Draw(canvas, Clover, (pen, random) => Blades(pen, random, 26, 0.8f, 17, 0.9f, isOnGround: true));
            Draw(canvas, Lotus, Pad);
        }
        return picture.Pixels;
    }

    /// <summary>
    /// Row 0 is the top of the picture, while y = 0 is its bottom, so rows count down from 1.
    /// Column 1 and row 1 give x = 0.25 and y = 0.5, with sides of 0.25.
    /// </summary>
    private static Rect CellAt(int column, int row) =>
        new(column / (float)Columns, 1 - (row + 1) / (float)Columns, 1f / Columns, 1f / Columns);

    private static void Draw(SKCanvas canvas, Rect cell, Action<SKCanvas, Random> draw)
    {
        canvas.Save();
        // Turns the Rect back into pixels from the top. Fern, in column 3 and row 2, moves the
        // origin to (768, 512).
        canvas.Translate(cell.X * Size, (1 - cell.Top) * Size);
        // Two pixels stay clear at each edge, so plants that overreach don't show up in a
        // neighbour's cell.
        canvas.ClipRect(new(2, 2, CellSize - 2, CellSize - 2));
        // A new generator with a fixed seed for each cell makes the picture repeatable, and a
        // change to one plant leaves the others as they were.
        draw(canvas, new(5));
        canvas.Restore();
    }

    /// <summary>
    /// Makes a paint that the caller must dispose of: a stroke when width is above 0, else a fill.
    /// Yellow raises red and lowers blue: light 0.8 with yellow 0.25 gives about 0.83, 0.8 and 0.6.
    /// </summary>
    private static SKPaint Pen(float light, float yellow = 0, float width = 0)
    {
        // Callers such as Bunch can go slightly above 1, which the casts to byte couldn't hold.
        light = Math.Clamp(light, 0, 1);
        var color = new SKColor((byte)(255 * Math.Min(1, light * (0.96f + 0.3f * yellow))), (byte)(255 * light),
            (byte)(255 * light * (0.82f - 0.3f * yellow)));
        return new() { Color = color, IsAntialias = true, StrokeWidth = width,
            Style = width > 0 ? SKPaintStyle.Stroke : SKPaintStyle.Fill, StrokeCap = SKStrokeCap.Round };
    }

    /// <summary>
    /// Draws a pointed oval from its foot at position towards angle, in radians. The curves reach
    /// half-way to their control points, so the leaf is length * width across at its widest: 17 and
    /// 0.32 give about 5.4 pixels.
    /// </summary>
    private static void Leaf(SKCanvas canvas, Vector2 position, float angle, float length, float width, SKPaint pen)
    {
        var (sine, cosine) = MathF.SinCos(angle);
        var along = new Vector2(cosine, sine) * length;
        var across = new Vector2(-sine, cosine) * length * width;
        var (left, right, tip) = (position + along * 0.4f + across, position + along * 0.4f - across, position + along);
        using var outline = new SKPathBuilder();
        outline.MoveTo(position.X, position.Y);
        outline.QuadTo(left.X, left.Y, tip.X, tip.Y);
        outline.QuadTo(right.X, right.Y, position.X, position.Y);
        using var path = outline.Detach();
        canvas.DrawPath(path, pen);
    }

    private static void Bunch(SKCanvas canvas, Random random, int leaves, float reach, (float From, float To) length, float width)
    {
        for (int i = 0; i < leaves; i++)
        {
            float layer = i / (float)leaves, angle = random.NextSingle() * MathF.Tau;
            // The square root spreads leaves evenly over the disc instead of crowding them in the
            // middle. For Broad, the greatest distance is (0.46 - 26 / 256 * 0.8) * 256, about 97
            // pixels.
            float distance = MathF.Sqrt(random.NextSingle()) * (reach - length.To / CellSize * 0.8f) * CellSize;
            var position = new Vector2(CellSize / 2f + MathF.Cos(angle) * distance, CellSize / 2f + MathF.Sin(angle) * distance);
            // The last leaves lie in front, nearer to the light.
            using var pen = Pen(
                0.5f + 0.4f * layer + 0.1f * random.NextSingle() - 0.12f * MathF.Sin(angle) * distance / CellSize,
                random.NextSingle() * 0.3f);
            Leaf(canvas, position, angle + (random.NextSingle() - 0.5f) * 2,
                float.Lerp(length.From, length.To, random.NextSingle()) * 1.5f, width * 0.6f, pen);
        }
    }

    private static void Needle(SKCanvas canvas, Random random)
    {
        for (int bunch = 0; bunch < 26; bunch++)
        {
            float angle = random.NextSingle() * MathF.Tau, distance = MathF.Sqrt(random.NextSingle()) * CellSize * 0.33f;
            var position = new Vector2(CellSize / 2f + MathF.Cos(angle) * distance, CellSize / 2f + MathF.Sin(angle) * distance * 0.85f);
            for (int i = 0; i < 26; i++)
            {
                using var pen = Pen(0.42f + bunch / 26f * 0.4f + random.NextSingle() * 0.18f, random.NextSingle() * 0.15f, 2.6f);
                // Needles fan out by up to 2.2 radians on either side of straight up, which leaves
                // a gap of about 108 degrees below.
                float direction = -MathF.PI / 2 + (random.NextSingle() - 0.5f) * 4.4f, length = 24 + 16 * random.NextSingle();
                canvas.DrawLine(position.X, position.Y, position.X + MathF.Cos(direction) * length,
                    position.Y + MathF.Sin(direction) * length, pen);
            }
        }
    }

    private static void Strands(SKCanvas canvas, Random random)
    {
        for (int strand = 0; strand < 15; strand++)
        {
            float x = (strand + 0.5f + random.NextSingle() * 0.6f) / 16 * CellSize,
                length = CellSize * (0.62f + 0.36f * random.NextSingle()),
                light = 0.55f + 0.4f * random.NextSingle();
            using var stem = Pen(light * 0.7f, 0.15f, 1.6f);
            canvas.DrawLine(x, 0, x + 5, length, stem);
            for (float y = 4; y < length - 6; y += 7)
            {
                using var pen = Pen(light + (random.NextSingle() - 0.5f) * 0.15f, 0.12f * random.NextSingle());
                // The stem drifts 5 pixels to the right over its length, and the leaf's foot
                // follows it. Leaves hang at 0.55 radians to a random side of straight down.
                Leaf(canvas, new(x + 5 * y / length, y), MathF.PI / 2 + (random.Next(2) == 0 ? 0.55f : -0.55f), 17, 0.17f, pen);
            }
        }
    }

    private static void Spray(SKCanvas canvas, Random random)
    {
        for (int twig = 0; twig < 30; twig++)
        {
            var position = new Vector2(CellSize * (0.16f + 0.68f * random.NextSingle()), CellSize * (0.1f + 0.62f * random.NextSingle()));
            float light = 0.5f + 0.4f * twig / 30f;
            // Five leaves fan out from one point, 0.42 radians apart with a little jitter, from
            // -0.84 to 0.84 around straight down.
            for (int i = -2; i <= 2; i++)
            {
                using var pen = Pen(light + random.NextSingle() * 0.12f, random.NextSingle() * 0.15f);
                Leaf(canvas, position,
                    MathF.PI / 2 + i * 0.42f + (random.NextSingle() - 0.5f) * 0.3f, 44 + 16 * random.NextSingle(), 0.11f, pen);
            }
        }
    }

    /// <param name="isOnGround">Brightens the foot, since the mesh of a meadow's plants is darker there.</param>
    private static void Blades(SKCanvas canvas, Random random, int blades, float height, float width, float lean, bool isOnGround = false)
    {
        for (int i = 0; i < blades; i++)
        {
            float foot = CellSize * (0.3f + 0.4f * random.NextSingle()), top = CellSize * height * (0.55f + 0.45f * random.NextSingle());
            // Blades lean away from the middle, and more so the further out they stand. With a
            // lean of 0.25, a foot at 179 puts its tip 25.6 further right, before a random shift
            // of up to 25.6 either way.
            float tip = foot + (foot - CellSize / 2f) * lean * 2 + (random.NextSingle() - 0.5f) * CellSize * lean * 0.8f;
            using var outline = new SKPathBuilder();
            outline.MoveTo(foot - width / 2, CellSize);
            outline.QuadTo(foot - width / 2, CellSize - top * 0.6f, tip, CellSize - top);
            outline.QuadTo(foot + width / 2, CellSize - top * 0.6f, foot + width / 2, CellSize);
            using var path = outline.Detach();
            float light = 0.62f + 0.32f * random.NextSingle(), yellow = random.NextSingle() * 0.25f;
            using var pen = Pen(light, yellow);
            if (isOnGround)
            {
                using var bright = Pen(1, yellow);
                using var shader = SKShader.CreateLinearGradient(new(0, CellSize), new(0, CellSize - top),
                    [bright.Color, pen.Color], SKShaderTileMode.Clamp);
                // The shader replaces the pen's plain colour. The paint holds its own reference to
                // it, so the gradient still applies after this block disposes of the shader.
                pen.Shader = shader;
            }
            canvas.DrawPath(path, pen);
        }
    }

    private static void Flower(SKCanvas canvas, Random random)
    {
        Blades(canvas, random, 14, 0.6f, 7, 0.5f, isOnGround: true);
        for (int i = 0; i < 9; i++)
        {
            var head = new Vector2(CellSize * (0.2f + 0.6f * random.NextSingle()), CellSize * (0.14f + 0.4f * random.NextSingle()));
            using var stem = Pen(0.6f, 0, 3);
            // The stem starts half-way between the head and the middle of the cell: a head at 51
            // has its foot near 90.
            canvas.DrawLine((head.X + CellSize / 2f) / 2, CellSize, head.X, head.Y, stem);
            for (int petal = 0; petal < 6; petal++)
            {
                // Pen would tint even full light, with blue at 0.82, so the petals take pure
                // white.
                using var pen = new SKPaint { Color = SKColors.White, IsAntialias = true };
                Leaf(canvas, head, petal * MathF.Tau / 6 + i, 17, 0.32f, pen);
            }
            using var middle = new SKPaint { Color = new(250, 196, 70), IsAntialias = true };
            canvas.DrawCircle(head.X, head.Y, 5, middle);
        }
    }

    private static void Fronds(SKCanvas canvas, Random random)
    {
        for (int frond = 0; frond < 9; frond++)
        {
            float lean = (frond - 4) / 4f, light = 0.6f + 0.3f * random.NextSingle();
            for (float t = 0.1f; t < 1; t += 0.05f)
            {
                // The middle frond rises to 0.85 of the cell and the outer ones to 0.5. The sine
                // passes its peak at about t = 0.83, so the tips droop.
                var position = new Vector2(CellSize * (0.5f + lean * 0.44f * t),
                    CellSize * (1 - (0.85f - 0.35f * MathF.Abs(lean)) * MathF.Sin(t * 1.9f)));
                using var pen = Pen(light + t * 0.1f);
                // No stem is drawn; pairs of leaflets, shrinking from 30 pixels at the foot, make
                // up the frond.
                foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                    Leaf(canvas, position, -MathF.PI / 2 + lean * t * 1.6f + side * 1.1f, 30 * (1.1f - t), 0.2f, pen);
            }
        }
    }

    private static void Pad(SKCanvas canvas, Random random)
    {
        const float middle = CellSize / 2f;
        using var pad = Pen(0.78f);
        canvas.DrawCircle(middle, middle, CellSize * 0.46f, pad);
        for (int i = 0; i < 14; i++)
        {
            using var vein = Pen(0.9f, 0.2f, 3);
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / 14 + random.NextSingle() * 0.1f);
            canvas.DrawLine(middle, middle, middle + cosine * CellSize * 0.43f, middle + sine * CellSize * 0.43f, vein);
        }
        // Clear removes paint instead of adding it, so the notch must come after the pad and its
        // veins.
        using var gap = new SKPaint { BlendMode = SKBlendMode.Clear, IsAntialias = true };
        // The notch is 179 pixels long, more than the pad's radius of 118, so it cuts through the
        // rim.
        Leaf(canvas, new(middle, middle), -0.8f, CellSize * 0.7f, 0.16f, gap);
    }
}
