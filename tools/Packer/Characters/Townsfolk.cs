/*
 * Lists the people whose looks are fixed and builds them. A row of Townsfolk joins a name, a
 * folder of clips and a physique with a method of People, which takes a Tailor and adds a head,
 * hair, clothes and things to hold to its model. The methods differ in face and colours, and
 * several share an outfit such as WorkClothes or LongRobe. The outfits call Skirt before Belt and
 * Tail, because these lie on the skirt the tailor added last.
 */
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>A person whose looks never change: one mesh with one texture.</summary>
/// <param name="Clips">Below "Animation/".</param>
public sealed record Townsman(string Name, string Clips, Physique Physique, Action<Tailor> Make)
{
    /// <summary>Partners have a model among the roles, and another one for windows.</summary>
    public bool IsPartner { get; init; }
}

public static partial class Cast
{
    /// <summary>
    /// Has to stay above Townsfolk: static initialisers in a class part run from top to bottom, and
    /// the list reads this value.
    /// </summary>
    private static readonly Physique s_stout = Physique.Man with { Waist = 1.42f, Chest = 1.14f, Hips = 1.2f, Limbs = 1.12f, Neck = 1.15f };

    /// <summary>
    /// The last argument is a method that is stored, not called, so making the list builds no
    /// models. A physique written with "with" keeps the other measurements: the innkeeper has a
    /// waist of 1.25 but the chest, hips, limbs and neck of s_stout.
    /// </summary>
    public static IReadOnlyList<Townsman> Townsfolk { get; } =
    [
        new("villager_man", "Town/Man", Physique.Man, People.Villager),
        new("farmer", "Town/Man", Physique.Man, People.Farmer),
        new("villager_woman", "Town/Women", Physique.Woman, People.VillagerWoman),
        new("lady", "Town/Women", Physique.Woman, People.Lady),
        new("elder", "Town/Elder", Physique.Man, People.Elder),
        new("merchant", "Town/Man", s_stout, People.Merchant),
        new("innkeeper", "Town/Man", s_stout with { Waist = 1.25f }, People.Innkeeper),
        new("scholar", "Town/Man", Physique.Man, People.Scholar),
        new("monk", "Town/Man", Physique.Man, People.Monk),
        new("guard", "Guard/Man", Physique.Man, People.Guard),
        new("bandit", "Bandit/Man", Physique.Man with { Chest = 1.1f, Limbs = 1.12f }, People.Bandit),
        new("child", "Town/Child", Physique.Child, People.Child),
        new("straw_man", "Town/Man", Physique.Man, People.StrawMan),
        new("tea_seller", "Town/Women", Physique.Woman, People.TeaSeller),
        new("potter", "Town/Women", Physique.Woman, People.Potter),
        new("fishwife", "Town/Women", Physique.Woman with { Waist = 0.92f, Hips = 1.06f, Limbs = 0.92f }, People.Fishwife),
        new("ferryman", "Town/Man", Physique.Man with { Chest = 1.06f, Limbs = 1.06f }, People.LanternFerryman),
        new("carter", "Town/Man", s_stout with { Waist = 1.25f }, People.Carter),
        new("herbalist", "Town/Man", Physique.Man, People.Herbalist),
        new("abbot", "Town/Elder", Physique.Man, People.Abbot),
        new("captain", "Guard/Man", Physique.Man with { Chest = 1.06f }, People.Captain),
        new("officer", "Bandit/Man", Physique.Man with { Chest = 1.08f, Limbs = 1.08f }, People.Officer),
        new("bandit_chief", "Bandit/Man", s_stout with { Chest = 1.24f, Waist = 1.3f, Limbs = 1.24f }, People.BanditChief),
        new("sparring_master", "Bandit/Man", Physique.Man, People.SparringMaster),
        new("prowler", "Bandit/Man", Physique.Man, People.Prowler),
        new("masked_player", "Bandit/Man", Physique.Man, People.MaskedPlayer),
        new("creditor", "Bandit/Man", Physique.Man, People.Creditor),
        new("partner_swordswoman", "Partner/Blade", Physique.Woman, People.Swordswoman) { IsPartner = true },
        new("partner_ferryman", "Partner/Pole", Physique.Man with { Chest = 1.06f, Limbs = 1.06f }, People.Ferryman) { IsPartner = true },
        new("partner_monk", "Partner/Bell", s_stout with { Waist = 1.2f, Chest = 1.16f }, People.BellMonk) { IsPartner = true },
    ];
}

