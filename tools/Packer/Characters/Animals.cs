/*
 * Lists the animals and builds a skeleton and a painted mesh for each. An entry holds a function,
 * so nothing is modelled until Make is called, and each call builds anew. The builders give
 * proportions to a BeastMaker, add trunk, head, legs and ornaments, and hand over its skeleton and
 * model. In positions x is sideways, y up and z forwards, but rings give z before y. Paints are
 * functions that colour one spot and wrap one another, so later layers cover earlier ones. Eyes,
 * muzzles and straps have fixed coordinates and must move with the head's rings.
 */
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;
using Orrin.Packer.Movement;

namespace Orrin.Packer.Characters;

/// <summary>An animal, tame, wild or to ride on.</summary>
/// <param name="Model">The full name of its model.</param>
/// <param name="Gait">The folder below "content/Animation" whose pose files it prefers to those of "Beast".</param>
/// <param name="SeatHeight">Height of the rider's hips above the ground; 0 for animals that carry nobody.</param>
/// <param name="SeatForward">How far forwards the rider sits.</param>
public sealed record Animal(
    string Model, string Gait, Func<(Skeleton Skeleton, ModelBuilder Model)> Make, float SeatHeight = 0, float SeatForward = -0.04f)
{
    /// <summary>
    /// Takes the text after the last slash: "Prefabs/Mount/mount_horse" gives "mount_horse".
    /// Without a slash LastIndexOf gives -1, and the whole text is the name. Clips uses it as a
    /// folder, so animals with the same last part would share clips.
    /// </summary>
    public string Name => Model[(Model.LastIndexOf('/') + 1)..];

    /// <summary>The folder of its clips, below "Animation/".</summary>
    public string Clips => $"Beasts/{Name}";

    public bool DrawsCart { get; init; }

    public bool IsMount => SeatHeight > 0;

    /// <summary>From the seat to a standing rider's feet: riders are attached by their feet.</summary>
    public static Vector3 SeatToFeet => new(0, -0.96f * Physique.Man.Scale, 0);

    /// <summary>
    /// Builds the whole animal and keeps only its skeleton, so a call costs as much as making the
    /// model.
    /// </summary>
    public Poser MakePoser()
    {
        var poser = new BeastPoser(Make().Skeleton);
        // The rider's point follows the spine, so it moves with the back. For the horse it starts
        // at (0, 1.6, -0.04), and SeatToFeet leads from there down to the feet.
        if (IsMount)
            poser.Followers.Add(("RidePoint", Joints.Spine, new(0, SeatHeight, SeatForward), SeatToFeet));
        return poser;
    }
}

public static partial class Cast
{
    /// <summary>
    /// The list is made once, but the colours and models inside the lambdas are made at each call
    /// of Make. A seat height is what turns an entry into a mount; the crane also moves its seat
    /// forwards, to 0.16 instead of the default -0.04.
    /// </summary>
    public static IReadOnlyList<Animal> Animals { get; } =
    [
        new("Prefabs/Mount/mount_horse", "Horse", () => Beasts.Horse(Paints.Hex(0x8A5636), Paints.Hex(0x2E211C), Paints.Hex(0x6B4630),
            Paints.Hex(0x3F5F6B), Paints.Hex(0xC7A25A)), 1.6f),
        new("Prefabs/Mount/mount_horse_festival", "Horse", () => Beasts.Horse(Paints.Hex(0xD0CCC4), Paints.Hex(0xB9B2A8),
            Paints.Hex(0x7A3A2E), Paints.Hex(0xB03A34), Paints.Gold, festive: true), 1.6f),
        new("Prefabs/Mount/mount_deer", "Deer", () => Beasts.Deer(Paints.Hex(0xA9743F), saddled: true), 1.42f),
        new("Prefabs/Mount/mount_tiger", "Beast", () => Beasts.Tiger(Paints.Hex(0xD98A3A), Paints.Hex(0xE7C04A), saddled: true), 1.2f),
        new("Prefabs/Mount/mount_crane", "CraneFlight", () => Birds.Crane(2.1f, flies: true), 2.08f, SeatForward: 0.16f),
        new("Prefabs/Mark/mark_fox", "Spirit", () => Beasts.Fox(Paints.Hex(0xC0713C), Paints.Hex(0x4A2F28))),
        new("Prefabs/Mark/mark_fox_snow", "Spirit", () => Beasts.Fox(Paints.Hex(0xDDE4EA), Paints.Hex(0x8FA6BC))),
        new("Prefabs/Mark/mark_dragon", "Spirit", Beasts.Dragon),
        new("Prefabs/Npc/crane", "Crane", () => Birds.Crane(1, flies: false)),
        new("Prefabs/Npc/hen", "Hen", Birds.Hen),
        new("Prefabs/Npc/deer", "Deer", () => Beasts.Deer(Paints.Hex(0x9C6A3C), saddled: false)),
        new("Prefabs/Npc/ox", "Ox", Beasts.Ox),
        new("Prefabs/Npc/ox_cart", "Ox", Beasts.Ox) { DrawsCart = true },
        new("Prefabs/Npc/dog", "Dog", Beasts.Dog),
        new("Prefabs/Npc/wolf", "Beast", () => Beasts.Wolf(Paints.Hex(0x6E7074), Paints.Hex(0xB4B0A8), Paints.Hex(0x4A4B50))),
        new("Prefabs/Npc/wolf_moon", "Beast", () => Beasts.Wolf(Paints.Hex(0xB9C9DC), Paints.Hex(0xEEF2F6), Paints.Hex(0x6F86A8))),
        new("Prefabs/Npc/tiger", "Beast", () => Beasts.Tiger(Paints.Hex(0xD98A3A), Paints.Hex(0xE7C04A))),
        new("Prefabs/Npc/tiger_white", "Beast", () => Beasts.Tiger(Paints.Hex(0xC9C6C1), Paints.Hex(0x6FB4D8))),
        new("Prefabs/Npc/tiger_paper", "Beast", () => Beasts.Tiger(Paints.Hex(0xEADFB8), Paints.Hex(0xE7C04A), Paints.Hex(0xB83A2C))),
        new("Prefabs/Npc/boar", "Boar", () => Beasts.Pig(Paints.Hex(0x54423A), Paints.Hex(0x3A2E2A), Paints.Hex(0xE6DCC6))),
        new("Prefabs/Npc/boar_old", "Boar", () => Beasts.Pig(Paints.Hex(0x6E665E), Paints.Hex(0x3E3834), Paints.Hex(0xE6DCC6), 2)),
        new("Prefabs/Npc/boar_brass", "Boar", () => Beasts.Pig(Paints.Hex(0x6A4228), Paints.Hex(0x3A2A20), Paints.Hex(0xD9A038), 2)),
        new("Prefabs/Npc/boar_iron", "Boar", () => Beasts.Pig(Paints.Hex(0x4A525C), Paints.Hex(0x2C3036), Paints.Hex(0xB4C0CA), 2)),
        new("Prefabs/Npc/MN020105", "Boar", () => Beasts.Pig(Paints.Hex(0xE0A9A0), Paints.Hex(0xCF8F88))),
    ];
}

