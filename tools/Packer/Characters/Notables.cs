/*
 * Dresses named and special characters, one method for each, by adding parts to the tailor that is
 * passed in. A method calls AddHead first, because hair styles and Headwear need the makers it
 * returns, then adds hair, hats or beard, then clothes, and for some a weapon or staff in the
 * hand. Nothing is returned: the result is what the tailor has gathered. CommanderArmour is shared
 * by Captain and Officer, so a change there shows on both.
 */
using System.Numerics;
using Orrin.Engine;

namespace Orrin.Packer.Characters;

/// <summary>Models of people with a name or a special part.</summary>
internal static partial class People
{
    /// <summary>Hua, in the green of her tea.</summary>
    public static void TeaSeller(Tailor tailor)
    {
        // The head maker is dropped because she wears nothing from Headwear, only buns in her own
        // hair.
        var (_, hair) = AddHead(tailor, new() { Skin = Paints.Skin, Eyes = 1.2f, Jaw = 0.9f, Lips = Paints.Hex(0xC0655A), Stern = 0 });
        hair.Cap();
        hair.Buns(Paints.Hex(0xE0B25A));
        Gown(tailor, Paints.Hex(0x6F9A72), Paints.Hex(0xCDBF9C), Paints.Hex(0x3F6350), apron: Paints.Hex(0xE4DCC6));
    }

