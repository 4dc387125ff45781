using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>
/// The proportions of a four-legged animal, from which its skeleton follows. Lengths are in metres, and the front is at positive z.
/// </summary>
public sealed record BeastFrame
{
    /// <summary>The height of the back.</summary>
    public required float Back { get; init; }

    /// <summary>Positions along the body: z for hips and chest, z and height for the two neck joints and the head.</summary>
    public required float Hips { get; init; }

    public required float Chest { get; init; }

    public required Vector2 Neck { get; init; }

    public required Vector2 Neck1 { get; init; }

    public required Vector2 Head { get; init; }

    /// <summary>Half the distance between the legs.</summary>
    public required float Stance { get; init; }

    /// <summary>The heights of the leg joints, as fractions of the back's height.</summary>
    public float Elbow { get; init; } = 0.6f;

    public float Wrist { get; init; } = 0.32f;

    public float Knee { get; init; } = 0.6f;

    public float Hock { get; init; } = 0.35f;

    /// <summary>The length of the tail's two bones together, and their slope downwards.</summary>
    public float Tail { get; init; } = 0.3f;

    public float TailDown { get; init; } = 0.8f;

    public Skeleton MakeSkeleton()
    {
        var skeleton = new Skeleton();
        float spineHeight = Back * 0.82f;
        skeleton.Add(Joints.Root, null, new(0, spineHeight, Hips));
        skeleton.Add(Joints.Pelvis, Joints.Root, new(0, spineHeight, Hips));
        skeleton.Add(Joints.Spine, Joints.Root, new(0, spineHeight, float.Lerp(Hips, Chest, 0.35f)));
        skeleton.Add(Joints.Chest, Joints.Spine, new(0, spineHeight, float.Lerp(Hips, Chest, 0.75f)));
        skeleton.Add(Joints.Neck, Joints.Chest, new(0, Neck.Y, Neck.X));
        skeleton.Add(Joints.Neck1, Joints.Neck, new(0, Neck1.Y, Neck1.X));
        skeleton.Add(Joints.Head, Joints.Neck1, new(0, Head.Y, Head.X));
        var tail = new Vector3(0, Back * 0.93f, Hips - Back * 0.2f);
        var tailBone = Vector3.Normalize(new(0, -TailDown, -1)) * Tail / 2;
        skeleton.Add(Joints.Tail, Joints.Pelvis, tail);
        skeleton.Add(Joints.Tail1, Joints.Tail, tail + tailBone);
        foreach (var (side, sign) in new[] { ("L", -1f), ("R", 1f) })
        {
            float x = sign * Stance;
            skeleton.Add(Joints.UpperArm(side), Joints.Chest, new(x, Back * 0.74f, Chest - Back * 0.02f));
            skeleton.Add(Joints.Forearm(side), Joints.UpperArm(side), new(x, Back * Elbow, Chest - Back * 0.1f));
            skeleton.Add(Joints.Hand(side), Joints.Forearm(side), new(x, Back * Wrist, Chest - Back * 0.04f));
            skeleton.Add(Joints.Paw($"F{side}"), Joints.Hand(side), new(x, Back * 0.045f, Chest - Back * 0.02f));
            skeleton.Add(Joints.Thigh(side), Joints.Pelvis, new(x, Back * 0.78f, Hips));
            skeleton.Add(Joints.Calf(side), Joints.Thigh(side), new(x, Back * Knee, Hips + Back * 0.1f));
            skeleton.Add(Joints.Foot(side), Joints.Calf(side), new(x, Back * Hock, Hips - Back * 0.1f));
            skeleton.Add(Joints.Paw($"B{side}"), Joints.Foot(side), new(x, Back * 0.045f, Hips - Back * 0.06f));
        }

        return skeleton;
    }
}

/// <summary>Builds the mesh of a four-legged animal.</summary>
public sealed class BeastMaker(BeastFrame frame)
{
    /// <summary>The u of a paw's columns. Among them are the grooves between its four toes, and the middle of each toe.</summary>
    private static readonly float[] s_toes =
        [0, 0.12f, 0.24f, 0.32f, 0.365f, 0.4167f, 0.4598f, 0.5f, 0.5402f, 0.5833f, 0.635f, 0.68f, 0.76f, 0.88f, 1];