/// <summary>Models of four-legged animals.</summary>
internal static class Beasts
{
    /// <summary>
    /// The festive horse has the same body; the flag changes the socks, hangs bells on the breast
    /// and adds a cover. Bridle and Blaze hold coordinates for this head, so its shape can't be
    /// changed here alone.
    /// </summary>
    public static (Skeleton, ModelBuilder) Horse(Color coat, Color mane, Color leather, Color cloth, Color trim, bool festive = false)
    {
        // Neck, Neck1 and Head are (z, y) pairs that have to lie inside the rings below: Neck at
        // (0.55, 1.36) fits the ring at z 0.56 and y 1.36. Outside them, the mesh would bend
        // around the wrong place.
        var maker = new BeastMaker(new()
        {
            Back = 1.52f,
            Hips = -0.5f,
            Chest = 0.42f,
            Neck = new(0.55f, 1.36f),
            Neck1 = new(0.78f, 1.66f),
            Head = new(0.93f, 1.93f),
            Stance = 0.15f,
            Tail = 0.85f,
            TailDown = 2.6f,
        });
        var fur = Fur(coat, coat.Times(0.72f), 0.3f, 0.2f);
        // The rings run from rump to breast. The first and last are tiny, which all but closes the
        // ends of the tube.
        maker.Trunk(fur,
            (-0.83f, 1.2f, 0.03f, 0.06f, 0.06f), (-0.78f, 1.21f, 0.16f, 0.18f, 0.17f), (-0.6f, 1.2f, 0.26f, 0.3f, 0.29f),
            (-0.35f, 1.18f, 0.265f, 0.315f, 0.25f), (0, 1.16f, 0.275f, 0.3f, 0.29f), (0.3f, 1.18f, 0.26f, 0.33f, 0.32f),
            (0.52f, 1.18f, 0.225f, 0.32f, 0.28f), (0.66f, 1.17f, 0.14f, 0.2f, 0.18f), (0.7f, 1.17f, 0.02f, 0.04f, 0.04f));
        // The first ring lies inside the trunk, so the neck grows out of it without a gap. Blaze
        // leaves the fur unchanged behind z 0.95, so the colours meet there as well.
        maker.HeadAndNeck(Blaze(fur, coat), 10,
            At(0.4f, 1.2f, 0.13f, 0.26f, 0.24f), At(0.56f, 1.36f, 0.14f, 0.25f, 0.3f), At(0.71f, 1.6f, 0.108f, 0.2f, 0.25f),
            At(0.85f, 1.83f, 0.088f, 0.14f, 0.13f),
            // The cheek ends in a round jaw; behind the mouth the head is narrow, and it widens again to the nostrils.
            At(0.969f, 1.906f, 0.088f, 0.131f, 0.131f), At(1.046f, 1.803f, 0.098f, 0.183f, 0.205f),
            At(1.101f, 1.767f, 0.094f, 0.165f, 0.19f), At(1.161f, 1.74f, 0.078f, 0.131f, 0.131f),
            At(1.224f, 1.698f, 0.066f, 0.111f, 0.111f), At(1.283f, 1.651f, 0.068f, 0.104f, 0.104f),
            At(1.333f, 1.612f, 0.076f, 0.098f, 0.098f), At(1.366f, 1.598f, 0.068f, 0.076f, 0.076f),
            At(1.377f, 1.614f, 0.04f, 0.039f, 0.039f), At(1.385f, 1.58f, 0.004f, 0.004f, 0.004f));
        var hoof = Paints.Plain(Paints.Hex(0x2F2824));
        var socks = fur.Fade(festive ? Paints.Hex(0xE8E2D6) : mane, 0.66f, 0.8f, 0.85f);
        maker.Legs(socks, hoof, front: true, [0.135f, 0.086f, 0.045f, 0.03f, 0.043f]);
        maker.Legs(socks, hoof, front: false, [0.185f, 0.14f, 0.06f, 0.033f, 0.044f]);
        maker.Ears(Paints.Plain(coat.Times(0.8f)), new(0.05f, 2.0f, 0.93f), new(0.07f, 2.13f, 0.95f), 0.03f);
        var hair = Strands(mane);
        maker.Mane(hair, 0.06f,
            (new(0, 1.52f, 0.34f), 0.03f, 0.03f), (new(0, 1.64f, 0.48f), 0.05f, 0.14f), (new(0, 1.82f, 0.64f), 0.05f, 0.2f),
            (new(0, 1.98f, 0.79f), 0.05f, 0.18f),
            (new(0, 2.05f, 0.93f), 0.04f, 0.08f), (new(0, 1.99f, 1.05f), 0.02f, 0.02f));
        maker.Tail(hair, 0.055f, 0.115f);
        maker.Saddle(leather, cloth, trim, 1);
        Bridle(maker, leather, festive ? trim : null);
        if (festive)
            maker.Cover(Paints.Cloth(cloth).Hem(trim, 0.06f).Band(0, 0.1f, trim).Band(0.9f, 1, trim), 0.1f, 0.34f, 0.6f, 0.014f);
        return (maker.Skeleton, maker.Model);
    }

