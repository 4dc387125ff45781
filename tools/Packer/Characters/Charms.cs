/*
 * Describes the floating charms and builds their models. Each entry of Charm.All pairs a name and
 * a look with a recipe, which does nothing until Make is called with a CharmMaker; it then stacks
 * shapes on that maker, whose Skeleton and Model hold the result. The maker binds the charm itself
 * to the body bone and, through Hang, a tassel to a second bone. Most shapes are given as rings of
 * height and half width that a Loft joins into a surface, and a Paint colours each spot from its
 * position or its U and V.
 */
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>A small object that floats beside a role.</summary>
/// <param name="Name">Below "Prefabs/Mark/".</param>
/// <param name="Glow">The colour of its glowing edges.</param>
/// <param name="Brightness">The factor for its own colour; above 1 it seems to shine.</param>
/// <param name="Specular">How much sunlight it reflects: nearly 0 for paper.</param>
internal sealed record Charm(string Name, Action<CharmMaker> Make, Color Glow, float Brightness = 1, float Specular = 0.25f)
{
    public static readonly IReadOnlyList<Charm> All =
    [
        new("mark_seal_jade", maker => Seal(maker, Paints.Hex(0x6FB598), Paints.Hex(0xC9E8D6), Paints.Hex(0xB8392E)), Paints.Hex(0x9FF0CB)),
        new("mark_seal_gold", maker => Seal(maker, Paints.Hex(0xA5302A), Paints.Hex(0xE9C069), Paints.Hex(0xD9A441)), Paints.Hex(0xFFC46A)),
        new("mark_sword_moon",
            maker => Sword(maker, Paints.Hex(0x5E9BE0), Paints.Hex(0xDDF0FF), Paints.Hex(0xA9B8C9), Paints.Hex(0x2F5A9E)),
            Paints.Hex(0x8CC0FF), 1.25f),
        new("mark_sword_ember",
            maker => Sword(maker, Paints.Hex(0xE8552B), Paints.Hex(0xFFD58A), Paints.Hex(0xC9963F), Paints.Hex(0x8A2320)),
            Paints.Hex(0xFF8A3C), 1.35f),
        new("mark_lantern_paper", PaperLantern, Paints.Hex(0xFF9A40), 1.35f, 0.02f),
        new("mark_lantern_lotus", LotusLantern, Paints.Hex(0xFFB7D2), 1.25f, 0.04f),
    ];

    /// <summary>A seal that says "river" on each side, with a knob to hold it by.</summary>
    private static void Seal(CharmMaker maker, Color stone, Color carving, Color cord)
    {
        // The grain depends on position alone, so it runs on without a seam from the block to the
        // pictures that Sides lays over it.
        Paint grain = spot => stone.Times(0.94f + (0.12f * Curves.Noise(spot.Position * 9)));
        maker.Block(grain, 0.95f, (0.288f, 0.01f), (0.284f, 0.17f), (0.3f, 0.202f), (0.33f, 0.215f), (0.59f, 0.215f),
            (0.62f, 0.202f), (0.636f, 0.17f), (0.632f, 0.01f));
        // The picture is 0.28 wide, twice the last argument, which turns U and V into metres from
        // its middle. It lies 0.002 before the stone's face at 0.215, or the two would coincide.
        maker.Sides(spot => Paints.Mix(grain(spot), carving, River((spot.U - 0.5f) * 0.28f, (spot.V - 0.5f) * 0.28f)),
            0.217f, 0.46f, 0.14f);
        maker.Block(Paints.Plain(carving), 0.95f, (0.625f, 0.15f), (0.635f, 0.162f), (0.655f, 0.162f), (0.665f, 0.15f), (0.667f, 0.01f));
        maker.Block(spot => stone.Times(0.85f + (0.4f * Curves.Smooth(0.66f, 0.9f, spot.Position.Y))), 0.15f,
            (0.66f, 0.13f), (0.69f, 0.128f), (0.74f, 0.08f), (0.8f, 0.052f), (0.83f, 0.06f), (0.88f, 0.088f),
            (0.94f, 0.07f), (0.97f, 0.02f), (0.972f, 0.001f));
        maker.Hang(cord, carving, new(0, 0.29f, 0));
    }

