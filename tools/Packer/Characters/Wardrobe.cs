using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>The clothes of the three careers and of the townsfolk.</summary>
public static class Wardrobe
{
    public static void Dress(string career, Tailor tailor) =>
        ScholarRobe(tailor, Paints.Hex(0xC9D1CB), Paints.Hex(0x3F7C74), Paints.Hex(0xE0DACB), Paints.Hex(0x2F5E5A));

    /// <summary>A long robe with wide sleeves.</summary>
    public static void ScholarRobe(Tailor tailor, Color cloth, Color trim, Color under, Color sash)
    {
        var paint = Paints.Cloth(cloth);
        tailor.Torso(Crossed(paint, trim, under, tailor.Physique.Scale), 0.014f, down: 1.0f);
        tailor.Skirt(paint.Fade(trim, 0.6f, 1, 0.35f).Band(0.95f, 1, trim), 1.07f, 0.12f, flare: 0.12f, folds: 0.02f, lining: Paints.Plain(under));
        tailor.Belt(Paints.Cloth(sash).Band(0.4f, 0.6f, Paints.Gold), height: 0.09f);
        tailor.Tail(Paints.Cloth(sash).Band(0.93f, 1, Paints.Gold), 0.03f, 1.05f, 0.5f);
        foreach (string side in new[] { "L", "R" })
        {
            tailor.Sleeve(side, paint.Band(0.93f, 1, trim), cuff: 0.07f, hang: 0.16f, to: 0.98f, lining: Paints.Plain(under.Times(0.8f)));
            tailor.Boot(side, Paints.Cloth(Paints.Ink), up: 0.3f);
            tailor.Leg(side, Paints.Cloth(under));
            tailor.Hand(side, Paints.Plain(Paints.Skin));
        }
    }

    /// <summary>A front that closes left over right, with a collar along both edges.</summary>
    public static Paint Crossed(Paint cloth, Color collar, Color under, float scale, float width = 0.032f) => spot =>
    {
        if (spot.Normal.Z < -0.2f || spot.Place.Z < 0.0f)
        {
            // Behind, the collar runs around the neck.
            return Paints.Mix(cloth(spot), collar, Paints.Edge(spot.Place.Y / scale - 1.503f, 0.003f));
        }

        var place = new Vector2(spot.Place.X, spot.Place.Y) / scale;
        float over = Paints.Side(new(-0.062f, 1.53f), new(0.075f, 1.1f), place), below = -Paints.Side(new(0.062f, 1.53f), new(-0.06f, 1.18f), place);
        var color = cloth(spot);
        if (over > 0)
            return color;
        if (over > -width)
            return Paints.Mix(color, collar, Paints.Edge(-over, 0.002f));
        return below > 0 ? color : below > -width ? collar : under;
    };
}
