/*
 * Draws a map of the land as a JPEG of 1024 pixels a side. Draw first lets Paint colour every
 * pixel from the land alone, in parallel, and then draws trees and after them buildings on a
 * canvas over the same bitmap. Paint gets its place from a pixel, while On turns a place into a
 * pixel for the shapes; both put north at the top, and they must agree or the things would slip
 * off their ground.
 */
using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Packer.Modelling;
using Orrin.Packer.Scenery;
using SkiaSharp;

namespace Orrin.Packer.Scenes;

/// <summary>A scene as its map shows it: north is up. Ground, water and ways in calm colours, with woods and roofs drawn over them.</summary>
internal sealed class RegionPicture(Land land, IReadOnlyList<Thing> things)
{
    private const int Side = 1024;
    /// <summary>
    /// Pixels for one unit of land; its inverse is the width of a pixel on the ground.
    /// </summary>
    private const float Scale = Side / Land.Size;
    private const float Contour = 7;

    private static readonly Vector3 s_low = new(0.38f, 0.44f, 0.34f);
    private static readonly Vector3 s_high = new(0.66f, 0.62f, 0.48f);
    private static readonly Vector3 s_way = new(0.78f, 0.69f, 0.51f);
    private static readonly Vector3 s_shallow = new(0.32f, 0.47f, 0.48f);
    private static readonly Vector3 s_deep = new(0.13f, 0.25f, 0.29f);

    public byte[] Draw()
    {
        var pixels = new SKColor[Side * Side];
        Parallel.For(0, Side, row =>
        {
            // Rows count from the top of the picture but places from the south, so row 0 asks for
            // place row 1023.
            for (int column = 0; column < Side; column++)
                pixels[row * Side + column] = Paint(Land.PlaceOf(column, Side - 1 - row, Side));
        });
        using var picture = new SKBitmap(Side, Side) { Pixels = pixels };
        using var canvas = new SKCanvas(picture);
        // Trees without blocks are left out. Buildings come after the trees so that no crown hides
        // a roof.
        foreach (var thing in things.Where(thing => Trees.All.ContainsKey(thing.Name) && thing.Prop.Blocks.Length > 0))
            DrawTree(canvas, thing);
        foreach (var thing in things.Where(thing => !Trees.All.ContainsKey(thing.Name)))
            DrawBuilding(canvas, thing);
        return picture.Encode(SKEncodedImageFormat.Jpeg, 92).ToArray();
    }

    /// <summary>
    /// Y is turned round because pixels count downwards: a place at the northern edge, Land.Size /
    /// 2, gets pixel 0.
    /// </summary>
    private static SKPoint On(Vector2 place) => new((place.X + Land.Size / 2) * Scale, (Land.Size / 2 - place.Y) * Scale);

    private static void DrawTree(SKCanvas canvas, Thing thing)
    {
        // A reach below 2 counts as 2, so that small trees stay visible.
        float radius = Math.Max(2, thing.Reach) * Scale;
        var middle = On(new(thing.Place.X, thing.Place.Z));
        using var shade = new SKPaint { Color = new(0x22, 0x30, 0x28, 110), IsAntialias = true };
        using var crown = new SKPaint { Color = new(0x45, 0x5A, 0x41), IsAntialias = true };
        canvas.DrawCircle(middle.X + 1.5f, middle.Y + 1.5f, radius, shade);
        canvas.DrawCircle(middle, radius, crown);
    }

    private static void DrawBuilding(SKCanvas canvas, Thing thing)
    {
        using var roof = new SKPaint { Color = new(0x2A, 0x2A, 0x28), IsAntialias = true };
        using var edge = new SKPaint { Color = new(0xE2, 0xCF, 0xA2), IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 1.5f };
        using var floor = new SKPaint { Color = new(0xD8, 0xC6, 0x9C), IsAntialias = true };
        // Floors are drawn before the blocks, which would otherwise disappear under the decks.
        foreach (var deck in thing.Prop.Decks)
            canvas.DrawPath(Outline(thing, deck.Area), floor);
        // Small blocks such as posts would only be specks: 2 by 3 at scale 1 gives 6 and is still
        // left out.
        foreach (var block in thing.Prop.Blocks.Where(block => block.Width * block.Depth * thing.Scale > 6))
        {
            canvas.DrawPath(Outline(thing, block), roof);
            canvas.DrawPath(Outline(thing, block), edge);
        }
    }

    private static SKPath Outline(Thing thing, Footprint area)
    {
        var path = new SKPathBuilder();
        path.AddPoly([.. new Vector2[] { new(-1, -1), new(1, -1), new(1, 1), new(-1, 1) }.Select(corner =>
        {
            // The corners are half the width and depth from the area's middle, and ToWorld places
            // them as the thing stands, so a turned building has a turned outline.
            var place = thing.ToWorld(new(area.X + corner.X * area.Width / 2, 0, area.Z + corner.Y * area.Depth / 2));
            return On(new(place.X, place.Z));
        })], close: true);
        return path.Detach();
    }

    private SKColor Paint(Vector2 place)
    {
        float height = land.Height(place), above = height - land.Water;
        // The colour reaches its deepest tone 2.5 below the surface.
        if (above < 0)
            return Color(Vector3.Lerp(s_shallow, s_deep, Curves.Smooth(0, 2.5f, -above)));
        float east = land.Height(place + Vector2.UnitX) - height, north = land.Height(place + Vector2.UnitY) - height;
        // Ground that rises to the east is lighter and ground that rises to the north darker, as
        // if lit from the north-west. A rise of 0.4 to the east alone gives 1.14.
        float light = Math.Clamp(1 + (east - north) * 0.35f, 0.6f, 1.3f);
        var color = Vector3.Lerp(Vector3.Lerp(s_low, s_high, Curves.Smooth(0, 45, above)), s_way, land.Openness(place) * 0.75f);
        // A contour runs where the height passes a multiple of 7 within one pixel. Dividing by
        // Scale turns the rise for one unit into the rise for one pixel: 6.9 with a rise of 0.2
        // goes from step 0 to step 1.
        bool isContour = MathF.Floor(above / Contour) != MathF.Floor((above + Math.Max(MathF.Abs(east), MathF.Abs(north)) / Scale) / Contour);
        return Color(color * light * (isContour ? 0.86f : 1) * (above < 0.3f ? 0.7f : 1));
    }

    private static SKColor Color(Vector3 color)
    {
        // Limiting the channels first keeps the casts to bytes within 0 to 255.
        color = Vector3.Clamp(color, Vector3.Zero, Vector3.One) * 255;
        return new((byte)color.X, (byte)color.Y, (byte)color.Z);
    }
}