    /// <summary>The sign for "river": three brush strokes in a frame.</summary>
    private static float River(float x, float y)
    {
        // Positive only where the larger of |x| and |y| is within 0.006 of 0.125. That draws a
        // square outline which stays inside the picture's edge at 0.14.
        float frame = Paints.Edge(0.006f - MathF.Abs(Math.Max(MathF.Abs(x), MathF.Abs(y)) - 0.125f));
        // The left stroke bends outwards by up to 0.02 towards its foot. Scaling y by 1.3 shortens
        // the middle one to 0.088 / 1.3, about 0.068, each way from the centre.
        float left = Stroke(x + 0.062f + (0.02f * Curves.Smooth(0.02f, -0.09f, y)), y, 0.014f), middle = Stroke(x, y * 1.3f, 0.012f),
            right = Stroke(x - 0.066f, y, 0.015f);
        return Math.Max(frame, Math.Max(left, Math.Max(middle, right)));
    }

    private static float Stroke(float x, float y, float width) => Paints.Edge(width - MathF.Abs(x)) * Paints.Edge(0.088f - MathF.Abs(y));

    /// <summary>A sword of light that points down.</summary>
    private static void Sword(CharmMaker maker, Color edge, Color core, Color metal, Color cord)
    {
        Paint light = spot => Paints.Mix(edge, core,
            Curves.Smooth(0.032f, 0.012f, MathF.Abs(spot.Position.X)) * Curves.Smooth(-0.1f, 0.25f, spot.Position.Y));
        maker.Flat(light, 0.012f, (-0.08f, 0.001f), (0.04f, 0.034f), (0.3f, 0.043f), (0.62f, 0.046f));
        maker.Flat(Paints.Plain(metal), 0.028f, (0.6f, 0.05f), (0.63f, 0.125f), (0.655f, 0.13f), (0.675f, 0.045f));
        // Adding U to six turns of V winds the band as a spiral. Going once round adds one whole
        // period, so the pattern meets itself at the seam.
        maker.Round(Paints.Plain(cord).Over(spot => Paints.Edge(MathF.Sin(((spot.V * 6) + spot.U) * MathF.Tau) - 0.5f, 0.3f), metal),
            (0.66f, 0.027f), (0.84f, 0.024f));
        maker.Round(Paints.Plain(metal), (0.835f, 0.01f), (0.845f, 0.04f), (0.88f, 0.042f), (0.9f, 0.002f));
        maker.Hang(cord, metal, new(0.075f, 0.83f, 0), 0.7f);
    }

    private static void PaperLantern(CharmMaker maker)
    {
        Color fire = Paints.Hex(0xFFC870), paper = Paints.Hex(0xD23F1E), gold = Paints.Hex(0xE3BC6A);
        Paint lit = spot =>
        {
            // The ribs are 1/16 apart. At a height of 0.40625, 16 times that is 6.5, its fraction
            // less 0.5 is 0, and the rib is at its darkest. Dividing by 16 turns the distance back
            // into metres.
            float rib = 0.3f * Paints.Edge(0.004f - MathF.Abs((((spot.Position.Y * 16) % 1) - 0.5f) / 16), 0.003f);
            return Paints.Mix(paper, fire, 0.85f * Curves.Smooth(0.2f, 0.04f, MathF.Abs(spot.Position.Y - 0.49f))).Times(1 - rib);
        };
        // The paper stays open at both ends; the gold caps, slightly wider, overlap and close
        // them.
        maker.Round(Branch(lit, Paints.Hex(0x7A2418)),
            (0.29f, 0.11f), (0.32f, 0.17f), (0.4f, 0.235f), (0.51f, 0.255f), (0.62f, 0.235f), (0.7f, 0.17f), (0.73f, 0.11f));
        maker.Round(Paints.Plain(gold), (0.26f, 0.01f), (0.262f, 0.115f), (0.3f, 0.125f), (0.302f, 0.02f));
        maker.Round(Paints.Plain(gold),
            (0.718f, 0.02f), (0.72f, 0.125f), (0.76f, 0.115f), (0.775f, 0.03f), (0.84f, 0.012f), (0.9f, 0.014f), (0.902f, 0.001f));
        maker.Hang(Paints.Hex(0xC23B2A), gold, new(0, 0.26f, 0));
    }

