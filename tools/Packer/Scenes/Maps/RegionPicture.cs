using System.Linq;
using System.Numerics;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Packer.Scenery;
using SkiaSharp;

namespace Orrin.Packer.Scenes.Maps;

/// <summary>
/// The map of a scene, painted like a scroll: colour washes for the ground, and on them mountains, woods and houses seen from the south.
/// North is up.
/// </summary>
internal sealed class RegionPicture(Land land, IReadOnlyList<Thing> things)
{
    private const int PixelsPerSide = 1200;
    private const float PixelsPerMetre = PixelsPerSide / Land.Size;
    private const int JpegQuality = 90;

    /// <summary>Adds the picture to the game's maps.</summary>
    /// <param name="region">The name of the map.</param>
    public void AddTo(PackJob job, string region)
    {
        string name = $"Textures/Interface/Maps/Regionmap/{region}";
        job.Add(name + ".jpg", Draw(), name.ToLowerInvariant());
        job.AddObject(name + ".mat", new StoredMaterial
        {
            Shader = Orrin.Engine.Windows.Image.AtlasShader,
            Textures = { ["_MainTex"] = job.Refer(name + ".jpg", new Texture(1, 1)) },
        }, name.ToLowerInvariant());
    }

    public byte[] Draw()
    {
        using var picture = new SKBitmap(PixelsPerSide, PixelsPerSide) { Pixels = new InkGround(land).Paint(PixelsPerSide) };
        using var canvas = new SKCanvas(picture);
        var brush = new InkBrush(canvas, PixelsPerMetre);
        // Things further south are in front, so they are drawn last.
        foreach (var (_, draw) in Mountains(brush).Concat(Things(brush)).OrderByDescending(static item => item.Z))
            draw();
        brush.FadeEdge(PixelsPerSide);
        brush.Seal(new(PixelsPerSide - 62, PixelsPerSide - 66));
        return picture.Encode(SKEncodedImageFormat.Jpeg, JpegQuality).ToArray();
    }

    private IEnumerable<(float Z, Action Draw)> Mountains(InkBrush brush) =>
        new Ranges(land).Find().Select<Peak, (float, Action)>(peak => (peak.Foot.Y, () => brush.Mountain(ToPixels(peak.Foot), peak)));

    private IEnumerable<(float Z, Action Draw)> Things(InkBrush brush)
    {
        foreach (var thing in things)
        {
            var position = new Vector2(thing.Position.X, thing.Position.Z);
            if (Foliage.Of(thing.Name) is { } foliage)
                yield return (position.Y, () => brush.Tree(ToPixels(position), foliage, thing));
            else if (!Trees.All.ContainsKey(thing.Name))
                yield return (position.Y, () => Build(brush, thing));
        }
    }

    private static void Build(InkBrush brush, Thing thing)
    {
        foreach (var deck in thing.Prop.Decks.Where(static deck => deck.Area.Width * deck.Area.Depth > 20))
            brush.Floor(Outline(thing, deck.Area));
        if (BuildingStyle.Of(thing) is { } style)
            foreach (var block in thing.Prop.Blocks)
                brush.Building(Outline(thing, block), style, thing.Scale);
    }

    /// <summary>The corners of an area in pixels, in the order around it.</summary>
    private static SKPoint[] Outline(Thing thing, Footprint area) =>
        Array.ConvertAll<Vector2, SKPoint>([new(-1, -1), new(1, -1), new(1, 1), new(-1, 1)], corner =>
        {
            var position = thing.ToWorld(new(area.X + corner.X * area.Width / 2, 0, area.Z + corner.Y * area.Depth / 2));
            return ToPixels(new(position.X, position.Z));
        });

    private static SKPoint ToPixels(Vector2 position) =>
        new((position.X + Land.Size / 2) * PixelsPerMetre, (Land.Size / 2 - position.Y) * PixelsPerMetre);
}
