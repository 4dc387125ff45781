/*
 * Builds trees, shrubs and water plants from tubes for the wood and flat cards for the leaves. The
 * table maps names to props that each hold a shape delegate, and Tree, Far or Small adds the
 * settings that a group has in common. A delegate runs only when it is called with a Solid; Pine,
 * Broad, Weeping and Shrub then leave foliage to Cloud, and Canes leaves it to BambooLeaves. Where
 * a shape draws from solid.Random, the order of the draws matters: an added draw changes
 * everything drawn after it.
 */
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>Trees and other plants, whose leaves are painted on cards.</summary>
internal static class Trees
{
    private static readonly Color s_wood = Rgb(0x8A6E58);
    /// <summary>
    /// One array is shared by all props from Tree and Far that don't replace it, so a change to its
    /// element would reach them all.
    /// </summary>
    private static readonly Footprint[] s_trunk = [new(0, 0, 0.9f, 0.9f)];

    /// <summary>
    /// Static fields are initialised from top to bottom, and Tree and Far read s_trunk while this
    /// table is filled. s_trunk must therefore stay above it, or the props would get null. The
    /// colours inside the lambdas are read only when a shape is built.
    /// </summary>
    public static readonly Dictionary<string, Prop> All = new()
    {
        ["Pine"] = Tree(solid => Pine(solid, 9, 0.5f, 6), clearance: 2.5f),
        ["PineLeaning"] = Tree(solid => Pine(solid, 7.5f, 2.2f, 5), clearance: 3),
        ["PineTall"] = Tree(solid => Fir(solid, 12, 2.6f), clearance: 2.5f),
        ["Camphor"] = Tree(solid => Broad(solid, 7.5f, 3.1f, LeafPicture.Broad, Rgb(0x86A650), Rgb(0x4E7A3C)), clearance: 3),
        ["Maple"] = Tree(solid => Broad(solid, 6.2f, 2.5f, LeafPicture.Maple, Rgb(0xE08A3C), Rgb(0xB2452B)), clearance: 2.5f),
        ["Ginkgo"] = Tree(solid => Broad(solid, 8.5f, 2.5f, LeafPicture.Maple, Rgb(0xF2CB58), Rgb(0xC99436)), clearance: 2.5f),
        ["Peach"] = Tree(solid => Broad(solid, 4.8f, 2.2f, LeafPicture.Blossom, Rgb(0xFFD0D2), Rgb(0xD98A9A)), clearance: 2),
        ["Willow"] = Tree(Weeping, clearance: 3),
        ["Bamboo"] = Tree(solid => Canes(solid, 7), clearance: 1.6f) with { Blocks = [new(0, 0, 1.6f, 1.6f)] },
        ["BambooGrove"] = Tree(solid => Canes(solid, 17), clearance: 2.9f) with { Blocks = [new(0, 0, 3.4f, 3.4f)] },
        ["Bush"] = Small(solid => Shrub(solid, 1.1f, LeafPicture.Bush, Rgb(0x7F9C4C), Rgb(0x4A6E38))),
        ["BushFlowering"] = Small(solid => Shrub(solid, 0.9f, LeafPicture.Blossom, Rgb(0xF0B4C4), Rgb(0x7E8E50))),
        ["Fern"] = Small(solid => Plants(solid, LeafPicture.Fern, 5, 0.7f, Rgb(0x7BA152))),
        ["Reeds"] = Small(solid => Plants(solid, LeafPicture.Reed, 9, 1.1f, Rgb(0xA9AE62))),
        ["LotusLeaves"] = Small(Lotus),

        // For woods on far hills: each is a few cards, and all of a region are merged.
        ["FarPine"] = Far(solid => FarTree(solid, 9, LeafPicture.Needles, Rgb(0x557A50), Rgb(0x2C4A3A))),
        ["FarTree"] = Far(solid => FarTree(solid, 7.5f, LeafPicture.Broad, Rgb(0x74944C), Rgb(0x3C603C))),
        ["FarMaple"] = Far(solid => FarTree(solid, 6.5f, LeafPicture.Maple, Rgb(0xA88C4C), Rgb(0x765434))),
        ["FarBamboo"] = Far(solid => FarTree(solid, 8.5f, LeafPicture.Bamboo, Rgb(0x7E9A5A), Rgb(0x4A7040))),
    };

    /// <summary>
    /// The two bamboo entries replace these Blocks by a "with" expression, because their canes
    /// cover more ground than one trunk.
    /// </summary>
    private static Prop Tree(Action<Solid> shape, float clearance) => new(shape) { Blocks = s_trunk, Clearance = clearance };