    /// <summary>
    /// Being saddled changes more than the saddle: the antlers turn from brown to gold as well.
    /// </summary>
    public static (Skeleton, ModelBuilder) Deer(Color coat, bool saddled)
    {
        var maker = new BeastMaker(new()
        {
            Back = 1.3f,
            Hips = -0.4f,
            Chest = 0.34f,
            Neck = new(0.44f, 1.18f),
            Neck1 = new(0.58f, 1.46f),
            Head = new(0.68f, 1.7f),
            Stance = 0.11f,
            Tail = 0.2f,
            TailDown = 0.7f,
            Hock = 0.37f,
        });
        // Pale spots are laid over the fur only above y 1.0 and behind z 0.4, so belly, legs and
        // neck stay plain.
        var fur = Fur(coat, Paints.Hex(0xE2D2B8), 0.22f, 0.12f).Over(
            spot => spot.Position.Y > 1.0f && spot.Position.Z < 0.4f ? Spots(spot) : 0, Paints.Hex(0xEADCC4));
        maker.Trunk(fur,
            (-0.66f, 1.06f, 0.03f, 0.05f, 0.05f), (-0.61f, 1.05f, 0.13f, 0.17f, 0.15f), (-0.46f, 1.04f, 0.19f, 0.24f, 0.2f),
            (-0.2f, 1.02f, 0.185f, 0.23f, 0.2f), (0.06f, 1.01f, 0.19f, 0.225f, 0.22f), (0.28f, 1.02f, 0.18f, 0.25f, 0.25f),
            (0.44f, 1.03f, 0.15f, 0.23f, 0.2f), (0.54f, 1.03f, 0.08f, 0.12f, 0.11f), (0.57f, 1.03f, 0.01f, 0.02f, 0.02f));
        // Layers from the bottom: fur, a dark nose that begins between z 0.96 and 0.99, then the
        // eye. The eye at z 0.79 lies between the head's rings at 0.73 and 0.82 and must follow
        // them if they move.
        Paint face = spot => PaintEye(Paints.Mix(fur(spot), Paints.Hex(0x2C211D), Curves.Smooth(0.96f, 0.99f, spot.Position.Z)), spot,
            new(0.79f, 1.69f), 0.017f);
        maker.HeadAndNeck(face, 9,
            At(0.34f, 1.08f, 0.09f, 0.18f, 0.17f), At(0.46f, 1.22f, 0.08f, 0.15f, 0.15f), At(0.57f, 1.44f, 0.062f, 0.105f, 0.11f),
            At(0.66f, 1.64f, 0.058f, 0.08f, 0.09f), At(0.73f, 1.715f, 0.066f, 0.072f, 0.1f), At(0.82f, 1.675f, 0.056f, 0.07f, 0.085f),
            At(0.92f, 1.6f, 0.036f, 0.05f, 0.055f), At(0.99f, 1.55f, 0.028f, 0.036f, 0.036f), At(1.01f, 1.535f, 0.003f, 0.003f, 0.003f));
        var hoof = Paints.Plain(Paints.Hex(0x2B231F));
        maker.Legs(fur, hoof, front: true, [0.11f, 0.062f, 0.032f, 0.021f, 0.031f]);
        maker.Legs(fur, hoof, front: false, [0.165f, 0.088f, 0.036f, 0.023f, 0.031f]);
        maker.Ears(Paints.Plain(coat.Times(0.9f)), new(0.05f, 1.76f, 0.68f), new(0.15f, 1.83f, 0.64f), 0.032f);
        maker.Tail(Fur(Paints.Hex(0xEFE6D8), coat, 0.9f, 0.3f), 0.035f, 0.045f);
        var bone = Paints.Cloth(saddled ? Paints.Gold : Paints.Hex(0x7A5C42), 0.2f);
        maker.Horn(bone, 0.02f, new(0.035f, 1.77f, 0.69f), new(0.09f, 1.93f, 0.6f), new(0.2f, 2.08f, 0.56f),
            new(0.22f, 2.26f, 0.64f), new(0.17f, 2.38f, 0.72f));
        maker.Horn(bone, 0.014f, new(0.085f, 1.91f, 0.61f), new(0.1f, 2.0f, 0.72f), new(0.09f, 2.08f, 0.78f));
        // Begins exactly at the third point of the main beam; if that point moves alone, this
        // branch hangs in the air.
        maker.Horn(bone, 0.013f, new(0.2f, 2.08f, 0.56f), new(0.27f, 2.18f, 0.48f), new(0.28f, 2.3f, 0.46f));
        if (saddled)
            maker.Saddle(Paints.Hex(0x5A3D55), Paints.Hex(0x4F8A7C), Paints.Gold, 0.85f);
        return (maker.Skeleton, maker.Model);
    }