    public BeastFrame Frame => frame;

    public Skeleton Skeleton { get; } = frame.MakeSkeleton();

    public ModelBuilder Model { get; } = new() { OcclusionDistance = 0.6f };

    private Loft? _trunk;

    /// <summary>The body from the rump to the breast.</summary>
    /// <param name="rings">The centre's z and height, half the width, and how far it reaches up and down.</param>
    public void Trunk(Paint paint, params (float Z, float Y, float Side, float Up, float Down)[] rings)
    {
        _trunk = new Loft(Vector3.UnitY,
            rings.Select(ring => new Ring(new(0, ring.Y, ring.Z), ring.Side, ring.Up, ring.Down)), Vector3.UnitZ);
        Model.Add(new(_trunk.Point, 14, 1) { RowStops = _trunk.Rows(), Paint = paint, Skin = BodySkin() });
    }

    /// <summary>Neck and head in one, from inside the breast to the nose.</summary>
    public void HeadAndNeck(Paint paint, int columns, params Ring[] rings)
    {
        var loft = new Loft(new Vector3(0, 1, 0.35f), rings);
        Model.Add(new(loft.Point, columns, 1)
        {
            RowStops = loft.Rows(),
            Paint = paint,
            BlendDistance = frame.Back * 0.08f,
            Detail = 1.3f,
            Skin = Skins.Along(Skeleton, frame.Back * 0.07f, Joints.Chest, Joints.Neck, Joints.Neck1, Joints.Head),
        });
    }

    /// <summary>Two legs with hooves or paws.</summary>
    /// <param name="girths">Radii at the shoulder, the elbow, above and below the wrist, and at the foot, as fractions of the back's
    /// height.</param>
    /// <param name="toes">How far they reach beyond the foot; 0 for a hoof.</param>
    public void Legs(Paint paint, Paint foot, bool front, float[] girths, float paw = 1, float toes = 0)
    {
        foreach (string side in new[] { "L", "R" })
        {
            string[] bones = front
                ? [Joints.UpperArm(side), Joints.Forearm(side), Joints.Hand(side), Joints.Paw($"F{side}")]
                : [Joints.Thigh(side), Joints.Calf(side), Joints.Foot(side), Joints.Paw($"B{side}")];
            Vector3[] joints = [.. bones.Select(bone => Skeleton[bone])];
            float b = frame.Back, inwards = -MathF.Sign(joints[0].X) * b * 0.035f;
            Ring Flat(Vector3 centre, float radius, float depth) => new(centre, radius * 0.72f * b, radius * depth * b, radius * depth * b);
            var loft = new Loft(Vector3.UnitZ,
            [
                Flat(joints[0] + new Vector3(inwards, b * 0.06f, 0), girths[0] * 0.8f, 1.25f),
                Flat(joints[0] + new Vector3(inwards * 0.4f, -b * 0.04f, 0), girths[0], 1.2f), Flat(joints[1], girths[1], 1.15f),
                Flat(Vector3.Lerp(joints[1], joints[2], 0.6f), girths[2], 1.1f), Flat(joints[2], girths[2] * 0.98f, 1.15f),
                Flat(Vector3.Lerp(joints[2], joints[3], 0.4f), girths[3], 1.1f),
                Flat(Vector3.Lerp(joints[2], joints[3], 0.88f), girths[3] * 1.12f, 1.15f), Flat(joints[3], girths[3] * 1.05f, 1.1f),
            ], -Vector3.UnitY);
            Model.Add(new(loft.Point, 8, 1)
            {
                RowStops = loft.Rows(),
                Paint = paint,
                BlendDistance = b * 0.09f,
                Skin = Skins.Along(Skeleton, b * 0.05f, [front ? Joints.Chest : Joints.Pelvis, .. bones])
            });
            var end = toes > 0 ? Paw(joints[3], girths[4] * b * paw, toes) : Hoof(joints[3], girths[4] * b * paw);
            Model.Add(new(end.Point, 8, 1)
            {
                ColumnStops = toes > 0 ? s_toes : Patch.Even(8),
                RowStops = end.Rows(),
                Paint = toes > 0 ? Toes(foot) : foot,
                Skin = Skins.To(Skeleton, bones[3]),
                Detail = 0.7f
            });
        }
    }