    private static Prop Far(Action<Solid> shape) => new(shape) { Blocks = s_trunk, Clearance = 1.9f, IsMerged = true };

    /// <summary>
    /// Sets no Blocks, unlike Tree and Far.
    /// </summary>
    private static Prop Small(Action<Solid> shape) => new(shape) { Size = StaticUnitType.Small, Clearance = 0.8f };

    /// <summary>An old pine: a bent trunk with flat clouds of needles.</summary>
    private static void Pine(Solid solid, float height, float lean, int clouds)
    {
        // The centre line of the trunk for t from 0 at the ground to 1 at the top. The lean grows
        // with t squared, so the foot stays upright, and the two sines have different rates, so
        // the bends don't lie in one plane. Branches and clouds use the same curve and so stay
        // attached when it changes.
        Vector3 Trunk(float t) => new(lean * t * t + 0.35f * MathF.Sin(t * 5), height * t, 0.4f * MathF.Sin(t * 3.6f));
        solid.Tube([(new(0, -0.5f, 0), 0.42f), (Trunk(0.08f), 0.3f), (Trunk(0.3f), 0.24f), (Trunk(0.55f), 0.18f), (Trunk(0.8f), 0.12f),
            (Trunk(0.97f), 0.05f)], 7, Strip.Bark, Rgb(0x9C6F55));
        // Needs at least two clouds, because t divides by clouds - 1.
        for (int i = 0; i < clouds; i++)
        {
            // Clouds climb from t = 0.42 to 0.98 and move closer to the trunk, from 2.18 to 0.27
            // away. A turn of 2.4 radians is close to the golden angle, so that no cloud sits
            // right above the one before it.
            float t = 0.42f + 0.56f * i / (clouds - 1f), angle = i * 2.4f + 0.7f, distance = (1.06f - t) * 3.4f;
            var from = Trunk(t - 0.05f);
            var centre = Trunk(t) + new Vector3(MathF.Cos(angle) * distance, 0.25f, MathF.Sin(angle) * distance);
            // A cloud this close to the trunk needs no branch. With five or six clouds that is
            // only the last one, at 0.27; the one before it is still 0.75 or 0.65 away. The middle
            // of a branch is lowered by 0.15 to make it sag.
            if (distance > 0.6f)
                solid.Tube([(from, 0.1f), (Vector3.Lerp(from, centre, 0.6f) - new Vector3(0, 0.15f, 0), 0.07f), (centre, 0.03f)], 5,
                    Strip.Bark, Rgb(0x9C6F55), closed: false);
            Cloud(solid, centre, 1.9f - t * 0.6f, 0.5f, 11, LeafPicture.Needles, Rgb(0x7C9C58), Rgb(0x3C6247), size: 0.95f);
        }
    }

    /// <summary>A tall tree of the woods: rings of hanging branches, smaller towards the top.</summary>
    private static void Fir(Solid solid, float height, float width)
    {
        solid.Tube([(new(0, -0.5f, 0), 0.36f), (new(0, height * 0.3f, 0), 0.26f), (new(0, height * 0.95f, 0), 0.04f)], 7,
            Strip.Bark, s_wood);
        const int rings = 8;
        for (int ring = 0; ring < rings; ring++)
        {
            // The rings run from 0.22 to 0.98 of the height, just past the end of the trunk at
            // 0.95, so needles cover its tip. The radius shrinks to 16% of the width, give or take
            // a tenth at random.
            float t = ring / (rings - 1f), radius = width * (1 - 0.84f * t) * (0.9f + 0.2f * solid.Random.NextSingle()),
                y = height * (0.22f + 0.76f * t);
            // Integer division drops one card on every second ring: 7, 7, 6, 6, 5, 5, 4, 4.
            int cards = 7 - ring / 2;
            for (int i = 0; i < cards; i++)
            {
                // Each ring is turned by half a card's step more for each ring below it, so that
                // cards tend to cover the gaps underneath.
                var (sine, cosine) = MathF.SinCos((i + ring * 0.5f) * MathF.Tau / cards);
                // Half the way from the trunk to the tip. The card's middle lies here and its up
                // vector is the reverse, so its top edge meets the trunk at height y and its lower
                // edge hangs at the full radius, 0.42 of the radius lower.
                var outwards = new Vector3(cosine, -0.42f, sine) * radius * 0.5f;
                var side = new Vector3(-sine, 0, cosine) * (radius * 0.34f + 0.35f);
                var color = Color.Lerp(Rgb(0x35553F), Rgb(0x6E9058), t * 0.7f + 0.3f * solid.Random.NextSingle());
                solid.Leaf(new Vector3(0, y, 0) + outwards, side, -outwards, LeafPicture.Needles, color, new(0, y - radius * 0.5f, 0));
            }
        }
    }

