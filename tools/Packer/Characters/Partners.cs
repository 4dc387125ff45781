/*
 * Dresses the three partners in the same way as the other people: AddHead, then hair or headwear,
 * then clothes, then something for the right hand. Their weapons and tools are put together from
 * rods, a guard and a blade inside the callback given to Armoury.AddToHand, instead of using a
 * ready-made one.
 */
using Orrin.Engine;

namespace Orrin.Packer.Characters;

/// <summary>Models of the partners who fight beside players.</summary>
internal static partial class People
{
    /// <summary>Lin Wan, who travels light: white and blue, a sword at hand.</summary>
    public static void Swordswoman(Tailor tailor)
    {
        var (_, hair) = AddHead(tailor, new() { Skin = Paints.FairSkin, Eyes = 1.2f, Jaw = 0.92f, Lips = Paints.Hex(0xC8524E),
            Stern = 0.12f,
            Iris = Paints.Hex(0x2E4A66) }, Paints.Hex(0x1E2430));
        hair.Cap(volume: 0.013f);
        // The temple locks follow the path that Heads.Scholar uses, only slightly thicker.
        hair.Lock(Heads.Temples, 0.015f);
        hair.PonyTail(0.62f, 0.05f, Paints.Hex(0xC9D8E6), height: 0.2f);
        hair.Ribbons(Paints.Hex(0xC9D8E6), 0.2f, -0.1f, 0.42f);
        OutfitColours cloths = new(Paints.Hex(0xD9DEE2), Paints.Hex(0x3F6C96), Paints.Hex(0x7FA3C2), Paints.Hex(0x2C4560), Paints.Steel);
        Wardrobe.Coat(tailor, cloths);
        Armoury.AddToHand(tailor, "R", maker =>
        {
            // Each pair is a place along the rod and its radius. The hilt ends at 0.05 and the
            // blade starts at 0.056, so the guard has to cover the gap if either is moved.
            maker.Rod(6, Paints.Plain(Paints.Hex(0x2C4560)), (-0.12f, 0.004f), (-0.112f, 0.02f), (-0.09f, 0.012f), (0.05f, 0.0135f));
            maker.Guard(Paints.Gold);
            maker.Blade(Paints.Steel, (0.056f, 0.019f, 0), (0.45f, 0.017f, 0), (0.82f, 0.013f, 0), (0.93f, 0.001f, 0));
        });
    }

    /// <summary>The old ferryman, with a cape of rushes and his pole.</summary>
    public static void Ferryman(Tailor tailor)
    {
        // Grey serves brows, hair and beard, and skin serves face and clothes, so each is set in
        // one place.
        Color grey = Paints.Hex(0xBDB8AE), skin = Paints.TannedSkin.Times(0.94f);
        var (head, hair) = AddHead(tailor, new() { Skin = skin, Jaw = 1.08f, Age = 0.8f, Brows = grey, Stern = 0.05f }, grey);
        hair.Cap(line: 0.6f, volume: 0.008f);
        var wear = new Headwear(tailor, head);
        wear.StrawHat(Paints.Hex(0xB99A58));
        wear.Beard(grey, 0.13f, 0.036f);
        WorkClothes(tailor, Paints.Hex(0x54707A), Paints.Hex(0x33474E), Paints.Hex(0x6C6350), skin);
        tailor.Cape(Paints.Cloth(Paints.Hex(0x9C8350), 0.3f).Hem(Paints.Hex(0x6E5A34), 0.03f), Paints.Hex(0x5A4A2C), to: 0.62f);
        // The pole runs from -0.95 to 1.16, on both sides of the grip, and narrows to almost
        // nothing at each end to close it.
        Armoury.AddToHand(tailor, "R", maker => maker.Rod(6, Paints.Cloth(Paints.Hex(0x8A9A55), 0.12f),
            (-0.95f, 0.003f), (-0.94f, 0.017f), (0.3f, 0.0165f), (1.15f, 0.013f), (1.16f, 0.002f)));
    }

    /// <summary>Brother Bell, broad and cheerful, who never goes without his bell.</summary>
    public static void BellMonk(Tailor tailor)
    {
        // Called only for the face it adds; he is shaven and bareheaded, so both makers are
        // ignored.
        AddHead(tailor, new() { Skin = Paints.TannedSkin, Jaw = 1.2f, Cheeks = 1.2f, Stern = -0.06f, Rouge = 0.4f, Shaven = true });
        Habit(tailor, Paints.Hex(0x6E7A4A), Paints.Hex(0xB98A3C));
        Armoury.AddToHand(tailor, "R", maker =>
        {
            // The handle runs to 0.42 while the bell starts at 0.4, and this overlap keeps the two
            // joined without a gap.
            maker.Rod(6, Paints.Cloth(Paints.Hex(0x6A4A35), 0.1f), (-0.3f, 0.004f), (-0.29f, 0.016f), (0.42f, 0.015f));
            maker.Rod(10, Paints.Plain(Paints.Gold),
                (0.4f, 0.016f), (0.42f, 0.05f), (0.5f, 0.062f), (0.6f, 0.074f), (0.64f, 0.084f), (0.65f, 0.06f));
        });
    }
}
