/*
 * Builds a timber house from its sizes, colours and kind of front. Build lays the foundation and a
 * step, then BuildStoreys stacks storeys and roofs; Storey turns Wall to four sides, and Wall
 * fills its bays with doors, windows, a shop front or panels. Temples use BuildStoreys, Posts and
 * Railing directly. Within a wall, x runs along it, y starts at the storey's floor, and distance
 * is measured from the house's middle, so a smaller distance lies deeper inside.
 */
using System.Numerics;
using Orrin.Engine;

namespace Orrin.Packer.Scenery;

/// <summary>The front of a house's ground floor.</summary>
internal enum Front
{
    /// <summary>
    /// One door in the middle bay, with windows in the others.
    /// </summary>
    Door,

    /// <summary>Open between the posts, with a counter and shelves.</summary>
    Shop,

    /// <summary>Doors all along.</summary>
    Hall,
}

/// <summary>A house of posts and beams on a stone plinth, its front to −z, with a roof over each storey.</summary>
/// <param name="Width">Of the walls.</param>
/// <param name="Height">Of a storey.</param>
internal sealed record TimberHouse(float Width, float Depth, float Height)
{
    /// <summary>
    /// Added at both ends, so a roof is 2.4 wider and deeper than the walls below it.
    /// </summary>
    private const float EavesDepth = 1.2f;
    private const float FriezeHeight = 0.48f;
    private const float ShopDepth = 1.5f;

    public int Storeys { get; init; } = 1;

    /// <summary>Each upper storey stands back by this much from the one below it, on all sides.</summary>
    public float StepBack { get; init; } = 0.9f;

    public Front Front { get; init; }

    public Color Frame { get; init; } = Tones.Oak;

    public Color Walls { get; init; } = Tones.Plaster;

    public Color Tiles { get; init; } = Tones.GreyTiles;

    /// <summary>
    /// Thatch also overrides Tiles and Lift and leaves out the frieze.
    /// </summary>
    public bool IsThatched { get; init; }

    public float PlinthHeight { get; init; } = 0.45f;

    public float Lift { get; init; } = 0.7f;

    /// <param name="addSigns">Builds what hangs in front of it.</param>
    public Prop ToProp(Action<Solid>? addSigns = null) => new(Build + addSigns)
    {
        Size = Client.Units.StaticUnitType.Large,
        Blocks = [new(0, 0, Width + 0.9f, Depth + 0.9f)],
        Clearance = Width * 0.72f,
    };

    public void Build(Solid solid)
    {
        // The foundation reaches below the ground for houses on slopes.
        solid.At(0, -2, 0, () => solid.Box(Width + 1, PlinthHeight + 2, Depth + 1, Strip.Masonry, Tones.Stone));
        // Half as high as the plinth, and 0.1 inside the foundation so that no gap shows.
        solid.At(0, 0, -Depth / 2 - 0.8f, () => solid.Box(1.9f, PlinthHeight * 0.5f, 0.8f, Strip.Plain, Tones.Stone));
        solid.At(0, PlinthHeight, 0, () => BuildStoreys(solid));
    }

    /// <summary>Walls and roofs without the plinth.</summary>
    public void BuildStoreys(Solid solid)
    {
        float y = 0;
        for (int storey = 0; storey < Storeys; storey++)
        {
            // Keep 2 * StepBack * (Storeys - 1) below both Width and Depth, or the top storey has
            // no size left. With 0.9, a house of 16 by 9.5 gets a second storey of 14.2 by 7.7.
            float width = Width - 2 * StepBack * storey, depth = Depth - 2 * StepBack * storey;
            bool isTop = storey == Storeys - 1;
            solid.At(0, y, 0, () => Storey(solid, width, depth, isGround: storey == 0));
            // An upper storey reaches down into the roof below it.
            if (storey > 0)
                solid.At(0, y - 0.6f, 0, () => solid.Box(width, 0.6f, depth, Strip.Planks, Frame));
            // y goes from the floor to the top of the walls, and after the roof 0.55 on to the
            // next floor. With a Height of 2.7 the lower roof is placed at 2.6, the next floor at
            // 3.25, and the box under that floor starts at 2.65.
            y += Height;
            var roof = new Roof(width + 2 * EavesDepth, depth + 2 * EavesDepth, isTop ? depth * 0.36f + 0.6f : 1.1f, isTop
                ? MathF.Max(0, width - depth * 0.35f)
                : width - 0.4f)
            {
                Color = IsThatched ? Tones.Straw : Tiles,
                Cover = IsThatched ? Strip.Thatch : Strip.Roof,
                Lift = IsThatched ? 0.15f : Lift,
            };
            // The flat roofs of the lower storeys lie higher, or the frieze would stick out of them.
            solid.At(0, y - (isTop ? 0.25f : 0.1f), 0, () => roof.Build(solid));
            y += 0.55f;
        }
    }