    /// <summary>Twigs with blossoms, painted around the lantern.</summary>
    private static Paint Branch(Paint paper, Color ink) => spot =>
    {
        var color = paper(spot);
        // The twig is repeated three times round the lantern. In each third it climbs from 0.42 to
        // about 0.63 while its half thickness shrinks from 0.0132 to 0.0022.
        float around = spot.U * 3 % 1, twig = 0.42f + (0.2f * around) + (0.03f * MathF.Sin(around * 13));
        color = Paints.Mix(color, ink, 0.8f * Paints.Edge(0.011f * (1.2f - around) - MathF.Abs(spot.Position.Y - twig)));
        foreach (var (at, up) in (ReadOnlySpan<(float, float)>)[(0.25f, 0.05f), (0.45f, -0.045f), (0.62f, 0.045f), (0.85f, 0.03f)])
        {
            // A third of the widest girth is about 0.53, so the factor 0.5 turns the step around
            // into metres and keeps the blossoms round.
            var offset = new Vector2((around - at) * 0.5f, spot.Position.Y - (0.42f + (0.2f * at) + up));
            // The cosine has five peaks in a full turn: petals reach 0.027 and the notches between
            // them 0.015.
            float petals = 0.021f + (0.006f * MathF.Cos(5 * MathF.Atan2(offset.Y, offset.X)));
            color = Paints.Mix(color, Paints.Hex(0xFFF3E0), Paints.Edge(petals - offset.Length()));
        }
        return color;
    };

    private static void LotusLantern(CharmMaker maker)
    {
        Color tip = Paints.Hex(0xE8618F), heart = Paints.Hex(0xFFF0DC), leaf = Paints.Hex(0x5FA37C), gold = Paints.Hex(0xE3BC6A);
        foreach (var (petals, from, reach, top, wide) in (ReadOnlySpan<(int, float, float, float, float)>)[(7, 0.5f, 0.31f, 0.55f, 0.1f),
            (7, 0, 0.23f, 0.68f, 0.09f), (5, 0.3f, 0.11f, 0.76f, 0.07f)])
        {
            for (int i = 0; i < petals; i++)
            {
                // A start of 0.5 shifts the outer row by half a petal, about 26 degrees, so that
                // its petals show between those of the next row.
                float angle = (i + from) / petals * MathF.Tau;
                Vector3 outwards = new(MathF.Cos(angle), 0, MathF.Sin(angle));
                Paint petal = spot =>
                    Paints.Mix(heart, tip, Curves.Smooth(0.25f, 1, spot.V)).Times(1 - (0.1f * MathF.Abs(MathF.Sin(spot.U * 40))));
                maker.Petal(petal, outwards,
                    [(0.05f, 0.34f, 0.03f), (reach * 0.75f, 0.4f, wide),
                        (reach, (0.4f + top) / 2, wide * 0.95f), (reach * 0.94f, top, 0.002f)]);
            }
        }
        maker.Round(Paints.Plain(Paints.Hex(0xFFF6C8)), (0.4f, 0.01f), (0.43f, 0.06f), (0.5f, 0.065f), (0.6f, 0.03f), (0.66f, 0.002f));
        maker.Round(Paints.Plain(leaf), (0.3f, 0.01f), (0.31f, 0.1f), (0.35f, 0.13f), (0.37f, 0.02f));
        maker.Round(Paints.Plain(gold), (0.27f, 0.01f), (0.275f, 0.05f), (0.305f, 0.05f), (0.31f, 0.01f));
        maker.Hang(tip, gold, new(0, 0.27f, 0));
    }
}

/// <summary>Builds the model of a charm: upright, about a metre high, and facing z.</summary>
internal sealed class CharmMaker
{
    public const string Body = "charm";
    public const string Tassel = "tassel";

    private readonly Skin _body;

    /// <summary>
    /// The bone must be added before the skin can refer to it. Skeleton is already set, as property
    /// initialisers run before this body.
    /// </summary>
    public CharmMaker()
    {
        Skeleton.Add(Body, null, Vector3.Zero);
        _body = Skins.To(Skeleton, Body);
    }

    public Skeleton Skeleton { get; } = new();

