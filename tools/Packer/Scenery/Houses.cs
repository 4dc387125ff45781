/*
 * Lists buildings by name, and builds those that TimberHouse doesn't cover. Most entries set up a
 * TimberHouse and turn it into a Prop; the shops go through WithSigns, which hands ToProp an extra
 * builder for cloth and lanterns. Gallery and Pavilion draw themselves, and their decks and blocks
 * stand in the table as separate numbers that must follow the mesh. Fronts face negative z.
 */
using Orrin.Client.Units;
using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

internal static class Houses
{
    public static readonly Dictionary<string, Prop> All = new()
    {
        ["Cottage"] = new TimberHouse(7, 5, 2.7f) { IsThatched = true }.ToProp(),
        ["House"] = new TimberHouse(9, 6.4f, 3.1f).ToProp(),
        ["HouseGrey"] = new TimberHouse(8.4f, 6.8f, 3) { Frame = Tones.DarkOak, Walls = Rgb(0xD8D2C4), Tiles = Rgb(0x56636C) }.ToProp(),
        ["HouseHigh"] = new TimberHouse(9.4f, 7, 2.9f) { Storeys = 2, Frame = Tones.DarkOak }.ToProp(),
        ["Inn"] = new TimberHouse(11, 7.5f, 3.2f) { Storeys = 2, Frame = Tones.Lacquer }.ToProp(),
        ["TeaHouse"] = new TimberHouse(12, 9, 3.1f) { Storeys = 3, Frame = Tones.Lacquer, Front = Front.Shop,
            Tiles = Tones.GreenTiles, Lift = 1 }.ToProp(),
        ["Shop"] = WithSigns(new TimberHouse(8.6f, 6.6f, 3.1f) { Front = Front.Shop }, Rgb(0x2F5B7C)),
        ["ShopRed"] = WithSigns(new TimberHouse(9.2f, 7, 3) { Front = Front.Shop, Storeys = 2, Frame = Tones.Lacquer }, Rgb(0xB8402C)),
        ["ShopDark"] = WithSigns(new TimberHouse(8.8f, 7.2f, 3) { Front = Front.Shop, Storeys = 2, Frame = Tones.DarkOak,
            Walls = Rgb(0xE6DCC6), Tiles = Rgb(0x56636C) }, Rgb(0x4F7F5C)),
        ["Pavilion"] = new(solid => Pavilion(solid, 4.4f))
        {
            Size = StaticUnitType.Large,
            Decks = [new(new(0, 0, 5.2f, 5.2f), (_, _) => 0.45f)],
            Blocks = Corners(1.9f, 1.9f, 0.5f)
        },

        // Rows of them can enclose a courtyard.
        ["Gallery"] = new(Gallery)
        {
            Size = StaticUnitType.Large,
            Decks = [new(new(0, 0, 12.1f, 4.8f), (_, _) => 0.35f)],
            Blocks = [new(0, 2.2f, 12.1f, 0.9f)],
            Clearance = 6.4f
        },
    };

    /// <summary>
    /// Gives four square footprints mirrored about the middle, one for each corner post. For the
    /// pavilion they lie at 1.9, which matches size / 2 - 0.3 for a size of 4.4.
    /// </summary>
    private static Footprint[] Corners(float x, float z, float size) =>
        [new(-x, -z, size, size), new(x, -z, size, size), new(-x, z, size, size), new(x, z, size, size)];

    /// <summary>A shop with a coloured cloth in front, and lanterns below the eaves.</summary>
    private static Prop WithSigns(TimberHouse house, Color cloth) => house.ToProp(solid =>
    {
        // The signs hang 1 beyond half the depth, on the negative side: a depth of 6.6 gives -4.3.
        float front = -house.Depth / 2 - 1;
        solid.At(house.Width / 2 - 0.2f, 0, front, () => Market.Flag(solid, cloth));
        foreach (float x in (ReadOnlySpan<float>)[-house.Width * 0.28f, house.Width * 0.28f])
            solid.At(x, house.Height - 0.75f, front + 0.2f, () => Market.Lantern(solid));
    });

    /// <summary>A roofed walkway, open to the front, with painted windows in its back.</summary>
    private static void Gallery(Solid solid)
    {
        const float length = 12, height = 3.6f, depth = 4.6f;
        // The base goes 2 down into the ground and ends at 0.35, the height of the deck in the
        // table.
        solid.At(0, -2, 0, () => solid.Box(length + 0.1f, 2.35f, depth + 0.2f, Strip.Masonry, Tones.Stone, top: Strip.Plain));
        solid.At(0, 0.35f, 2.1f, () => solid.Box(length, height, 0.3f, Strip.Plain, Rgb(0xE9CFA0)));
        for (int bay = 0; bay < 4; bay++)
        {
            // Windows centre on -4.5, -1.5, 1.5 and 4.5. Their quads lie at z = 1.92, 0.03 in
            // front of the wall's face at 1.95, so the two don't flicker.
            float x = (bay * 3) - 4.5f;
            solid.Quad(new(x - 0.9f, 1.4f, 1.92f), new(x - 0.9f, 3, 1.92f), new(x + 0.9f, 3, 1.92f), new(x + 0.9f, 1.4f, 1.92f),
                Strip.Lattice, Tones.Lit(0xFFFFFF, 0.8f));
        }
        solid.At(0, 0.35f, 0, () => TimberHouse.Posts(solid, length - 0.4f, (depth / 2) - 0.3f, 5, height, Tones.Lacquer, 0.2f));
        solid.At(0, height - 0.1f, 0.3f - (depth / 2), () => solid.Box(length, 0.42f, 0.2f, Strip.Frieze, Color.White, hasBottom: true));
        solid.At(0, height + 0.3f, 0,
            () => new Roof(length + 0.6f, depth + 1.8f, 1.6f, length + 0.2f) { Lift = 0.1f, Color = Tones.GoldTiles }.Build(solid));
    }

    private static void Pavilion(Solid solid, float size)
    {
        solid.At(0, -2, 0, () => solid.Box(size + 0.9f, 2.45f, size + 0.9f, Strip.Masonry, Tones.Stone));
        // This step rises to 0.22, about half of the base's 0.45, and overlaps the base by 0.1 to
        // leave no gap.
        solid.At(0, 0, -size / 2 - 0.7f, () => solid.Box(1.8f, 0.22f, 0.7f, Strip.Plain, Tones.Stone));
        float post = size / 2 - 0.3f;
        // Each turn adds a corner post, a beam and, except at the front, a railing. Side 0 isn't
        // turned and faces the step at negative z, so it stays open as the entrance.
        for (int side = 0; side < 4; side++)
            solid.At(new(0, 0.45f, 0), side * 90, () =>
            {
                solid.At(-post, 0, -post, () => solid.Post(0.15f, 2.9f, Strip.Plain, Tones.Lacquer));
                solid.At(0, 2.55f, -post, () => solid.Box(size - 0.6f, 0.32f, 0.16f, Strip.Frieze, Color.White, hasBottom: true));
                if (side != 0)
                    solid.At(0, 0, -post, () => TimberHouse.Railing(solid, size - 0.6f, Tones.Lacquer));
            });
        solid.At(0, 3.3f, 0, () => new Roof(size + 1.9f, size + 1.9f, 2.2f, 0) { Lift = 0.9f, Color = Tones.GreenTiles }.Build(solid));
    }
}
