using System.Linq;
using System.Numerics;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Packer.Scenery;
using SkiaSharp;

namespace Orrin.Packer.Scenes.Maps;

/// <summary>
/// A scene as its map shows it, painted like a scroll: colour washes for the ground, and on them mountains, woods and houses as one sees
/// them from the south. North is up.
/// </summary>
internal sealed class RegionPicture(Land land, IReadOnlyList<Thing> things)
{
    private const int Side = 1200;
    private const float Scale = Side / Land.Size;
    private const int Quality = 90;

    /// <summary>Packs the picture for the maps of the game.</summary>
    /// <param name="region">Its name there.</param>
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
        using var picture = new SKBitmap(Side, Side) { Pixels = new InkGround(land).Paint(Side) };
        using var canvas = new SKCanvas(picture);
        var brush = new InkBrush(canvas, Scale);
        // What stands further south is in front.
        foreach (var (_, draw) in Mountains(brush).Concat(Things(brush)).OrderByDescending(static one => one.Z))
            draw();
        brush.FadeEdge(Side);
        brush.Seal(new(Side - 62, Side - 66));
        return picture.Encode(SKEncodedImageFormat.Jpeg, Quality).ToArray();
    }

    private IEnumerable<(float Z, Action Draw)> Mountains(InkBrush brush) =>
        new Ranges(land).Find().Select<Peak, (float, Action)>(peak => (peak.Foot.Y, () => brush.Mountain(On(peak.Foot), peak)));

    private IEnumerable<(float Z, Action Draw)> Things(InkBrush brush)
    {
        foreach (var thing in things)
        {
            var place = new Vector2(thing.Place.X, thing.Place.Z);
            if (Foliage.Of(thing.Name) is { } foliage)
                yield return (place.Y, () => brush.Tree(On(place), foliage, thing));
            else if (!Trees.All.ContainsKey(thing.Name))
                yield return (place.Y, () => Build(brush, thing));
        }
    }

    private static void Build(InkBrush brush, Thing thing)
    {
        foreach (var deck in thing.Prop.Decks.Where(static deck => deck.Area.Width * deck.Area.Depth > 20))
            brush.Floor(Outline(thing, deck.Area));
        if (Craft.Of(thing) is { } craft)
            foreach (var block in thing.Prop.Blocks)
                brush.Building(Outline(thing, block), craft, thing.Scale);
    }

    /// <summary>The corners of a part, in the order of its sides.</summary>
    private static SKPoint[] Outline(Thing thing, Footprint area) =>
        Array.ConvertAll<Vector2, SKPoint>([new(-1, -1), new(1, -1), new(1, 1), new(-1, 1)], corner =>
        {
            var place = thing.ToWorld(new(area.X + corner.X * area.Width / 2, 0, area.Z + corner.Y * area.Depth / 2));
            return On(new(place.X, place.Z));
        });

    private static SKPoint On(Vector2 place) => new((place.X + Land.Size / 2) * Scale, (Land.Size / 2 - place.Y) * Scale);
}
