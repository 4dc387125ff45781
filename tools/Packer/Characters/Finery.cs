/*
 * Holds two lists of named recipes: outfits that dress a Tailor, and weapons that build their own
 * skeletons and models. An outfit works through the calls it makes on the tailor and returns
 * nothing; Flag and HatOnBack add their meshes straight to tailor.Model. A weapon is a function,
 * so nothing is built until Make is called, and each piece starts from a new WeaponMaker and ends
 * with Finish. Colours and patterns are Paint functions of a spot on the surface, wrapped in one
 * another, so a later Band or Over lies on top of the earlier ones.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>Clothes and weapons for fashions.</summary>
public static class Finery
{
    /// <summary>
    /// The order is also the order of the pair that the twin weapons return: left, then right.
    /// Crescent compares its side with "R", so any other spelling would get the shorter blade.
    /// </summary>
    private static readonly string[] s_sides = ["L", "R"];

    /// <summary>Clothes that fit every career, by their names.</summary>
    public static IReadOnlyList<(string Name, Action<Tailor> Dress)> Clothes { get; } =
    [
        ("festival", Festival),
        ("moonlit", Moonlit),
        ("ferryman", Ferryman),
        ("banners", Banners),
    ];

    /// <summary>
    /// Two looks for the weapon of each career. Their names have at most five characters: the game replaces a sixth by a digit for the sex.
    /// </summary>
    public static IReadOnlyList<(string Name, Func<IEnumerable<(Skeleton, ModelBuilder)>> Make)> Weapons { get; } =
    [
        ("pike1", () => [Halberd(Paints.Hex(0x2E4A44), Paints.Hex(0xE4DCC8), Paints.Gold)]),
        ("pike2", () => [Halberd(Paints.Hex(0x2A3054), Paints.Hex(0x9FC4E0), Paints.Hex(0xC9DCEA))]),
        ("fan_5", () => [Plumes(Paints.Hex(0xEDE7D8), Paints.Hex(0x3E6B60), Paints.Gold)]),
        ("fan_6", () => [Plumes(Paints.Hex(0x46598F), Paints.Hex(0xBFE0F0), Paints.Hex(0xC9DCEA))]),
        ("twin1", () => [.. s_sides.Select(side => Crescent(side, Paints.Hex(0x2E4A44), Paints.Gold))]),
        ("twin2", () => [.. s_sides.Select(side => Crescent(side, Paints.Hex(0x2A3054), Paints.Hex(0xA9CDE4)))]),
    ];

    /// <summary>For feasts: sleeves that hang to the knees, a short skirt over the long one, a collar like a cloud.</summary>
    private static void Festival(Tailor tailor)
    {
        Color red = Paints.Hex(0x9C3D36), gold = Paints.Hex(0xBE9A58), cream = Paints.Hex(0xD6C9AF), jade = Paints.Hex(0x3F7265);
        // Band and Over wrap a paint in a new function, so blossoms itself stays as it is, and the
        // skirt and the sleeves below can each put their own bands on it.
        var blossoms = Paints.Cloth(red).Over(Cast.Blossoms, gold);
        // The torso ends at 1.05, a little below the 1.06 and 1.09 at which the skirts begin, so
        // the pieces overlap at the waist and leave no gap.
        tailor.Torso(Wardrobe.Crossed(Paints.Cloth(red), gold, cream, tailor.Physique.Scale), 0.012f, bottom: 1.05f);
        tailor.Skirt(Paints.Cloth(cream).Hills(jade, 0.3f).Band(0.965f, 1, jade), 1.06f, 0.07f, flare: 0.14f, folds: 0.024f,
            lining: Paints.Plain(cream.Times(0.75f)), split: true);
        tailor.Skirt(blossoms.Band(0.93f, 1, gold), 1.09f, 0.6f, flare: 0.13f, folds: 0.012f, rows: 4, thickness: 0.036f,
            lining: Paints.Plain(red.Times(0.5f)), open: 0.16f);
        tailor.Belt(Paints.Cloth(jade).Band(0.4f, 0.6f, gold), height: 0.11f, thickness: 0.03f);
        tailor.Tail(Paints.Cloth(jade).Band(0.94f, 1, gold), 0.5f, 1.04f, 0.3f, width: 0.06f);
        // Scallops paints eight arches across U, and pointCount is 8 as well. Change both
        // together, or the painted petals and the cut edge fall out of step.
        tailor.Mantle(Paints.Cloth(gold).Over(Scallops, jade).Band(0.94f, 1, cream), gold.Times(0.5f), bottom: 1.33f, pointLength: 0.018f,
            pointCount: 8);
        foreach (string side in s_sides)
        {
            tailor.Sleeve(side, blossoms.Band(0.72f, 0.8f, gold).Band(0.9f, 1, cream), cuff: 0.085f, hang: 0.34f, to: 0.99f,
                lining: Paints.Plain(cream.Times(0.8f)));
            Feet(tailor, side, cream, jade);
            tailor.Hand(side, Paints.Plain(Paints.Skin));
        }
    }

    /// <summary>A robe with a fur collar, and a cloak that nearly reaches the ground.</summary>
    private static void Moonlit(Tailor tailor)
    {
        Wardrobe.Robe(tailor,
            new(Paints.Hex(0x3C4468), Paints.Hex(0x9FB2C8), Paints.Hex(0xD5DCE4), Paints.Hex(0x262C48), Paints.Hex(0xB9C4CE)));
        tailor.Cape(Paints.Cloth(Paints.Hex(0x262C48)).Fade(Paints.Hex(0x8FA6C2), 0.35f, 1).Hem(Paints.Hex(0xB9C4CE), 0.018f),
            Paints.Hex(0x1C2038), to: 0.2f);
        tailor.Mantle(Fur(Paints.Hex(0xE3E8EC)), Paints.Hex(0x8C97A6), bottom: 1.4f, pointLength: 0.012f, pointCount: 13);
    }

    /// <summary>For rain and rivers: two layers of straw over the shoulders, bare shins, and the hat on the back.</summary>
    private static void Ferryman(Tailor tailor)
    {
        Color indigo = Paints.Hex(0x3B5266), straw = Paints.Hex(0xA98D5C), linen = Paints.Hex(0xD6CCB6), rope = Paints.Hex(0x8A6B3E);
        tailor.Torso(Wardrobe.Crossed(Paints.Cloth(indigo), linen, linen, tailor.Physique.Scale), 0.012f, bottom: 1.05f);
        tailor.Skirt(Paints.Cloth(indigo).Band(0.93f, 1, linen), 1.08f, 0.7f, flare: 0.06f, folds: 0.01f, rows: 3,
            lining: Paints.Plain(indigo.Times(0.6f)), open: 0.1f);
        tailor.Belt(Paints.Cloth(rope).Band(0.3f, 0.42f, straw).Band(0.6f, 0.72f, straw), height: 0.07f);
        tailor.Tail(Paints.Cloth(rope), 0.56f, 1.04f, 0.68f, width: 0.035f);
        // The lower layer reaches down to 1.15 and flares more, so its edge shows under the upper
        // one, which stops at 1.3 and is a tenth lighter. The different point counts, 17 and 15,
        // keep the tips of the two layers from lining up.
        tailor.Mantle(Thatch(straw), straw.Times(0.45f), bottom: 1.15f, flare: 0.085f, pointLength: 0.035f, pointCount: 17);
        tailor.Mantle(Thatch(straw.Times(1.1f)), straw.Times(0.45f), bottom: 1.3f, flare: 0.055f, pointLength: 0.028f, pointCount: 15);
        HatOnBack(tailor, straw);
        foreach (string side in s_sides)
        {
            tailor.Sleeve(side, Paints.Cloth(indigo).Band(0.92f, 1, linen), cuff: 0.055f, to: 0.72f);
            tailor.Bracer(side, Paints.Cloth(linen), from: 0.3f, to: 0.98f, radius: 0.036f);
            tailor.Hand(side, Paints.Plain(Paints.Skin));
            // The trousers are only paint on the leg: dark up to 0.62, skin beyond. The linen band
            // comes last and covers 0.6 to 0.64, so it hides the edge between the two.
            tailor.Leg(side, Paints.Plain(Paints.Skin).Band(0, 0.62f, Paints.Hex(0x4B4640)).Band(0.6f, 0.64f, linen));
            tailor.Boot(side, Paints.Cloth(rope), up: 0.13f, shaft: 0.056f);
        }
    }

    /// <summary>The costume of a general in a play: heavy shoulders, armour down to the knees, four flags on the back.</summary>
    private static void Banners(Tailor tailor)
    {
        Color white = Paints.Hex(0xD9D6CC), gold = Paints.Hex(0xCFAE68), blue = Paints.Hex(0x2F5B74), red = Paints.Hex(0x9E3B33);
        Wardrobe.Armour(tailor, new(white, gold, blue, red, gold));
        // The ink pattern is above zero only where the sine is nearly zero, at U = 0, 0.25, 0.5,
        // 0.75 and 1. These dark lines divide the scales into four panels.
        tailor.Skirt(Paints.Scales(white, gold, 28, 12).Band(0.93f, 1, blue)
            .Over(static spot => Paints.Edge(0.05f - MathF.Abs(MathF.Sin(spot.U * MathF.PI * 4)), 0.03f), Paints.Ink), 1.04f, 0.42f,
            flare: 0.07f, folds: 0.006f, columns: 20, rows: 5, thickness: 0.04f, lining: Paints.Plain(blue.Times(0.5f)), open: 0.12f);
        foreach (string side in s_sides)
            tailor.ShoulderGuard(side,
                Paints.Cloth(gold).Band(0.28f, 0.36f, red).Band(0.62f, 0.7f, red).Band(0.94f, 1, white), width: 0.118f, length: 0.19f);
        // The two outer poles, at 58 degrees, carry blue flags and the two inner ones, at 22
        // degrees, red. The sign of the lean chooses the side of the back, so a lean of zero has
        // no place here.
        foreach (float lean in new[] { -58f, -22f, 22f, 58f })
            Flag(tailor, lean, MathF.Abs(lean) > 40 ? blue : red, gold);
    }

    private static void Feet(Tailor tailor, string side, Color trousers, Color shoes)
    {
        tailor.Boot(side, Paints.Cloth(shoes), up: 0.2f);
        tailor.Leg(side, Paints.Cloth(trousers));
    }

    /// <summary>A flag on a pole behind the back.</summary>
    /// <param name="lean">The pole's tilt to the side, in degrees.</param>
    private static void Flag(Tailor tailor, float lean, Color cloth, Color trim)
    {
        const float length = 0.74f;
        // The sign of the lean mirrors the foot and the cloth. It must not be zero: outwards would
        // be 0 too, and the cloth would shrink to a line on the pole.
        float scale = tailor.Physique.Scale, angle = float.DegreesToRadians(lean), outwards = MathF.Sign(lean);
        // The pole leans by the angle in the plane of X and Y, and the negative Z tips it away
        // from the back.
        var direction = Vector3.Normalize(new(MathF.Sin(angle), MathF.Cos(angle), -0.16f));
        var foot = new Vector3(0.05f * outwards, 1.32f, -0.17f);
        // The cross product is (direction.Y, -direction.X, 0), at right angles to the pole.
        // Multiplied by the sign, it points away from the middle and slightly down on both sides:
        // for a lean of 22 degrees towards positive X, for -22 towards negative X.
        var across = Vector3.Normalize(Vector3.Cross(direction, Vector3.UnitZ)) * outwards;
        // Here along is a fraction of the pole's length, while aside and behind are distances. The
        // scale comes last and covers them all, so callers pass unscaled values but must scale the
        // radii of rings themselves.
        Vector3 At(float along, float aside, float behind = 0) =>
            (foot + direction * along * length + across * aside - Vector3.UnitZ * behind) * scale;
        var skin = Skins.To(tailor.Skeleton, Joints.Chest);
        // The pole narrows up to 1, widens at once to 0.017 at 1.01 and runs to a point at 1.07,
        // which makes the finial without a second mesh.
        var pole = new Loft(Vector3.UnitZ,
            [new(At(0, 0), 0.009f * scale), new(At(1, 0), 0.007f * scale), new(At(1.01f, 0), 0.017f * scale), new(At(1.07f, 0), 0.001f)],
            direction);
        tailor.Model.Add(new(pole.Point, 6, 1) { RowStops = pole.Rows(), Paint = Paints.Plain(trim), Skin = skin });
        // The emblem is a ring around U = 0.5, V = 0.3. Its middle line has a radius of 0.14, and
        // the factor 3 leaves about 0.1 / 3 = 0.033 on either side of it.
        var paint = Paints.Cloth(cloth).Hem(trim, 0.07f).Band(0, 0.05f, trim)
            .Over(static spot =>
                Paints.Edge(0.1f - MathF.Abs(new Vector2((spot.U - 0.5f) * 0.8f, spot.V - 0.3f).Length() - 0.14f) * 3, 0.03f), trim);
        // The cloth is made twice, 0.004 apart before scaling, and each copy faces away from the
        // other, so both sides of the flag have a surface of their own. At the pole it spans 0.42
        // to 0.97 of the length; at the free end the lower edge has risen to 0.62. The sine gives
        // both copies the same wave, so they don't cut through each other.
        foreach (float side in s_signs)
            tailor.Model.Add(
                new((u, v) => At(float.Lerp(0.97f, 0.42f + 0.2f * v, u), 0.34f * v, 0.02f * MathF.Sin(v * 6 + u * 2) + side * 0.002f), 5, 6)
                {
                    Paint = paint,
                    Skin = skin,
                    Facing = -Vector3.UnitZ * side,
                    BlocksLight = false
                });
    }

    /// <summary>
    /// Used for the two faces of thin surfaces and, in the halberd, also for the two crescents on
    /// opposite sides of the shaft.
    /// </summary>
    private static readonly float[] s_signs = [1, -1];

    private static void HatOnBack(Tailor tailor, Color straw)
    {
        float scale = tailor.Physique.Scale;
        // The axis points away from the back and a little upwards, so a greater distance in At
        // lies further behind the wearer.
        var axis = Vector3.Normalize(new(0, 0.24f, -1));
        Vector3 At(float distance) => (new Vector3(0, 1.26f, -0.235f) + axis * distance) * scale;
        // The profile begins at the peak, widens to the brim at 0, turns around the edge at -0.006
        // and comes back inwards to 0.03 as the underside. The order of the rings therefore
        // matters, and the loft runs against the axis.
        var loft = new Loft(Vector3.UnitY,
        [
            new(At(0.13f), 0.003f * scale), new(At(0.11f), 0.045f * scale), new(At(0.045f), 0.155f * scale), new(At(0), 0.255f * scale),
            new(At(-0.006f), 0.25f * scale), new(At(0.03f), 0.05f * scale),
        ], -axis);
        // With 36 whole waves around, the weave meets itself where U goes from 1 to 0. The
        // brightness stays between 0.65 and 1.03 of the straw's colour.
        Paint weave = spot => straw.Times(0.84f + 0.1f * MathF.Sin(spot.U * MathF.Tau * 36) + 0.09f * MathF.Sin(spot.V * 80));
        tailor.Model.Add(new(loft.Point, 18, 1)
        {
            RowStops = loft.Rows(),
            Paint = weave.Band(0.5f, 0.54f, straw.Times(0.5f)),
            Skin = Skins.To(tailor.Skeleton, Joints.Chest)
        });
    }

    /// <summary>
    /// The absolute sines drop sharply to zero, which draws thin dark gaps between the stalks. The
    /// last term grows with V, so the straw gets lighter and more uneven towards V = 1. The factors
    /// lie between 0.52 and 1.18.
    /// </summary>
    private static Paint Thatch(Color straw) => spot =>
        straw.Times(0.64f + 0.26f * MathF.Abs(MathF.Sin(spot.U * 211 + spot.V * 3)) + 0.12f * MathF.Sin(spot.U * 67 + 1)
            + 0.16f * spot.V * MathF.Abs(MathF.Sin(spot.U * 97)));

    /// <summary>
    /// The inner sine shifts the strands sideways as V grows, so the hairs look wavy instead of
    /// ruled. The brightness stays within 0.16 of 0.86.
    /// </summary>
    private static Paint Fur(Color hair) => spot =>
        hair.Times(0.86f + 0.09f * MathF.Sin(spot.U * 131 + MathF.Sin(spot.V * 27) * 2) + 0.07f * MathF.Sin(spot.V * 61 + spot.U * 40));

    /// <summary>The pattern of the collar's petals.</summary>
    private static float Scallops(Spot spot)
    {
        // The sine's absolute value gives eight arches over U from 0 to 1. The line lies at V =
        // 0.45 between two petals, as at U = 1/8, and at V = 0.75 in the middle of one, as at U =
        // 1/16.
        float petal = MathF.Abs(MathF.Sin(spot.U * MathF.PI * 8));
        return Paints.Edge(0.045f - MathF.Abs(spot.V - 0.45f - 0.3f * petal), 0.02f);
    }

    /// <summary>A spear between two crescents, with a long tassel.</summary>
    private static (Skeleton, ModelBuilder) Halberd(Color shaft, Color tassel, Color metal)
    {
        // The tassel, the blade and the crescents are placed relative to this end of the shaft, so
        // they move with it when it changes.
        const float tip = 1.06f;
        var maker = new WeaponMaker("R");
        maker.Rod(6, Paints.Plain(shaft).Band(0.02f, 0.05f, metal).Band(0.6f, 0.62f, metal),
            (-0.82f, 0.004f), (-0.81f, 0.018f), (0, 0.0145f), (tip, 0.0135f));
        maker.Rod(8, Paints.Plain(metal), (-0.8f, 0.014f), (-0.78f, 0.026f), (-0.75f, 0.026f), (-0.73f, 0.014f));
        // The rings run back from the tip towards the hand, from 1.02 to 0.76, with radii well
        // above the shaft's 0.0135 so that it stays hidden inside.
        maker.Rod(7, Paints.Cloth(tassel, 0.2f).Fade(tassel.Times(0.6f), 0, 1),
            (tip - 0.04f, 0.016f), (tip - 0.09f, 0.04f), (tip - 0.22f, 0.05f), (tip - 0.3f, 0.02f));
        maker.Blade(metal, (tip, 0.014f, 0), (tip + 0.08f, 0.04f, 0), (tip + 0.2f, 0.026f, 0), (tip + 0.4f, 0.001f, 0));
        // Four sheets: up mirrors the crescent to the other side of the shaft, facing gives each
        // crescent its two faces.
        foreach (float up in s_signs)
            foreach (float facing in s_signs)
                maker.Sheet((u, v) => Moon(u, v, up, facing, tip + 0.08f, 0.15f), 7, 2,
                    Paints.Plain(metal).Fade(Paints.Hex(0xEEF2F4), 0.4f, 0.9f), new(facing, 0, 0));
        return maker.Finish();
    }

    /// <summary>The surface of a crescent beside the shaft.</summary>
    private static Vector3 Moon(float u, float v, float up, float facing, float along, float size)
    {
        // The angle runs from -1.25 to 1.25 radians. The thickness is 0 at both horns and 0.3 in
        // the middle, where the inner edge (v = 0) has 0.7 of the outer radius.
        float angle = (u - 0.5f) * 2.5f, thickness = 0.3f * MathF.Cos((u - 0.5f) * MathF.PI), radius = size * (1 - thickness * (1 - v));
        // The two faces are 0.006 apart at the inner edge and meet at the outer one, which makes
        // it sharp. With size 0.15 the outer edge is 0.125 from the shaft's axis in the middle but
        // about 0.022 at the horns, so the hollow side faces the shaft.
        return new(facing * 0.003f * (1 - v),
            up * (0.02f + size * 0.1f + MathF.Cos(angle) * radius - size * 0.4f), along + MathF.Sin(angle) * radius);
    }

    /// <summary>A fan of long feathers.</summary>
    private static (Skeleton, ModelBuilder) Plumes(Color feather, Color eye, Color handle)
    {
        const float openingAngle = 2.1f;
        const int featherCount = 9;
        var maker = new WeaponMaker("R");
        for (int i = 0; i < featherCount; i++)
        {
            // The feathers spread evenly from -1.05 to 1.05 radians, and the middle one is the
            // longest: its reach is 0.4, that of the outermost 0.355. The division needs at least
            // two feathers.
            float t = i / (featherCount - 1f), angle = (t - 0.5f) * openingAngle, reach = 0.4f - 0.09f * MathF.Abs(t - 0.5f);
            var direction = new Vector3(0, MathF.Sin(angle), MathF.Cos(angle));
            var across = new Vector3(0, MathF.Cos(angle), -MathF.Sin(angle));
            // Three layers: faint barbs, then an eye around V = 0.78 that extends 0.16 in U but
            // 0.16 / 1.6 = 0.1 in V, then a quill along the middle that ends near V = 0.6, before
            // the eye.
            Paint paint = spot => Paints.Mix(Paints.Mix(feather.Times(0.92f + 0.08f * MathF.Sin(spot.V * 90)), eye,
                Paints.Edge(0.16f - new Vector2(spot.U - 0.5f, (spot.V - 0.78f) * 1.6f).Length(), 0.03f)),
                handle, Paints.Edge(0.05f - MathF.Abs(spot.U - 0.5f), 0.02f) * Paints.Edge(0.6f - spot.V, 0.05f));
            foreach (float facing in s_signs)
                maker.Sheet(
                    (u, v) => direction * (0.03f + reach * v)
                        + across * ((u - 0.5f) * (0.02f + 0.085f * MathF.Sin(MathF.Pow(v, 0.8f) * 2.75f)))
                        + new Vector3(facing * 0.0015f + (i % 2) * 0.004f, 0, 0),
                    3, 6, paint, new(facing, 0, 0));
        }
        // The feathers begin 0.03 from the origin, so the thicker end of the handle, up to 0.075,
        // covers their roots.
        maker.Rod(6, Paints.Plain(handle), (-0.1f, 0.004f), (-0.095f, 0.013f), (0.03f, 0.01f), (0.06f, 0.02f), (0.075f, 0.004f));
        return maker.Finish();
    }

    /// <summary>A sword with a crescent in front of the hand.</summary>
    private static (Skeleton, ModelBuilder) Crescent(string side, Color wrap, Color metal)
    {
        // The left sword's blade is shorter, ending at 0.72 instead of 0.9. The grip, the crescent
        // and the start of the blade stay the same for both hands.
        float length = side == "R" ? 1 : 0.8f;
        var maker = new WeaponMaker(side);
        // A metal thread winds around the grip seven times. One turn in U shifts the sine by a
        // whole wave, so the spiral joins up at the seam.
        maker.Rod(6, Paints.Plain(wrap).Over(static spot => Paints.Edge(MathF.Sin((spot.V * 7 + spot.U) * MathF.Tau) - 0.7f, 0.2f), metal),
            (-0.12f, 0.004f), (-0.112f, 0.02f), (-0.09f, 0.0135f), (0.05f, 0.0135f));
        maker.Guard(metal);
        foreach (float facing in s_signs)
            maker.Sheet((u, v) => Moon(u, v, -1, facing, 0.02f, 0.12f), 7, 2,
                Paints.Plain(metal).Fade(Paints.Hex(0xEEF2F4), 0.4f, 0.9f), new(facing, 0, 0));
        maker.Blade(metal, (0.056f, 0.02f, 0), (0.4f * length, 0.018f, 0), (0.62f * length, 0.022f, 0),
            (0.74f * length, 0.03f, 0.004f), (0.9f * length, 0.001f, 0.02f));
        return maker.Finish();
    }
}