    /// <summary>A row of posts at a distance from the origin towards −z.</summary>
    public static void Posts(Solid solid, float length, float distance, int count, float height, Color color, float radius = 0.15f)
    {
        // Posts stand at both ends and evenly between. count must be at least 2, as 1 makes the
        // position 0 / 0.
        for (int i = 0; i < count; i++)
            solid.At(length * (i / (count - 1f) - 0.5f), 0, -distance, () => solid.Post(radius, height, Strip.Plain, color));
    }

    public static void Railing(Solid solid, float length, Color color)
    {
        solid.At(0, 0.85f, 0, () => solid.Box(length, 0.1f, 0.12f, Strip.Planks, color, hasBottom: true));
        solid.At(0, 0.3f, 0, () => solid.Box(length, 0.07f, 0.08f, Strip.Planks, color, hasBottom: true));
        // The first upright stands 0.2 from the left end; the right end gets what remains, at most
        // about 0.45. A length of 4.05 gives nine, from -1.825 to 1.775.
        for (float x = -length / 2 + 0.2f; x < length / 2; x += 0.45f)
            solid.At(x, 0, 0, () => solid.Box(0.07f, 0.86f, 0.07f, Strip.Plain, color));
    }

    private void Storey(Solid solid, float width, float depth, bool isGround)
    {
        // Side 0 is the front and 2 the back, both as long as the width; 1 and 3 are as long as
        // the depth.
        for (int side = 0; side < 4; side++)
        {
            var (length, distance) = side % 2 == 0 ? (width, depth / 2) : (depth, width / 2);
            // Turning by 90 degrees brings the front to the next side.
            solid.At(Vector3.Zero, side * -90, () => Wall(solid, length, distance, isGround && side == 0, isGround, isBack: side == 2));
        }
    }

    /// <summary>A wall that faces −z: posts and beams, and what is between them.</summary>
    private void Wall(Solid solid, float length, float distance, bool isFront, bool isGround, bool isBack)
    {
        // The | 1 makes the number odd, so that bays / 2 is a true middle for the door. A length
        // of 16 gives 7.6, rounded to 8 and raised to 9 bays of 1.78.
        int bays = Math.Max(3, (int)MathF.Round(length / 2.1f) | 1);
        float bay = length / bays;
        for (int i = 0; i < bays; i++)
        {
            float left = -length / 2 + i * bay;
            // Bays that are neither door nor shop get a window or a panel. The back has panels
            // only, the ground floor's flanks have windows in odd bays, so their ends stay plain,
            // and upper storeys have windows in all bays but the back's.
            if (isFront && (Front == Front.Hall || Front == Front.Door && i == bays / 2))
                Door(solid, left, bay, distance);
            else if (isFront && Front == Front.Shop)
                ShopFront(solid, left, bay, distance);
            else if (!isBack && (isFront || !isGround || i % 2 == 1))
                Window(solid, left, bay, distance);
            else
                Panel(solid, left, bay, 0, Height, distance, Strip.Plaster, Walls);
        }
        if (isFront && Front == Front.Shop)
            foreach (int end in (ReadOnlySpan<int>)[-1, 1])
            {
                // near and far trade places at the right end. This reverses the order of the
                // corners, so both quads face into the shop.
                var (x, near, far) = (end * length / 2, -distance + (end < 0 ? 0 : ShopDepth), -distance + (end < 0 ? ShopDepth : 0));
                solid.Quad(new(x, 0, near), new(x, Height, near), new(x, Height, far), new(x, 0, far), Strip.Planks, Tones.DarkOak);
            }
        // One post more than there are bays, thicker at the corners. The callback reads the loop's
        // own i, so At must run it before returning; run later, it would see the final value.
        for (int i = 0; i <= bays; i++)
            solid.At(-length / 2 + i * bay, 0, -distance,
                () => solid.Post(i == 0 || i == bays ? 0.16f : 0.12f, Height, Strip.Planks, Frame, 6));
        // The beam ends at Height - 0.48, just where the frieze begins. The 0.62 is FriezeHeight
        // plus the beam's 0.14, so change them together.
        solid.At(0, Height - 0.62f, -distance, () => solid.Box(length, 0.14f, 0.2f, Strip.Planks, Frame.Bright(0.9f), hasBottom: true));
        if (!IsThatched)
            Panel(solid, -length / 2, length, Height - FriezeHeight, Height, distance + 0.05f, Strip.Frieze, Color.White);
    }

