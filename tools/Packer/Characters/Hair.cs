/*
 * Adds hair and its ornaments to the tailor's model, one or more meshes for each call. The methods
 * don't read what others have added, so a hairstyle is whatever set of calls its maker chooses.
 * Positions are given relative to the head's joint and pass through HeadMaker, either as free
 * points or as points on the skull; radii are multiplied by the head's scale here. Parts that sit
 * firmly share one skin bound to the head, while the fall, the pony tail and the ribbons are
 * skinned along the hair joints to swing. Strands paints the hair itself from the one colour given
 * to the constructor.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>Makes the parts of a hairstyle.</summary>
public sealed class HairMaker(Tailor tailor, HeadMaker head, Color color)
{
    /// <summary>
    /// Made once, when the object is constructed, so the tailor's skeleton must already be there by
    /// then.
    /// </summary>
    private readonly Skin _onHead = Skins.To(tailor.Skeleton, Joints.Head);

    /// <summary>The hair on the skull, combed towards the crown.</summary>
    /// <param name="line">The elevation of the hairline at the forehead, in radians.</param>
    /// <param name="volume">The thickness of the hair.</param>
    public void Cap(float line = 0.62f, float volume = 0.016f, float temples = 0.1f, float nape = -0.62f)
    {
        // The cap reaches from well below the hairline up to the pole of the skull. The part below
        // the hairline isn't cut off but sunk into the head.
        const float minElevation = -0.75f, maxElevation = MathF.PI / 2;
        var shape = (float u, float v) =>
        {
            // The front is at u = 0.5, where behind is 0; it grows to 1 at u = 0 and u = 1, so the
            // seam lies at the back. With the defaults the hairline falls from about 0.62 to 0.1
            // at behind = 0.4, and from 0.42 to 0.62 it drops on to -0.62.
            float elevation = float.Lerp(minElevation, maxElevation, v), azimuth = u * MathF.Tau, behind = MathF.Abs(u - 0.5f) * 2;
            // The hairline, from the forehead down the temples to the nape. Below it, the cap lies under the skin.
            float edge = float.Lerp(float.Lerp(line - 0.05f * Curves.Bump(0, 0.06f, behind), temples, Curves.Smooth(0.2f, 0.4f, behind)),
                nape, Curves.Smooth(0.42f, 0.62f, behind));
            // Three parts add up: the volume, which builds up slowly above the hairline, a quick
            // rise of 0.006 that gives the edge a visible step, and a drop of 0.012 below it. Far
            // above the line the default cap is 0.016 + 0.006 = 0.022 thick; far below it lies
            // 0.012 under the surface.
            float thickness = volume * Curves.Smooth(-0.03f, 0.35f, elevation - edge)
                + 0.006f * Curves.Smooth(-0.06f, 0.02f, elevation - edge)
                - 0.012f * Curves.Smooth(0.02f, -0.12f, elevation - edge);
            // Whole numbers of waves in the azimuth make the ridges close at the back. They fade
            // out towards the pole, where they would crowd into one point, and the next line also
            // flattens them near the hairline.
            float strands = 0.0022f * MathF.Sin(azimuth * 15 + 2 * MathF.Sin(azimuth * 4)) * Curves.Smooth(1.3f, 0.8f, elevation);
            return head.OnSkull(azimuth, elevation, thickness + strands * Curves.Smooth(0, 0.2f, elevation - edge));
        };
        // The stops are closest between 0.4 and 0.66, which are elevations of about 0.18 to 0.78,
        // because the cap changes its thickness fastest around the hairline of the forehead.
        tailor.Model.Add(new(shape, 18, 1)
        {
            RowStops = [0, 0.14f, 0.28f, 0.4f, 0.49f, 0.57f, 0.66f, 0.77f, 0.89f, 1],
            Paint = Strands(36),
            Skin = _onHead,
            Detail = 0.8f
        });
    }

    /// <summary>A knot on the crown with a ring around its foot.</summary>
    public void TopKnot(Color ring, float size = 1, float height = 0.2f, float back = -0.03f, Color? pin = null)
    {
        // The foot doesn't depend on size, so a larger knot grows from the same place on the
        // crown.
        float scale = head.Scale * size;
        var foot = head.At(0, height, back);
        // The axis isn't a unit vector: it carries the scale, so that foot + axis * 0.03 is
        // already a scaled distance. The radii need scale on their own.
        var axis = Vector3.Normalize(new Vector3(0, 1, -0.35f)) * head.Scale * size;
        var knot = new Loft(Vector3.UnitZ,
            [new(foot - axis * 0.012f, 0.024f * scale), new(foot + axis * 0.012f, 0.02f * scale), new(foot + axis * 0.03f, 0.034f * scale),
                new(foot + axis * 0.052f, 0.036f * scale), new(foot + axis * 0.074f, 0.024f * scale), new(foot + axis * 0.084f, 0.001f)],
                axis);
        tailor.Model.Add(new(knot.Point, 8, 5) { RowStops = knot.Rows(), Paint = Strands(9), Skin = _onHead });
        // The ring's radius is up to 0.031 around the knot's waist of 0.02, so it hides the narrow
        // part from which the hair swells.
        var band = new Loft(Vector3.UnitZ, [new(foot - axis * 0.004f, 0.024f * scale), new(foot + axis * 0.002f, 0.031f * scale),
            new(foot + axis * 0.022f, 0.029f * scale), new(foot + axis * 0.026f, 0.018f * scale)], axis);
        tailor.Model.Add(new(band.Point, 8, 3)
        {
            RowStops = band.Rows(),
            Paint = Paints.Plain(ring).Band(0.42f, 0.58f, ring.Times(0.7f)),
            Skin = _onHead
        });
        if (pin is { } metal)
        {
            // The pin goes sideways through the ring, 0.014 above the foot. It sticks out on both
            // sides, and the thick end is on the side of positive X. Without a colour for it there
            // is no pin.
            var middle = foot + axis * 0.014f;
            var rod = new Loft(Vector3.UnitY, [new(middle - Vector3.UnitX * 0.075f * scale, 0.0025f * scale),
                new(middle + Vector3.UnitX * 0.06f * scale, 0.003f * scale), new(middle + Vector3.UnitX * 0.075f * scale, 0.009f * scale),
                new(middle + Vector3.UnitX * 0.085f * scale, 0.002f * scale)], Vector3.UnitX);
            tailor.Model.Add(new(rod.Point, 5, 3) { RowStops = rod.Rows(), Paint = Paints.Plain(metal), Skin = _onHead, Detail = 0.6f });
        }

    }

    /// <summary>Hair that falls down the back and swings.</summary>
    public void Fall(float length = 0.42f, float width = 0.062f, float from = 0.13f, float thickness = 0.026f, float narrow = 0.45f)
    {
        var rings = new List<Ring>();
        for (int i = 0; i <= 7; i++)
        {
            // The loop includes 7, so t reaches exactly 1. With the defaults y runs from 0.13 to
            // -0.29.
            float t = i / 7f, y = from - length * t;
            // The hair starts at three quarters of its width, is full by t = 0.25 and then
            // narrows. With the defaults, half the trouble of the taper lies in t * t: the width
            // ends at 0.062 * 0.45 = 0.028 and the thickness at 0.3 of its start.
            float ringWidth = width * (0.75f + 0.25f * Curves.Smooth(0, 0.25f, t)) * float.Lerp(1, narrow, t * t),
                ringThickness = thickness * (1 - 0.7f * t * t);
            // It lies on the head, then on the nape, then on the back.
            float z = float.Lerp(-0.098f, -0.084f, Curves.Smooth(0.13f, 0.0f, y)) - 0.078f * Curves.Smooth(0.0f, -0.16f, y);
            rings.Add(new(head.At(0, y, z), ringWidth * head.Scale, ringThickness * head.Scale, ringThickness * 0.8f * head.Scale, 0.15f));
        }

        // One more ring, nearly a point, closes the end. Its z of -0.16 fits the -0.162 that the
        // rings above have once y is below -0.16.
        rings.Add(new(head.At(0, from - length - 0.03f, -0.16f), 0.004f * head.Scale));
        // Seven whole ridges go around and twist slowly with v. They start from nothing at the
        // root, where the hair leaves the head.
        var loft = new Loft(Vector3.UnitZ, rings, -Vector3.UnitY) { Relief = (u, v) =>
            0.0035f * head.Scale * MathF.Sin(u * MathF.Tau * 7 + 3 * v) * Curves.Smooth(0, 0.2f, v) };
        tailor.Model.Add(new(loft.Point, 10, 8)
        {
            RowStops = loft.Rows(),
            Paint = Strands(16),
            Skin = Skins.Along(tailor.Skeleton, 0.07f * head.Scale, Joints.Head, Joints.Hair, Joints.Hair1, Joints.Hair2)
        });
    }

    /// <summary>A tail that springs from the back of the crown, bound with a ribbon.</summary>
    public void PonyTail(float length, float width, Color ribbon, float height = 0.185f)
    {
        // The path rises a little behind the crown, bends over and then falls. Only the last three
        // points use the length, so a longer tail keeps the same bend at the top.
        Vector3[] path = [new(0, height, -0.07f), new(0, height + 0.025f, -0.105f),
            new(0, height + 0.005f, -0.145f), new(0, height - 0.09f, -0.165f), new(0, height - 0.09f - length * 0.4f, -0.168f),
            new(0, height - 0.09f - length * 0.75f, -0.165f), new(0, height - 0.09f - length, -0.16f)];
        // One factor for each point of the path, so the two arrays must keep the same length. The
        // hair is tight where it is bound, fullest at the fifth point and almost a point at the
        // end.
        float[] widths = [0.35f, 0.36f, 0.62f, 0.95f, 1, 0.66f, 0.05f];
        var rings = path.Select((point, i) => new Ring(head.At(point.X, point.Y, point.Z),
            width * widths[i] * head.Scale, width * widths[i] * 0.62f * head.Scale, width * widths[i] * 0.62f * head.Scale));
        // The ridges begin only after v = 0.15, so the bound part stays smooth under the ribbon.
        var loft = new Loft(Vector3.UnitZ, rings, new Vector3(0, -1, -0.45f)) { Relief = (u, v) =>
            0.004f * head.Scale * MathF.Sin(u * MathF.Tau * 6 + 4 * v) * Curves.Smooth(0.15f, 0.4f, v) };
        tailor.Model.Add(new(loft.Point, 10, 6)
        {
            RowStops = loft.Rows(),
            Paint = Strands(12),
            Skin = Skins.Along(tailor.Skeleton, 0.06f * head.Scale, Joints.Head, Joints.Hair, Joints.Hair1, Joints.Hair2)
        });
        // The ribbon follows the first stretch of the path, almost to its second point. Its radius
        // goes up to half the width, against about 0.36 for the hair inside, so the hair doesn't
        // show through.
        var from = path[0] + new Vector3(0, 0.006f, -0.008f);
        var band = new Loft(Vector3.UnitX, [new(head.At(0, from.Y - 0.004f, from.Z), width * 0.36f * head.Scale),
            new(head.At(0, from.Y, from.Z - 0.006f), width * 0.5f * head.Scale),
            new(head.At(0, from.Y + 0.012f, from.Z - 0.022f), width * 0.48f * head.Scale),
            new(head.At(0, from.Y + 0.015f, from.Z - 0.026f), width * 0.34f * head.Scale)]);
        tailor.Model.Add(new(band.Point, 8, 3)
        {
            RowStops = band.Rows(),
            Paint = Paints.Plain(ribbon).Band(0.4f, 0.6f, ribbon.Times(0.7f)),
            Skin = _onHead
        });
    }

    /// <summary>Two loops on the crown with beads, as ladies wear them.</summary>
    public void Loops(Color metal, Color flower)
    {
        foreach (float sign in new[] { -1f, 1f })
        {
            var shape = (float u, float v) =>
            {
                // Here u goes around the loop and v around the strand. The strand's radius changes
                // from 0.019 at the top of the loop to 0.011 at the bottom.
                float around = u * MathF.Tau, across = v * MathF.Tau, radius = 0.015f + 0.004f * MathF.Cos(around);
                var ring = new Vector3(0.03f * MathF.Sin(around), 0.036f * MathF.Cos(around), 0);
                var outwards = Vector3.Normalize(ring) * MathF.Cos(across) * radius + Vector3.UnitZ * (MathF.Sin(across) * radius * 1.2f);
                // The loop is turned about its own centre before it moves to its place on the
                // head. The angle's sign makes the tops of both loops lean outwards.
                var point = Vector3.Transform(ring + outwards, Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -sign * 0.5f));
                return head.At(sign * 0.034f + point.X, 0.235f + point.Y, -0.025f + point.Z);
            };
            tailor.Model.Add(new(shape, 10, 5) { Paint = Strands(8), Skin = _onHead });
            Bead(new(sign * 0.055f, 0.19f, 0.04f), 0.013f, flower, metal);
            Bead(new(sign * 0.07f, 0.172f, 0.018f), 0.009f, flower.Times(1.1f), metal);
        }

        // The single bead in the middle swaps the two colours of the others.
        Bead(new(0, 0.222f, 0.028f), 0.014f, metal, flower);
    }

    /// <summary>Two round knots high at the sides, as children wear them.</summary>
    public void Buns(Color ribbon)
    {
        foreach (float sign in new[] { -1f, 1f })
        {
            var (foot, direction) = (new Vector3(sign * 0.055f, 0.185f, -0.02f), Vector3.Normalize(new Vector3(sign * 0.6f, 1, -0.1f)));
            // Distances along the axis are in the head's units and go through head.At, so only the
            // radius is scaled here.
            Ring At(float along, float radius) =>
                new(head.At(foot.X + direction.X * along, foot.Y + direction.Y * along, foot.Z + direction.Z * along), radius * head.Scale);
            // The first ring lies 0.01 behind the foot, so the bun is rooted in the hair. The
            // ribbon is just a painted band near the narrow ring.
            var bun = new Loft(Vector3.UnitZ,
                [At(-0.01f, 0.022f), At(0.006f, 0.018f), At(0.02f, 0.031f), At(0.042f, 0.033f), At(0.06f, 0.02f), At(0.066f, 0.001f)],
                direction);
            tailor.Model.Add(new(bun.Point, 8, 1) { RowStops = bun.Rows(), Paint = Strands(8).Band(0.1f, 0.3f, ribbon), Skin = _onHead });
        }
    }

    /// <summary>
    /// A small ball from four rings: nearly closed at both ends, and 0.95 of the size at half the
    /// height above and below the middle. The core is a painted stripe around it. Position and size
    /// are unscaled, relative to the head's joint.
    /// </summary>
    public void Bead(Vector3 position, float size, Color color, Color core)
    {
        var ball = new Loft(Vector3.UnitZ, [new(head.At(position.X, position.Y - size, position.Z), 0.001f),
            new(head.At(position.X, position.Y - size * 0.5f, position.Z), size * 0.95f * head.Scale),
            new(head.At(position.X, position.Y + size * 0.5f, position.Z), size * 0.95f * head.Scale),
            new(head.At(position.X, position.Y + size, position.Z), 0.001f)]);
        tailor.Model.Add(new(ball.Point, 5, 3)
        {
            RowStops = ball.Rows(),
            Paint = Paints.Plain(color).Band(0.42f, 0.58f, core),
            Skin = _onHead,
            Detail = 0.6f
        });
    }

    /// <summary>Two ribbons that hang down behind.</summary>
    public void Ribbons(Color ribbon, float height, float z, float length, float width = 0.022f)
    {
        foreach (float sign in new[] { -1f, 1f })
        {
            // The ribbons spread from 0.012 to 0.062 on either side and widen by 40 percent. The
            // drop mixes v and its square, so it is 0.375 of the length at v = 0.5 and all of it
            // at v = 1. The swing backwards is complete at v = 0.625; after that only the small
            // wave is left, whose phase differs between the two sides.
            var shape = (float u, float v) => head.At(sign * (0.012f + 0.05f * v) + (u - 0.5f) * width * (1 + 0.4f * v),
                height - length * v * v * 0.5f - length * 0.5f * v, z - 0.045f * MathF.Sin(Math.Min(1, v * 1.6f) * 1.6f)
                    - 0.01f * MathF.Sin(v * 9 + sign));
            var skin = Skins.Along(tailor.Skeleton, 0.08f * head.Scale, Joints.Head, Joints.Hair, Joints.Hair1, Joints.Hair2);
            // The same surface is added once for each direction it can be seen from, front and
            // back.
            foreach (float facing in new[] { -1f, 1f })
                tailor.Model.Add(new(shape, 1, 6) { Paint = Paints.Plain(ribbon).Fade(ribbon.Times(0.75f), 0, 1), Skin = skin,
                    Facing = new(0, 0, facing), BlocksLight = false, Detail = 0.5f });
        }
    }

    public void HeadBand(Color cloth, Color? jewel = null, float elevation = 0.5f)
    {
        // The band is tilted: with the default elevation its middle lies at 0.62 over the forehead
        // (u = 0.5) and at 0.38 at the back. It is 0.008 off the skull in front but 0.022 at the
        // sides and behind, as much as the default cap is thick, and the sine lifts its middle a
        // little more.
        var shape = (float u, float v) => head.OnSkull(u * MathF.Tau,
            elevation - 0.08f * MathF.Cos(u * MathF.Tau) * 1.5f + (v - 0.5f) * 0.2f,
            0.008f + 0.014f * Curves.Smooth(0.05f, 0.2f, MathF.Abs(u - 0.5f)) + 0.004f * MathF.Sin(v * MathF.PI));
        // The jewel is a painted stripe across the band at the forehead. Without one the pattern
        // is 0 everywhere, and the cloth's colour only fills the argument.
        tailor.Model.Add(new(shape, 20, 2)
        {
            Paint = Paints.Plain(cloth).Over(
                spot => jewel == null ? 0 : Paints.Edge(0.018f - MathF.Abs(spot.U - 0.5f), 0.004f), jewel ?? cloth),
            Skin = _onHead,
            Detail = 0.8f
        });
    }

    /// <summary>A lock of hair through points, relative to the head's joint. Down to the ears it lies on the skull.</summary>
    public void Lock(Vector3[] points, float width, float thicknessRatio = 0.45f, bool bothSides = true, float height = 0.016f)
    {
        // Points are given for the side of positive X; the second pass mirrors them. The array
        // must not be empty, since its middle point is read below.
        foreach (float sign in bothSides ? [1f, -1f] : new[] { 1f })
        {
            var rings = points.Select((point, i) =>
            {
                // The lock starts at half its width, tapers with t * t and ends in a tip of 0.05.
                // Five points get the factors 0.5, 0.97, 0.875, 0.72 and 0.05.
                float t = i / (points.Length - 1f),
                    w = width * (i == points.Length - 1 ? 0.05f : 1 - 0.5f * t * t) * (i == 0 ? 0.5f : 1);
                // Above 0.04 the point is moved to a set height over the skull, so callers needn't
                // know its exact shape; lower points hang free where they are given. The first
                // point lies at 0.3 of the height, which tucks the root into the hair.
                var position = point.Y > 0.04f
                    ? head.ProjectOntoSkull(point.X * sign, point.Y, point.Z, i == 0 ? height * 0.3f : height)
                    : head.At(point.X * sign, point.Y, point.Z);
                return new Ring(position, w * head.Scale, w * thicknessRatio * head.Scale, w * thicknessRatio * head.Scale);
            }).ToArray();
            // The middle point gives the direction in which the lock faces, level and away from
            // the head. It must not have both X and Z at 0, because a zero vector can't be
            // normalised.
            var middle = points[points.Length / 2];
            var loft = new Loft(Vector3.Normalize(new(middle.X * sign, 0, middle.Z * 0.6f)), rings);
            tailor.Model.Add(
                new(loft.Point, 6, points.Length - 1) { RowStops = loft.Rows(), Paint = Strands(4), Skin = _onHead, Detail = 0.8f });
        }
    }

    /// <summary>Fine streaks with a band of light across, as painters do hair.</summary>
    public Paint Strands(float count) => spot =>
    {
        // Two waves of half strength keep streaks between -1 and 1. A whole count lets the first
        // one close around the strand; the second, 2.7 times as fine, breaks up its regularity.
        float streaks = MathF.Sin(spot.U * MathF.Tau * count + 3 * MathF.Sin(spot.V * 5)) * 0.5f
            + 0.5f * MathF.Sin(spot.U * MathF.Tau * count * 2.7f + 1);
        // The light depends on the slope of the surface, strongest where the normal's Y is 0.62,
        // and not on u or v. So the band runs at a matching height across separate parts. Dark
        // streaks keep only a tenth of it.
        float gloss = Curves.Bump(0.62f, 0.3f, spot.Normal.Y) * (0.55f + 0.45f * streaks);
        return Paints.Mix(color.Times(0.86f + 0.12f * streaks), Paints.Mix(color, new Color(0.75f, 0.72f, 0.78f), 0.45f), gloss * 0.5f);
    };
}