    /// <summary>
    /// A round tree: a short trunk to a fork, and from there one branch to each of six clouds. The
    /// same method makes the camphor, maple, ginkgo and peach, which differ only in size, leaf
    /// picture and colours.
    /// </summary>
    private static void Broad(Solid solid, float height, float width, Rect leaves, Color bright, Color dark)
    {
        var fork = new Vector3(0.15f, height * 0.36f, 0.1f);
        solid.Tube([(new(0, -0.5f, 0), 0.46f), (new(0, 0.3f, 0), 0.3f), (fork, 0.22f)], 7, Strip.Bark, s_wood, closed: false);
        const int clouds = 6;
        for (int i = 0; i < clouds; i++)
        {
            // Five clouds stand around the trunk and the last is on its axis as the top. For a
            // height of 7.5 the five lie at 4.5, 5.1, 5.7, 4.5 and 5.1, and the top one at 6.15.
            float angle = i * 2.399f, distance = i == clouds - 1 ? 0 : width * 0.56f;
            var centre = new Vector3(MathF.Cos(angle) * distance,
                height * (0.6f + (i == clouds - 1 ? 0.22f : 0.08f * (i % 3))), MathF.Sin(angle) * distance);
            solid.Tube([(fork, 0.15f), (Vector3.Lerp(fork, centre, 0.55f) + new Vector3(0, -0.1f, 0), 0.09f), (centre, 0.03f)], 5,
                Strip.Bark, s_wood, closed: false);
            // All six clouds get the same crown centre, so their cards relate to one crown and not
            // to six separate balls.
            Cloud(solid, centre, width * 0.55f, width * 0.42f, 15, leaves, bright, dark,
                size: width * 0.3f, crownCentre: new(0, height * 0.55f, 0));
        }
    }

    /// <summary>Cards with leaves on an ellipsoid, lighter above.</summary>
    private static void Cloud(
        Solid solid, Vector3 centre, float width, float height, int cards, Rect leaves, Color bright,
        Color dark, float size, Vector3? crownCentre = null)
    {
        for (int i = 0; i < cards; i++)
        {
            // Goes down the unit sphere in even steps of height, with ring as the horizontal
            // radius there. With 15 cards, up runs from 0.94 to -0.64, so the underside stays
            // open. Max keeps a rounding error from reaching the square root as a negative number.
            float up = 1 - 1.7f * (i + 0.5f) / cards, ring = MathF.Sqrt(MathF.Max(0, 1 - up * up));
            // The start angle depends on the cloud's X, so that clouds of one tree don't repeat
            // the same pattern.
            var (sine, cosine) = MathF.SinCos(i * 2.399963f + centre.X * 3);
            var direction = new Vector3(cosine * ring, up, sine * ring);
            var position = centre + direction * new Vector3(width, height, width) * 0.8f;
            // One draw sets the size, the tilt and the colour together, so larger cards are also
            // lighter.
            float random = solid.Random.NextSingle(), halfSize = size * (0.85f + 0.35f * random);
            // Cards are perpendicular to the direction from the centre, with a random tilt.
            var right = Vector3.Normalize(new Vector3(-sine, 0.35f * (random - 0.5f), cosine));
            // The added vector tips the card away from the exact tangent, so that neighbours don't
            // form a smooth shell.
            var upwards = Vector3.Normalize(Vector3.Cross(direction + new Vector3(0.3f * random, 0.25f, 0.2f), right));
            // Keeps the leaf picture upright. Without the added vector the cross product's Y would
            // be -ring before it is normalised, so the flip is the usual case; some cards near the
            // top, where ring is small, don't need it.
            if (upwards.Y < 0)
                upwards = -upwards;
            // The colour follows the height in the cloud: with 15 cards the weight of the bright
            // colour goes from about 0.26 below to 0.97 above, before the random part. Without a
            // crown centre, the lowest point of the ellipsoid is used; the subtraction belongs to
            // that fallback only.
            solid.Leaf(position, right * halfSize, upwards * halfSize, leaves,
                Color.Lerp(dark, bright, 0.55f + 0.45f * up + (random - 0.5f) * 0.35f),
                crownCentre ?? centre - new Vector3(0, height, 0));
        }
    }