    /// <summary>
    /// The tigers differ in coat, iris, stripes and saddle. Their face is painted from the front,
    /// in x and y, because PaintEye places an eye on the side of a head.
    /// </summary>
    public static (Skeleton, ModelBuilder) Tiger(Color coat, Color iris, Color? stripes = null, bool saddled = false)
    {
        var dark = stripes ?? Paints.Hex(0x2A1E18);
        var maker = new BeastMaker(new()
        {
            Back = 1.12f,
            Hips = -0.56f,
            Chest = 0.42f,
            Neck = new(0.56f, 1.02f),
            Neck1 = new(0.68f, 1.1f),
            Head = new(0.78f, 1.16f),
            Stance = 0.15f,
            Tail = 1.0f,
            TailDown = 0.5f,
            Hock = 0.3f,
            Wrist = 0.28f,
        });
        var fur = Fur(coat, Paints.Hex(0xEFE3CF), 0.16f, 0.08f);
        Paint striped = spot => Paints.Mix(fur(spot), dark, Stripes(spot));
        maker.Trunk(striped,
            (-0.86f, 0.9f, 0.03f, 0.05f, 0.05f), (-0.8f, 0.9f, 0.15f, 0.17f, 0.16f), (-0.62f, 0.89f, 0.21f, 0.22f, 0.2f),
            (-0.3f, 0.87f, 0.2f, 0.215f, 0.19f), (0.05f, 0.86f, 0.215f, 0.22f, 0.215f), (0.36f, 0.88f, 0.225f, 0.24f, 0.24f),
            (0.58f, 0.9f, 0.19f, 0.2f, 0.2f), (0.7f, 0.91f, 0.08f, 0.1f, 0.1f), (0.73f, 0.91f, 0.01f, 0.01f, 0.01f));
        Paint face = spot =>
        {
            var (x, y, z) = (MathF.Abs(spot.Position.X), spot.Position.Y, spot.Position.Z);
            var white = Paints.Hex(0xF3EBDD);
            if (z < 0.84f)
                return striped(spot);
            // White cheeks and muzzle; the stripes ring the eyes, and cross on the brow.
            var color = Paints.Mix(fur(spot), white, Curves.Smooth(1.1f, 1.05f, y - x * 0.15f));
            // The distance from a point near the eye, seen from the front. Its sine repeats every
            // 0.05 (2π / 125), which gives the rings. The next step leaves them out within 0.07
            // and from z 1.02 forwards, so eye and muzzle stay clear.
            float around = new Vector2(x - 0.06f, y - 1.12f).Length();
            color = Paints.Mix(color, dark,
                Paints.Edge(MathF.Sin(around * 125) - 0.45f, 0.2f) * Curves.Smooth(0.07f, 0.085f, around) * (z < 1.02f ? 1 : 0));
            if (z > 1.07f)
            {
                // Min joins two lines into one drawing: one straight down from the nose between y
                // 1.07 and 1.01, and the mouth, which drops by 0.3 for each unit sideways. The 1
                // stands for a distance too great to draw.
                color = Paints.Mix(color, dark,
                    Paints.Edge(0.005f - Math.Min(y > 1.01f && y < 1.07f ? x : 1, MathF.Abs(y - 1.01f + x * 0.3f)), 0.003f));
                // The nose is a triangle with its point at y 1.05; at its upper edge, y 1.09, it
                // reaches 0.04 / 0.9 = 0.044 to each side. Returning here keeps the eyes off the
                // muzzle.
                return Paints.Mix(color, Paints.Hex(0x8A4A44), Paints.Edge(Math.Min(y - 1.05f - x * 0.9f, 1.09f - y)));
            }

            // The factor 0.8 widens the eye, and 0.35 lifts its outer corner: 0.02 outwards from
            // the centre, the middle of the eye is 0.007 higher.
            float eye = new Vector2((x - 0.085f) * 0.8f, y - 1.16f - (x - 0.085f) * 0.35f).Length();
            if (z < 0.94f)
                return color;
            // White, rim, iris and pupil are discs that shrink from 0.036 to 0.007. The order
            // matters, since a larger one painted later would cover the smaller. The iris remains
            // as a ring from 0.007 to 0.016.
            color = Paints.Mix(color, white, Paints.Edge(0.036f - eye, 0.006f));
            color = Paints.Mix(color, Paints.Hex(0x2A1E18), Paints.Edge(0.024f - eye, 0.003f));
            color = Paints.Mix(color, iris, Paints.Edge(0.016f - eye, 0.003f));
            return Paints.Mix(color, Color.Black, Paints.Edge(0.007f - eye, 0.002f));
        };
        maker.HeadAndNeck(face, 16,
            At(0.44f, 0.92f, 0.17f, 0.21f, 0.21f), At(0.6f, 0.99f, 0.175f, 0.185f, 0.2f), At(0.72f, 1.07f, 0.175f, 0.165f, 0.18f),
            At(0.82f, 1.11f, 0.225f, 0.175f, 0.2f), At(0.92f, 1.11f, 0.205f, 0.17f, 0.18f), At(1.0f, 1.1f, 0.15f, 0.135f, 0.15f),
            At(1.035f, 1.05f, 0.105f, 0.085f, 0.105f), At(1.11f, 1.035f, 0.092f, 0.07f, 0.085f), At(1.13f, 1.035f, 0.004f, 0.004f, 0.004f));
        var paw = Paints.Cloth(Paints.Hex(0xEFE3CF));
        maker.Legs(striped, paw, front: true, [0.15f, 0.095f, 0.064f, 0.055f, 0.065f], 1.05f, 0.06f);
        maker.Legs(striped, paw, front: false, [0.2f, 0.125f, 0.062f, 0.05f, 0.06f], 1.05f, 0.06f);
        maker.Ears(Paints.Plain(Paints.Hex(0x3A2A20)), new(0.13f, 1.22f, 0.82f), new(0.175f, 1.335f, 0.82f), 0.065f);
        // The sine of 40 V makes about six dark rings along the tail, because 40 / 2π is 6.4.
        maker.Tail(spot => Paints.Mix(fur(spot), dark, Paints.Edge(MathF.Sin(spot.V * 40), 0.3f)), 0.035f, 0.034f);
        if (saddled)
            maker.Saddle(Paints.Hex(0x4A2F2A), Paints.Hex(0x8E2F34), Paints.Gold, 0.9f);
        return (maker.Skeleton, maker.Model);
    }

    /// <summary>
    /// The ox and the ox with a cart share this model; the cart is no part of it.
    /// </summary>
    public static (Skeleton, ModelBuilder) Ox()
    {
        var coat = Paints.Hex(0x5C4A40);
        var maker = new BeastMaker(new()
        {
            Back = 1.38f,
            Hips = -0.6f,
            Chest = 0.5f,
            Neck = new(0.66f, 1.2f),
            Neck1 = new(0.82f, 1.24f),
            Head = new(0.96f, 1.26f),
            Stance = 0.19f,
            Tail = 0.75f,
            TailDown = 5,
            Hock = 0.33f,
        });
        var fur = Fur(coat, coat.Times(0.7f), 0.3f, 0.2f);
        maker.Trunk(fur,
            (-0.92f, 1.08f, 0.04f, 0.08f, 0.08f), (-0.87f, 1.07f, 0.23f, 0.26f, 0.24f), (-0.68f, 1.05f, 0.31f, 0.32f, 0.32f),
            (-0.3f, 1.02f, 0.34f, 0.31f, 0.37f), (0.1f, 1.02f, 0.345f, 0.31f, 0.37f), (0.42f, 1.05f, 0.3f, 0.37f, 0.37f),
            (0.64f, 1.06f, 0.25f, 0.34f, 0.32f), (0.78f, 1.06f, 0.13f, 0.18f, 0.18f), (0.81f, 1.06f, 0.01f, 0.02f, 0.02f));
        Paint face = spot =>
            PaintEye(Paints.Mix(fur(spot), Paints.Hex(0x2D2522), Curves.Smooth(1.32f, 1.38f, spot.Position.Z)), spot,
                new(1.1f, 1.24f), 0.02f);
        maker.HeadAndNeck(face, 10,
            At(0.5f, 1.1f, 0.17f, 0.28f, 0.28f), At(0.74f, 1.2f, 0.16f, 0.22f, 0.26f), At(0.92f, 1.26f, 0.14f, 0.16f, 0.2f),
            At(1.02f, 1.26f, 0.145f, 0.14f, 0.17f), At(1.14f, 1.18f, 0.118f, 0.13f, 0.13f), At(1.28f, 1.07f, 0.09f, 0.11f, 0.105f),
            At(1.38f, 0.995f, 0.088f, 0.09f, 0.085f), At(1.42f, 0.965f, 0.05f, 0.05f, 0.05f), At(1.43f, 0.955f, 0.004f, 0.004f, 0.004f));
        var hoof = Paints.Plain(Paints.Hex(0x241D1A));
        maker.Legs(fur, hoof, front: true, [0.15f, 0.092f, 0.054f, 0.04f, 0.055f]);
        maker.Legs(fur, hoof, front: false, [0.19f, 0.115f, 0.055f, 0.042f, 0.055f]);
        maker.Ears(Paints.Plain(coat.Times(0.8f)), new(0.13f, 1.32f, 0.97f), new(0.3f, 1.3f, 0.93f), 0.045f);
        maker.Horn(Paints.Cloth(Paints.Hex(0xB9AB92), 0.15f), 0.042f,
            new(0.08f, 1.38f, 0.99f), new(0.24f, 1.42f, 0.93f), new(0.4f, 1.48f, 0.78f), new(0.4f, 1.56f, 0.62f));
        maker.Tail(fur, 0.022f, 0.035f);
        return (maker.Skeleton, maker.Model);
    }