    /// <summary>It widens down to the ground.</summary>
    private static Loft Hoof(Vector3 ankle, float size)
    {
        var ground = ankle with { Y = 0 };
        return new(Vector3.UnitZ,
            [new(ankle * new Vector3(1, 1.27f, 1), size * 0.72f), new(Vector3.Lerp(ankle, ground, 0.45f), size * 0.95f),
                new(ground + new Vector3(0, 0.002f, 0), size * 1.08f, size * 1.1f, size * 1.02f), new(ground, 0.002f)], -Vector3.UnitY);
    }

    /// <summary>Round and low, with four toes in front.</summary>
    private static Loft Paw(Vector3 ankle, float size, float toes)
    {
        Ring At(float height, float width, float ahead, float behind) =>
            new(ankle with { Y = ankle.Y * height }, size * width, size + (toes * ahead), size * behind);
        return new(Vector3.UnitZ,
            [new(ankle * new Vector3(1, 1.27f, 1), size * 0.72f), At(0.8f, 1, 0.5f, 0.95f), At(0.42f, 1.25f, 1.2f, 1.05f),
                At(0.08f, 1.1f, 1, 0.9f), new(ankle with { Y = 0 }, 0.002f)], -Vector3.UnitY)
        {
            Relief = (u, v) => size * (0.17f - (0.34f * BetweenToes(u))) * Curves.Smooth(0.25f, 0.5f, v) * Curves.Smooth(1, 0.8f, v)
        };
    }

    private static Paint Toes(Paint paint) =>
        spot => paint(spot).Times(1 - (0.6f * Curves.Smooth(0.5f, 1, BetweenToes(spot.U)) * Curves.Smooth(0.3f, 0.5f, spot.V)));

    /// <summary>1 in the grooves between the toes, 0 in the middle of a toe, and 0.5 where there are no toes.</summary>
    private static float BetweenToes(float u)
    {
        var (across, ahead) = MathF.SinCos((u - 0.5f) * MathF.Tau);
        return float.Lerp(0.5f, 1 - MathF.Abs(MathF.Sin(across * MathF.Tau)), Curves.Smooth(0.1f, 0.5f, ahead));
    }

    public void Ears(Paint paint, Vector3 root, Vector3 tip, float width)
    {
        foreach (float sign in new[] { -1f, 1f })
        {
            Vector3 from = root with { X = root.X * sign }, to = tip with { X = tip.X * sign };
            var loft = new Loft(new Vector3(sign * 0.3f, 0, 1), [new(from, width * 0.7f, width * 0.3f, width * 0.4f),
                new(Vector3.Lerp(from, to, 0.4f), width, width * 0.25f, width * 0.5f), new(to, 0.002f)]);
            Model.Add(
                new(loft.Point, 5, 1) { RowStops = loft.Rows(), Paint = paint, Skin = Skins.To(Skeleton, Joints.Head), Detail = 0.7f });
        }
    }

    /// <summary>A pair of horns or antlers: tapering curves through points.</summary>
    public void Horn(Paint paint, float radius, params Vector3[] points)
    {
        foreach (float sign in new[] { -1f, 1f })
        {
            var loft = new Loft(Vector3.UnitZ, points.Select(
                (point, i) => new Ring(point with { X = point.X * sign },
                    Math.Max(0.002f, radius * (1 - i / (points.Length - 1f) * 0.92f)))));
            Model.Add(
                new(loft.Point, 5, 1) { RowStops = loft.Rows(), Paint = paint, Skin = Skins.To(Skeleton, Joints.Head), Detail = 0.7f });
        }
    }

