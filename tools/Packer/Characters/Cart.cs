/*
 * Models a two-wheeled cart and gives it a skeleton with one bone for the body and one for each
 * wheel. Make is the way in: it lets MakeBody build the floor, benches, cage and banner, then adds
 * each wheel's bone and has MakeWheel build around it. Rod and Box make most of the surfaces.
 * Sizes are in metres, with the ground at y = 0 and z pointing ahead, so that of the whole cart
 * only the shafts and the yoke reach past the origin.
 */
using System.Linq;
using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>
/// The cart of an escort, behind an animal that stands at the origin: a bench for the driver, one for two guards, and room for a prisoner.
/// </summary>
internal static class Cart
{
    public const string Body = "cart";

    /// <summary>
    /// The floor's upper side. Benches, cage, rails and banner are measured from here, so a change
    /// lifts them together but leaves the wheels and the yoke where they are.
    /// </summary>
    private const float FloorHeight = 0.86f;
    private const float BenchHeight = FloorHeight + 0.4f;
    private const float FrontZ = -1.25f;
    private const float BackZ = -4.05f;
    private const float HalfWidth = 0.72f;
    private const float WheelRadius = 0.7f;
    private const float AxleZ = -2.75f;

    private static readonly Paint s_oak = Paints.Cloth(Paints.Hex(0x9A7048), 0.16f);
    private static readonly Paint s_dark = Paints.Cloth(Paints.Hex(0x5A3E2A), 0.12f);
    private static readonly Paint s_lacquer = Paints.Cloth(Paints.Hex(0xA8392B), 0.08f);

    public static IReadOnlyList<(string Bone, float Side)> Wheels { get; } = [("wheel.L", -1), ("wheel.R", 1)];

    /// <summary>The points at which riders are attached by their feet, under the names that the game looks for.</summary>
    public static IReadOnlyList<(string Name, Vector3 Position)> AttachmentPoints { get; } =
    [
        ("RidePoint", new(0, FloorHeight, -1.85f)), ("RidePoint1", new(0, FloorHeight, -1.85f)),
        ("RidePoint2", new(-0.34f, FloorHeight, -2.85f)), ("RidePoint3", new(0.34f, FloorHeight, -2.85f)),
        ("PrisonerPoint", new(0, FloorHeight, -3.55f)),
    ];

    public static (Skeleton, ModelBuilder) Make()
    {
        var skeleton = new Skeleton();
        // This bone must exist before a skin is bound to it and before the wheels name it as their
        // parent.
        skeleton.Add(Body, null, Vector3.Zero);
        var model = new ModelBuilder();
        MakeBody(model, Skins.To(skeleton, Body));
        foreach (var (bone, side) in Wheels)
        {
            // The hub is as high as the wheel's radius, so the rim just touches the ground.
            skeleton.Add(bone, Body, new(side * (HalfWidth + 0.14f), WheelRadius, AxleZ));
            MakeWheel(model, Skins.To(skeleton, bone), skeleton[bone]);
        }
        return (skeleton, model);
    }

    private static void MakeBody(ModelBuilder model, Skin skin)
    {
        Box(model, skin, s_oak, new(-HalfWidth, FloorHeight - 0.09f, BackZ), new(HalfWidth, FloorHeight, FrontZ));
        // Each box runs from 0.2 behind z to 0.16 before it. The second ends at -3.1, just short
        // of the cage's front at -3.12, so move them together.
        foreach (float z in (ReadOnlySpan<float>)[-1.9f, -2.9f])
            Box(model, skin, s_dark, new(-HalfWidth + 0.06f, FloorHeight, z - 0.2f), new(HalfWidth - 0.06f, BenchHeight, z + 0.16f));
        Rod(model, skin, s_dark, 0.05f, new(-HalfWidth - 0.2f, WheelRadius, AxleZ), new(HalfWidth + 0.2f, WheelRadius, AxleZ));
        foreach (float x in (ReadOnlySpan<float>)[-HalfWidth, HalfWidth])
        {
            Box(model, skin, s_oak, new(x - 0.03f, FloorHeight, BackZ), new(x + 0.03f, FloorHeight + 0.24f, -1.7f));
            Rod(model, skin, s_lacquer, 0.035f, new(x, FloorHeight + 0.56f, BackZ - 0.1f), new(x, FloorHeight + 0.56f, -1.6f));
            foreach (float z in (ReadOnlySpan<float>)[BackZ + 0.04f, -2.9f, -1.74f])
                Rod(model, skin, s_lacquer, 0.04f, new(x, FloorHeight - 0.1f, z), new(x, FloorHeight + 0.64f, z));

            // The shafts end in the yoke on the animal's neck.
            Rod(model, skin, s_dark, 0.045f,
                new(x * 0.8f, FloorHeight - 0.1f, FrontZ - 0.4f), new(x * 0.66f, 1.02f, -0.4f), new(x * 0.5f, 1.3f, 0.66f));
        }
        Rod(model, skin, s_lacquer, 0.055f,
            new(-0.44f, 1.28f, 0.62f), new(-0.2f, 1.46f, 0.62f), new(0.2f, 1.46f, 0.62f), new(0.44f, 1.28f, 0.62f));
        MakeCage(model, skin);
        MakeBanner(model, skin, new(HalfWidth, FloorHeight, BackZ + 0.04f));
    }