    public static (Skeleton, ModelBuilder) Dog()
    {
        var coat = Paints.Hex(0xC08A4E);
        return Hound(Fur(coat, Paints.Hex(0xEBDCC0), 0.1f, 0.05f), Paints.Hex(0x8F6134), 0.56f, curled: true);
    }

    /// <summary>
    /// With a back of 0.86 the scale in Hound is exactly 1, so the wolf has the sizes written
    /// there.
    /// </summary>
    public static (Skeleton, ModelBuilder) Wolf(Color coat, Color below, Color dark) =>
        Hound(Fur(coat, below, 0.3f, 0.14f), dark, 0.86f, curled: false);

    /// <summary>A spirit in the shape of a fox.</summary>
    public static (Skeleton, ModelBuilder) Fox(Color coat, Color dark) =>
        Hound(Fur(coat, Paints.Hex(0xF3ECE0), 0.12f, 0.08f), dark, 0.6f, curled: false, brush: 2.2f);

    /// <summary>A young river dragon.</summary>
    public static (Skeleton, ModelBuilder) Dragon()
    {
        var maker = new BeastMaker(new()
        {
            Back = 0.62f,
            Hips = -0.62f,
            Chest = 0.42f,
            Neck = new(0.56f, 0.66f),
            Neck1 = new(0.66f, 0.92f),
            Head = new(0.8f, 1.1f),
            Stance = 0.12f,
            Tail = 1.25f,
            TailDown = 0.25f,
            Elbow = 0.5f,
            Knee = 0.5f,
        });
        Color jade = Paints.Hex(0x4F8F7E), gold = Paints.Hex(0xC9A75E), pale = Paints.Hex(0xE3DCC2);
        // The pale colour covers what looks down: it begins where the normal's y is -0.25 and is
        // full at -0.75.
        Paint scales = spot => Paints.Mix(Paints.Scales(jade, jade.Times(1.25f), 14, 22)(spot), pale,
            Curves.Smooth(-0.25f, -0.75f, spot.Normal.Y));
        maker.Trunk(scales,
            (-0.84f, 0.5f, 0.02f, 0.03f, 0.03f), (-0.78f, 0.5f, 0.09f, 0.1f, 0.1f), (-0.6f, 0.5f, 0.125f, 0.13f, 0.13f),
            (-0.25f, 0.5f, 0.12f, 0.125f, 0.125f), (0.1f, 0.5f, 0.125f, 0.13f, 0.13f),
            (0.4f, 0.52f, 0.135f, 0.14f, 0.14f), (0.56f, 0.55f, 0.1f, 0.12f, 0.11f), (0.62f, 0.57f, 0.01f, 0.01f, 0.01f));
        Paint face = spot => PaintEye(scales(spot), spot, new(0.9f, 1.13f), 0.02f);
        maker.HeadAndNeck(face, 10,
            At(0.42f, 0.55f, 0.115f, 0.13f, 0.13f), At(0.58f, 0.7f, 0.1f, 0.11f, 0.12f), At(0.66f, 0.9f, 0.088f, 0.1f, 0.1f),
            At(0.74f, 1.06f, 0.094f, 0.095f, 0.11f), At(0.85f, 1.11f, 0.105f, 0.085f, 0.1f), At(0.97f, 1.06f, 0.075f, 0.06f, 0.07f),
            At(1.1f, 1.01f, 0.062f, 0.05f, 0.055f), At(1.17f, 1.0f, 0.05f, 0.045f, 0.045f), At(1.19f, 1.0f, 0.003f, 0.003f, 0.003f));
        var claws = Paints.Plain(gold);
        maker.Legs(scales, claws, front: true, [0.1f, 0.06f, 0.035f, 0.028f, 0.04f], 1, 0.03f);
        maker.Legs(scales, claws, front: false, [0.13f, 0.075f, 0.036f, 0.028f, 0.04f], 1, 0.03f);
        maker.Horn(claws, 0.017f, new(0.045f, 1.17f, 0.78f), new(0.08f, 1.28f, 0.66f), new(0.12f, 1.36f, 0.56f), new(0.11f, 1.43f, 0.5f));
        // Whiskers, made as very thin horns: they start beside the mouth at z 1.15, swing outwards
        // and end further back at z 1.0.
        maker.Horn(Paints.Plain(pale), 0.008f,
            new(0.045f, 1.0f, 1.15f), new(0.14f, 1.03f, 1.2f), new(0.22f, 0.97f, 1.12f), new(0.3f, 1.0f, 1.0f));
        var mane = Strands(gold);
        maker.Mane(mane, 0.04f, (new(0, 0.64f, 0.3f), 0.03f, 0.03f), (new(0, 0.8f, 0.52f), 0.07f, 0.1f), (new(0, 1.0f, 0.6f), 0.09f, 0.12f),
            (new(0, 1.17f, 0.7f), 0.08f, 0.1f), (new(0, 1.2f, 0.82f), 0.02f, 0.02f));
        maker.Tail(spot => Paints.Mix(scales(spot), gold, Curves.Smooth(0.8f, 0.92f, spot.V)), 0.07f, 0.05f);
        return (maker.Skeleton, maker.Model);
    }