    public ModelBuilder Model { get; } = new() { OcclusionDistance = 0.15f };

    public void Round(Paint paint, params (float Height, float Radius)[] rings) => Block(paint, 0, rings);

    /// <param name="square">1 is nearly a box.</param>
    public void Block(Paint paint, float square, params (float Height, float HalfWidth)[] rings) =>
        Add(new(Vector3.UnitZ, Array.ConvertAll(rings,
            ring => new Ring(new(0, ring.Height, 0), ring.HalfWidth, ring.HalfWidth, ring.HalfWidth, square))),
            20, paint, _body);

    /// <summary>A square picture on each of four sides.</summary>
    public void Sides(Paint paint, float distance, float height, float halfWidth)
    {
        foreach (var facing in (ReadOnlySpan<Vector3>)[Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitX, -Vector3.UnitZ])
        {
            // For the side that faces z this gives -x, the right hand of a viewer who looks at it
            // in left-handed axes. The reverse order would mirror the sign.
            var right = Vector3.Cross(facing, Vector3.UnitY);
            Vector3 Point(float u, float v) =>
                (facing * distance) + (right * ((u - 0.5f) * 2 * halfWidth)) + new Vector3(0, height + ((v - 0.5f) * 2 * halfWidth), 0);
            Model.Add(new(Point, 1, 1) { Paint = paint, Skin = _body, Facing = facing, BlocksLight = false, Detail = 1.6f });
        }
    }

    /// <summary>
    /// The thickness never exceeds the ring's half width, so the sword's tip of 0.001 becomes a
    /// point and not an edge as thick as the blade.
    /// </summary>
    public void Flat(Paint paint, float halfThickness, params (float Height, float HalfWidth)[] rings) =>
        Add(new(Vector3.UnitZ, Array.ConvertAll(rings,
            ring => new Ring(new(0, ring.Height, 0), ring.HalfWidth, Math.Min(halfThickness, ring.HalfWidth),
                Math.Min(halfThickness, ring.HalfWidth)))),
            12, paint, _body);

    /// <summary>
    /// Outwards must be level and of length 1, since Out is measured along it. The loft faces that
    /// way, so HalfWidth runs sideways.
    /// </summary>
    public void Petal(Paint paint, Vector3 outwards, (float Out, float Height, float HalfWidth)[] rings) =>
        Add(new(outwards,
            Array.ConvertAll(rings, ring => new Ring((outwards * ring.Out) + new Vector3(0, ring.Height, 0), ring.HalfWidth, 0.01f,
                0.01f))),
            8, paint, _body);

    /// <summary>A knot with a tassel, which sways by itself.</summary>
    public void Hang(Color silk, Color knot, Vector3 from, float size = 1)
    {
        // The bone sits at the point of suspension, so the tassel can swing about it. Its name is
        // fixed, so hang only one tassel on a maker.
        Skeleton.Add(Tassel, Body, from);
        Skin skin = Skins.To(Skeleton, Tassel);
        Hang(Paints.Plain(silk), (0, 0.009f), (-0.06f, 0.009f));
        Hang(Paints.Plain(knot), (-0.045f, 0.004f), (-0.055f, 0.026f), (-0.085f, 0.026f), (-0.1f, 0.012f));
        Hang(spot => silk.Times(0.8f + (0.35f * MathF.Abs(MathF.Sin(spot.U * 40))) + (0.1f * spot.V)),
            (-0.09f, 0.01f), (-0.105f, 0.03f), (-0.2f, 0.036f), (-0.32f, 0.046f), (-0.325f, 0.004f));

        // Hides the method of the same name. Size scales both the offsets and the radii: at 0.7
        // the tassel ends 0.2275 below its start.
        void Hang(Paint paint, params (float Height, float Radius)[] rings) =>
            Add(new(Vector3.UnitZ,
                Array.ConvertAll(rings, ring => new Ring(from + new Vector3(0, ring.Height * size, 0), ring.Radius * size))),
                10, paint, skin);
    }

    private void Add(Loft loft, int columns, Paint paint, Skin skin) =>
        Model.Add(new(loft.Point, columns, 1) { RowStops = loft.Rows(1), Paint = paint, Skin = skin });
}
