/*
 * Builds the skeletons and meshes of a crane and a hen. Crane and Hen each start with StartModel,
 * which returns the joints and a model without patches, then hand both to helpers that add patches
 * to that model, and return the pair. Legs and wings read their places from the joints, so
 * StartModel has to come first. Body and neck are lofted through rings written out as numbers, so
 * moving a joint changes how they bend but not where they are. Front is at positive z, and side L
 * at negative x.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>Birds that stand with folded wings, or fly.</summary>
internal static class Birds
{
    public static (Skeleton, ModelBuilder) Crane(float scale, bool flies)
    {
        var (white, black) = (Paints.Hex(0xDAD8D0), Paints.Hex(0x2A2A30));
        // The body height moves the root, spine, tail, wing and leg joints, so only legs and wings
        // sit higher in flight. The rings below are the same for both poses. Each neck entry is z,
        // then height.
        var (skeleton, model) = StartModel(scale, flies ? 0.86f : 0.78f, 0.2f, neck: [new(0.24f, 0.9f), new(0.36f, 1.1f), new(0.4f, 1.3f)]);
        float s = scale;
        var feathers = Paints.Cloth(white, 0.06f);
        // The rings run from tail to breast. Dividing the position by s lets the paint's limits be
        // written for scale 1, like the rings: black begins at z -0.3 and is full from -0.36
        // backwards.
        Body(skeleton, model, feathers.Over(spot => Curves.Smooth(-0.3f, -0.36f, spot.Position.Z / s), black), s,
            (-0.5f, 0.72f, 0.02f, 0.02f), (-0.36f, 0.76f, 0.1f, 0.08f), (-0.18f, 0.8f, 0.15f, 0.14f), (0.04f, 0.83f, 0.15f, 0.15f),
            (0.2f, 0.87f, 0.1f, 0.11f), (0.27f, 0.9f, 0.03f, 0.03f));
        Paint neck = spot =>
        {
            float y = spot.Position.Y / s;
            var color = Paints.Mix(feathers(spot), black, Curves.Smooth(0.95f, 1.0f, y) * Curves.Smooth(1.32f, 1.26f, y));
            // Two factors multiplied confine a colour to where both hold: here high on the head,
            // above about 1.36, and behind z 0.49, which leaves the beak out.
            color = Paints.Mix(color, Paints.Hex(0xB9342C),
                Curves.Smooth(1.36f, 1.375f, y) * Curves.Smooth(0.49f, 0.47f, spot.Position.Z / s));
            color = Beasts.PaintEye(color, spot, new Vector2(0.445f, 1.345f) * s, 0.009f * s);
            // The beak colour is mixed in last, so it covers whatever the earlier steps put in
            // front of z 0.495.
            return Paints.Mix(color, Paints.Hex(0x8A8560), Curves.Smooth(0.485f, 0.495f, spot.Position.Z / s)
                * Curves.Smooth(1.2f, 1.25f, y));
        };
        Neck(skeleton, model, neck, s, (0.16f, 0.86f, 0.085f), (0.27f, 0.94f, 0.056f), (0.35f, 1.08f, 0.036f), (0.37f, 1.22f, 0.03f),
            (0.4f, 1.33f, 0.036f), (0.455f, 1.345f, 0.03f), (0.5f, 1.335f, 0.013f), (0.62f, 1.3f, 0.002f));
        Legs(skeleton, model, Paints.Hex(0x3B3A3E), s, 0.011f, 0.06f);
        if (!flies)
        {
            FoldedWings(skeleton, model, white, black, s);
        }
        else
        {
            SpreadWings(skeleton, model, white, black, s);
            var cloth = Paints.Cloth(Paints.Hex(0x3F6E74)).Hem(Paints.Gold, 0.08f).Band(0, 0.1f, Paints.Gold).Band(0.9f, 1, Paints.Gold);
            // A sheet 0.26 wide and 0.24 long. Its middle is at 0.99, just above the body's top of
            // 0.83 + 0.15 = 0.98 at z 0.04. It drops by 0.2 * 0.35 = 0.07 at the sides and rises
            // by 0.05 at the front and back ends.
            model.Add(new((u, v) => new Vector3((u - 0.5f) * 0.26f, 0.99f - 0.2f * MathF.Pow(MathF.Abs(u - 0.5f) * 2, 2) * 0.35f
                + 0.05f * MathF.Pow(MathF.Abs(v - 0.5f) * 2, 3), -0.07f + 0.24f * v) * s, 6, 5)
            {
                Paint = cloth,
                Skin = Skins.To(skeleton, Joints.Spine),
                Facing = Vector3.UnitY,
            });
        }

        return (skeleton, model);
    }

    public static (Skeleton, ModelBuilder) Hen()
    {
        var (brown, dark, red) = (Paints.Hex(0xB5713C), Paints.Hex(0x4A3020), Paints.Hex(0xC23A2E));
        var (skeleton, model) = StartModel(1, 0.24f, 0.05f, neck: [new(0.08f, 0.3f), new(0.1f, 0.36f), new(0.12f, 0.41f)]);
        // The absolute x mirrors the speckles on both sides. The normal makes surfaces that face
        // up slightly lighter and those that face down slightly darker.
        Paint feathers = spot => Paints.Mix(brown, dark,
            0.4f * Paints.Edge(MathF.Sin(spot.Position.Z * 150 + MathF.Abs(spot.Position.X) * 60) * MathF.Sin(spot.Position.Y * 130),
                0.5f)).Times(1 + 0.08f * spot.Normal.Y);
        Body(skeleton, model, feathers, 1, (-0.17f, 0.31f, 0.02f, 0.03f), (-0.12f, 0.27f, 0.06f, 0.06f), (-0.04f, 0.25f, 0.082f, 0.08f),
            (0.05f, 0.25f, 0.08f, 0.085f), (0.11f, 0.28f, 0.05f, 0.06f), (0.135f, 0.29f, 0.005f, 0.005f));
        Paint neck = spot =>
        {
            var color = Paints.Mix(feathers(spot), Paints.Hex(0xD79A4E), Curves.Smooth(0.3f, 0.36f, spot.Position.Y));
            // Red is kept to the front of the head and below the beak's line. The beak colour
            // follows it, so it wins from z 0.156 on.
            color = Paints.Mix(color, red, Curves.Smooth(0.405f, 0.398f, spot.Position.Y) * Curves.Smooth(0.135f, 0.142f, spot.Position.Z));
            return Paints.Mix(Beasts.PaintEye(color, spot, new(0.136f, 0.424f), 0.0055f), Paints.Hex(0xE2B04A),
                Curves.Smooth(0.152f, 0.156f, spot.Position.Z));
        };
        Neck(skeleton, model, neck, 1, (0.05f, 0.28f, 0.055f), (0.085f, 0.33f, 0.036f), (0.1f, 0.38f, 0.026f), (0.118f, 0.418f, 0.027f),
            (0.145f, 0.42f, 0.018f), (0.16f, 0.413f, 0.008f), (0.18f, 0.405f, 0.001f));
        foreach (float facing in new[] { -1f, 1f })
        {
            // The comb is two sheets 0.006 apart, each facing outwards. The faster sine notches
            // its upper edge, and the slower one lowers it towards both ends.
            model.Add(new((u, v) => new(facing * 0.003f,
                0.44f + 0.03f * v * (0.7f + 0.3f * MathF.Sin(u * 15)) * MathF.Sin(0.3f + u * 2.5f), 0.085f + 0.065f * u), 6, 1)
                {
                    Paint = Paints.Plain(red),
                    Skin = Skins.To(skeleton, Joints.Head),
                    Facing = new(facing, 0, 0),
                    Detail = 0.7f
                });
            // The tail is two sheets that start inside the rump, 0.022 from the middle, and close
            // to 0.01 at the top. Height peaks near u 0.5 at 0.3 + 0.15 = 0.45, and the sheet
            // sweeps back to z -0.26.
            model.Add(new((u, v) => new(facing * (0.01f + 0.012f * (1 - v)), 0.3f + 0.15f * v * MathF.Sin(0.5f + u * 2.2f),
                -0.1f - 0.06f * u - 0.1f * v * u), 4, 3)
                {
                    Paint = spot => Paints.Mix(dark, Paints.Hex(0x33564A), spot.V),
                    Skin = Skins.To(skeleton, Joints.Tail),
                    Facing = new(facing, 0, 0)
                });
        }

        Legs(skeleton, model, Paints.Hex(0xD9A042), 1, 0.008f, 0.04f);
        // The wing shape is written at the crane's size, so 0.42 shrinks it to a length of 0.56 *
        // 0.42 = 0.235. Its root still comes from the hen's own joints, which are at scale 1.
        FoldedWings(skeleton, model, brown, dark, 0.42f);
        return (skeleton, model);
    }

    /// <summary>
    /// Wing and leg joints are placed by multiples of body and wing, all at scale 1 before s is
    /// applied. The neck needs at least three entries, for Neck, Neck1 and Head.
    /// </summary>
    private static (Skeleton, ModelBuilder) StartModel(float s, float body, float wing, Vector2[] neck)
    {
        var skeleton = new Skeleton();
        // Positions are in the model's space, not relative to the parent, and the helpers use them
        // directly as points of the mesh.
        skeleton.Add(Joints.Root, null, new Vector3(0, body, 0) * s);
        skeleton.Add(Joints.Spine, Joints.Root, new Vector3(0, body, 0) * s);
        skeleton.Add(Joints.Tail, Joints.Spine, new Vector3(0, body, -wing * 1.2f) * s);
        skeleton.Add(Joints.Neck, Joints.Spine, new Vector3(0, neck[0].Y, neck[0].X) * s);
        skeleton.Add(Joints.Neck1, Joints.Neck, new Vector3(0, neck[1].Y, neck[1].X) * s);
        skeleton.Add(Joints.Head, Joints.Neck1, new Vector3(0, neck[2].Y, neck[2].X) * s);
        foreach (var (side, sign) in new[] { ("L", -1f), ("R", 1f) })
        {
            skeleton.Add(Joints.Wing(side), Joints.Spine, new Vector3(sign * wing * 0.6f, body + wing * 0.45f, wing * 0.4f) * s);
            skeleton.Add(Joints.Wing1(side), Joints.Wing(side), new Vector3(sign * wing * 3f, body + wing * 0.45f, wing * 0.4f) * s);
            skeleton.Add(Joints.Thigh(side), Joints.Spine, new Vector3(sign * wing * 0.32f, body * 0.86f, 0) * s);
            skeleton.Add(Joints.Calf(side), Joints.Thigh(side), new Vector3(sign * wing * 0.32f, body * 0.5f, body * 0.03f) * s);
            skeleton.Add(Joints.Foot(side), Joints.Calf(side), new Vector3(sign * wing * 0.32f, body * 0.03f, 0) * s);
        }

        return (skeleton, new() { OcclusionDistance = 0.3f * s });
    }

    /// <summary>
    /// Up serves for both the upward and the downward reach. The whole body follows the spine joint
    /// alone, so it stays rigid.
    /// </summary>
    private static void Body(
        Skeleton skeleton, ModelBuilder model, Paint paint, float s, params (float Z, float Y, float Side, float Up)[] rings)
    {
        var loft = new Loft(Vector3.UnitY,
            rings.Select(ring => new Ring(new Vector3(0, ring.Y, ring.Z) * s, ring.Side * s, ring.Up * s, ring.Up * s)), Vector3.UnitZ);
        model.Add(new(loft.Point, 10, 1) { RowStops = loft.Rows(), Paint = paint, Skin = Skins.To(skeleton, Joints.Spine) });
    }

    /// <summary>
    /// The first rings should lie inside the body, so that the neck grows out of it without a gap.
    /// The last ones form the beak and shrink nearly to a point.
    /// </summary>
    private static void Neck(Skeleton skeleton, ModelBuilder model, Paint paint, float s, params (float Z, float Y, float Radius)[] rings)
    {
        var loft = new Loft(new Vector3(0, 0.5f, -1),
            rings.Select(ring => new Ring(new Vector3(0, ring.Y, ring.Z) * s, ring.Radius * s)), new Vector3(0, 1, 0.7f));
        model.Add(new(loft.Point, 8, 1) { RowStops = loft.Rows(), Paint = paint, BlendDistance = 0.05f * s, Detail = 1.4f,
            Skin = Skins.Along(skeleton, 0.06f * s, Joints.Spine, Joints.Neck, Joints.Neck1, Joints.Head) });
    }

    private static void Legs(Skeleton skeleton, ModelBuilder model, Color color, float s, float radius, float toe)
    {
        foreach (string side in new[] { "L", "R" })
        {
            Vector3 hip = skeleton[Joints.Thigh(side)], knee = skeleton[Joints.Calf(side)], foot = skeleton[Joints.Foot(side)];
            var loft = new Loft(Vector3.UnitZ,
            [
                new(hip, radius * 3.4f * s), new(Vector3.Lerp(hip, knee, 0.5f), radius * 1.6f * s), new(knee, radius * 1.25f * s),
                new(Vector3.Lerp(knee, foot, 0.5f), radius * 0.85f * s), new(foot, radius * s),
            ], -Vector3.UnitY);
            model.Add(new(loft.Point, 5, 1)
            {
                RowStops = loft.Rows(),
                Paint = Paints.Plain(color),
                Skin = Skins.Along(skeleton, 0.03f * s, Joints.Thigh(side), Joints.Calf(side), Joints.Foot(side)),
                Detail = 0.8f
            });
            // Three toes point forwards, half a radian apart, and one points straight back.
            foreach (float angle in new[] { -0.5f, 0, 0.5f, MathF.PI })
            {
                // Only the back toe's angle, pi, is above 3, so it alone gets half the length.
                var direction = new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle)) * toe * s * (angle > 3 ? 0.5f : 1);
                // The toe sinks as it goes out, and its tip ends at a tenth of the foot joint's
                // height, just above the ground at 0.
                var claw = new Loft(Vector3.UnitY,
                    [new(foot, radius * 0.9f * s), new(foot + direction * 0.6f - new Vector3(0, foot.Y * 0.6f, 0), radius * 0.7f * s),
                        new(foot + direction - new Vector3(0, foot.Y * 0.9f, 0), 0.001f)]);
                model.Add(new(claw.Point, 3, 1)
                {
                    RowStops = claw.Rows(),
                    Paint = Paints.Plain(color),
                    Skin = Skins.To(skeleton, Joints.Foot(side)),
                    Detail = 0.4f
                });
            }
        }
    }

    private static void FoldedWings(Skeleton skeleton, ModelBuilder model, Color feathers, Color tips, float s)
    {
        foreach (var (side, sign) in new[] { ("L", -1f), ("R", 1f) })
        {
            var root = skeleton[Joints.Wing(side)];
            // Here u runs down the wing and v backwards. The height shrinks from 0.24 in front to
            // 0.12 at the rear, while the sines bulge the middle away from the body.
            var shape = (float u, float v) =>
                root + new Vector3(sign * (0.035f + 0.05f * MathF.Sin(u * 2.6f) * MathF.Sin(0.4f + v * 2.5f)),
                    0.02f - 0.24f * (u - 0.15f) * (1 - 0.5f * v), 0.1f - 0.56f * v) * s;
            Paint paint = spot => Paints.Mix(feathers.Times(0.95f + 0.05f * MathF.Sin(spot.U * 40)), tips,
                Curves.Smooth(0.62f, 0.72f, spot.V));
            model.Add(new(shape, 4, 4) { Paint = paint, Skin = Skins.To(skeleton, Joints.Wing(side)), Facing = new(sign, 0.3f, 0) });
        }
    }

    /// <summary>An arm of short feathers, from which long ones fan out: backwards near the body, and outwards at the end.</summary>
    private static void SpreadWings(Skeleton skeleton, ModelBuilder model, Color feathers, Color tips, float s)
    {
        const int featherCount = 17;
        const float wingLength = 0.86f;
        foreach (var (side, sign) in new[] { ("L", -1f), ("R", 1f) })
        {
            // The shift towards the middle puts the crane's wing root at x 0.08, within the body's
            // half width of about 0.15, which hides the joint.
            var root = skeleton[Joints.Wing(side)] + new Vector3(-sign * 0.04f, -0.02f, -0.12f) * s;
            var skin = Skins.Along(skeleton, 0.14f * s, Joints.Wing(side), Joints.Wing1(side));
            // The front edge of the wing, from 0 at the root to 1 at the end. It arches up and
            // forwards, most of all around the middle.
            Vector3 Edge(float along) =>
                root + new Vector3(sign * along * wingLength, 0.05f * MathF.Sin(along * 3), 0.16f * MathF.Sin(along * 2.7f)) * s;
            // The fourth power keeps feathers pointing back along most of the wing and turns them
            // late: about 14 degrees outwards at 0.5, but 79 at 1.
            Vector3 Direction(float along) =>
                Vector3.Normalize(new(sign * (0.05f + 2.6f * MathF.Pow(along, 4)), -0.06f, -1 + 0.5f * along * along));

            // The arm is raised by at least 0.008, so it covers the roots of the long feathers,
            // which start on the edge itself or below it.
            var arm = (float u, float v) =>
                Edge(v) + (Direction(v * 0.9f) * u * (0.24f - 0.06f * v) + Vector3.UnitY * (0.008f + 0.025f * MathF.Sin(u * MathF.PI))) * s;
            BothSides(arm, 3, 8, spot => feathers.Times(1.02f - 0.1f * MathF.Abs(MathF.Sin(spot.V * 40)) * (spot.U * 3 % 1)));
            for (int i = 0; i < featherCount; i++)
            {
                // The exponent below 1 sets feathers closer towards the end: the first gap is
                // about 0.076, the last 0.05. Lengths grow from 0.36 to 0.49.
                float along = MathF.Pow((i + 0.6f) / featherCount, 0.85f), length = 0.36f + 0.14f * along * along;
                // Neighbours overlap, so each odd feather lies slightly lower to keep the two from
                // sharing a plane.
                var (start, direction) = (Edge(along) - Vector3.UnitY * (i % 2 * 0.004f * s), Direction(along));
                var across = Vector3.Normalize(Vector3.Cross(direction, Vector3.UnitY));
                // At the tip the power reaches 1, so 1.01 keeps the root's argument positive and
                // leaves a tenth of the width. The ten inner feathers, with along below 0.62, turn
                // to the tip colour from 0.45 of their length, the outer seven only from 0.8.
                BothSides((u, v) => start
                    + (direction * v * length + across * (u - 0.5f) * 0.095f
                        * MathF.Sqrt(1.01f - MathF.Pow(MathF.Abs(v * 1.8f - 0.8f), 4))) * s,
                    1, 5,
                    spot => Paints.Mix(feathers, tips, Curves.Smooth(0, 0.08f, spot.V - (along < 0.62f ? 0.45f : 0.8f))).Times(
                        0.86f + 0.14f * spot.U));
            }

            // Adds the same sheet twice, facing up and facing down, because a flying wing is seen
            // from above and below.
            void BothSides(Func<float, float, Vector3> shape, int columns, int rows, Paint paint)
            {
                foreach (float facing in new[] { 1f, -1f })
                    model.Add(new(shape, columns, rows) { Paint = paint, Skin = skin, Facing = new(0, facing, 0),
                        BlocksLight = false, ShadeStrength = 0.3f, Detail = 0.6f });
            }
        }
    }
}