    /// <summary>Dogs, wolves and foxes.</summary>
    private static (Skeleton, ModelBuilder) Hound(Paint fur, Color dark, float back, bool curled, float brush = 1)
    {
        // Trunk, head and ears are written for a wolf with a back of 0.86 and multiplied by s. A
        // fox of 0.6 gets 0.6 / 0.86, about 0.7 of those lengths.
        float s = back / 0.86f;
        // TailDown, Wrist and Hock are not multiplied by s. A curled tail is shorter and has a
        // negative TailDown, which turns it up instead of down.
        var maker = new BeastMaker(new()
        {
            Back = back,
            Hips = -0.36f * s,
            Chest = 0.27f * s,
            Neck = new Vector2(0.35f, 0.8f) * s,
            Neck1 = new Vector2(0.42f, 0.87f) * s,
            Head = new Vector2(0.49f, 0.95f) * s,
            Stance = 0.09f * s,
            Tail = (curled ? 0.36f : 0.46f) * s,
            TailDown = curled ? -1.6f : 1.1f,
            Wrist = 0.26f,
            Hock = 0.3f,
        });
        maker.Trunk(fur, Scaled(s,
            (-0.56f, 0.7f, 0.02f, 0.03f, 0.03f), (-0.52f, 0.7f, 0.09f, 0.11f, 0.1f), (-0.4f, 0.69f, 0.125f, 0.15f, 0.13f),
            (-0.18f, 0.68f, 0.115f, 0.14f, 0.115f), (0.04f, 0.67f, 0.14f, 0.16f, 0.17f), (0.24f, 0.68f, 0.15f, 0.18f, 0.2f),
            (0.35f, 0.7f, 0.12f, 0.15f, 0.16f), (0.42f, 0.7f, 0.05f, 0.07f, 0.07f), (0.44f, 0.7f, 0.01f, 0.01f, 0.01f)));
        // The nose's limits and the eye are scaled too, since paint works on positions in the
        // finished model; without s they would miss a smaller head.
        Paint face = spot => PaintEye(Paints.Mix(fur(spot), Paints.Hex(0x1C1715), Curves.Smooth(0.77f * s, 0.79f * s, spot.Position.Z)),
            spot, new Vector2(0.6f, 0.975f) * s, 0.017f * s);
        maker.HeadAndNeck(face, 10,
            At(0.26f * s, 0.74f * s, 0.11f * s, 0.15f * s, 0.16f * s), At(0.35f * s, 0.82f * s, 0.108f * s, 0.13f * s, 0.14f * s),
            At(0.44f * s, 0.92f * s, 0.104f * s, 0.105f * s, 0.12f * s), At(0.52f * s, 0.955f * s, 0.106f * s, 0.1f * s, 0.1f * s),
            At(0.61f * s, 0.94f * s, 0.086f * s, 0.084f * s, 0.08f * s),
            At(0.68f * s, 0.905f * s, 0.052f * s, 0.055f * s, 0.05f * s), At(0.78f * s, 0.885f * s, 0.038f * s, 0.042f * s, 0.036f * s),
            At(0.815f * s, 0.885f * s, 0.026f * s, 0.028f * s, 0.026f * s), At(0.82f * s, 0.885f * s, 0.003f, 0.003f, 0.003f));
        maker.Legs(fur, fur, front: true, [0.115f, 0.07f, 0.04f, 0.035f, 0.042f], 1.25f, 0.03f * s);
        maker.Legs(fur, fur, front: false, [0.165f, 0.1f, 0.042f, 0.034f, 0.04f], 1.25f, 0.03f * s);
        maker.Ears(Paints.Plain(dark), new Vector3(0.066f, 1.01f, 0.49f) * s, new Vector3(0.088f, 1.14f, 0.48f) * s, 0.038f * s);
        // The wolf gets 0.058 here. The fox's brush makes it 0.058 * 0.7 * 2.2, about 0.09, in
        // spite of the smaller body.
        maker.Tail(fur, 0.03f * s, (curled ? 0.042f : 0.058f) * s * brush);
        return (maker.Skeleton, maker.Model);
    }

