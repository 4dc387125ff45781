/*
 * Models town walls, gates and towers from boxes, quads and sheets, and lists them with the ground
 * that they block. A shape runs when its delegate gets a Solid, and places its parts through
 * solid.At, which moves or turns what the nested action draws. Symmetric parts are often drawn
 * once and repeated at 180 degrees, or in steps of 90 for the tower. Battlement serves the wall,
 * both large gates of the town and the tower. Blocks are written by hand beside each shape, so a
 * new width has to be changed in both places.
 */
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine;

namespace Orrin.Packer.Scenery;

/// <summary>Walls, gates and towers. Outside is at −z.</summary>
internal static class Walls
{
    private const float WallHeight = 7.5f;
    /// <summary>
    /// Masonry that carries a walkway is 1 deeper than this, which leaves room for the parapets
    /// along its edges.
    /// </summary>
    private const float WalkwayWidth = 5;
    private const float PassageWidth = 6;

    private static readonly Color s_brick = Grain.Rgb(0xA9A296);

    /// <summary>
    /// Gates that let people through block only their sides. For the town gate, 7.6 less half of 9
    /// leaves 3.1 free on each side of the axis, just over half of PassageWidth. The gorge gate
    /// leaves 9 free, which the block of GorgeDoors, 9.2 wide, closes.
    /// </summary>
    public static readonly Dictionary<string, Prop> All = new()
    {
        ["TownWall"] = new(solid => Wall(solid, 12.6f)) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 12.6f, WalkwayWidth + 1)] },
        ["TownGate"] = new(Gate) { Size = StaticUnitType.Large, Blocks = [new(-7.6f, 0, 9, 10), new(7.6f, 0, 9, 10)], Clearance = 12 },
        ["CornerTower"] = new(Tower) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 11, 11)] },
        ["WaterGate"] = new(WaterGate) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 27, WalkwayWidth + 1)] },
        ["GorgeGate"] = new(GorgeGate)
        {
            Size = StaticUnitType.Large,
            Blocks = [new(-6.6f, 0, 4.2f, 4.2f), new(6.6f, 0, 4.2f, 4.2f)],
            Clearance = 9
        },

        // The closed doors of the gorge gate.
        ["GorgeDoors"] = new(GorgeDoors) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 9.2f, 1)] },
        ["YardWall"] = new(YardWall) { Blocks = [new(0, 0, 6, 1)] },
        ["MemorialGate"] = new(MemorialGate)
        {
            Size = StaticUnitType.Large,
            Blocks = [new(-3.6f, 0, 1, 1.6f), new(3.6f, 0, 1, 1.6f), new(-6, 0, 1, 1.6f), new(6, 0, 1, 1.6f)],
            Clearance = 5,
        },
    };

    private static void Wall(Solid solid, float length)
    {
        // Starts 2 below the ground and is 2 higher to make up for it, so the top stays at
        // WallHeight and uneven ground shows no gap.
        solid.At(0, -2, 0, () => solid.Box(length, WallHeight + 2, WalkwayWidth + 1, Strip.Masonry, s_brick, taper: 0, top: Strip.Plain));
        // The wall is 6 deep, so its outer face is at -3. The parapet is 0.6 thick around -2.7 and
        // ends flush with that face.
        Battlement(solid, length, WalkwayWidth / 2 + 0.2f, WallHeight);
        // The inner side gets only a low parapet without merlons.
        solid.At(0, WallHeight, WalkwayWidth / 2 + 0.2f, () => solid.Box(length, 0.7f, 0.4f, Strip.Plain, s_brick));
    }

    /// <summary>Merlons along an edge of a wall's top.</summary>
    private static void Battlement(Solid solid, float length, float distance, float y)
    {
        solid.At(0, y, -distance, () => solid.Box(length, 0.8f, 0.6f, Strip.Plain, s_brick));
        // A ledge that stands 0.15 further out than the parapet. It can be seen from the ground,
        // so it needs a bottom.
        solid.At(0, y - 0.35f, -distance - 0.2f, () => solid.Box(length, 0.25f, 0.5f, Strip.Plain, s_brick.Bright(1.08f), hasBottom: true));
        // Rounds down to whole merlons and then spreads them over the length. For 12.6 that gives
        // 7 with a spacing of 1.8, the first at -5.4. Half a spacing is left at each end, so the
        // rhythm goes on across two sections side by side. A length below 1.7 gives no merlons,
        // and the loop with its division is skipped.
        int merlons = (int)(length / 1.7f);
        for (int i = 0; i < merlons; i++)
            solid.At(length * ((i + 0.5f) / merlons - 0.5f), y + 0.8f, -distance,
                () => solid.Box(1.05f, 0.85f, 0.6f, Strip.Plain, s_brick));
    }

    /// <summary>
    /// A gatehouse with a vaulted passage along z and a timber house of two storeys on its roof.
    /// </summary>
    private static void Gate(Solid solid)
    {
        const float width = 24, depth = 10, height = 9, flank = (width - PassageWidth) / 2;
        // The height of the vault at x, half an ellipse on walls 3 high: 5.6 in the middle, 5.25
        // at 1.5 and 3 at the edges. Max guards the square root against rounding at the edges.
        static float Vault(float x) => 3 + 2.6f * MathF.Sqrt(MathF.Max(0, 1 - MathF.Pow(2 * x / PassageWidth, 2)));
        // One turn draws a front, one end wall, one wall of the passage, one battlement and one
        // door leaf. The turn by 180 degrees supplies the opposite ones.
        foreach (int side in (ReadOnlySpan<int>)[0, 180])
            solid.At(Vector3.Zero, side, () =>
            {
                foreach (float middle in (ReadOnlySpan<float>)[-(PassageWidth + flank) / 2, (PassageWidth + flank) / 2])
                    solid.At(middle, 0, 0, () => solid.Quad(new(-flank / 2, -2, -depth / 2), new(-flank / 2, height, -depth / 2),
                        new(flank / 2, height, -depth / 2), new(flank / 2, -2, -depth / 2), Strip.Masonry, s_brick));
                // Fills the front above the passage: v goes from the curve of the vault up to the
                // top of the wall, so the lower edge is the arch itself.
                solid.Sheet((u, v) => new((u - 0.5f) * PassageWidth, float.Lerp(Vault((u - 0.5f) * PassageWidth), height, v), -depth / 2),
                    16, 2, Strip.Masonry, s_brick, new(PassageWidth, 4.8f), smooth: false);
                // The end wall and the passage wall below list their corners in the same order, so
                // both face -x. For the end wall that is outwards, and for the passage wall it is
                // into the passage.
                solid.Quad(new(-width / 2, -2, depth / 2), new(-width / 2, height, depth / 2), new(-width / 2, height, -depth / 2),
                    new(-width / 2, -2, -depth / 2), Strip.Masonry, s_brick);
                // Ends at 3, where Vault begins at the edges; change both together or a gap opens.
                solid.Quad(new(PassageWidth / 2, -2, depth / 2), new(PassageWidth / 2, 3, depth / 2), new(PassageWidth / 2, 3, -depth / 2),
                    new(PassageWidth / 2, -2, -depth / 2), Strip.Masonry, s_brick);
                Battlement(solid, width, depth / 2 - 0.2f, height);
                // An open door leaf against the vault's side.
                solid.Quad(new(2.95f, 0, -1.7f), new(2.95f, 3.4f, -1.7f), new(2.95f, 3.4f, -4.6f),
                    new(2.95f, 0, -4.6f), Strip.Planks, Tones.Lacquer);
            });
        // The ceiling runs through the whole depth, so it is drawn once, outside the loop over the
        // sides.
        solid.Sheet((u, v) => new((u - 0.5f) * PassageWidth, Vault((u - 0.5f) * PassageWidth), (0.5f - v) * depth), 14, 3, Strip.Masonry,
            s_brick.Bright(0.8f), new(9, 2.4f));
        solid.Quad(new(-width / 2, height, -depth / 2), new(-width / 2, height, depth / 2), new(width / 2, height, depth / 2),
            new(width / 2, height, -depth / 2), Strip.Plain, s_brick);
        // The house stands on a stone base 0.5 high, so it has to be raised by the same amount.
        solid.At(0, height, 0, () =>
        {
            solid.Box(18, 0.5f, 7.4f, Strip.Plain, Tones.Stone);
            solid.At(0, 0.5f, 0,
                () => new TimberHouse(15.5f, 5.6f, 3.1f) { Storeys = 2, Frame = Tones.Lacquer, Tiles = Tones.GreenTiles, Lift = 1.1f }
                    .BuildStoreys(solid));
        });
        // The name above the entrance
        solid.At(0, 6.5f, -depth / 2 - 0.12f, () => solid.Box(3.6f, 1.3f, 0.2f, Strip.Plain, Tones.Gold, hasBack: false));
        // Each layer of the sign lies a little further out: the gold board ends at 0.22 before the
        // wall, this panel at 0.3 and the strokes at about 0.32. The panel is smaller, which
        // leaves a golden border.
        solid.At(0, 6.65f, -depth / 2 - 0.2f, () => solid.Box(3.2f, 1, 0.2f, Strip.Plain, Grain.Rgb(0x24414E), hasBack: false));
        // The lambda captures the loop variable itself, so At has to run it before it returns. If
        // it ran later, each sign would see the value 3.
        for (int sign = 0; sign < 3; sign++)
            solid.At(sign - 1, 6.8f, -depth / 2 - 0.3f, () => Sign(solid, sign));
    }

    /// <summary>Golden strokes that look like a written sign.</summary>
    private static void Sign(Solid solid, int number)
    {
        for (int stroke = 0; stroke < 3; stroke++)
        {
            // The variation comes from a hash of the indices and doesn't use up a draw from
            // solid.Random.
            float random = Grain.Hash(number, stroke), random2 = Grain.Hash(stroke, number, 5);
            solid.At(0.14f * (random2 - 0.5f), 0.12f + 0.22f * stroke, 0,
                () => solid.Box(0.3f + 0.4f * random, 0.07f, 0.04f, Strip.Plain, Tones.Gold, hasBack: false));
            // Leaves out a different upright in each sign: the left one in sign 0, the middle one
            // in sign 1 and the right one in sign 2.
            if (stroke != number)
                solid.At(0.22f * (stroke - 1), 0.25f * random, 0,
                    () => solid.Box(0.07f, 0.3f + 0.25f * random2, 0.05f, Strip.Plain, Tones.Gold, hasBack: false));
        }
    }

    /// <summary>
    /// Square, so one battlement turned four times fits all sides. The masonry rises 2 above the
    /// town wall.
    /// </summary>
    private static void Tower(Solid solid)
    {
        const float width = 11, height = 9.5f;
        solid.At(0, -2, 0, () => solid.Box(width, height + 2, width, Strip.Masonry, s_brick, top: Strip.Plain));
        foreach (int side in (ReadOnlySpan<int>)[0, 90, 180, 270])
            solid.At(Vector3.Zero, side, () => Battlement(solid, width, width / 2 - 0.2f, height));
        solid.At(0, height, 0, () =>
            new TimberHouse(6.6f, 6.6f, 3) { Storeys = 2, Frame = Tones.Lacquer, Tiles = Tones.GreenTiles, Lift = 1 }.BuildStoreys(solid));
    }

    /// <summary>A barred opening for a canal.</summary>
    private static void WaterGate(Solid solid)
    {
        const float length = 27, open = 14;
        // Two piers of 6.5 each, with middles at 10.25 to either side, cover 7 to 13.5 and leave
        // the opening of 14. They start at -4, deeper than the other walls, and still end at
        // WallHeight.
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(side * (length + open) / 4, -4, 0,
                () => solid.Box((length - open) / 2, WallHeight + 4, WalkwayWidth + 1, Strip.Masonry, s_brick, top: Strip.Plain));
        // The masonry over the opening is seen from the water, so it has a bottom.
        solid.At(0, 3.4f, 0, () => solid.Box(open, WallHeight - 3.4f, WalkwayWidth + 1, Strip.Masonry, s_brick, hasBottom: true,
            top: Strip.Plain));
        // Both edges get merlons here, unlike in Wall.
        foreach (int side in (ReadOnlySpan<int>)[0, 180])
            solid.At(Vector3.Zero, side, () => Battlement(solid, length, (WalkwayWidth / 2) + 0.2f, WallHeight));
        // Ten bars from -6.3 to 6.3, with half a gap beside each pier. They end at 3.5, which is
        // 0.1 inside the masonry above.
        for (float x = (-open / 2) + 0.7f; x < open / 2; x += 1.4f)
            solid.At(x, -4, 0, () => solid.Post(0.1f, 7.5f, Strip.Plain, Grain.Rgb(0x4A4A4C), 5));
        foreach (float y in (ReadOnlySpan<float>)[-1.2f, 1, 2.6f])
            solid.At(0, y, 0, () => solid.Box(open, 0.16f, 0.16f, Strip.Plain, Grain.Rgb(0x4A4A4C), hasBottom: true));
    }

    /// <summary>Two pillars with fire on top, and beams with shields from one to the other.</summary>
    private static void GorgeGate(Solid solid)
    {
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(side * 6.6f, 0, 0, () =>
            {
                solid.At(0, -3, 0, () => solid.Box(4.2f, 10.5f, 4.2f, Strip.Masonry, s_brick.Bright(0.92f), taper: 0.4f));
                solid.At(0, 7.5f, 0, () => solid.Box(4.2f, 0.6f, 4.2f, Strip.Plain, Tones.Stone, hasBottom: true));
                // Sunk 0.1 into the cap, whose top is at 8.1, so that no gap shows under the fire.
                solid.At(new(0, 8, 0), 0, () => Camps.Brazier(solid), scale: 1.5f);
            });
        // The beams are 1 longer than the opening between the pillars' feet, because the pillars
        // get narrower towards the top.
        foreach (float z in (ReadOnlySpan<float>)[-0.8f, 0.8f])
            solid.At(0, 6, z, () => solid.Box(10, 0.8f, 0.7f, Strip.Planks, Tones.DarkOak, hasBottom: true));
        solid.At(0, 7, 0, () => new Roof(11.4f, 3.4f, 1.1f, 10) { Lift = 0.4f }.Build(solid));
        // Each shield is a very short tube along z that narrows from 0.62 to 0.2. It starts just
        // in front of the outer beam, whose face is at -1.15.
        for (int i = 0; i < 4; i++)
            solid.Tube([(new((i * 2.2f) - 3.3f, 6.4f, -1.2f), 0.62f), (new((i * 2.2f) - 3.3f, 6.4f, -1.34f), 0.2f)], 10, Strip.Plain,
                i % 2 == 0 ? Tones.Lacquer : Tones.Gold);
    }

    /// <summary>Two leaves of heavy planks with iron bands.</summary>
    private static void GorgeDoors(Solid solid)
    {
        // Leaves 4.5 wide with middles at 2.28 keep a slit of 0.06 between them. They start 0.5
        // below the ground.
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.At(side * 2.28f, -0.5f, 0, () =>
            {
                solid.Box(4.5f, 6.6f, 0.4f, Strip.Planks, Tones.Lacquer.Bright(0.9f));
                foreach (float y in (ReadOnlySpan<float>)[1.3f, 3.3f, 5.3f])
                {
                    // The thickness grows from leaf to band to stud, 0.4, 0.52 and 0.66, so each
                    // shows on both sides of the door and no faces coincide.
                    solid.At(0, y, 0, () => solid.Box(4.5f, 0.3f, 0.52f, Strip.Plain, Grain.Rgb(0x4A4A4C), hasBottom: true));
                    for (int stud = 0; stud < 4; stud++)
                        solid.At((stud * 1.1f) - 1.65f, y + 0.05f, 0,
                            () => solid.Box(0.2f, 0.2f, 0.66f, Strip.Plain, Tones.Gold, hasBottom: true));
                }
            });
    }

    /// <summary>A white wall with a small roof on top.</summary>
    private static void YardWall(Solid solid)
    {
        solid.At(0, -1, 0, () => solid.Box(6, 1.4f, 0.6f, Strip.Masonry, Tones.Stone));
        solid.At(0, 0.4f, 0, () => solid.Box(6, 1.9f, 0.4f, Strip.Plain, Tones.Plaster));
        // Each turn draws one slope, its underside and one gable; the other half comes from the
        // turn by 180 degrees.
        foreach (int side in (ReadOnlySpan<int>)[0, 180])
            solid.At(new(0, 2.2f, 0), side, () =>
            {
                solid.Quad(new(-3, 0, -0.5f), new(-3, 0.42f, 0), new(3, 0.42f, 0), new(3, 0, -0.5f), Strip.Roof, Tones.GreyTiles);
                // Runs from +x to -x, the reverse of the slope above, so that it faces down.
                solid.Quad(new(3, -0.02f, -0.5f), new(3, 0.1f, 0), new(-3, 0.1f, 0), new(-3, -0.02f, -0.5f), Strip.Plain, Tones.DarkOak);
                // The two middle corners are the same point, which makes the quad a triangle.
                solid.Quad(new(-3, 0, 0.5f), new(-3, 0.42f, 0), new(-3, 0.42f, 0), new(-3, 0, -0.5f), Strip.Plain, Tones.Plaster);
            });
        solid.Tube([(new(-3, 0.44f + 2.2f, 0), 0.1f), (new(3, 0.44f + 2.2f, 0), 0.1f)], 6, Strip.Plain, Grain.Rgb(0x8D958F));
    }

    /// <summary>A free-standing gate over a road: four posts and three roofs.</summary>
    private static void MemorialGate(Solid solid)
    {
        foreach (float x in (ReadOnlySpan<float>)[-3.6f, 3.6f, -6, 6])
        {
            // The inner posts carry the high middle span and the outer ones the lower side spans.
            float height = MathF.Abs(x) < 4 ? 6 : 4.6f;
            solid.At(x, -0.5f, 0, () => solid.Box(0.95f, 1.3f, 1.5f, Strip.Masonry, Tones.Stone, taper: 0.08f));
            solid.At(x, 0, 0, () => solid.Post(0.26f, height, Strip.Plain, Tones.Lacquer));
        }
        // The middle span reaches from -3.6 to 3.6 and each side span from 3.6 to 6, so their ends
        // meet over the posts. If a post moves, these numbers and the Blocks in the table must
        // follow.
        Span(solid, 0, 7.2f, 4.9f, 2.6f);
        Span(solid, -4.8f, 2.4f, 3.7f, 1.8f);
        Span(solid, 4.8f, 2.4f, 3.7f, 1.8f);
    }

    /// <summary>
    /// Stacks a beam, a plank panel, a second beam and a roof, each starting where the last one
    /// ends: 0.5, 1.1 and 1.5 above y. The roof is 1.5 wider than the beams.
    /// </summary>
    private static void Span(Solid solid, float x, float width, float y, float depth) => solid.At(x, y, 0, () =>
    {
        solid.Box(width, 0.5f, 0.36f, Strip.Frieze, Color.White, hasBottom: true);
        solid.At(0, 0.5f, 0, () => solid.Box(width * 0.96f, 0.6f, 0.24f, Strip.Planks, Tones.Lacquer));
        solid.At(0, 1.1f, 0, () => solid.Box(width, 0.4f, 0.5f, Strip.Frieze, Color.White, hasBottom: true));
        solid.At(0, 1.5f, 0,
            () => new Roof(width + 1.5f, depth, 0.95f, width - 0.2f) { Lift = 0.5f, Color = Tones.GreenTiles }.Build(solid));
    });
}