    /// <summary>Mei, in the colours of clay and glaze.</summary>
    public static void Potter(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Skin = Paints.TannedSkin, Eyes = 1.15f, Jaw = 0.95f, Lips = Paints.Hex(0xB0604E) });
        hair.Cap();
        // The scarf repeats the third colour of the gown below, so change both together to keep
        // them matched.
        new Headwear(tailor, head).HeadScarf(Paints.Hex(0x3F6E86));
        Gown(tailor, Paints.Hex(0xC98C5A), Paints.Hex(0x6A5244), Paints.Hex(0x3F6E86), apron: Paints.Hex(0x9C7A5E));
    }

    public static void Fishwife(Tailor tailor)
    {
        // The head maker is kept here because Headwear places the scarf through it.
        var (head, hair) = AddHead(tailor, new()
        {
            Skin = Paints.TannedSkin,
            Eyes = 1.05f,
            Jaw = 1.12f,
            Cheeks = 1.15f,
            Rouge = 0.5f,
            Age = 0.5f,
            Lips = Paints.Hex(0xB85A4C),
            Stern = 0.2f
        });
        hair.Cap();
        new Headwear(tailor, head).HeadScarf(Paints.Hex(0xD8D2C0));
        Gown(tailor, Paints.Hex(0x4E6E8C), Paints.Hex(0x3A4654), Paints.Hex(0xB9C4C6), apron: Paints.Hex(0xA9B8BC));
    }

    /// <summary>Lu, thirty years on the water.</summary>
    public static void LanternFerryman(Tailor tailor)
    {
        // One darkened skin goes to both the face and WorkClothes, so that the skin left bare by
        // the clothes matches the head.
        var skin = Paints.TannedSkin.Times(0.9f);
        var (head, hair) = AddHead(tailor, new() { Skin = skin, Jaw = 1.08f, Age = 0.8f, Brows = s_grey, Stern = 0.2f }, s_grey);
        hair.Cap(line: 0.6f, volume: 0.008f);
        var wear = new Headwear(tailor, head);
        wear.StrawHat(Paints.Hex(0xB99A58));
        // A length of 0.035 ends the beard at y -0.035, just under the chin, against -0.12 for the
        // default.
        wear.Beard(s_grey, 0.035f, 0.03f);
        WorkClothes(tailor, Paints.Hex(0x35566E), Paints.Hex(0xC7BDA6), Paints.Hex(0x6C6350), skin);
    }

    public static void Carter(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Skin = Paints.TannedSkin, Jaw = 1.18f, Cheeks = 1.12f, Rouge = 0.45f, Stern = 0.05f });
        hair.Cap(volume: 0.006f);
        var wear = new Headwear(tailor, head);
        wear.HeadScarf(Paints.Hex(0x3E5F7A));
        wear.Beard(s_black, 0.07f, 0.036f);
        // Takes the same skin as the face above; the two must change together.
        WorkClothes(tailor, Paints.Hex(0xA4713C), Paints.Hex(0x5A3A26), Paints.Hex(0x4C5560), Paints.TannedSkin);
    }

    public static void Herbalist(Tailor tailor)
    {
        // Grey is given twice, in the face for the brows and as the last argument for the hair.
        // Leaving out either would make them differ.
        var (head, hair) = AddHead(tailor, new() { Age = 0.8f, Cheeks = 0.92f, Brows = s_grey, Stern = 0.05f }, s_grey);
        hair.Cap(line: 0.75f, volume: 0.007f);
        var wear = new Headwear(tailor, head);
        // No jewel is passed, so the band stays plain. With height 0.012 the cap stands at most
        // 0.036 from the skull.
        wear.Cap(Paints.Hex(0x4F6B45), Paints.Hex(0x8E7A46), 0.5f, 0.012f);
        wear.Beard(s_grey, 0.12f, 0.02f);
        LongRobe(tailor, Paints.Hex(0x7E9468), Paints.Hex(0x4A5E3C), Paints.Hex(0xDCD2B4), Paints.Hex(0x8E5A32));
    }

    /// <summary>Abbot Still Water.</summary>
    public static void Abbot(Tailor tailor)
    {
        var white = Paints.Hex(0xE2DED4);
        // The head is shaven, so the hair maker is discarded and no hair method is called. White
        // goes to the brows here and to the beard below.
        var (head, _) = AddHead(tailor, new() { Skin = Paints.TannedSkin, Age = 1, Brows = white, Stern = -0.04f, Shaven = true });
        new Headwear(tailor, head).Beard(white, 0.2f, 0.03f);
        Habit(tailor, Paints.Hex(0xCFC7B2), Paints.Hex(0x3F7480));
        Staff(tailor, Paints.Hex(0x6A4A35));
    }

    /// <summary>Shen, who has grown grey in his gate.</summary>
    public static void Captain(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Skin = Paints.TannedSkin, Jaw = 1.12f, Age = 0.7f, Brows = s_grey, Stern = 0.3f },
            s_grey);
        // Cap and top knot use the same numbers as the man's style in Heads.Soldier, with grey
        // hair in place of black.
        hair.Cap(line: 0.66f, volume: 0.01f);
        hair.TopKnot(Paints.Gold, 1.05f, pin: Paints.Gold);
        new Headwear(tailor, head).Beard(s_grey, 0.06f, 0.026f);
        CommanderArmour(tailor, Paints.Hex(0x2F4A5E), Paints.Hex(0x7A2F2A), Paints.Hex(0xA8342C));
        Armoury.AddToHand(tailor, "R", maker => maker.Halberd(Paints.Hex(0x3A2A24), Paints.Gold, Paints.Steel));
    }

    public static void Officer(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Skin = Paints.TannedSkin, Jaw = 1.15f, Stern = 0.45f });
        hair.Cap(volume: 0.004f);
        var wear = new Headwear(tailor, head);
        wear.Helmet(Paints.Hex(0x3C3A40), Paints.Gold, Paints.Hex(0xE6DFD0));
        wear.Beard(s_black, 0.045f, 0.03f);
        // Cloth and cloak share one dark colour, so the red plates and the gold stand out.
        CommanderArmour(tailor, Paints.Hex(0x6E2A28), Paints.Hex(0x33343C), Paints.Hex(0x33343C));
        Armoury.AddToHand(tailor, "R", maker => maker.Cleaver(Paints.Hex(0x2E2A2C), Paints.Gold));
    }

    public static void BanditChief(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Skin = Paints.TannedSkin, Jaw = 1.25f, Stern = 0.6f, Eyes = 0.92f, Age = 0.5f });
        hair.Cap(volume: 0.016f);
        hair.TopKnot(Paints.Hex(0xA8342C), 1.3f);
        new Headwear(tailor, head).Beard(s_black, 0.12f, 0.05f);
        BanditClothes(tailor, Paints.Hex(0x6E2C26), Paints.Hex(0x2F2B2C), Paints.Gold);
        var fur = Paints.Hex(0x2E2622);
        // Fur is cloth with brush strokes of 0.4 instead of the usual 0.05, which makes the light
        // and dark streaks eight times as strong.
        tailor.Mantle(Paints.Cloth(fur, 0.4f), fur.Times(0.6f), bottom: 1.36f, flare: 0.03f, pointLength: 0.03f, pointCount: 11);
        Armoury.AddToHand(tailor, "R", maker => maker.Cleaver(Paints.Hex(0xA8342C), Paints.Gold));
    }

    /// <summary>Huo.</summary>
    public static void SparringMaster(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Skin = Paints.TannedSkin, Age = 0.7f, Brows = s_grey, Stern = 0.2f }, s_grey);
        hair.Cap(line: 0.66f, volume: 0.009f);
        hair.TopKnot(Paints.Hex(0x2F3138), 0.9f);
        hair.HeadBand(Paints.Hex(0x2F3138));
        new Headwear(tailor, head).Beard(s_grey, 0.05f, 0.018f);
        // The face's skin is passed on here as well, and the dark trousers, belt and sword colour
        // repeat that of the head band.
        WorkClothes(tailor, Paints.Hex(0xDCD5C4), Paints.Hex(0x2F3138), Paints.Hex(0x2F3138), Paints.TannedSkin);
        Armoury.AddToHand(tailor, "R", maker => maker.Sword(Paints.Hex(0x2F3138), Paints.Steel));
    }

    public static void Prowler(Tailor tailor)
    {
        Color night = Paints.Hex(0x2A3040), cloth = Paints.Hex(0x3C4660);
        // The mask is opaque where y is below 0.066 + 0.06 * z, and fades out within 0.002 of that
        // line. At z 0.09 the limit is 0.0714: a point at y 0.05 is covered, while one at eye
        // height, 0.0865, stays bare.
        var (head, hair) = AddHead(tailor, new()
        {
            Stern = 0.35f,
            Mask = position => cloth with { A = Paints.Edge(0.066f - position.Y + position.Z * 0.06f, 0.002f) }
        });
        hair.Cap(volume: 0.004f);
        new Headwear(tailor, head).HeadScarf(night);
        Wardrobe.Coat(tailor, new(night, cloth, Paints.Hex(0x6E7684), Paints.Hex(0x8C3833), Paints.Steel));
        Armoury.AddToHand(tailor, "R", maker => maker.Sword(Paints.Hex(0x8C3833), Paints.Steel, 0.8f));
    }

    /// <summary>An actor with greasepaint on his face.</summary>
    public static void MaskedPlayer(Tailor tailor)
    {
        Color red = Paints.Hex(0xB83A2C), gold = Paints.Hex(0xD6AE5C);
        var (head, hair) = AddHead(tailor, new() { Stern = 0.7f, Lips = red, Mask = Greasepaint });
        hair.Cap(volume: 0.006f);
        var wear = new Headwear(tailor, head);
        wear.Helmet(gold, red, Paints.Hex(0x2F6E7E));
        wear.Beard(s_black, 0.24f, 0.04f);
        Wardrobe.Robe(tailor, new(red, gold, Paints.Hex(0xE6DCC4), Paints.Hex(0x2F6E7E), gold));
        Armoury.AddToHand(tailor, "R", maker => maker.Sword(red, gold));

        // Gives the paint for a point on the head, with alpha as its opacity. Colours are laid in
        // order, white, then red flames, then dark eye rims, so each covers the one before.
        static Color Greasepaint(Vector3 position)
        {
            // Paint belongs only on the front of the face; the ears and the back of the head keep
            // their skin.
            if (position.Z < 0.02f)
                return Color.Clear;
            // Dropping the sign of x paints both halves alike from one set of numbers.
            var (x, y) = (MathF.Abs(position.X), position.Y);
            // Both values are distances scaled to an ellipse: 0 at its centre, 1 on its outline.
            // The flame's centre moves outwards by 0.35 of the height above the eye, so it slants
            // up towards the temple.
            float eye = new Vector2((x - 0.0315f) / 0.017f, (y - 0.0865f) / 0.0095f).Length(),
                flame = new Vector2((x - 0.034f - (y - 0.0865f) * 0.35f) / 0.022f, (y - 0.097f) / 0.038f).Length();
            var color = Paints.Mix(Paints.Hex(0xEFEAE0), Paints.Hex(0xB83A2C), Paints.Edge(1 - flame, 0.06f));
            // Dark paint reaches out to 1.45 times the eye's outline, and the alpha below clears
            // everything within 1. At 1.2 the point is fully dark and opaque; at 0.5 it is bare,
            // so only a ring remains.
            color = Paints.Mix(color, Paints.Hex(0x241C1A), Paints.Edge(1.45f - eye, 0.1f));
            // The eyes and the lips stay free.
            float lips = new Vector2(x / 0.021f, (y - 0.022f) / 0.008f).Length();
            return color with { A = Paints.Edge(Math.Min(eye, lips) - 1, 0.06f) };
        }
    }

    public static void Creditor(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Skin = Paints.FairSkin.Times(0.92f), Jaw = 0.92f, Rouge = 0, Age = 0.6f, Stern = 0.4f });
        hair.Cap(volume: 0.005f);
        var wear = new Headwear(tailor, head);
        wear.TallHat(Paints.Hex(0x1F1E24), Paints.Hex(0x5A5560));
        // With width 0.01 the beard's widest ring is narrower than its fixed thickness of 0.013,
        // which gives a thin strand.
        wear.Beard(s_black, 0.09f, 0.01f);
        LongRobe(tailor, Paints.Hex(0x2A282E), Paints.Hex(0x5A5560), Paints.Hex(0xB9B2A4), Paints.Hex(0x6E2A28));
        Armoury.AddToHand(tailor, "R", maker => maker.Sword(Paints.Hex(0x1F1E24), Paints.Steel));
    }

    /// <summary>
    /// The cloth colour fills two places of the outfit. Hem puts gold along both side edges of the
    /// cape, 0.025 of its width each.
    /// </summary>
    private static void CommanderArmour(Tailor tailor, Color plates, Color cloth, Color cloak)
    {
        Wardrobe.Armour(tailor, new(plates, Paints.Gold, cloth, cloth, Paints.Steel));
        tailor.Cape(Paints.Cloth(cloak).Hem(Paints.Gold, 0.025f), cloak.Times(0.5f), to: 0.4f);
    }
}