    /// <summary>The prisoner kneels in it, behind the guards' bench.</summary>
    private static void MakeCage(ModelBuilder model, Skin skin)
    {
        const float front = -3.12f, back = BackZ + 0.06f, halfWidth = HalfWidth - 0.08f, top = FloorHeight + 1.3f;
        const int gapsAcross = 6, gapsAlong = 4;
        // Bar 0 gives -0.64, bar 3 gives 0 and bar 6 gives 0.64. The 2f keeps the division from
        // dropping its fraction.
        foreach (float z in (ReadOnlySpan<float>)[front, back])
            for (int bar = 0; bar <= gapsAcross; bar++)
                Bar(halfWidth * (2f * bar / gapsAcross - 1), z, isCorner: bar is 0 or gapsAcross);
        // The corner bars already stand, so the sides leave out both ends.
        foreach (float x in (ReadOnlySpan<float>)[-halfWidth, halfWidth])
            for (int bar = 1; bar < gapsAlong; bar++)
                Bar(x, float.Lerp(front, back, bar / (float)gapsAlong), isCorner: false);
        Box(model, skin, s_dark, new(-halfWidth - 0.06f, top, back - 0.06f), new(halfWidth + 0.06f, top + 0.07f, front + 0.06f));

        void Bar(float x, float z, bool isCorner) =>
            Rod(model, skin, isCorner ? s_dark : s_oak, isCorner ? 0.045f : 0.02f, new(x, FloorHeight, z), new(x, top, z));
    }

    private static void MakeBanner(ModelBuilder model, Skin skin, Vector3 foot)
    {
        Rod(model, skin, s_dark, 0.025f, foot, foot + new Vector3(0, 2.4f, 0));
        // u runs from the pole to the tip and v upwards. At u = 0 the cloth is 0.8 high and lies
        // against the pole; at u = 1 it is 0.048 high, a metre behind and 0.12 lower.
        Vector3 Cloth(float u, float v) =>
            foot + new Vector3(0.07f * u * MathF.Sin(u * 7), 1.95f + (v - 0.5f) * 0.8f * (1 - 0.94f * u) - 0.12f * u, -u);
        // The same sheet is added twice with opposite facings, so that it shows from both sides.
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            model.Add(new(Cloth, 6, 1)
            {
                Paint = s_lacquer.Band(0, 0.14f, Paints.Gold).Band(0.86f, 1, Paints.Gold),
                Skin = skin,
                Facing = Vector3.UnitX * side,
                BlocksLight = false
            });
    }

    private static void MakeWheel(ModelBuilder model, Skin skin, Vector3 hub)
    {
        const int spokes = 10;
        Vector3 Outwards(float turns) => new(0, MathF.Sin(turns * MathF.Tau), MathF.Cos(turns * MathF.Tau));
        // u goes round the wheel and v round the tube: v = 0 gives the full radius of 0.7, v = 0.5
        // gives 0.6. The spokes end at 0.64, inside the tube, so no gap shows.
        Vector3 Rim(float u, float v) =>
            hub + Outwards(u) * (WheelRadius - 0.05f + 0.05f * MathF.Cos(v * MathF.Tau)) + Vector3.UnitX * 0.05f * MathF.Sin(v * MathF.Tau);
        model.Add(new(Rim, 20, 5) { Paint = s_dark, Skin = skin });
        Rod(model, skin, s_lacquer, 0.11f, hub - Vector3.UnitX * 0.1f, hub + Vector3.UnitX * 0.1f);
        for (int spoke = 0; spoke < spokes; spoke++)
            Rod(model, skin, s_oak, 0.026f, hub, hub + Outwards(spoke / (float)spokes) * (WheelRadius - 0.06f));
    }

    /// <summary>
    /// The first and last point must differ, or the direction has no length and normalizing it
    /// gives no number.
    /// </summary>
    private static void Rod(ModelBuilder model, Skin skin, Paint paint, float radius, params Vector3[] points)
    {
        var direction = Vector3.Normalize(points[^1] - points[0]);
        // The loft needs a direction that isn't nearly parallel to the rod, so rods along x, such
        // as the axle and the yoke, take z.
        var across = MathF.Abs(direction.X) > 0.9f ? Vector3.UnitZ : Vector3.UnitX;
        // A tiny ring 0.01 beyond each end closes the tube.
        var rod = new Loft(across, [new(points[0] - direction * 0.01f, 0.001f), .. points.Select(point => new Ring(point, radius)),
            new(points[^1] + direction * 0.01f, 0.001f)]);
        model.Add(new(rod.Point, 6, 1) { RowStops = rod.Rows(), Paint = paint, Skin = skin, Detail = 0.5f });
    }

    private static void Box(ModelBuilder model, Skin skin, Paint paint, Vector3 min, Vector3 max)
    {
        Vector3[] axes = [Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ];
        for (int face = 0; face < 6; face++)
        {
            // Faces 0 to 2 lie at min and 3 to 5 at max. Face 4 is the top: its normal is y, u
            // runs along z and v along x. Min must be below max on each axis, or the sides face
            // inwards.
            var (normal, along, across, isFar) = (axes[face % 3], axes[(face + 1) % 3], axes[(face + 2) % 3], face >= 3);
            Vector3 Point(float u, float v) => min + (max - min) * (along * u + across * v + (isFar ? normal : Vector3.Zero));
            model.Add(new(Point, 1, 1) { Paint = paint, Skin = skin, Facing = isFar ? normal : -normal });
        }
    }
}
