/*
 * Dresses a figure in one of three cuts by ordering pieces from a Tailor, which gathers the
 * result. Dress picks cut and colours by career and sex, while Cast also calls the cuts directly
 * with other colours. Cloth is described by Paint functions that turn a Spot into a colour. Boss,
 * Strap and Slits instead return a weight, which Over uses to lay a second colour on a paint.
 * Helpers that read positions divide them by the physique's scale, so their constants describe a
 * body of scale 1.
 */
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>
/// The cuts read these roles differently: Main is the plates in Armour but the cloth in Robe and
/// Coat, and Under is the robe beneath the plates but the layer at the neck elsewhere. All five
/// have one type, so swapped arguments still compile.
/// </summary>
public sealed record OutfitColours(Color Main, Color Trim, Color Under, Color Sash, Color Metal);

/// <summary>The clothes of the three careers.</summary>
public static class Wardrobe
{
    private static readonly string[] s_sides = ["L", "R"];

    public static void Dress(string career, Tailor tailor)
    {
        bool isWoman = tailor.Physique.IsWoman;
        switch (career)
        {
            case "Vanguard":
                Armour(tailor, isWoman
                    ? new(Paints.Hex(0x84423D), Paints.Hex(0xB5945F), Paints.Hex(0x3A3A46), Paints.Hex(0xCFC5B2), Paints.Hex(0x8F99A3))
                    : new(Paints.Hex(0x34495B), Paints.Hex(0xAE8E5C), Paints.Hex(0x763E38), Paints.Hex(0x763E38), Paints.Hex(0x77828E)));
                break;
            case "Recluse":
                Robe(tailor, isWoman
                    ? new(Paints.Hex(0xB4CCC4), Paints.Hex(0x4B8A82), Paints.Hex(0xCFC7B8), Paints.Hex(0xB65C62), Paints.Gold)
                    : new(Paints.Hex(0xBCC0B8), Paints.Hex(0x3C5F66), Paints.Hex(0xC9C2B2), Paints.Hex(0x35535B), Paints.Gold));
                break;
            // Takes every other name, "Slayer" from MakeClothes among them, so a new career needs
            // its own case above.
            default:
                Coat(tailor, isWoman
                    ? new(Paints.Hex(0x45304F), Paints.Hex(0xB08A4E), Paints.Hex(0x9E8FA5), Paints.Hex(0x2A2630), Paints.Gold)
                    : new(Paints.Hex(0x2E3138), Paints.Hex(0x8C3833), Paints.Hex(0x6E6A66), Paints.Hex(0x8C3833), Paints.Steel));
                break;
        }
    }

    /// <summary>Laced armour over a short robe, with trousers and boots.</summary>
    public static void Armour(Tailor tailor, OutfitColours c)
    {
        var cloth = Paints.Cloth(c.Under);
        var plates = Paints.Scales(c.Main, c.Trim, 26, 9);
        // Under already colours the robe here, so the neck opening gets a fixed pale colour to
        // stand out from it.
        tailor.Torso(Crossed(cloth, c.Trim, Paints.Hex(0xD8D0BE), tailor.Physique.Scale), 0.012f, bottom: 1.05f);
        tailor.Breastplate(plates.Band(0, 0.17f, c.Trim).Band(0.9f, 1, c.Trim).Over(spot => Boss(spot, tailor.Physique.Scale), c.Trim));
        tailor.Skirt(cloth.Band(0.94f, 1, c.Trim), 1.06f, 0.56f, flare: 0.025f, folds: 0.01f, columns: 18, rows: 4,
            lining: Paints.Plain(c.Under.Times(0.6f)));
        // The plated skirt ends at 0.71 and the cloth one at 0.56, so a strip of robe shows below
        // the plates. Raising the cloth's end above 0.71 would hide it.
        tailor.Skirt(Paints.Scales(c.Main, c.Trim, 30, 8).Band(0.9f, 1, c.Trim).Over(spot => Slits(spot, 6), Paints.Ink),
            1.05f, 0.71f, flare: 0.035f, folds: 0.003f, columns: 18, rows: 3, thickness: 0.032f, lining: Paints.Plain(Paints.Ink));
        tailor.Belt(Paints.Cloth(Paints.Leather).Band(0.15f, 0.24f, c.Trim).Band(0.76f, 0.85f, c.Trim).Stripe(0.5f, 0.1f, c.Trim),
            height: 0.075f, thickness: 0.044f);
        foreach (string side in s_sides)
        {
            tailor.Sleeve(side, cloth, cuff: 0.034f);
            tailor.ShoulderGuard(side, Plates(c.Main, c.Trim, 3));
            tailor.Bracer(side, Paints.Cloth(c.Main).Band(0.08f, 0.2f, c.Trim).Band(0.82f, 0.94f, c.Trim));
            tailor.Leg(side, Paints.Cloth(Paints.Hex(0x4A4440)));
            tailor.Boot(side, Paints.Cloth(Paints.Hex(0x3A2F2B)).Band(0.02f, 0.1f, c.Trim), up: 0.38f);
            tailor.Hand(side, Paints.Plain(Paints.Skin));
        }
    }