    /// <summary>
    /// A willow: a small cloud covers the top of the trunk, and 34 long cards hang around it like a
    /// curtain.
    /// </summary>
    private static void Weeping(Solid solid)
    {
        const float height = 5.6f;
        solid.Tube([(new(0, -0.5f, 0), 0.5f), (new(0.1f, 1, 0), 0.34f), (new(0.35f, height * 0.55f, 0.1f), 0.27f),
            (new(0.2f, height * 0.85f, 0), 0.12f)], 7, Strip.Bark, s_wood);
        Cloud(solid, new(0.2f, height * 0.98f, 0), 1.9f, 0.7f, 14, LeafPicture.Broad, Rgb(0x8FA65C), Rgb(0x5F8048), size: 0.9f);
        for (int i = 0; i < 34; i++)
        {
            // The strands take turns on three circles, at 1.63, 2.27 and 2.9 from the middle. The
            // length is half of a card's height, as the card reaches that far above and below its
            // middle.
            float distance = 1 + 1.9f * ((i % 3 + 1) / 3f), length = 1.3f + 0.6f * solid.Random.NextSingle();
            var (sine, cosine) = MathF.SinCos(i * 2.399f);
            // The upper ends follow a dome: 5.84 high on the inner circle and 4.93 on the outer
            // one. An outer strand then ends between 1.1 and 2.3 above the ground.
            float top = height * 1.12f - distance * distance * 0.16f;
            var right = new Vector3(-sine, 0, cosine) * (0.75f + 0.2f * solid.Random.NextSingle());
            // The upper end leans towards the trunk, so the hanging end swings outwards.
            var up = new Vector3(-cosine * 0.14f, 1, -sine * 0.14f) * length;
            solid.Leaf(new(0.2f + cosine * distance, top - length, sine * distance), right, up, LeafPicture.Willow,
                Color.Lerp(Rgb(0x688848), Rgb(0x9BAE66), solid.Random.NextSingle()), new(0.2f, height * 0.4f, 0));
        }
    }

