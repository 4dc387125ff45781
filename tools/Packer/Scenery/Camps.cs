/*
 * Builds the shapes of camp and fortress props from code. All maps each prop's name to the method
 * that builds it, along with its size, the ground it blocks and the space it needs. A builder adds
 * tubes, boxes, quads and sheets to the Solid it is given, and At shifts or turns the origin for
 * whatever its callback adds, so coordinates in nested callbacks are relative. The ground is at y
 * = 0, and many parts start below it. Watchtower also serves as a part of FortGate, while Tent and
 * Standard take the colour of their cloth as a parameter.
 */
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>Fortifications and what stands in camps. The outside is at −z.</summary>
internal static class Camps
{
    /// <summary>
    /// The clear width between the towers of FortGate, from which its gallery, roof and braces are
    /// derived. The blocks of "FortGate" in All repeat the resulting tower position, (10 + 4.8) / 2
    /// = 7.4, as a number, and must be changed along with this.
    /// </summary>
    private const float GateWidth = 10;

    private static readonly Color s_red = Rgb(0xB8402C);
    private static readonly Color s_blue = Rgb(0x2F5B7C);
    private static readonly Color s_iron = Rgb(0x4A4A4C);

    /// <summary>
    /// Blocks and decks are written by hand and not derived from the shapes, so a builder and its
    /// entry have to be changed together. The deck of "Base", for example, repeats the height 0.16
    /// at which its stone ends.
    /// </summary>
    public static readonly Dictionary<string, Prop> All = new()
    {
        ["Palisade"] = new(Palisade) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 6.2f, 1.4f)] },
        ["FortGate"] = new(FortGate) { Size = StaticUnitType.Large, Blocks = [new(-7.4f, 0, 5, 5.2f), new(7.4f, 0, 5, 5.2f)],
            Clearance = 11 },
        ["Watchtower"] = new(solid => Watchtower(solid, 4.4f, 6.4f)) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 5, 5)],
            Clearance = 4 },
        ["Tent"] = new(solid => Tent(solid, s_red)) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 5.6f, 5.6f)], Clearance = 4 },
        ["TentBlue"] = new(solid => Tent(solid, s_blue)) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 5.6f, 5.6f)], Clearance = 4 },
        ["Standard"] = new(solid => Standard(solid, s_red)) { Size = StaticUnitType.Large, Blocks = [new(0, 0, 0.8f, 0.8f)],
            Clearance = 1.4f },
        ["StandardBlue"] = new(solid => Standard(solid, s_blue))
        {
            Size = StaticUnitType.Large,
            Blocks = [new(0, 0, 0.8f, 0.8f)],
            Clearance = 1.4f
        },
        ["Stakes"] = new(Stakes) { Blocks = [new(0, 0, 3.4f, 1.4f)], IsLow = true, Clearance = 1.6f },
        ["Brazier"] = new(Brazier) { Blocks = [new(0, 0, 1, 1)], Clearance = 1 },
        ["Blaze"] = new(Blaze) { Size = StaticUnitType.Large, Effect = "Prefabs/Effect/Scene/EScene_Fire" },
        ["RoofBlaze"] = new(static solid => solid.Lamp(new(0, 2, 0), 4))
        {
            // RoofBlaze adds no shape of its own, just a lamp; its flames come from the effect.
            Size = StaticUnitType.Large,
            Effect = "Prefabs/Effect/Scene/EScene_Fire"
        },
        ["Drum"] = new(Drum) { Blocks = [new(0, 0, 2, 1.4f)], Clearance = 1.6f },
        ["Ram"] = new(Ram) { Blocks = [new(0, 0, 2, 4)], Clearance = 3 },
        ["Keg"] = new(Keg) { Blocks = [new(0, 0, 2, 1.4f)], Clearance = 1.6f },
        ["Base"] = new(Base) { Decks = [new(new(0, 0, 3.6f, 3.6f), (_, _) => 0.16f)], Clearance = 3 },
        ["Stele"] = new(Stele) { Blocks = [new(0, 0, 2.2f, 1.2f)], Clearance = 2 },
        ["Arms"] = new(Arms) { Blocks = [new(0, 0, 2.6f, 0.8f)], Clearance = 1.6f },
    };

    /// <summary>Trunks with sharpened ends, and two beams that hold them.</summary>
    private static void Palisade(Solid solid)
    {
        const int trunks = 11;
        for (int i = 0; i < trunks; i++)
        {
            // One random value sets height, depth and brightness of a trunk together. At 0.5, the
            // trunk is 4.15 high, narrows from 3.55 on and stands 0.04 further back.
            float random = Hash(i, 3), height = 3.9f + 0.5f * random;
            // The trunks stand 6.05 / 11 = 0.55 apart, from x = -2.75 to 2.75. With their radius
            // of 0.29 they reach 3.04, just within the beams, which end at 3.05, and the block,
            // which ends at 3.1.
            solid.At(6.05f * ((i + 0.5f) / trunks - 0.5f), 0, 0.08f * random, () =>
                solid.Tube([(new(0, -1.5f, 0), 0.29f), (new(0, height - 0.6f, 0), 0.27f), (new(0, height, 0), 0.03f)], 6, Strip.Bark,
                    Tones.Oak.Bright(0.95f + 0.2f * random), closed: false));
        }
        foreach (float y in (ReadOnlySpan<float>)[1.1f, 2.7f])
            solid.At(0, y, 0.36f, () => solid.Box(6.1f, 0.24f, 0.2f, Strip.Planks, Tones.DarkOak, hasBottom: true));
    }

    /// <summary>A trunk with an iron head that hangs below a small roof, on four wheels. It strikes towards +z.</summary>
    private static void Ram(Solid solid)
    {
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            solid.At(side * 0.85f, 0.5f, 0, () => solid.Box(0.16f, 0.24f, 3.4f, Strip.Planks, Tones.DarkOak, hasBottom: true));
            foreach (float z in (ReadOnlySpan<float>)[-1.2f, 1.2f])
            {
                // The axle height equals the radius, 0.45, so the wheels touch the ground at y =
                // 0. They begin at x = 0.98, just outside the beam, which ends at 0.93.
                solid.Tube([(new(side * 0.98f, 0.45f, z), 0.45f), (new(side * 1.14f, 0.45f, z), 0.45f)], 10, Strip.Planks, Tones.Oak);
                solid.Tube([(new(side * 0.85f, 0.6f, z), 0.1f), (new(side * 0.5f, 2.1f, z), 0.08f)], 5,
                    Strip.Planks, Tones.DarkOak, closed: false);
            }
            // Each half of the roof is 1.15 wide around x = ±0.55, so the two overlap by 0.05 in
            // the middle and leave no slit. The left one is darker to set them apart.
            solid.At(new Vector3(side * 0.55f, 1.85f, 0), 0,
                () => solid.Box(1.15f, 0.1f, 3.3f, Strip.Planks, Tones.Lacquer.Bright(side < 0 ? 0.9f : 1), hasBottom: true));
        }
        solid.Tube([(new(0, 1.1f, 2), 0.28f), (new(0, 1.1f, -1.9f), 0.24f)], 9, Strip.Bark, Tones.Oak);
        // The head starts at z = 1.9 and is wider than the trunk, which ends at z = 2, so it
        // encloses the trunk's end.
        solid.Tube([(new(0, 1.1f, 1.9f), 0.34f), (new(0, 1.1f, 2.5f), 0.3f), (new(0, 1.1f, 2.8f), 0.06f)], 9, Strip.Plain, s_iron);
    }

    /// <summary>Three kegs of powder with red bands.</summary>
    private static void Keg(Solid solid)
    {
        foreach (var (x, z) in (ReadOnlySpan<(float, float)>)[(-0.55f, 0), (0.55f, 0.1f), (0, -0.7f)])
        {
            solid.Tube([(new(x, 0, z), 0.36f), (new(x, 0.45f, z), 0.46f), (new(x, 0.95f, z), 0.36f)], 10, Strip.Planks, Tones.Oak);
            // Between its rings, the keg's radius at the bands runs from about 0.39 to 0.43. The
            // bands have 0.45 and therefore stand out a little; a wider keg would swallow them.
            foreach (float y in (ReadOnlySpan<float>)[0.2f, 0.68f])
                solid.Tube([(new(x, y, z), 0.45f), (new(x, y + 0.1f, z), 0.45f)], 10, Strip.Plain, s_red);
            solid.Tube([(new(x, 0.95f, z), 0.03f), (new(x + 0.1f, 1.25f, z), 0.02f)], 4, Strip.Plain, s_iron);
        }
    }

    /// <summary>Two towers, far enough apart for a troop, with a gallery between them.</summary>
    private static void FortGate(Solid solid)
    {
        const float towerX = (GateWidth + 4.8f) / 2;
        foreach (float x in (ReadOnlySpan<float>)[-towerX, towerX])
            solid.At(x, 0, 0, () => Watchtower(solid, 4.6f, 7.4f));
        solid.At(0, 5.4f, 0, () =>
        {
            // The floor ends at x = ±5.5. The inner walls of the towers begin at 7.4 - 2.3 = 5.1
            // and lean away by 0.24 at most, so the floor's ends are hidden inside them.
            solid.Box(GateWidth + 1, 0.4f, 2.6f, Strip.Planks, Tones.DarkOak, hasBottom: true);
            foreach (float z in (ReadOnlySpan<float>)[-1.2f, 1.2f])
                solid.At(0, 0.4f, z, () => TimberHouse.Railing(solid, GateWidth + 0.4f, Tones.Lacquer));
            solid.At(0, 2.5f, 0, () => new Roof(GateWidth + 2, 4, 1.1f, GateWidth + 0.4f) { Lift = 0.3f }.Build(solid));
        });
        // Braces below the gallery
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            foreach (float z in (ReadOnlySpan<float>)[-1, 1])
                solid.Tube([(new(side * GateWidth / 2, 3.6f, z), 0.14f), (new(side * (GateWidth / 2 - 1.9f), 5.5f, z), 0.14f)], 5,
                    Strip.Planks, Tones.DarkOak, closed: false);
    }

    /// <summary>A wooden tower without a way in, and a roofed lookout on top.</summary>
    private static void Watchtower(Solid solid, float width, float height)
    {
        // The base reaches 2 below the ground, so no gap shows on a slope. Its top is at -2 + 3.2
        // = 1.2, where the walls begin, and these end at the given height.
        solid.At(0, -2, 0, () => solid.Box(width + 0.7f, 3.2f, width + 0.7f, Strip.Masonry, Tones.Stone, taper: 0.12f));
        solid.At(0, 1.2f, 0, () => solid.Box(width, height - 1.2f, width, Strip.Planks, Tones.Oak.Bright(0.92f), taper: 0.24f));
        // The corner posts lean inwards by 0.24, the same as the taper of the walls, so both
        // numbers belong together. They end at height + 2.5, which is 0.1 inside the roof that
        // starts at height + 2.4.
        foreach (int x in (ReadOnlySpan<int>)[-1, 1])
            foreach (int z in (ReadOnlySpan<int>)[-1, 1])
                solid.Tube([(new(x * width / 2, 1, z * width / 2), 0.22f),
                    (new(x * (width / 2 - 0.24f), height + 2.5f, z * (width / 2 - 0.24f)), 0.16f)],
                    6, Strip.Bark, Tones.DarkOak, closed: false);
        solid.At(0, height, 0, () =>
        {
            solid.Box(width + 0.7f, 0.22f, width + 0.7f, Strip.Planks, Tones.DarkOak, hasBottom: true);
            // One parapet is built at the front and turned about the tower's middle in steps of 90
            // degrees. For a width of 4.4 it stands at z = -2.4 and is 5 long, enough to meet its
            // neighbours at the corners.
            for (int side = 0; side < 4; side++)
                solid.At(new(0, 0.2f, 0), side * 90,
                    () => solid.At(0, 0, -width / 2 - 0.2f, () => solid.Box(width + 0.6f, 0.9f, 0.12f, Strip.Planks, Tones.Lacquer)));
            solid.At(0, 2.4f, 0, () => new Roof(width + 2, width + 2, 1.9f, 0) { Lift = 0.5f }.Build(solid));
        });
    }

    /// <summary>A round tent with a striped roof, open to the front.</summary>
    private static void Tent(Solid solid, Color cloth)
    {
        // The number has to be even, or two stripes of one colour would meet where the circle
        // closes.
        const int sides = 12;
        var light = Rgb(0xE6D7B6);
        // A point on a circle around the tent's pole: 0 turns is the front at -z, and a quarter
        // turn is at -x.
        Vector3 At(float turns, float radius, float y) =>
            new(-MathF.Sin(turns * MathF.Tau) * radius, y, -MathF.Cos(turns * MathF.Tau) * radius);
        for (int i = 0; i < sides; i++)
        {
            float from = (i - 0.5f) / sides, to = (i + 0.5f) / sides;
            var color = i % 2 == 0 ? cloth : light;
            // Side 0 is centred on the front, from -15 to 15 degrees, and gets no wall. This
            // leaves an opening about 1.4 wide, over which the roof still runs.
            if (i != 0)
                solid.Quad(At(to, 2.7f, -0.3f), At(to, 2.6f, 2), At(from, 2.6f, 2),
                    At(from, 2.7f, -0.3f), Strip.Plain, color.Bright(0.94f));
            // The height grows more slowly than the radius shrinks, so the cloth sags. Halfway up
            // it is at 1.9 + 2.3 * 0.4 = 2.82, where a straight slope would be at 3.05. The 0.06
            // is the radius of the pole, around which the roof closes.
            solid.Sheet((u, v) => At(float.Lerp(to, from, u), 3 * (1 - v) + 0.06f, 1.9f + 2.3f * (0.6f * v + 0.4f * v * v)),
                1, 4, Strip.Plain, color, new(1.4f, 1));
            // A strip that hangs from the roof's edge and covers the gap between the roof and the
            // top of the wall at y = 2.
            solid.Sheet((u, v) => At(float.Lerp(to, from, u), 3.04f, 1.56f + 0.36f * v), 1, 1, Strip.Plain, light, new(1.4f, 0.4f));
        }
        solid.At(0, 0, 0.4f, () => solid.Box(3.4f, 0.05f, 3.4f, Strip.Thatch, Rgb(0xA88A5C)));
        solid.At(0, 0, 1.9f, () => solid.Box(2.6f, 1.9f, 0.1f, Strip.Plain, cloth.Bright(0.5f)));
        solid.At(0, 4.1f, 0, () => solid.Post(0.06f, 1.5f, Strip.Planks, Tones.DarkOak, 5));
        solid.Quad(new(0.04f, 4.9f, 0), new(0.04f, 5.6f, 0), new(1.2f, 5.25f, 0.1f), new(1.2f, 5.2f, 0.1f), Strip.Plain, cloth);
        // The same pennant with its corners in reverse order, so that it also shows from behind.
        solid.Quad(new(1.2f, 5.2f, 0.1f), new(1.2f, 5.25f, 0.1f), new(0.04f, 5.6f, 0), new(0.04f, 4.9f, 0), Strip.Plain, cloth);
    }

    /// <summary>A large flag.</summary>
    private static void Standard(Solid solid, Color cloth)
    {
        // The pole starts at -0.6 and is 11.4 long, so it ends at 10.8, where the golden tip is
        // set on.
        solid.At(0, -0.6f, 0, () => solid.Post(0.14f, 11.4f, Strip.Planks, Tones.DarkOak, 7));
        solid.Tube([(new(-0.2f, 10.2f, 0), 0.06f), (new(2.7f, 10.2f, 0), 0.06f)], 5, Strip.Planks, Tones.DarkOak);
        solid.At(0, 10.8f, 0,
            () => solid.Tube([(Vector3.Zero, 0.16f), (new(0, 0.3f, 0), 0.22f), (new(0, 0.9f, 0), 0)], 7, Strip.Plain, Tones.Gold));
        foreach (int side in (ReadOnlySpan<int>)[1, -1])
        {
            // A swallow's tail, seen from both sides.
            Vector3 Point(float u, float v, float distance)
            {
                // Swapping left and right for the back turns its faces the other way, while the
                // wave and the tail stay in place. The tail is 0 in the middle and 0.55 at the
                // sides of the lower edge, which therefore hangs at 4.7 and 4.15. The four columns
                // of the sheet put a row of points exactly in the middle, where the notch is.
                float across = side > 0 ? u : 1 - u, tail = 1.1f * MathF.Abs(across - 0.5f) * (1 - v);
                // Here v = 1 is the upper edge, where the factor (1 - v) stills the wave so that
                // the cloth stays at its crossbar. The distance moves a layer away from the
                // middle: cloth at 0.01, stripe at 0.03 and disc at 0.04, so no two lie in one
                // plane.
                return new(0.2f + (2.3f * across),
                    10.1f - ((1 - v) * 5.4f) - tail, (0.24f * MathF.Sin((v * 5) + (across * 2)) * (1 - v)) - (side * distance));
            }
            solid.Sheet((u, v) => Point(u, v, 0.01f), 4, 8, Strip.Plain, cloth, new(2.3f, 1));
            solid.Sheet((u, v) => Point(u, 0.87f + (0.07f * v), 0.03f), 4, 1, Strip.Plain, Tones.Gold, new(2.3f, 0.2f));
            solid.Sheet((u, v) =>
            {
                var (sine, cosine) = MathF.SinCos(u * MathF.Tau);
                // The radii differ because u spans 2.3 and v spans 5.4: 0.3 * 2.3 and 0.128 * 5.4
                // are both 0.69, so the disc is round.
                return Point(0.5f + (cosine * 0.3f * (1 - v)), 0.62f + (sine * 0.128f * (1 - v)), 0.04f);
            }, 16, 1, Strip.Plain, Tones.Gold, new(2, 0.6f));
        }
    }

    /// <summary>Crossed stakes against riders.</summary>
    private static void Stakes(Solid solid)
    {
        solid.Tube([(new(-1.7f, 0.62f, 0), 0.1f), (new(1.7f, 0.62f, 0), 0.1f)], 6, Strip.Bark, Tones.Oak);
        for (int i = 0; i < 6; i++)
        {
            float x = i * 0.6f - 1.5f, side = i % 2 == 0 ? 1 : -1;
            // Neighbours lean in opposite directions. At the height of the pole, 0.62, a stake has
            // come to z = -0.06 * side, so each one passes through the pole. The tip keeps the
            // slope of the shaft.
            solid.Tube([(new(x, -0.1f, side * 0.75f), 0.08f), (new(x, 1.1f, -side * 0.6f), 0.08f), (new(x, 1.4f, -side * 0.93f), 0.01f)], 5,
                Strip.Bark, Tones.Oak.Bright(1.1f), closed: false);
        }
    }

    /// <summary>Coals in an iron bowl, with a flame that lights the night.</summary>
    public static void Brazier(Solid solid)
    {
        for (int i = 0; i < 3; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / 3);
            solid.Tube([(new(cosine * 0.5f, -0.1f, sine * 0.5f), 0.04f), (new(cosine * 0.2f, 1, sine * 0.2f), 0.04f)], 5,
                Strip.Plain, s_iron, closed: false);
        }
        solid.Tube([(new(0, 0.8f, 0), 0.1f), (new(0, 0.95f, 0), 0.36f), (new(0, 1.2f, 0), 0.5f)], 9, Strip.Plain, s_iron, closed: false);
        solid.Tube([(new(0, 1.1f, 0), 0.47f), (new(0, 1.16f, 0), 0.42f)], 9, Strip.Rock, Tones.Lit(0xFF7A2A));
        for (int i = 0; i < 4; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * 1.9f);
            // The first flame is the tall one in the middle. The others stand around it at 0.22,
            // with heights of 0.63, 0.71 and 0.79.
            float height = i == 0 ? 1 : 0.55f + 0.08f * i, distance = i == 0 ? 0 : 0.22f;
            // The callback reads i, which a for loop shares between its rounds, so the colours
            // rely on At running the callback at once.
            solid.At(cosine * distance, 1.12f, sine * distance, () => solid.Tube(
                [(Vector3.Zero, 0.1f), (new(0.02f, height * 0.3f, 0), 0.17f), (new(-0.03f, height * 0.65f, 0.03f), 0.09f),
                    (new(0.04f, height, 0), 0)], 6, Strip.Plain, Tones.Lit(i == 0 ? 0xFFC04Au : 0xFF8A32u)));
        }
        solid.Lamp(new(0, 1.8f, 0), 1.5f);
    }

    /// <summary>Burning ruins: charred beams in flames that light up the surroundings.</summary>
    private static void Blaze(Solid solid)
    {
        for (int i = 0; i < 6; i++)
        {
            // Steps of 1.3 radians take the sixth beam just past a full turn, near the first.
            // Their inner ends are at 1.1 and 0.5, so they don't coincide.
            var (sine, cosine) = MathF.SinCos(i * 1.3f);
            solid.Tube([(new(cosine * 1.5f, -0.3f, sine * 1.5f), 0.12f), (new(cosine * 0.2f, 0.5f + 0.12f * i, sine * 0.2f), 0.07f)], 5,
                Strip.Bark, Rgb(0x2A211C));
        }
        solid.Tube([(new(0, -0.2f, 0), 1.2f), (new(0, 0.2f, 0), 0.8f)], 9, Strip.Rock, Tones.Lit(0xFF6A22));
        solid.Lamp(new(0, 2, 0), 4);
    }

    private static void Drum(Solid solid)
    {
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            solid.At(side * 0.9f, 0, 0, () => solid.Box(0.14f, 1.6f, 0.14f, Strip.Planks, Tones.DarkOak));
            solid.At(side * 0.9f, 0, 0, () => solid.Box(0.2f, 0.14f, 1.3f, Strip.Planks, Tones.DarkOak));
        }
        // The barrel lies along z and stays open, since the two skins below close it. They share
        // its end radius of 0.66 and its 14 sides, and have to keep both.
        solid.Tube([(new(0, 1.25f, -0.5f), 0.66f), (new(0, 1.25f, 0), 0.8f), (new(0, 1.25f, 0.5f), 0.66f)], 14,
            Strip.Planks, Tones.Lacquer, closed: false);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.Sheet((u, v) => new(-side * MathF.Cos(u * MathF.Tau) * 0.66f * (1 - v),
                1.25f + MathF.Sin(u * MathF.Tau) * 0.66f * (1 - v), side * 0.5f), 14, 1, Strip.Plain, Rgb(0xEBDDBE), new(2, 0.6f));
    }

    /// <summary>A round stone in the ground.</summary>
    private static void Base(Solid solid)
    {
        solid.Tube([(new(0, -0.6f, 0), 2.4f), (new(0, 0.16f, 0), 2.3f)], 20, Strip.Plain, Tones.Stone);
        // The rings lie 0.02 above the stone, whose top is at 0.16, so they don't share a plane
        // with it. Each is 0.22 wide: 2.1 to 1.88 in red, and 1 to 0.78 in gold.
        foreach (float outside in (ReadOnlySpan<float>)[2.1f, 1])
            solid.Sheet((u, v) => new(MathF.Cos(u * MathF.Tau) * (outside - (0.22f * v)), 0.18f,
                MathF.Sin(u * MathF.Tau) * (outside - (0.22f * v))),
                20, 1, Strip.Plain, outside > 2 ? Tones.Lacquer : Tones.Gold, new(4, 0.3f));
    }

    /// <summary>A high stone with names on it.</summary>
    private static void Stele(Solid solid)
    {
        // The parts are stacked: the foot ends at 0.5, the slab at 5.1 and the cap at 5.4, where
        // the roof begins. If one height changes, all parts above it have to move.
        solid.At(0, -0.6f, 0, () => solid.Box(2.5f, 1.1f, 1.5f, Strip.Masonry, Tones.Stone, taper: 0.1f));
        solid.At(0, 0.5f, 0, () => solid.Box(1.7f, 4.6f, 0.7f, Strip.Rock, Tones.Stone.Bright(1.06f), taper: 0.07f));
        solid.At(0, 5.1f, 0, () => solid.Box(2, 0.3f, 1, Strip.Plain, Tones.Stone, hasBottom: true));
        solid.At(0, 5.4f, 0,
            () => new Roof(2.4f, 1.4f, 0.55f, 1.5f) { Lift = 0.16f, Cover = Strip.Plain, Color = Tones.Stone, RidgeColor = Tones.Stone }
                .Build(solid));
        foreach (int side in (ReadOnlySpan<int>)[0, 180])
            solid.At(new(0, 1.2f, 0), side, () =>
            {
                for (int sign = 0; sign < 10; sign++)
                {
                    // Two columns and five rows, with a whole-number division for the row. Sign 7
                    // is in column 1 and row 3, at x = 0.3 and y = 2.04.
                    float x = (sign % 2 * 0.6f) - 0.3f, y = sign / 2 * 0.68f;
                    solid.At(x, y, -0.36f, () => solid.Box(0.36f, 0.08f, 0.08f, Strip.Plain, Rgb(0x5E3A30)));
                    solid.At(x + (0.2f * Hash(sign, 3)) - 0.1f, y, -0.36f,
                        () => solid.Box(0.08f, 0.36f, 0.08f, Strip.Plain, Rgb(0x5E3A30)));
                }
            });
    }

    /// <summary>Spears and shields on a stand.</summary>
    private static void Arms(Solid solid)
    {
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            solid.Tube([(new(side * 1.2f, 0, 0.3f), 0.05f), (new(side * 1.2f, 1.3f, 0), 0.05f)], 5, Strip.Planks, Tones.DarkOak);
        foreach (float y in (ReadOnlySpan<float>)[0.5f, 1.2f])
            solid.Tube([(new(-1.3f, y, 0), 0.05f), (new(1.3f, y, 0), 0.05f)], 5, Strip.Planks, Tones.Oak);
        for (int i = 0; i < 6; i++)
        {
            float x = i * 0.4f - 1;
            // The shafts lean back from z = -0.3 to 0.02 and pass in front of the rails. The
            // blades continue that slope up to 2.45.
            solid.Tube([(new(x, 0, -0.3f), 0.025f), (new(x, 2, 0.02f), 0.025f)], 4, Strip.Planks, Tones.Oak, closed: false);
            solid.Tube([(new(x, 2, 0.02f), 0.05f), (new(x, 2.12f, 0.04f), 0.06f), (new(x, 2.45f, 0.09f), 0)], 4,
                Strip.Plain, Rgb(0xB8BEC2), closed: false);
        }
        // The shields face the front at -z, before the shafts, which are at about z = -0.22 at
        // this height.
        foreach (float x in (ReadOnlySpan<float>)[-0.75f, 0.1f])
            solid.Tube([(new(x, 0.5f, -0.42f), 0.38f), (new(x, 0.52f, -0.5f), 0.12f)], 10, Strip.Plain, x < 0 ? s_red : s_blue);
    }
}