    public void Tail(Paint paint, float radius, float tuftRadius, float length = 1)
    {
        Vector3 from = Skeleton[Joints.Tail], direction = (Skeleton[Joints.Tail1] - from) * 2 * length;
        Ring At(float t, float radius) => new(from + direction * t + new Vector3(0, 0, -0.06f * MathF.Sin(t * 3) * frame.Tail), radius);
        var root = new Ring(from + new Vector3(0, -0.01f, 0.08f) * frame.Back, radius * 0.8f);
        var loft = new Loft(-Vector3.UnitZ,
            [root, At(0.1f, radius), At(0.45f, float.Lerp(radius, tuftRadius, 0.7f)), At(0.75f, tuftRadius), At(0.95f, tuftRadius * 0.6f),
                At(1.02f, 0.002f)],
            direction);
        Model.Add(new(loft.Point, 7, 1)
        {
            RowStops = loft.Rows(),
            Paint = paint,
            Skin = Skins.Along(Skeleton, frame.Tail * 0.15f, Joints.Pelvis, Joints.Tail, Joints.Tail1)
        });
    }

    /// <summary>A crest of hair through points.</summary>
    public void Mane(Paint paint, float thickness, params (Vector3 Root, float Height, float Hang)[] points)
    {
        var shape = (float u, float v) =>
        {
            float position = v * (points.Length - 1);
            int i = Math.Min((int)position, points.Length - 2);
            var (a, c) = (points[i], points[i + 1]);
            float t = position - i, height = float.Lerp(a.Height, c.Height, t), hang = float.Lerp(a.Hang, c.Hang, t);
            var root = Vector3.Lerp(a.Root, c.Root, t);
            // Up from one side of the crest, over it, and down the other side.
            float over = (u - 0.5f) * 2, ragged = 1 + 0.25f * MathF.Cos(v * (points.Length * 4 - 4) * MathF.PI);
            return root + new Vector3(MathF.Sin(over * 1.5f) * (thickness * 0.6f + hang * 0.45f),
                height * (1 - over * over) - hang * over * over * ragged, 0);
        };
        Model.Add(new(shape, 6, points.Length * 4 - 4)
        {
            Paint = paint,
            Facing = Vector3.UnitY,
            Skin = Skins.Along(Skeleton, frame.Back * 0.07f, Joints.Chest, Joints.Neck, Joints.Neck1, Joints.Head)
        });
    }

    /// <summary>A cloth over the back, between two positions along the body, from 0 to 1.</summary>
    /// <param name="reach">The part of the girth that it covers.</param>
    public void Cover(Paint paint, float from, float to, float reach, float thickness, int columns = 10, int rows = 4)
    {
        var trunk = _trunk ?? throw new InvalidOperationException("there is no trunk to cover");
        var shape = (float u, float v) =>
        {
            float around = 0.5f + (u - 0.5f) * reach, along = float.Lerp(from, to, v);
            var (point, middle) = (trunk.Point(around, along), (trunk.Point(0, along) + trunk.Point(0.5f, along)) / 2);
            float rim = Math.Min(1, Math.Min(Math.Min(u, 1 - u), Math.Min(v, 1 - v)) * 14);
            return point + Vector3.Normalize(point - middle) * thickness * (0.3f + 0.7f * rim);
        };
        Model.Add(new(shape, columns, rows) { Paint = paint, Skin = BodySkin(), Facing = Vector3.UnitY, Detail = 1.3f });
    }

    public void Saddle(Color leather, Color cloth, Color trim, float seat)
    {
        Cover(Paints.Cloth(cloth).Hem(trim, 0.07f).Band(0, 0.08f, trim).Band(0.92f, 1, trim), 0.36f, 0.66f, 0.62f, 0.018f);
        var trunk = _trunk!;
        var shape = (float u, float v) =>
        {
            float along = float.Lerp(0.42f, 0.6f, v), around = 0.5f + (u - 0.5f) * 0.4f;
            // High in front and behind, low where one sits.
            float rise = 0.028f + 0.085f * MathF.Pow(MathF.Abs(v - 0.45f) * 1.9f, 2.4f) * (1 - 1.6f * MathF.Abs(u - 0.5f));
            return trunk.Point(around, along) + new Vector3(0, rise * seat, 0);
        };
        Model.Add(new(shape, 8, 6)
        {
            Paint = Paints.Cloth(leather).Hem(trim, 0.05f).Band(0, 0.07f, trim).Band(0.93f, 1, trim),
            Skin = BodySkin(),
            Facing = Vector3.UnitY,
            Detail = 1.4f
        });
    }

    private Skin BodySkin() => Skins.Along(Skeleton, frame.Back * 0.16f, Joints.Pelvis, Joints.Spine, Joints.Chest);
}
