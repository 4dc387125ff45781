/*
 * Lists the equipment and finery of the game as named outfits, clothes first and then weapons.
 * MakeClothes pairs a name with an action that dresses a Tailor, mostly through the cuts in
 * Wardrobe, and yields it once for each physique. MakeWeapons pairs a name with a function that
 * returns models from Armoury, with no regard to physique. LaterColours feeds both, so a career's
 * clothes and weapon of one level match. Both run once, when Wares is initialised, and the names
 * they build are what tables refer to.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

public static partial class Cast
{
    /// <summary>The clothes and weapons for all careers. Tables refer to them by name.</summary>
    public static IReadOnlyList<Outfit> Wares { get; } = [.. MakeClothes(), .. MakeWeapons()];

    /// <summary>The colours of equipment by its level. Their themes are the mere, the snow, the lanterns and the old masters.</summary>
    private static (string Level, OutfitColours Cloths, int Blade)[] LaterColours =>
    [
        ("30", Colours(0x2F5F60, 0xB8C4C0, 0x4A5552, 0x23393B, 0xAEB9B5), 0xB4D0CC),
        ("40", Colours(0x7C97B4, 0xE8EEF2, 0xC9D0D6, 0x3C5068, 0xB4BEBB), 0xDDEAF4),
        ("50", Colours(0x3D2A58, 0xCDA45E, 0x2A2433, 0x7E2F28, 0xC4A062), 0xE0C48A),
        ("60", Colours(0x1C2324, 0x5FA88A, 0x2B2E33, 0x8C3328, 0xCDA45E), 0x9AD4B8),
    ];

    private static IEnumerable<Outfit> MakeClothes()
    {
        // Equipment: one cut for each career. Beginners look like the hero they chose.
        foreach (var (name, dress) in (IEnumerable<(string, Action<Tailor>)>)
        [
            ("coat_1", tailor => Wardrobe.Dress("Vanguard", tailor)),
            ("coat_2", tailor =>
            {
                Wardrobe.Armour(tailor, Colours(0x3A3D45, 0xB99A62, 0x6E3B36, 0x6E3B36, 0x9AA3AB));
                tailor.Cape(Paints.Cloth(Paints.Hex(0x6B3833)).Hem(Paints.Gold, 0.02f).Band(0.96f, 1, Paints.Gold), Paints.Hex(0x3E2422));
            }),
            ("robe_1", tailor => Wardrobe.Dress("Recluse", tailor)),
            ("robe_2", tailor =>
            {
                Wardrobe.Robe(tailor, Colours(0x4C6A74, 0xC7B98C, 0xD9D3C4, 0x2F4650, 0xC4A062));
                // The hills repeat the robe's main colour and the hem its sash colour, so change
                // them together with the line above.
                tailor.Cape(Paints.Cloth(Paints.Hex(0xC9CFC6)).Hills(Paints.Hex(0x4C6A74), 0.35f).Hem(Paints.Hex(0x2F4650), 0.02f),
                    Paints.Hex(0x7E8C88), to: 0.34f);
            }),
            ("jacket_1", tailor => Wardrobe.Dress("Slayer", tailor)),
            ("jacket_2", tailor => Wardrobe.Coat(tailor, Colours(0x54406A, 0xC98F5A, 0xA99AA6, 0x2C2236, 0xC4A062))),
            ("coat_3", tailor => Wardrobe.Armour(tailor, Colours(0x3F6650, 0xA9875A, 0x4A4A3E, 0x5A3F2C, 0x8A8F93))),
            ("coat_4", tailor => Wardrobe.Armour(tailor, Colours(0x7E2F28, 0xC4A062, 0x33302E, 0x2B2E36, 0xB8A27A))),
            ("robe_3", tailor => Wardrobe.Robe(tailor, Colours(0x5F8A6C, 0xD8D2BE, 0xC9C2B2, 0x3C5A46, 0xA08B5E))),
            ("robe_4", tailor => Wardrobe.Robe(tailor, Colours(0x9A4338, 0xD9BE86, 0xDDD2BC, 0x4E2420, 0xC4A062), Blossoms)),
            ("jacket_3", tailor => Wardrobe.Coat(tailor, Colours(0x3E5A44, 0xA08B5E, 0x8C8272, 0x2E3A30, 0x8A8F93))),
            ("jacket_4", tailor => Wardrobe.Coat(tailor, Colours(0x2C3F66, 0xA9BCD0, 0x8A94A2, 0x1E2740, 0xB9C4CE))),
            .. LaterColours.Select(later => ("coat_" + later.Level, (Action<Tailor>)(tailor => Wardrobe.Armour(tailor, later.Cloths)))),
            .. LaterColours
                .Select(later => ("robe_" + later.Level, (Action<Tailor>)(tailor => Wardrobe.Robe(tailor, later.Cloths, Blossoms)))),
            .. LaterColours.Select(later => ("jacket_" + later.Level, (Action<Tailor>)(tailor => Wardrobe.Coat(tailor, later.Cloths)))),
        ])
        {
            // The same action serves both sexes; differences come from the physique that the
            // tailor carries. Only the "_1" clothes, which go through Wardrobe.Dress, also change
            // colours with it. "coat_30" thus becomes "coat_30_m" and "coat_30_f".
            yield return Outfit.Of(name + "_m", PartKind.Body, Physique.Man, dress);
            yield return Outfit.Of(name + "_f", PartKind.Body, Physique.Woman, dress);
        }

        // The digit is the sex.
        foreach (var (name, dress) in Finery.Clothes)
        {
            // Here the sex is in the prefix, not in a suffix as for equipment, so a name from
            // Finery must be looked up in that form.
            yield return Outfit.Of("cloth1_" + name, PartKind.Body, Physique.Man, dress);
            yield return Outfit.Of("cloth2_" + name, PartKind.Body, Physique.Woman, dress);
        }
    }

    /// <summary>
    /// Numbers run parallel to those of the clothes: spears go with coats, fans with robes and
    /// sabres with jackets. One model serves both sexes, so names have no suffix.
    /// </summary>
    private static IEnumerable<Outfit> MakeWeapons()
    {
        yield return Weapon("spear_1", () => Armoury.Make("Vanguard"));
        yield return Weapon("spear_2", () => [Armoury.Spear(Paints.Hex(0x2B2E36), Paints.Hex(0x8C3833), Paints.Gold, 1.08f)]);
        yield return Weapon("fan_1", () => Armoury.Make("Recluse"));
        yield return Weapon("fan_2", () => [Armoury.Fan(Paints.Hex(0x2E3F4A), Paints.Hex(0xC7B98C), Paints.Hex(0xB99A62))]);
        yield return Weapon("sabre_1", () => Armoury.Make("Slayer"));
        yield return Weapon("sabre_2", () => Pair(Paints.Hex(0x2F5A58), Paints.Gold));
        yield return Weapon("spear_3", () => [Armoury.Spear(Paints.Hex(0x3F6650), Paints.Hex(0xA9875A), Paints.Hex(0x9AA3AB), 0.98f)]);
        yield return Weapon("spear_4", () => [Armoury.Spear(Paints.Hex(0x7E2F28), Paints.Hex(0xC4A062), Paints.Hex(0xA9C4D8), 1.04f)]);
        yield return Weapon("fan_3", () => [Armoury.Fan(Paints.Hex(0x5F8A6C), Paints.Hex(0xD8D2BE), Paints.Hex(0x5A4632))]);
        yield return Weapon("fan_4", () => [Armoury.Fan(Paints.Hex(0x9A4338), Paints.Hex(0xD9BE86), Paints.Hex(0x2B2E36))]);
        yield return Weapon("sabre_3", () => Pair(Paints.Hex(0x6B4A32), Paints.Hex(0xB4BEBB)));
        yield return Weapon("sabre_4", () => Pair(Paints.Hex(0x2C3F66), Paints.Hex(0xA9C4D8)));
        // LaterColours is computed on every read. As a static field declared below Wares it would
        // still be null here, because Wares' initialiser runs this loop. The loop variables are
        // new in each pass, so every lambda keeps the colours of its own level.
        foreach (var (level, cloths, blade) in LaterColours)
        {
            yield return Weapon("spear_" + level, () => [Armoury.Spear(cloths.Main, cloths.Trim, Paints.Hex(blade), 1.1f)]);
            // The fan takes the sash's colour where the spear and sabres take the blade's.
            yield return Weapon("fan_" + level, () => [Armoury.Fan(cloths.Main, cloths.Trim, cloths.Sash)]);
            yield return Weapon("sabre_" + level, () => Pair(cloths.Main, Paints.Hex(blade)));
        }
        // These names get no prefix, so Finery has to supply them complete.
        foreach (var (name, make) in Finery.Weapons)
            yield return Weapon(name, make);
    }

    /// <summary>
    /// Two separate models, one for each hand, in the same colours; only the left one gets the
    /// extra 0.72.
    /// </summary>
    private static (Skeleton, ModelBuilder)[] Pair(Color wrap, Color metal) =>
        [Armoury.Sabre("R", wrap, metal), Armoury.Sabre("L", wrap, metal, 0.72f)];

    /// <summary>
    /// Hands the function on without calling it, so listing the weapons builds no models.
    /// </summary>
    private static Outfit Weapon(string name, Func<IEnumerable<(Skeleton, ModelBuilder)>> make) => new(name, PartKind.Weapon, make);

    /// <summary>
    /// The order must stay that of OutfitColours: five plain numbers give the compiler nothing to
    /// check.
    /// </summary>
    private static OutfitColours Colours(int main, int trim, int under, int sash, int metal) =>
        new(Paints.Hex(main), Paints.Hex(trim), Paints.Hex(under), Paints.Hex(sash), Paints.Hex(metal));

    /// <summary>Plum blossoms strewn over cloth.</summary>
    internal static float Blossoms(Spot spot)
    {
        // Divides the cloth into cells by the angle around the body, which is 0 in front, and by
        // height, where a cell is 0.125 tall.
        var point = new Vector2(MathF.Atan2(spot.Position.X, spot.Position.Z) * 2.6f, spot.Position.Y * 8);
        var cell = new Vector2(MathF.Floor(point.X), MathF.Floor(point.Y));
        // Shifts each blossom from its cell's middle by up to 0.22 per axis, computed from the
        // cell so that all its spots agree. A spot looks only at its own cell, so a blossom must
        // fit: 0.5 - 0.22 - 0.22 leaves 0.06 to the border. Larger shifts or petals would be cut
        // off.
        var distance = point - cell - new Vector2(0.5f) - 0.22f * new Vector2(MathF.Sin(cell.Y * 5 + cell.X), MathF.Cos(cell.X * 7));
        // The radius swings between 0.12 and 0.22 five times per turn, which makes five petals.
        float petals = 0.17f + 0.05f * MathF.Cos(MathF.Atan2(distance.Y, distance.X) * 5);
        // Leaves alternate cells empty, like a chessboard: (1, 0) gives 1 and blooms, (1, 1) gives
        // 4 and doesn't. Compare with 0, not 1, since negative cells can give -1. Petals reach a
        // weight of 0.8, and the heart drops to 0.24 (0.8 * 0.3).
        return (cell.X + cell.Y * 3) % 2 == 0 ? 0
            : 0.8f * Paints.Edge(petals - distance.Length(), 0.03f) * (1 - 0.7f * Paints.Edge(0.045f - distance.Length(), 0.02f));
    }
}