    /// <summary>A long robe with wide sleeves, hills painted on its hem.</summary>
    /// <param name="pattern">Where the cloth shows the trim's colour.</param>
    public static void Robe(Tailor tailor, OutfitColours c, Func<Spot, float>? pattern = null)
    {
        // Torso, skirt and sleeves share this paint, so a pattern covers them all; hills and hem
        // bands are added per piece.
        var paint = pattern == null ? Paints.Cloth(c.Main) : Paints.Cloth(c.Main).Over(pattern, c.Trim);
        tailor.Torso(Crossed(paint, c.Trim, c.Under, tailor.Physique.Scale), 0.012f, bottom: 1.05f);
        tailor.Skirt(paint.Hills(c.Trim).Band(0.965f, 1, c.Trim), 1.08f, 0.1f, flare: 0.11f, folds: 0.02f,
            lining: Paints.Plain(c.Under.Times(0.8f)), split: true);
        tailor.Belt(Paints.Cloth(c.Sash).Band(0.42f, 0.58f, c.Metal), height: 0.1f);
        tailor.Tail(Paints.Cloth(c.Sash).Band(0.93f, 1, c.Metal), 0.52f, 1.05f, 0.46f);
        tailor.Tail(Paints.Cloth(c.Sash).Band(0.93f, 1, c.Metal), 0.47f, 1.05f, 0.6f);
        foreach (string side in s_sides)
        {
            tailor.Sleeve(side, paint.Hills(c.Trim, 0.22f).Band(0.94f, 1, c.Trim), cuff: 0.07f, hang: 0.17f, to: 0.98f,
                lining: Paints.Plain(c.Under.Times(0.75f)));
            tailor.Boot(side, Paints.Cloth(Paints.Ink), up: 0.3f);
            tailor.Leg(side, Paints.Cloth(c.Under));
            tailor.Hand(side, Paints.Plain(Paints.Skin));
        }
    }

    /// <summary>A close coat that opens below the belt, a scarf, wrapped arms.</summary>
    public static void Coat(Tailor tailor, OutfitColours c)
    {
        var cloth = Paints.Cloth(c.Main);
        tailor.Torso(
            Crossed(cloth, c.Trim, c.Under, tailor.Physique.Scale, 0.02f).Over(spot => Strap(spot, tailor.Physique.Scale), Paints.Leather),
            0.012f, bottom: 0.97f);
        tailor.Skirt(cloth.Hem(c.Trim, 0.025f).Band(0.95f, 1, c.Trim), 1.11f, 0.4f, flare: 0.09f, folds: 0.012f, columns: 20, rows: 5,
            lining: Paints.Plain(c.Trim.Times(0.6f)), open: 0.3f);
        // Spans 1.055 to 1.115 (centre 1.085, half of 0.06 each way), which covers the skirt's
        // upper end at 1.11. The sash below spans 1.01 to 1.05, so the two don't overlap.
        tailor.Belt(Paints.Cloth(Paints.Leather).Band(0.2f, 0.26f, c.Metal).Stripe(0.47f, 0.07f, c.Metal), centreHeight: 1.085f,
            height: 0.06f);
        tailor.Belt(Paints.Cloth(c.Sash), centreHeight: 1.03f, height: 0.04f, thickness: 0.034f);
        tailor.Tail(Paints.Cloth(c.Sash), 0.33f, 1.02f, 0.6f, width: 0.045f);
        tailor.Cowl(Paints.Cloth(c.Trim));
        foreach (string side in s_sides)
        {
            tailor.Sleeve(side, cloth, cuff: 0.034f);
            tailor.Bracer(side, Wrapped(Paints.Leather, c.Under));
            tailor.Leg(side, Paints.Cloth(Paints.Hex(0x37343A)));
            tailor.Boot(side, Wrapped(Paints.Hex(0x2B2627), Paints.Hex(0x59483C)), up: 0.42f);
            tailor.Hand(side, Paints.Plain(Paints.Skin));
        }
    }