    private void Window(Solid solid, float left, float width, float distance)
    {
        Panel(solid, left, width, 0, 0.95f, distance, Strip.Planks, Frame.Bright(1.15f));
        // Most windows are lit at night.
        float light = Grain.Hash((int)(left * 10), (int)(distance * 10)) - 0.25f;
        // A hash up to 0.25 leaves the window dark, 0.5 gives 0.5, and from 0.675 on the limit of
        // 0.85 holds. Rounding repeats to steps of 0.8, a quarter of the lattice's length, makes a
        // bay of 1.78 count as 1.6.
        Panel(solid, left, width, 0.95f, Height - 0.55f, distance - 0.04f, Strip.Lattice,
            Tones.Lit(0xFFFFFF, Math.Clamp(light * 2, 0, 0.85f)),
            repeats: MathF.Round(width / 0.8f) * 0.8f);
        Panel(solid, left, width, Height - 0.55f, Height, distance, Strip.Plaster, Walls);
        solid.At(left + width / 2, 0.9f, -distance, () => solid.Box(width, 0.1f, 0.18f, Strip.Planks, Frame.Bright(0.9f)));
    }

    private void Door(Solid solid, float left, float width, float distance)
    {
        Panel(solid, left, width, 0, Height - 0.55f, distance - 0.12f, Strip.Lattice, Tones.Lit(0xF6ECDA, 0.7f),
            repeats: MathF.Round(width / 0.8f) * 0.8f);
        // Lies 0.02 in front of the lattice, which runs down to the floor, and so hides its lower
        // part.
        Panel(solid, left, width, 0, 0.8f, distance - 0.1f, Strip.Planks, Frame.Bright(0.95f));
        Panel(solid, left, width, Height - 0.55f, Height, distance, Strip.Plaster, Walls);
    }

    /// <summary>The open front of a shop: shelves with jars behind a counter.</summary>
    private void ShopFront(Solid solid, float left, float width, float distance)
    {
        Panel(solid, left, width, 0, Height - 0.6f, distance - ShopDepth, Strip.Planks, Tones.DarkOak);
        Panel(solid, left, width, Height - 0.6f, Height, distance, Strip.Plaster, Walls);
        solid.Quad(new(left, 0, -distance), new(left, 0, ShopDepth - distance), new(left + width, 0, ShopDepth - distance),
            new(left + width, 0, -distance), Strip.Planks, Tones.Oak);
        // The counter fills the space from 0.1 to 0.6 behind the front.
        solid.At(left + width / 2, 0, 0.35f - distance, () => solid.Box(width - 0.3f, 0.9f, 0.5f, Strip.Planks, Tones.Oak));
        for (int shelf = 0; shelf < 2; shelf++)
        {
            float y = 1.1f + shelf * 0.65f;
            solid.At(left + width / 2, y, ShopDepth - distance - 0.2f,
                () => solid.Box(width - 0.2f, 0.06f, 0.35f, Strip.Planks, Tones.Oak, hasBottom: true));
            // Jars are 0.28 wide and 0.36 apart, so they never touch. Each takes one draw from
            // solid.Random, so a change in their number alters what is drawn after them.
            for (float x = 0.35f; x < width - 0.2f; x += 0.36f)
            {
                var color = Color.Lerp(Grain.Rgb(0x8C3F2E), Grain.Rgb(0xD9C08A), solid.Random.NextSingle());
                solid.At(left + x, y + 0.06f, ShopDepth - distance - 0.2f,
                    () => solid.Tube([(Vector3.Zero, 0.1f), (new(0, 0.2f, 0), 0.14f), (new(0, 0.36f, 0), 0.08f)], 6, Strip.Plain, color));
            }
        }
    }

    /// <summary>
    /// Plaster and lattice take their strip's full height, whatever the panel's. Other strips keep
    /// their scale up to strip.Height: planks 0.95 high use 0.95 of 1, and taller panels stretch
    /// them.
    /// </summary>
    private static void Panel(
        Solid solid, float left, float width, float from, float to, float distance, Strip strip, Color color, float? repeats = null) =>
        solid.Sheet((u, v) => new(left + u * width, float.Lerp(from, to, v), -distance), Math.Max(1, (int)(width / 1.2f)),
            to - from > 1.2f ? 3 : 1, strip, color,
            new(repeats ?? width, strip == Strip.Plaster || strip == Strip.Lattice ? strip.Height : MathF.Min(to - from, strip.Height)),
            smooth: false);
}