    /// <param name="tusks">The colour of the tusks; null for a tame pig.</param>
    public static (Skeleton, ModelBuilder) Pig(Color coat, Color below, Color? tusks = null, float tuskLength = 1)
    {
        // A colour for the tusks makes the pig a boar, which also means a dark snout, raised ears,
        // a thicker tail and bristles.
        bool wild = tusks != null;
        var maker = new BeastMaker(new()
        {
            Back = 0.82f,
            Hips = -0.4f,
            Chest = 0.3f,
            Neck = new(0.42f, 0.62f),
            Neck1 = new(0.52f, 0.62f),
            Head = new(0.6f, 0.62f),
            Stance = 0.12f,
            Tail = 0.22f,
            TailDown = 0.6f,
            Elbow = 0.48f,
            Knee = 0.5f,
            Wrist = 0.24f,
            Hock = 0.28f,
        });
        var fur = Fur(coat, below, 0.18f, 0.1f);
        maker.Trunk(fur,
            (-0.62f, 0.56f, 0.03f, 0.04f, 0.04f), (-0.58f, 0.55f, 0.15f, 0.16f, 0.15f), (-0.42f, 0.54f, 0.22f, 0.22f, 0.21f),
            (-0.12f, 0.53f, 0.235f, 0.24f, 0.245f), (0.16f, 0.54f, 0.23f, 0.27f, 0.24f),
            (0.36f, 0.56f, 0.2f, 0.25f, 0.22f), (0.5f, 0.56f, 0.13f, 0.15f, 0.14f), (0.54f, 0.56f, 0.01f, 0.02f, 0.02f));
        Paint face = spot =>
            PaintEye(Paints.Mix(fur(spot), wild ? Paints.Hex(0x2D2320) : Paints.Hex(0xD98880), Curves.Smooth(0.9f, 0.92f, spot.Position.Z)),
                spot, new(0.7f, 0.66f), 0.013f);
        maker.HeadAndNeck(face, 10,
            At(0.32f, 0.57f, 0.15f, 0.2f, 0.19f), At(0.5f, 0.6f, 0.15f, 0.17f, 0.17f), At(0.62f, 0.6f, 0.135f, 0.14f, 0.15f),
            At(0.74f, 0.57f, 0.09f, 0.1f, 0.1f), At(0.84f, 0.535f, 0.056f, 0.065f, 0.06f), At(0.92f, 0.52f, 0.05f, 0.055f, 0.052f),
            At(0.935f, 0.52f, 0.046f, 0.05f, 0.048f), At(0.937f, 0.52f, 0.003f, 0.003f, 0.003f));
        var hoof = Paints.Plain(Paints.Hex(0x2B2320));
        maker.Legs(fur, hoof, front: true, [0.16f, 0.1f, 0.06f, 0.045f, 0.055f]);
        maker.Legs(fur, hoof, front: false, [0.21f, 0.125f, 0.06f, 0.045f, 0.055f]);
        // Wild ears rise to 0.84 and lean back; tame ones end lower and 0.08 in front of their
        // root, so they flop forwards.
        maker.Ears(Paints.Plain(coat.Times(0.85f)),
            new(0.09f, 0.72f, 0.58f), new(0.15f, wild ? 0.84f : 0.78f, wild ? 0.56f : 0.66f), 0.045f);
        maker.Tail(fur, 0.014f, wild ? 0.022f : 0.012f);
        if (tusks is { } ivory)
        {
            maker.Mane(Strands(Paints.Hex(0x2A211E)), 0.03f, (new(0, 0.76f, -0.2f), 0.03f, 0.01f), (new(0, 0.81f, 0.1f), 0.07f, 0.01f),
                (new(0, 0.8f, 0.35f), 0.08f, 0.01f), (new(0, 0.75f, 0.55f), 0.05f, 0.01f), (new(0, 0.7f, 0.66f), 0.01f, 0.01f));
            // The length changes the thickness and the height of the tip. With 2 the tip is at
            // 0.52 + 0.16 = 0.68 instead of 0.6, while the root stays in the jaw.
            maker.Horn(Paints.Plain(ivory), 0.013f * tuskLength,
                new(0.05f, 0.49f, 0.84f), new(0.085f, 0.52f, 0.88f), new(0.09f, 0.52f + 0.08f * tuskLength, 0.88f));
        }

        return (maker.Skeleton, maker.Model);
    }

    /// <summary>
    /// Multiplies the five numbers alike, so size and position change together and the rings keep
    /// fitting one another. The result is a new array.
    /// </summary>
    private static (float, float, float, float, float)[] Scaled(
        float scale, params (float A, float B, float C, float D, float E)[] rings) =>
        Array.ConvertAll(rings, ring => (ring.A * scale, ring.B * scale, ring.C * scale, ring.D * scale, ring.E * scale));

    /// <summary>
    /// Lays a grid round the body with one spot in each cell. The result is the share of the spot's
    /// colour, at most 0.85, so a little of the coat shows through.
    /// </summary>
    private static float Spots(Spot spot)
    {
        // Cells are 1 / 12 long in z and a quarter radian wide around an axis at y 0.95. Angle 0
        // is straight up, so the jump in the angle lies under the belly, where the deer asks for
        // no spots.
        var point = new Vector2(spot.Position.Z * 12, MathF.Atan2(spot.Position.X, spot.Position.Y - 0.95f) * 4);
        var cell = new Vector2(MathF.Floor(point.X), MathF.Floor(point.Y));
        // Sine and cosine move the spot by up to 0.2 of a cell, so the grid doesn't show. The
        // centre stays between 0.3 and 0.7, so with a radius of 0.2 the spot keeps off the cell's
        // border, where it would be cut.
        return 0.85f * Paints.Edge(
            0.2f - (point - cell - new Vector2(0.5f) - 0.2f * new Vector2(MathF.Sin(cell.Y * 5), MathF.Cos(cell.X * 7))).Length(), 0.08f);
    }

    private static float Stripes(Spot spot)
    {
        // Distance from the middle and height tilt the stripes down the flanks, and the noise
        // bends them. Along z alone they repeat every 2π / 34, about 0.185.
        float around = MathF.Abs(spot.Position.X) * 3 + (0.9f - spot.Position.Y) * 1.2f, wave = Curves.Noise(spot.Position * 5) * 1.6f;
        // A sine above 0.42 is dark, roughly a third of each period. Below y 0.5 the limit is
        // 0.92, which leaves about an eighth, so the stripes grow thin on the legs.
        return Paints.Edge(
            MathF.Sin(spot.Position.Z * 34 + around * 4 + wave) - 0.42f - 0.5f * Curves.Smooth(0.7f, 0.5f, spot.Position.Y), 0.18f);
    }

    /// <summary>Straps around the head, reins to the saddle, and on festive horses bells on the breast.</summary>
    private static void Bridle(BeastMaker maker, Color leather, Color? bell)
    {
        var onHead = Skins.To(maker.Skeleton, Joints.Head);
        // One strap goes round the nose, the other round the cheeks, both a little wider than the
        // head there. At z 1.185 the head reaches about 0.073 sideways and the strap 0.077; with a
        // thicker head the strap would sink into the skin.
        foreach (var (z, y, side, up, down, lean) in new[] { (1.185f, 1.724f, 0.077f, 0.128f, 0.128f, -0.3f),
            (0.985f, 1.876f, 0.1f, 0.157f, 0.15f, -0.3f) })
        {
            var direction = Vector3.Normalize(new Vector3(0, -lean, 1));
            var band = new Loft(new Vector3(0, 1, 0.35f),
                [new(new Vector3(0, y, z) - direction * 0.014f, side, up, down),
                    new(new Vector3(0, y, z) + direction * 0.014f, side, up, down)], direction);
            maker.Model.Add(new(band.Point, 10, 1) { Paint = Paints.Plain(leather), Skin = onHead, Detail = 0.6f });
        }

        // The reins hang between head and saddle, so they are bound to the joints from spine to
        // head and stretch as the neck moves. Bound to a single joint, one end would come loose.
        var reins = Skins.Along(maker.Skeleton, 0.15f, Joints.Spine, Joints.Chest, Joints.Neck, Joints.Neck1, Joints.Head);
        foreach (float sign in new[] { -1f, 1f })
        {
            var rein = new Loft(Vector3.UnitY, [new(new(sign * 0.08f, 1.69f, 1.18f), 0.008f), new(new(sign * 0.14f, 1.56f, 0.9f), 0.008f),
                new(new(sign * 0.17f, 1.52f, 0.55f), 0.008f), new(new(sign * 0.06f, 1.62f, 0.2f), 0.008f)]);
            maker.Model.Add(new(rein.Point, 3, 1) { RowStops = rein.Rows(1), Paint = Paints.Plain(leather), Skin = reins, Detail = 0.4f });
        }

        if (bell is { } gold)
            foreach (float x in new[] { -0.12f, -0.06f, 0, 0.06f, 0.12f })
            {
                // The squares of x bend the row round the breast: the middle bell hangs at y 1.08
                // and z 0.72, the outer ones at about y 1.17 and z 0.69.
                var at = new Vector3(x, 1.08f + x * x * 6, 0.72f - x * x * 2);
                var ball = new Loft(Vector3.UnitZ, [new(at + new Vector3(0, 0.03f, 0), 0.004f), new(at + new Vector3(0, 0.012f, 0), 0.024f),
                    new(at - new Vector3(0, 0.014f, 0), 0.024f), new(at - new Vector3(0, 0.03f, 0), 0.002f)]);
                maker.Model.Add(new(ball.Point, 5, 1)
                {
                    RowStops = ball.Rows(),
                    Paint = Paints.Plain(gold),
                    Skin = Skins.To(maker.Skeleton, Joints.Chest),
                    Detail = 0.5f
                });
            }
    }