    private static void Canes(Solid solid, int canes)
    {
        for (int i = 0; i < canes; i++)
        {
            // The square root together with the golden angle spreads the canes evenly over a disc.
            // Seven canes reach 1.13 from the middle and 17 reach 1.78, so Clearance and Blocks in
            // the table depend on this count.
            float angle = i * 2.399f, distance = 0.1f + 0.42f * MathF.Sqrt(i), height = 7.5f + 3 * solid.Random.NextSingle();
            var foot = new Vector3(MathF.Cos(angle) * distance, 0, MathF.Sin(angle) * distance);
            var lean = new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle)) * (0.7f + solid.Random.NextSingle());
            // The lean grows with t squared, so a cane rises straight from its foot and bends
            // outwards near the tip.
            Vector3 At(float t) => foot + lean * t * t + new Vector3(0, height * t, 0);
            var color = Color.Lerp(Rgb(0x98AE62), Rgb(0x6F9050), solid.Random.NextSingle());
            solid.Tube([(foot - new Vector3(0, 0.4f, 0), 0.07f), (At(0.35f), 0.065f), (At(0.7f), 0.045f), (At(1), 0.012f)], 5,
                Strip.Plain, color, closed: false);
            // Starts at 0.42 to leave the lower part of the cane bare. The bunches get smaller
            // towards the tip.
            for (float t = 0.42f; t < 1.02f; t += 0.12f)
                BambooLeaves(solid, At(t), 0.95f - t * 0.3f, foot + new Vector3(0, height * 0.4f, 0) - lean);
        }
    }

    private static void BambooLeaves(Solid solid, Vector3 position, float size, Vector3 crownCentre)
    {
        float angle = solid.Random.NextSingle() * MathF.Tau;
        var (sine, cosine) = MathF.SinCos(angle);
        var color = Color.Lerp(Rgb(0x4C7440), Rgb(0x7F9C5C), solid.Random.NextSingle());
        // The card stands in an upright plane that runs outwards from the cane. Its middle is 0.6
        // of the size away but it is a full size wide to each side, so it crosses the cane by 0.4.
        solid.Leaf(position + new Vector3(cosine, -0.25f, sine) * size * 0.6f,
            new Vector3(cosine, -0.2f, sine) * size, new Vector3(0, 0.9f, 0) * size, LeafPicture.Bamboo, color, crownCentre);
    }

    private static void Shrub(Solid solid, float size, Rect leaves, Color bright, Color dark)
    {
        // Three overlapping clouds, each 0.12 of the size higher than the last. Their common crown
        // centre lies below the ground.
        for (int i = 0; i < 3; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * 2.2f);
            Cloud(solid, new(cosine * size * 0.45f, size * (0.42f + 0.12f * i), sine * size * 0.45f), size * 0.7f, size * 0.55f, 8,
                leaves, bright, dark, size * 0.55f, crownCentre: new(0, -size * 0.2f, 0));
        }
    }

    private static void Plants(Solid solid, Rect picture, int cards, float size, Color color)
    {
        for (int i = 0; i < cards; i++)
        {
            // Cards turn by 1.9 radians while their feet go round by 2.4, so they face in mixed
            // directions and the tuft has no empty side.
            var (sine, cosine) = MathF.SinCos(i * 1.9f);
            float random = 0.8f + 0.4f * solid.Random.NextSingle(), distance = i == 0 ? 0 : size * 0.5f;
            var foot = new Vector3(MathF.Cos(i * 2.4f) * distance, -0.05f, MathF.Sin(i * 2.4f) * distance);
            // The middle is raised by half the card's height, so the lower edge stays 0.05 below
            // the ground whatever the random height is.
            solid.Leaf(foot + new Vector3(0, size * random, 0), new Vector3(cosine, 0, sine) * size * 0.8f,
                new Vector3(sine * 0.1f, 1, 0) * size * random, picture, color.Bright(0.85f + 0.3f * random * 0.5f),
                foot - new Vector3(0, 2, 0));
        }
    }

    private static void Lotus(Solid solid)
    {
        for (int i = 0; i < 9; i++)
        {
            float angle = i * 2.399f, distance = 0.55f * MathF.Sqrt(i) * 1.25f, size = 0.38f + 0.22f * solid.Random.NextSingle();
            // Each leaf lies 0.012 higher than the one before, so that overlapping leaves don't
            // share a plane and flicker.
            var centre = new Vector3(MathF.Cos(angle) * distance, 0.05f + 0.012f * i, MathF.Sin(angle) * distance);
            var (sine, cosine) = MathF.SinCos(solid.Random.NextSingle() * MathF.Tau);
            solid.Leaf(centre, new Vector3(cosine, 0.03f, sine) * size, new Vector3(-sine, 0.03f, cosine) * size, LeafPicture.Lotus,
                Rgb(0x7DA35A).Bright(0.9f + 0.2f * size), centre - Vector3.UnitY * 3);
            // Only leaves 1 and 5 of the nine carry a flower.
            if (i % 4 != 1)
                continue;
            var bloom = centre + new Vector3(0.25f, 0.4f, 0);
            // Two upright cards at right angles, so the flower has width from all sides.
            solid.Leaf(bloom, new(0.22f, 0, 0.05f), new(0, 0.22f, 0), LeafPicture.Blossom, Rgb(0xFFC9D6), bloom - Vector3.UnitY);
            solid.Leaf(bloom, new(0.05f, 0, -0.22f), new(0, 0.22f, 0), LeafPicture.Blossom, Rgb(0xFFC9D6), bloom - Vector3.UnitY);
        }
    }

    private static void FarTree(Solid solid, float height, Rect leaves, Color bright, Color dark)
    {
        // The picture also selects the outline, as no other argument tells a pine from a broad
        // tree.
        bool isPine = leaves == LeafPicture.Needles;
        solid.Tube([(new(0, -1, 0), 0.26f), (new(0, height * 0.7f, 0), 0.1f)], 3, Strip.Bark, s_wood, closed: false);
        const int cards = 6;
        for (int card = 0; card < cards; card++)
        {
            // A pine narrows evenly from 3.36 to 0.36. Other trees bulge: 2.4 at the bottom, 3.3
            // near the middle and 2.3 at the top.
            float t = card / (cards - 1f), radius = isPine ? 3 * (1.12f - t) : 1.6f + 1.7f * MathF.Sin(0.5f + t * 2.2f);
            var (sine, cosine) = MathF.SinCos(card * 2.4f);
            var centre = new Vector3(cosine * radius * 0.3f, height * (0.24f + 0.6f * t), sine * radius * 0.3f);
            var up = new Vector3(cosine * 0.25f, 1, sine * 0.25f) * (isPine ? 1.8f : 1.9f);
            solid.Leaf(centre, new Vector3(-sine, 0, cosine) * (radius * 0.75f + 0.5f), up, leaves,
                Color.Lerp(dark, bright, 0.2f + 0.8f * t), new(0, height * 0.35f, 0));
        }
    }
}