    /// <summary>A front that closes left over right, with a collar along both edges.</summary>
    public static Paint Crossed(Paint cloth, Color collar, Color under, float scale, float width = 0.032f) => spot =>
    {
        // The normal is tested too, so a surface that faces backwards counts as back even at
        // positive Z. At scale 0.95 the collar there starts at a height of about 1.428 (1.503 *
        // 0.95).
        if (spot.Normal.Z < -0.2f || spot.Position.Z < 0.0f)
        {
            // Behind, the collar runs around the neck.
            return Paints.Mix(cloth(spot), collar, Paints.Edge(spot.Position.Y / scale - 1.503f, 0.003f));
        }

        var point = new Vector2(spot.Position.X, spot.Position.Y) / scale;
        // The two edges slant in opposite directions and bound flaps on opposite sides. Negating
        // one distance makes both grow towards the inside of their own flap.
        float over = Paints.LineDistance(new(-0.062f, 1.53f), new(0.075f, 1.1f), point),
            below = -Paints.LineDistance(new(0.062f, 1.53f), new(-0.06f, 1.18f), point);
        // Painted from the innermost layer outwards, each mix covering the last: under layer,
        // lower collar, lower flap, upper collar, upper flap. Another order would let the lower
        // flap show through. Adding width moves an edge outwards, so the collar remains visible
        // only as a strip of that width beside its flap.
        var color = Paints.Mix(under, collar, Paints.Edge(below + width, 0.0025f));
        color = Paints.Mix(color, cloth(spot), Paints.Edge(below, 0.0025f));
        color = Paints.Mix(color, collar, Paints.Edge(over + width, 0.0025f));
        return Paints.Mix(color, cloth(spot), Paints.Edge(over, 0.0025f));
    };

    /// <summary>Lacquered plates with a bright lower edge each.</summary>
    private static Paint Plates(Color plate, Color edge, int count) => spot =>
    {
        // The position within one plate, from 0 up to 1. With 3 plates, V 0.5 gives 1.5 and so
        // 0.5, for a brightness of 1.05. Trim starts near 0.8 but is switched off from V 0.995,
        // which leaves the piece's very end in the plate's colour.
        float inside = spot.V * count - MathF.Floor(spot.V * count);
        return Paints.Mix(plate.Times(0.8f + 0.5f * inside), edge, Paints.Edge(inside - 0.8f, 0.03f) * (spot.V < 0.995f ? 1 : 0));
    };

    /// <summary>
    /// The gap lies where V * 5 + U is near a whole number, which makes a spiral. Adding 1 to U
    /// only flips the sine's sign, and Abs removes that, so colours at U 0 and U 1 meet without a
    /// seam.
    /// </summary>
    private static Paint Wrapped(Color band, Color gap) => spot =>
        Paints.Mix(band.Times(1.05f - 0.2f * MathF.Abs(MathF.Sin((spot.V * 5 + spot.U) * MathF.PI))), gap,
            Paints.Edge(0.1f - MathF.Abs(MathF.Sin((spot.V * 5 + spot.U) * MathF.PI)), 0.05f));

    /// <summary>A round ornament on the chest.</summary>
    private static float Boss(Spot spot, float scale)
    {
        // Equals the distance from a centre at height 1.3 on a body of scale 1.
        float distance = new Vector2(spot.Position.X, spot.Position.Y - 1.3f * scale).Length() / scale;
        // Spots that don't face forwards get nothing, or the ornament would appear on the back
        // too. Inside the radius of 0.05, a ring from 0.027 to 0.045 has its weight cut to 0.45,
        // so the plates show through it.
        return spot.Normal.Z < 0.2f ? 0
            : Paints.Edge(0.05f - distance, 0.003f) * (1 - Paints.Edge(0.009f - MathF.Abs(distance - 0.036f), 0.003f) * 0.55f);
    }

    private static float Strap(Spot spot, float scale) =>
        Paints.Edge(0.013f - MathF.Abs(Paints.LineDistance(new(0.12f, 1.44f), new(-0.14f, 1.08f),
            new(spot.Position.X / scale * (spot.Position.Z < 0 ? -1 : 1), spot.Position.Y / scale))), 0.002f);

    /// <summary>
    /// The sine is zero at multiples of 1 / count, so 6 gives slits at U 0, 1/6, 2/6 and so on.
    /// Count must be whole for U 0 and U 1 to match. The second factor keeps the part above V 0.15
    /// uncut.
    /// </summary>
    private static float Slits(Spot spot, int count) =>
        Paints.Edge(0.06f - MathF.Abs(MathF.Sin(spot.U * MathF.PI * count)), 0.03f) * Paints.Edge(spot.V - 0.15f);
}