    /// <summary>
    /// Takes z before y, unlike a vector, and sets x to 0, so the ring is centred in the animal's
    /// middle plane. Up and down are separate because a body may be deeper on one side of its axis.
    /// </summary>
    internal static Ring At(float z, float y, float side, float up, float down) => new(new(0, y, z), side, up, down);

    /// <summary>Fur with another colour on the belly and, up to a height, on the legs.</summary>
    internal static Paint Fur(Color coat, Color below, float height, float soft) => spot =>
        Paints.Cloth(Paints.Mix(coat, below, Math.Max(Curves.Smooth(-0.3f, -0.85f, spot.Normal.Y) * Curves.Smooth(height, height + soft,
            spot.Position.Y), Curves.Smooth(height + soft, height - soft, spot.Position.Y))), 0.1f)(spot);

    /// <summary>
    /// The brightness stays between 0.57 and 1.13. U times 50 makes about eight strands, the inner
    /// sine lets them wave along V, and surfaces that look up are lighter.
    /// </summary>
    internal static Paint Strands(Color hair) =>
        spot => hair.Times(0.85f + 0.16f * MathF.Sin(spot.U * 50 + 3 * MathF.Sin(spot.V * 7)) + 0.12f * spot.Normal.Y);

    private static Paint Blaze(Paint fur, Color coat) => spot =>
    {
        var (position, color) = (spot.Position, fur(spot));
        if (position.Z < 0.95f)
            return color;
        // Dark muzzle, eyes and nostrils, a white mark down the nose.
        color = Paints.Mix(color, coat.Times(0.5f), Curves.Smooth(1.18f, 1.34f, position.Z));
        // Nostrils and mouth are placed by z and y, so they are left out within 0.03 of the
        // middle, where they would run across the nose.
        if (MathF.Abs(position.X) > 0.03f)
        {
            var dark = Paints.Hex(0x120D0B);
            var nostril = new Vector2(position.Z - 1.348f, position.Y - 1.628f);
            // The two diagonals are the axes of an ellipse, which reaches about 0.031 up and
            // forwards from its centre and 0.019 across.
            color = Paints.Mix(color, dark,
                Paints.Edge(0.026f - new Vector2((nostril.X + nostril.Y) * 0.6f, (nostril.X - nostril.Y) * 0.95f).Length(), 0.006f));
            // Turns the axes by about 22 degrees at the corner of the mouth: along goes forwards
            // and down, across is the distance from that line. Only a positive along is drawn, so
            // the mouth doesn't run on into the cheek.
            float along = (position.Z - 1.252f) * 0.92f - (position.Y - 1.599f) * 0.38f,
                across = (position.Z - 1.252f) * 0.38f + (position.Y - 1.599f) * 0.92f;
            color = Paints.Mix(color, dark, along > 0 ? Paints.Edge(0.005f - MathF.Abs(across), 0.004f) : 0);
        }
        // The mark needs three things: at most 0.018 from the middle, a surface that looks up or
        // ahead, and a z between about 1.0 and 1.3. Without the second it would also appear under
        // the jaw.
        color = Paints.Mix(color, Paints.Hex(0xE9E2D6), Paints.Edge(0.018f - MathF.Abs(position.X), 0.006f)
            * (spot.Normal.Y + spot.Normal.Z > 0.6f ? 1 : 0) * Curves.Smooth(0.98f, 1.02f, position.Z)
            * Curves.Smooth(1.34f, 1.28f, position.Z));
        return PaintEye(color, spot, new(1.05f, 1.862f), 0.021f);
    };

    /// <summary>
    /// The eye is given as (z, y), and the position's x plays no part, so one call paints both
    /// sides of the head.
    /// </summary>
    internal static Color PaintEye(Color color, in Spot spot, Vector2 eye, float size)
    {
        // Height counts 1.25 times, which flattens the eye: a size of 0.021 reaches 0.021 forwards
        // but only 0.017 up.
        float distance = new Vector2(spot.Position.Z - eye.X, (spot.Position.Y - eye.Y) * 1.25f).Length();
        // Near the middle of the head, surfaces that face up or ahead can have the eye's z and y
        // too. They would get a smear of it, so only those turned sideways are painted.
        if (MathF.Abs(spot.Normal.X) < 0.35f)
            return color;
        color = Paints.Mix(color, color.Times(0.5f), Curves.Bump(0, size * 2.2f, distance));
        color = Paints.Mix(color, Paints.Hex(0x1B1412), Paints.Edge(size - distance, size * 0.15f));
        // The glint sits forwards and above the centre, by 0.2 and 0.35 of the size. It comes
        // last, since the dark disc would hide it.
        return Paints.Mix(color, Color.White, Paints.Edge(
            size * 0.3f - new Vector2(spot.Position.Z - eye.X - size * 0.2f, spot.Position.Y - eye.Y - size * 0.35f).Length(),
            size * 0.15f));
    }
}