/// <summary>Models of people who never change their clothes.</summary>
internal static partial class People
{
    /// <summary>
    /// The hair colour when AddHead gets none, and also the colour of the beards of dark-haired
    /// men, so that both match.
    /// </summary>
    private static readonly Color s_black = Paints.Hex(0x2D2725);
    private static readonly Color s_grey = Paints.Hex(0xC9C6C0);
    /// <summary>
    /// The names that Tailor expects. Its methods compare with "L" to choose the direction and use
    /// the name to find the joints.
    /// </summary>
    private static readonly string[] s_sides = ["L", "R"];

    /// <summary>
    /// The skin colour is given twice, to the face and to WorkClothes, which paints the forearms
    /// and hands with it. The two have to agree.
    /// </summary>
    public static void Villager(Tailor tailor)
    {
        var (_, hair) = AddHead(tailor, new() { Skin = Paints.TannedSkin, Jaw = 1.05f, Eyes = 1.05f });
        hair.Cap(line: 0.66f, volume: 0.01f);
        hair.TopKnot(Paints.Hex(0x7A5B3C), 0.85f);
        WorkClothes(tailor, Paints.Hex(0x6B7F86), Paints.Hex(0x455058), Paints.Hex(0x8B7A63), Paints.TannedSkin);
    }

    /// <summary>
    /// The face and the clothes use the same darkened skin. The hair is thinner than the
    /// villager's, 0.008 against 0.01, as a hat sits on it.
    /// </summary>
    public static void Farmer(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Skin = Paints.TannedSkin.Times(0.93f), Jaw = 1.1f, Age = 0.5f });
        hair.Cap(line: 0.6f, volume: 0.008f);
        new Headwear(tailor, head).StrawHat(Paints.Hex(0xD2B36E));
        WorkClothes(tailor, Paints.Hex(0x8C6E4C), Paints.Hex(0x5B4733), Paints.Hex(0x6E6A55), Paints.TannedSkin.Times(0.93f));
    }

    /// <summary>
    /// With an apron, Gown hangs a wide cloth in front and keeps the sleeves short below the wrist.
    /// </summary>
    public static void VillagerWoman(Tailor tailor)
    {
        var (_, hair) = AddHead(tailor, new() { Skin = Paints.Skin, Eyes = 1.18f, Jaw = 0.92f, Lips = Paints.Hex(0xC0655A),
            Stern = 0.02f });
        hair.Cap();
        hair.TopKnot(Paints.Hex(0xA4524A), 1.1f, height: 0.175f, back: -0.075f, pin: Paints.Hex(0x9A7A4A));
        Gown(tailor, Paints.Hex(0xA9645A), Paints.Hex(0x5F7A74), Paints.Hex(0xD5C8AE), apron: Paints.Hex(0xC9BFA6));
    }

    /// <summary>
    /// Passing no apron gives the other form of Gown: a narrow sash in front and sleeves that hang
    /// 0.14 down.
    /// </summary>
    public static void Lady(Tailor tailor)
    {
        var (_, hair) = AddHead(tailor, new() { Skin = Paints.FairSkin, Eyes = 1.22f, Jaw = 0.9f, Lips = Paints.Hex(0xC23F40), Stern = 0,
            Rouge = 0.4f, Mark = Paints.Hex(0xC03A36) });
        hair.Cap();
        hair.Loops(Paints.Gold, Paints.Hex(0xE0A0A6));
        hair.Fall(0.4f, 0.05f);
        Gown(tailor, Paints.Hex(0xC58A93), Paints.Hex(0x8A4A60), Paints.Hex(0xDCCFC4), apron: null);
    }

    /// <summary>
    /// Grey is needed in three places, as the brows, the hair and the beard each take their own
    /// colour.
    /// </summary>
    public static void Elder(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Skin = Paints.TannedSkin, Age = 1, Brows = s_grey, Cheeks = 0.9f }, s_grey);
        hair.Cap(line: 0.85f, volume: 0.007f);
        hair.TopKnot(Paints.Hex(0x6A4A35), 0.8f, pin: Paints.Hex(0x6A4A35));
        new Headwear(tailor, head).Beard(s_grey, 0.2f, 0.034f);
        LongRobe(tailor, Paints.Hex(0x7D7361), Paints.Hex(0x4E4840), Paints.Hex(0xC7BDA6), Paints.Hex(0x5A4636));
        Staff(tailor, Paints.Hex(0x6A4A35));
    }

    public static void Merchant(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Jaw = 1.2f, Cheeks = 1.2f, Rouge = 0.45f, Stern = 0 });
        hair.Cap(volume: 0.006f);
        var wear = new Headwear(tailor, head);
        wear.TallHat(Paints.Hex(0x2E2A33), Paints.Hex(0x8F6A35));
        wear.Beard(s_black, 0.05f, 0.02f);
        LongRobe(tailor, Paints.Hex(0x8A5A2E), Paints.Hex(0xC79B4F), Paints.Hex(0xD8C9A8), Paints.Hex(0x4A2F3A));
    }

    /// <summary>
    /// The apron makes WorkClothes paint a panel on the skirt and hang a cloth over it.
    /// </summary>
    public static void Innkeeper(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Jaw = 1.12f, Cheeks = 1.12f, Rouge = 0.4f, Stern = -0.02f });
        hair.Cap(volume: 0.006f);
        var wear = new Headwear(tailor, head);
        wear.Cap(Paints.Hex(0x50606A), Paints.Hex(0x3C4951), 0.5f, 0.012f);
        wear.Beard(s_black, 0.03f, 0.016f);
        WorkClothes(tailor, Paints.Hex(0xA9947A), Paints.Hex(0x50606A), Paints.Hex(0x5D5348), Paints.Skin, apron: Paints.Hex(0xD4CBB8));
    }

    public static void Scholar(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Skin = Paints.FairSkin, Jaw = 0.95f });
        hair.Cap(volume: 0.008f);
        var wear = new Headwear(tailor, head);
        wear.TallHat(Paints.Hex(0x33404C), Paints.Hex(0x55697A));
        wear.Beard(s_black, 0.07f, 0.014f);
        LongRobe(tailor, Paints.Hex(0x8FA3B0), Paints.Hex(0x3F5364), Paints.Hex(0xD8D4C8), Paints.Hex(0x3F5364));
    }

    /// <summary>
    /// The result of AddHead is not used: the head is shaven, so no hair is shaped, and there is no
    /// hat to put on it.
    /// </summary>
    public static void Monk(Tailor tailor)
    {
        AddHead(tailor, new() { Skin = Paints.TannedSkin, Jaw = 1.08f, Stern = 0.1f, Shaven = true });
        Habit(tailor, Paints.Hex(0xB07A3A), Paints.Hex(0x9A3A2C));
    }

    private static void Habit(Tailor tailor, Color cloth, Color shawl)
    {
        var robe = Paints.Cloth(cloth);
        float scale = tailor.Physique.Scale;
        // The shawl lies over the left shoulder and leaves the right one free.
        Paint wrapped = spot => Paints.Mix(robe(spot),
            Paints.Mix(shawl, Paints.Gold, Paints.Edge(0.006f - MathF.Abs(Shawl(spot) - 0.02f), 0.002f)), Paints.Edge(Shawl(spot), 0.003f));
        // The torso ends at 1.05 and the skirt begins at 1.08, so they overlap by 0.03. A lower
        // end above 1.02 also makes Torso keep to the waist, inside the skirt.
        tailor.Torso(wrapped, 0.014f, bottom: 1.05f);
        tailor.Skirt(robe.Band(0.95f, 1, Paints.Hex(0x7C5428)), 1.08f, 0.14f, flare: 0.08f, folds: 0.018f,
            lining: Paints.Plain(Paints.Hex(0x6B4823)));
        // Comes after the skirt, whose shape it takes, and covers the edge where skirt and torso
        // meet.
        tailor.Belt(Paints.Cloth(shawl), height: 0.06f);
        Beads(tailor, Paints.Hex(0x4A2C20));
        foreach (string side in s_sides)
        {
            // The left sleeve continues the shawl down to about 0.3 of its length, where it
            // changes to the robe's colour within 0.02. The right one is plain robe.
            tailor.Sleeve(side, side == "L" ? Paints.Cloth(shawl).Fade(cloth, 0.3f, 0.32f) : robe, cuff: 0.06f, hang: 0.08f,
                lining: Paints.Plain(Paints.Hex(0x6B4823)));
            Feet(tailor, side, Paints.Hex(0x8F8672), Paints.Hex(0x6F6552));
            tailor.Hand(side, Paints.Plain(Paints.TannedSkin));
        }

        float Shawl(Spot spot) => -Paints.LineDistance(new(0.09f, 1.55f), new(-0.17f, 1.12f),
            new(-spot.Position.X / scale, spot.Position.Y / scale));
    }

    /// <summary>A training dummy.</summary>
    public static void StrawMan(Tailor tailor)
    {
        Color straw = Paints.Hex(0xBFA468), rope = Paints.Hex(0x6E5638);
        // Iris, lips and brows have the colour of the skin, so the face has the shape of a head
        // but no painted features.
        var (head, _) = AddHead(tailor, new() { Skin = straw, Iris = straw, Lips = straw, Brows = straw, Rouge = 0, Shaven = true });
        new Headwear(tailor, head).StrawHat(Paints.Hex(0xA98E56));
        // Fine stripes along the part, bent a little by the inner sine, make the stalks, with a
        // brightness between 0.62 and 1.02. Rope covers the places where the second sine comes
        // above 0.86. With 26 that happens near V 0.06, 0.30, 0.54 and 0.79, so a garment gets
        // four rings of rope.
        Paint sheaf = spot => Paints.Mix(straw.Times(0.82f + 0.2f * MathF.Sin(spot.U * 160 + 3 * MathF.Sin(spot.V * 9))), rope,
            Paints.Edge(MathF.Sin(spot.V * 26) - 0.86f, 0.06f));
        // There is no skirt here, so the torso has to go down over the hips to 0.93. The legs
        // begin at 0.97, inside it.
        tailor.Torso(sheaf, 0.02f, bottom: 0.93f);
        foreach (string side in s_sides)
        {
            tailor.Sleeve(side, sheaf, cuff: 0.05f);
            tailor.Leg(side, sheaf);
            tailor.Boot(side, sheaf, up: 0.2f);
            tailor.Hand(side, Paints.Plain(straw));
        }
    }

    public static void Guard(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor, new() { Skin = Paints.TannedSkin, Jaw = 1.12f, Stern = 0.3f });
        hair.Cap(volume: 0.004f);
        new Headwear(tailor, head).Helmet(Paints.Hex(0x6E747A), Paints.Hex(0xB08A4A), Paints.Hex(0xA8342C));
        // The whole outfit comes from the shared armour; this method adds the head, the helmet and
        // the weapon.
        Wardrobe.Armour(tailor, new(Paints.Hex(0x5E666E), Paints.Hex(0xB08A4A), Paints.Hex(0x7A2F2A), Paints.Hex(0x7A2F2A), Paints.Steel));
        Armoury.AddToHand(tailor, "R", maker => maker.Halberd(Paints.Hex(0x5A3A2A), Paints.Hex(0xA8342C), Paints.Steel));
    }

    /// <summary>
    /// BanditClothes paints the chest and upper arms with the same skin, darkened by 0.95. A change
    /// of the face's colour has to be made there too.
    /// </summary>
    public static void Bandit(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor,
            new() { Skin = Paints.TannedSkin.Times(0.95f), Jaw = 1.18f, Stern = 0.5f, Eyes = 0.95f, Age = 0.4f });
        hair.Cap(volume: 0.012f);
        var wear = new Headwear(tailor, head);
        wear.HeadScarf(Paints.Hex(0x8A3B2E));
        wear.Beard(s_black, 0.06f, 0.036f);
        BanditClothes(tailor, Paints.Hex(0x5B4636), Paints.Hex(0x4C4A3C), Paints.Steel);
        Armoury.AddToHand(tailor, "R", maker => maker.Cleaver(Paints.Hex(0x5A3A2A), Paints.Steel));
    }

    public static void Child(Tailor tailor)
    {
        var (head, hair) = AddHead(tailor,
            new() { Skin = Paints.FairSkin, Eyes = 1.35f, Jaw = 0.85f, Cheeks = 1.15f, Rouge = 0.55f, Stern = -0.05f });
        hair.Cap(volume: 0.014f);
        hair.Buns(Paints.Hex(0xC0463C));
        // Four points lead the lock from the top of the head forwards and down over the forehead.
        // It is not mirrored, so the fringe lies on one side of the face.
        hair.Lock([new(-0.02f, 0.2f, 0.05f), new(-0.012f, 0.176f, 0.09f), new(0.0f, 0.15f, 0.095f), new(0.008f, 0.125f, 0.09f)],
            0.03f, bothSides: false);
        // The clothes use the same lengths as for a grown man; the child's physique makes them
        // small.
        WorkClothes(tailor, Paints.Hex(0xC0563F), Paints.Hex(0xE0B25A), Paints.Hex(0x5E7C86), Paints.FairSkin);
    }

    /// <summary>A fur with bare arms.</summary>
    private static void BanditClothes(Tailor tailor, Color hide, Color kilt, Color buckle)
    {
        var fur = Paints.Cloth(hide, 0.25f);
        // The skin colour stands where the other outfits give the colour of the undergarment, so
        // the fur opens on a bare chest.
        tailor.Torso(Wardrobe.Crossed(fur, Paints.Hex(0x3A2C22), Paints.TannedSkin.Times(0.95f), tailor.Physique.Scale),
            0.02f, bottom: 1.05f);
        // At the hem a fifth of the turn is open in front, from 0.4 to 0.6. Through the gap the
        // inside shows, and for an open skirt the lining covers it up to the waist.
        tailor.Skirt(Paints.Cloth(kilt).Hem(kilt.Times(0.62f), 0.02f), 1.06f, 0.66f, flare: 0.05f, columns: 18, rows: 3,
            lining: Paints.Plain(kilt.Times(0.62f)), open: 0.2f);
        tailor.Belt(Paints.Cloth(Paints.Leather).Stripe(0.5f, 0.08f, buckle), height: 0.085f);
        foreach (string side in s_sides)
        {
            // The bare arm is a tight sleeve painted as skin: its cuff of 0.034 is narrower than
            // the usual 0.05, and nothing hangs from it. The shoulder guard and bracer then lie
            // around it.
            tailor.Sleeve(side, Paints.Plain(Paints.TannedSkin.Times(0.95f)).Fade(Paints.TannedSkin, 0.3f, 1),
                shoulder: 0.066f, elbow: 0.047f, cuff: 0.034f);
            tailor.ShoulderGuard(side, fur, 0.08f, 0.08f, 1);
            tailor.Bracer(side, Paints.Cloth(Paints.Leather).Band(0.3f, 0.36f, Paints.Ink).Band(0.6f, 0.66f, Paints.Ink));
            tailor.Leg(side, Paints.Cloth(Paints.Hex(0x4A4438)));
            tailor.Boot(side, Paints.Cloth(Paints.Hex(0x3C2F26), 0.15f), up: 0.36f);
            tailor.Hand(side, Paints.Plain(Paints.TannedSkin));
        }
    }

    /// <summary>A jacket, trousers and cloth shoes.</summary>
    private static void WorkClothes(Tailor tailor, Color jacket, Color trim, Color trousers, Color skin, Color? apron = null)
    {
        var cloth = Paints.Cloth(jacket, 0.09f);
        tailor.Torso(Wardrobe.Crossed(cloth, trim, Paints.Hex(0xCFC5B0), tailor.Physique.Scale, 0.022f), 0.012f, bottom: 1.05f);
        // Paints the front of the skirt in the apron's colour, 0.15 of the turn to each side of
        // the middle. The apron's cloth covers about 0.2 to 0.26 of the turn, so the same colour
        // shows beside it when it swings. Without an apron the mask is 0, and trim just fills the
        // place of the missing colour.
        tailor.Skirt(
            cloth.Band(0.9f, 1, trim).Over(spot => apron == null ? 0 : Paints.Edge(0.15f - MathF.Abs(spot.U - 0.5f)), apron ?? trim),
            1.07f, 0.72f, flare: 0.03f, folds: 0.008f, columns: 16, rows: 3, lining: Paints.Plain(jacket.Times(0.55f)));
        tailor.Belt(Paints.Cloth(trim), height: 0.05f);
        // Ends at 0.72 like the skirt, so that the two hems are level.
        if (apron is { } white)
            tailor.Tail(Paints.Cloth(white).Band(0.94f, 1, white.Times(0.8f)), 0.5f, 1.06f, 0.72f, width: 0.24f);
        foreach (string side in s_sides)
        {
            // The sleeve stops at 0.86 of the forearm. The skin that follows begins at 0.7, inside
            // the sleeve, and ends at 1.02, inside the hand, so that no gap opens at either end.
            tailor.Sleeve(side, cloth.Band(0.9f, 1, trim), cuff: 0.046f, to: 0.86f, lining: Paints.Plain(jacket.Times(0.5f)));
            tailor.Bracer(side, Paints.Plain(skin), 0.7f, 1.02f, 0.032f);
            Feet(tailor, side, trousers, Paints.Hex(0x38322E));
            tailor.Hand(side, Paints.Plain(skin));
        }
    }

    /// <summary>A long plain robe.</summary>
    private static void LongRobe(Tailor tailor, Color cloth, Color trim, Color under, Color sash)
    {
        var paint = Paints.Cloth(cloth, 0.07f);
        tailor.Torso(Wardrobe.Crossed(paint, trim, under, tailor.Physique.Scale), 0.014f, bottom: 1.05f);
        tailor.Skirt(paint.Band(0.95f, 1, trim), 1.08f, 0.13f, flare: 0.07f, folds: 0.016f, lining: Paints.Plain(under.Times(0.7f)));
        tailor.Belt(Paints.Cloth(sash), height: 0.07f);
        // The loose end of the sash, in the middle of the front. It starts at 1.05, behind the
        // belt, which reaches from 1.11 down to 1.04.
        tailor.Tail(Paints.Cloth(sash), 0.5f, 1.05f, 0.62f, width: 0.05f);
        foreach (string side in s_sides)
        {
            // The hang of 0.1 gives the sleeve its wide lower edge, and because it is above zero
            // the cloth also swings on its own bone.
            tailor.Sleeve(side, paint.Band(0.93f, 1, trim), cuff: 0.062f, hang: 0.1f, lining: Paints.Plain(under.Times(0.7f)));
            Feet(tailor, side, under, Paints.Ink);
            tailor.Hand(side, Paints.Plain(Paints.Skin));
        }
    }

    /// <summary>A jacket tucked into a high, wide skirt.</summary>
    private static void Gown(Tailor tailor, Color jacket, Color skirt, Color under, Color? apron)
    {
        var cloth = Paints.Cloth(jacket, 0.07f);
        tailor.Torso(Wardrobe.Crossed(cloth, skirt, under, tailor.Physique.Scale, 0.024f), 0.012f, bottom: 1.05f);
        // The skirt starts at 1.14, higher than in the other outfits, so it covers 0.09 of the
        // jacket. The belt is told the same height, since its usual centre of 1.075 would lie well
        // below the edge it has to hide.
        tailor.Skirt(Paints.Cloth(skirt, 0.06f).Band(0.9f, 0.92f, under).Band(0.95f, 1, jacket),
            1.14f, 0.08f, flare: 0.12f, folds: 0.022f, foldCount: 11, lining: Paints.Plain(skirt.Times(0.5f)));
        tailor.Belt(Paints.Cloth(under).Band(0.4f, 0.6f, jacket), centreHeight: 1.14f, height: 0.06f);
        // One call makes two things: an apron 0.24 wide that ends at 0.5, or, without one, a sash
        // 0.04 wide in the undergarment's colour that ends at 0.55.
        tailor.Tail(Paints.Cloth(apron ?? under).Band(0.95f, 1, jacket), 0.5f, 1.12f,
            apron == null ? 0.55f : 0.5f, width: apron == null ? 0.04f : 0.24f);
        foreach (string side in s_sides)
        {
            // The apron also decides the sleeves: 0.03 of hanging cloth for work, 0.14 for fine
            // dress.
            tailor.Sleeve(side, cloth.Band(0.92f, 1, under), cuff: 0.055f, hang: apron == null ? 0.14f : 0.03f,
                lining: Paints.Plain(under.Times(0.7f)));
            Feet(tailor, side, under, jacket.Times(0.7f));
            tailor.Hand(side, Paints.Plain(Paints.Skin));
        }
    }

    /// <summary>
    /// The trousers reach down to 0.085 and the shoe up to 0.12, so they overlap. At 0.05 the
    /// trousers are a little wider than the shoe's opening and fall over it.
    /// </summary>
    private static void Feet(Tailor tailor, string side, Color trousers, Color shoes)
    {
        tailor.Leg(side, Paints.Cloth(trousers, 0.08f), ankle: 0.05f, to: 0.085f);
        tailor.Boot(side, Paints.Cloth(shoes), up: 0.12f, shaft: 0.043f);
    }

    /// <summary>A string of large beads around the neck.</summary>
    private static void Beads(Tailor tailor, Color wood)
    {
        float scale = tailor.Physique.Scale;
        var shape = (float u, float v) =>
        {
            // A thin tube around the neck that swells 14 times, from a radius of 0.009 to 0.014.
            // The mesh has 28 columns, two for each bead, so they fall exactly on the thinnest and
            // the thickest places. With another number of beads the columns have to change as
            // well.
            float around = u * MathF.Tau, across = v * MathF.Tau, radius = 0.009f + 0.005f * MathF.Abs(MathF.Sin(u * 14 * MathF.PI));
            // Comes out as 1 in front, where u is 0.5, and 0 in the back half. The string
            // therefore lies at 1.49 behind the neck and drops to 1.32 on the chest, where it also
            // moves 0.048 forwards to clear the robe.
            float drop = MathF.Pow(Math.Max(0, -MathF.Cos(around + MathF.PI) * -1), 2);
            var point = new Vector3(-MathF.Sin(around) * 0.105f, 1.49f - 0.17f * drop, -MathF.Cos(around) * 0.1f + 0.048f * drop);
            // Goes around the tube's cross-section: outwards from the neck with the cosine, up and
            // down with the sine.
            return (point + new Vector3(-MathF.Sin(around) * MathF.Cos(across), MathF.Sin(across),
                -MathF.Cos(around) * MathF.Cos(across)) * radius) * scale;
        };
        tailor.Model.Add(new(shape, 28, 4) { Paint = Paints.Plain(wood), Skin = Skins.To(tailor.Skeleton, Joints.Chest), Detail = 0.6f });
    }

    /// <summary>
    /// The pairs are a place along the staff and the radius there. It is 1.44 long, has a knob of
    /// 0.034 near the top, and is almost closed at both ends by the radius of 0.003.
    /// </summary>
    private static void Staff(Tailor tailor, Color wood) => Armoury.AddToHand(tailor, "R", maker => maker.Rod(6, Paints.Cloth(wood, 0.15f),
        (-0.86f, 0.003f), (-0.85f, 0.014f), (0.2f, 0.016f), (0.42f, 0.019f), (0.5f, 0.034f), (0.56f, 0.022f), (0.58f, 0.003f)));

    /// <summary>
    /// Adds the face at once and gives back the makers for what belongs on the head. The hair maker
    /// is bound to this same head, so callers shape hair and hats on it afterwards. Without a
    /// colour the hair is black.
    /// </summary>
    private static (HeadMaker Head, HairMaker Hair) AddHead(Tailor tailor, Face face, Color? hair = null)
    {
        var head = new HeadMaker(tailor, face);
        head.AddFace();
        return (head, new(tailor, head, hair ?? s_black));
    }
}
