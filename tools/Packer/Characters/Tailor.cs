/*
 * Turns a person's measurements into meshes for clothes, hands and armour. A public method
 * describes its surface either as a loft through rings or as a formula for the point at u, v,
 * picks a paint and a skin, and adds the result to Model. The skin helpers at the end decide from
 * a point's position which joints move it. Skirt also stores its loft in _skirt; Belt and Tail
 * read it to find where the cloth lies, so Skirt has to run before them. Garment sizes are written
 * for 1.8 metres and multiplied by Scale when points are made.
 */
using System.Linq;
using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>Builds clothes that fit a person. Lengths are for a height of 1.8 metres; heights are above the ground.</summary>
public sealed partial class Tailor(Physique physique)
{
    public Physique Physique => physique;

    /// <summary>
    /// Made once from the same physique that sizes the clothes. Limbs take their start, bend and
    /// end from its joints and the skins are measured against it, so clothes are built around the
    /// pose it has here.
    /// </summary>
    public Skeleton Skeleton { get; } = physique.MakeSkeleton();

    public ModelBuilder Model { get; init; } = new();

    /// <summary>
    /// Converts a length for 1.8 metres to this person's size. Dividing a finished position by it
    /// gives back the height for 1.8 metres, which is how the skins compare points with fixed
    /// heights.
    /// </summary>
    private float Scale => physique.Scale;

    /// <summary>The skirt that was added last, with the heights of its upper and lower end. What hangs from the belt lies on it.</summary>
    private (Loft Shape, float From, float To)? _skirt;

    /// <summary>The upper body from the neck down.</summary>
    /// <param name="thickness">The thickness of the cloth.</param>
    /// <param name="bottom">The height of its lower end; above 1.02 it is tucked into a skirt.</param>
    public void Torso(Paint paint, float thickness = 0.012f, float bottom = 0.93f, float neck = 1, int columns = 20)
    {
        var p = physique;
        // Shoulder widths in the rings are written for a Shoulders value of 0.163, which gives a
        // factor of 1. The bust adds depth in front only: in full at height 1.30 and by 60 percent
        // at 1.39.
        float t = thickness, bust = p.IsWoman ? 0.022f : 0, width = p.Shoulders / 0.163f, collar = neck * p.Neck;
        // The rings run from the collar down, and the last ones depend on bottom. With 0.93 there
        // is a hip ring at 1.01 and then one at 0.93; with 1.05 a single waist-wide ring ends the
        // cloth, so that it stays narrow inside a skirt. The ring at 1.09 is fixed, so bottom has
        // to be lower than that.
        Ring[] rings =
        [
            Ring(1.524f, -0.016f, 0.05f * collar + t, 0.052f * collar + t, 0.05f * collar + t),
            Ring(1.495f, -0.02f, 0.092f * width + t, 0.068f + t, 0.076f + t),
            Ring(1.455f, -0.02f, 0.152f * width + t, 0.084f * p.Chest + t, 0.092f * p.Chest + t, 0.05f),
            Ring(1.39f, -0.012f, 0.166f * width + t, 0.108f * p.Chest + bust * 0.6f + t, 0.11f * p.Chest + t, 0.2f),
            Ring(1.30f, -0.01f, 0.162f * p.Chest + t, 0.112f * p.Chest + bust + t, 0.106f * p.Chest + t, 0.25f),
            Ring(1.20f, -0.006f, 0.148f * p.Chest + t, 0.1f * p.Chest + t, 0.094f * p.Chest + t, 0.15f),
            Ring(1.09f, 0, 0.135f * p.Waist + t, 0.092f * p.Waist + t, 0.086f * p.Waist + t),
            .. bottom > 1.02f
                ? new[] { Ring(bottom, 0, 0.13f * p.Waist + t, 0.088f * p.Waist + t, 0.082f * p.Waist + t) }
                : [Ring(1.01f, -0.004f, 0.152f * p.Hips + t, 0.1f * p.Hips + t, 0.103f * p.Hips + t),
                    Ring(bottom, -0.006f, 0.166f * p.Hips + t, 0.106f * p.Hips + t, 0.118f * p.Hips + t)],
        ];
        var loft = new Loft(Vector3.UnitZ, rings, -Vector3.UnitY);
        Model.Add(new(loft.Point, columns, 8) { RowStops = loft.Rows(), Paint = paint, Skin = TorsoSkin(), Detail = 1.7f });
    }

    /// <summary>A skirt or the lower part of a robe, which four pairs of bones let swing.</summary>
    /// <param name="flare">How much wider the hem is than the hips, on each side.</param>
    /// <param name="folds">Depth of the folds at the hem.</param>
    /// <param name="open">The part of the hem that is open in front. Upwards the gap closes.</param>
    /// <param name="split">Makes it of two halves, which overlap in front and fall to both sides of a saddle.</param>
    public void Skirt(Paint paint, float from, float to, float flare = 0.1f, float folds = 0.018f, int foldCount = 9, int columns = 24,
        int rows = 6, float thickness = 0.02f, Paint? lining = null, float open = 0, bool split = false)
    {
        var p = physique;
        // Both are half widths from side to side. They use the same factors as the lowest rings of
        // Torso, 0.135 for the waist and 0.166 for the hips, so with a larger thickness the skirt
        // lies outside the body's cloth.
        float waist = 0.135f * p.Waist + thickness, hips = 0.166f * p.Hips + thickness;
        float length = from - to;
        var rings = new List<Ring> { Ring(from, 0, waist, waist * 0.7f, waist * 0.66f) };
        foreach (float t in new[] { 0.25f, 0.5f, 0.75f, 1 })
        {
            float y = from - length * t, widening = flare * t;
            // The hips are reached soon: the factor is 0.9 at a quarter of the length and 1 from
            // the half on. The maximum keeps a wide belly from narrowing below the belt: with
            // Waist 1.42, Hips 1.2 and thickness 0.02 the waist is 0.212 and the hips at a quarter
            // only 0.197, so 0.212 is taken before the flare is added.
            float side = Math.Max(waist, hips * Math.Min(1, 0.55f + 1.4f * t)) + widening;
            rings.Add(Ring(y, -0.01f * t, side, side * 0.72f + widening * 0.35f, side * 0.76f + widening * 0.4f, 0.1f));
        }

        // The relief adds two waves around the skirt, which grow from nothing near the waist to
        // full depth at the hem. Both have a whole number of turns, 9 and 13 for a foldCount of 9,
        // so the surface meets itself where u goes from 1 back to 0. The second wave shifts with
        // v, which keeps the folds from being straight copies of each other.
        var loft = new Loft(Vector3.UnitZ, rings, -Vector3.UnitY)
        {
            Relief = (u, v) => folds * Curves.Smooth(0.1f, 1, v)
                * (MathF.Sin(u * MathF.Tau * foldCount + 1.3f) + 0.5f * MathF.Sin(u * MathF.Tau * (foldCount * 2 - 5) + v * 2)) * Scale,
        };
        // The power moves the rows a little towards the hem, where the folds are deepest: with six
        // rows the first is 0.20 of the length high and the last 0.15.
        float[] stops = [.. Enumerable.Range(0, rows + 1).Select(i => MathF.Pow(i / (float)rows, 0.9f))];
        // This is the closed shape, without the gap or the halves that are made below. A belt or
        // tail therefore finds cloth in front even where the skirt is open. A later skirt replaces
        // it.
        _skirt = (loft, from, to);
        // An open skirt starts and ends in front, at 0.5 on the loft. At the waist u covers 0.5 to
        // 1.5, a full turn; at the hem with open 0.2 it covers 0.6 to 1.4, which leaves 0.4 to 0.6
        // free. The loft is thus asked for values of u above 1.
        var around = (float u, float v) => loft.Point(open == 0 ? u : 0.5f + open / 2 * v + u * (1 - open * v), v);
        // The left half covers 0 to 0.515 of the turn and the right one 0.485 to 1, so they share
        // a narrow strip in front. The paints get U converted to the whole skirt, otherwise a
        // pattern would appear once on each half.
        if (split)
        {
            // Near its front edge the left half is drawn in by 2 percent. The overlap begins at
            // 0.485 / 0.515 = 0.94 of its width, so it lies under the right half there instead of
            // in the same place.
            AddSkirt((u, v) => Inwards(around(u * 0.515f, v), 0.02f * Curves.Smooth(0.9f, 0.95f, u)),
                spot => paint(spot with { U = spot.U * 0.515f }), "L");
            AddSkirt((u, v) => around(0.485f + u * 0.515f, v), spot => paint(spot with { U = 0.485f + spot.U * 0.515f }), "R");
        }
        else
        {
            AddSkirt(around, paint);
        }

        void AddSkirt(Func<float, float, Vector3> shape, Paint outside, string? side = null)
        {
            int across = side == null ? columns : columns / 2 + 1;
            // Passing the side to the skin ties the front of a half to its own bone chain. With
            // both chains mixed, the halves would be pulled back together in front when the legs
            // spread.
            Model.Add(new(shape, across, rows) { RowStops = stops, Paint = outside, Skin = SkirtSkin(from, side),
                BlocksLight = side == null });
            if (lining == null)
                return;
            // The lining of a closed skirt covers just the lower half, in one row, and stands 14
            // percent inside at its top and 2 percent at the hem. An open skirt shows its inside
            // through the gap, so there the lining runs the whole height, 5 percent inside.
            Model.Add(new((u, v) => Inwards(shape(u, open == 0 ? 0.5f + 0.5f * v : v), open == 0 ? 0.12f * (1 - v) + 0.02f : 0.05f),
                across * 2 / 3, open == 0 ? 1 : 3)
            {
                Paint = lining,
                Skin = SkirtSkin(from, side),
                Flipped = true,
                Detail = 0.3f,
                BlocksLight = false,
            });
        }
    }

    /// <summary>A sleeve from the shoulder to the wrist.</summary>
    /// <param name="cuff">Half the opening's width, without what hangs down.</param>
    public void Sleeve(string side, Paint paint, float shoulder = 0.064f, float elbow = 0.052f, float cuff = 0.05f, float hang = 0,
        float to = 0.97f, int columns = 12, Paint? lining = null)
    {
        // Limb thickness follows the physique by half: Limbs 1.12 makes the arm 1.06 times as
        // thick. The cuff and what hangs down are not changed by it.
        float limbs = physique.Limbs * 0.5f + 0.5f;
        var (start, bend, end) = (Skeleton[Joints.UpperArm(side)], Skeleton[Joints.Forearm(side)], Skeleton[Joints.Hand(side)]);
        var direction = Vector3.Normalize(end - start);
        // Perpendicular to the arm, and downwards when the arm is stretched out.
        var below = Vector3.Normalize(-Vector3.UnitY - direction * Vector3.Dot(-Vector3.UnitY, direction));
        // The two distances are measured from the arm's axis to the upper and the lower edge. With
        // up 0.05 and down 0.15 the centre moves 0.05 down and the half height is 0.1. A negative
        // up puts the upper edge below the axis too, as in the first ring of the dome.
        Ring Across(Vector3 centre, float up, float down, float thickness) =>
            new(centre + below * ((down - up) / 2 * Scale), thickness * Scale, (down + up) / 2 * Scale, (down + up) / 2 * Scale);
        float s = shoulder * limbs, e = elbow * limbs;
        var tip = Vector3.Lerp(bend, end, to);
        Ring[] rings =
        [
            // A low dome over the joint, which stays in the shoulder wherever the arm points.
            Across(start - direction * 0.04f * Scale, -s * 0.35f, s * 0.65f, s * 0.15f),
            Across(start - direction * 0.022f * Scale, s * 0.26f, s * 0.9f, s * 0.68f),
            Across(start + direction * 0.028f * Scale, s * 0.76f, s * 0.92f, s * 0.95f),
            Across(Vector3.Lerp(start, bend, 0.35f), s * 0.92f, s * 0.95f, s * 0.95f),
            Across(bend, e, e + hang * 0.18f, e),
            Across(Vector3.Lerp(bend, tip, 0.5f), float.Lerp(e, cuff, 0.4f),
                float.Lerp(e, cuff, 0.5f) + hang * 0.5f, float.Lerp(e, cuff, 0.4f)),
            Across(tip, cuff, cuff + hang, Math.Min(cuff, 0.075f)),
        ];
        // The wrinkles are a wave along the arm that is bent by a full turn of u, so they meet at
        // the seam.
        var loft = new Loft(below, rings, direction)
        {
            Relief = (u, v) => 0.004f * Scale * MathF.Sin(v * 34 + MathF.Sin(u * MathF.Tau) * 2) * Curves.Bump(0.5f, 0.3f, v),
        };
        var skin = SleeveSkin(side, hang > 0);
        // An extra row goes 55 percent of the way from the ring before the cuff to the cuff
        // itself. The 5 is that ring's index, so it has to change when a ring is added or removed
        // before it.
        Model.Add(new(loft.Point, columns, 8) { RowStops = [0, .. loft.Rows().Skip(1).SkipLast(1), float.Lerp(loft.VOf(5), 1, 0.55f), 1],
            Paint = paint, Skin = skin, BlendDistance = 0.045f, ShadeStrength = 0.6f });
        // The lining starts at the cuff and goes back up the sleeve to 0.7 of its length, while it
        // closes in on the arm's axis: by 4 percent at the cuff and 54 percent at its inner end.
        // It forms a funnel around the arm, which hides the hollow sleeve.
        if (lining != null)
            Model.Add(new((u, v) => Vector3.Lerp(loft.Point(u, 1 - 0.3f * v), Vector3.Lerp(end, bend, 0.2f + v * 0.2f),
                0.04f + 0.5f * v), columns, 1) { Paint = lining, Skin = skin, Flipped = true, Detail = 0.4f, BlocksLight = false });
    }

    /// <summary>A hand, half closed around what it may hold.</summary>
    public void Hand(string side, Paint paint)
    {
        float size = Scale * (physique.IsWoman ? 0.86f : 1);
        var wrist = Skeleton[Joints.Hand(side)];
        var direction = Vector3.Normalize(wrist - Skeleton[Joints.Forearm(side)]);
        float sign = side == "L" ? -1 : 1;
        // The palm looks at the thigh when the arm hangs; the thumb is in front.
        var palm = Vector3.Normalize(Vector3.Cross(direction, Vector3.UnitZ) * sign);
        // A positive product means the palm looks away from the body, on either side, since sign
        // is -1 on the left where X is negative. It is then turned round.
        if (palm.X * sign > 0)
            palm = -palm;
        // Coordinates within the hand: along the forearm's direction, towards the palm, and to the
        // front, all measured from the wrist.
        Vector3 At(float along, float inwards, float forwards = 0) =>
            wrist + (direction * along + palm * inwards + Vector3.UnitZ * forwards) * size;
        Ring Flat(Vector3 centre, float width, float thickness) => new(centre, width * size, thickness * size, thickness * size, 0.35f);
        // The rings move away from the wrist up to 0.112 and then back to 0.085, while they go
        // further and further towards the palm. That bends the fingers round into the half closed
        // hand.
        var loft = new Loft(palm,
        [
            Flat(At(-0.03f, 0), 0.027f, 0.024f), Flat(At(0.01f, 0), 0.031f, 0.02f), Flat(At(0.055f, 0.002f), 0.042f, 0.019f),
            Flat(At(0.088f, 0.008f), 0.043f, 0.0165f),
            Flat(At(0.112f, 0.03f), 0.04f, 0.0145f), Flat(At(0.108f, 0.056f), 0.036f, 0.0135f), Flat(At(0.085f, 0.066f), 0.028f, 0.011f),
        ], direction);
        var skin = Skins.To(Skeleton, Joints.Hand(side));
        // Draws the gaps between the fingers as dark lines instead of modelling them. The cosine
        // peaks about every 0.022 across the hand, so a palm 0.086 wide gets three lines inside it
        // and shows four fingers. They fade in from 0.45 of the length, where the fingers begin.
        Paint fingers = spot => paint(spot).Times(1 - 0.22f * Curves.Smooth(0.45f, 0.6f, spot.V) * Curves.Smooth(0.6f, 1,
            MathF.Abs(MathF.Cos((spot.Position.Z - wrist.Z) / size * 145))));
        Model.Add(new(loft.Point, 6, 6) { RowStops = loft.Rows(), Paint = fingers, Skin = skin });
        var thumb = new Loft(palm, [new(At(0.02f, 0.008f, 0.022f), 0.015f * size), new(At(0.05f, 0.026f, 0.042f), 0.0135f * size),
            new(At(0.074f, 0.046f, 0.036f), 0.011f * size), new(At(0.084f, 0.058f, 0.026f), 0.004f * size)]);
        Model.Add(new(thumb.Point, 4, 3) { RowStops = thumb.Rows(), Paint = paint, Skin = skin, BlendDistance = 0.02f });
    }

    /// <summary>A trouser leg down to the ankle.</summary>
    public void Leg(string side, Paint paint, float thigh = 0.086f, float knee = 0.06f, float ankle = 0.045f, float to = 0.16f)
    {
        float l = physique.Limbs * 0.6f + 0.4f;
        float x = side == "L" ? -1 : 1;
        // The offset is the distance from the middle of the body, so the legs go apart from 0.07
        // at the top to 0.1 at the foot. A back above 1 adds depth behind, for the seat and the
        // calf.
        Ring At(float y, float offset, float radius, float z, float back = 1) =>
            new(new Vector3(x * offset, y, z) * Scale, radius * l * Scale, radius * l * Scale, radius * l * back * Scale);
        var loft = new Loft(Vector3.UnitZ,
        [
            At(0.97f, 0.07f, thigh * 0.9f, -0.01f, 1.15f), At(0.86f, 0.088f, thigh, -0.004f, 1.12f),
            At(0.68f, 0.092f, thigh * 0.86f, 0.004f), At(0.505f, 0.095f, knee, 0.012f),
            At(0.36f, 0.098f, knee * 0.98f, -0.002f, 1.2f), At(0.2f, 0.1f, (ankle + knee) / 2.1f, -0.008f), At(to, 0.1f, ankle, -0.012f),
        ], -Vector3.UnitY);
        Model.Add(new(loft.Point, 10, 6) { RowStops = loft.Rows(), Paint = paint, Skin = LegSkin(side) });
    }

    /// <summary>A boot with a dark sole.</summary>
    public void Boot(string side, Paint paint, float up = 0.34f, float shaft = 0.063f)
    {
        float x = side == "L" ? -0.1f : 0.1f, l = physique.Limbs * 0.6f + 0.4f;
        // Height, radius and depth position of a shaft ring. The topmost is narrower than the one
        // 0.012 below it, which gives the boot a rounded rim.
        Ring Up(float y, float radius, float z) =>
            new(new Vector3(x, y, z) * Scale, radius * l * Scale, radius * l * Scale, radius * l * 1.08f * Scale);
        var leg = new Loft(Vector3.UnitZ, [Up(up, shaft * 0.95f, -0.003f), Up(up - 0.012f, shaft * 1.1f, -0.003f),
            Up(up - 0.05f, shaft * 1.04f, -0.004f), Up(0.16f, shaft * 0.82f, -0.01f), Up(0.03f, shaft * 0.7f, -0.012f)], -Vector3.UnitY);
        Model.Add(new(leg.Point, 10, 4) { RowStops = leg.Rows(), Paint = paint, Skin = LegSkin(side) });

        float toeOut = side == "L" ? -0.012f : 0.012f;
        // The distance below is not multiplied by the limb factor. In the middle of the foot it
        // equals y, so the sole stays at height 0 however thick the legs are, and the toe rises a
        // little. The term with toeOut turns the foot outwards, by about 0.026 at the tip and
        // almost nothing at the heel.
        Ring Along(float z, float y, float width, float above, float below) =>
            new(new Vector3(x + toeOut * (z + 0.08f) * 8, y, z) * Scale, width * l * Scale, above * l * Scale, below * Scale, 0.45f);
        var foot = new Loft(Vector3.UnitY,
        [
            Along(-0.07f, 0.03f, 0.012f, 0.02f, 0.028f), Along(-0.055f, 0.032f, 0.036f, 0.045f, 0.032f),
            Along(0.0f, 0.032f, 0.039f, 0.062f, 0.032f), Along(0.06f, 0.03f, 0.043f, 0.04f, 0.03f),
            Along(0.125f, 0.027f, 0.046f, 0.024f, 0.027f),
            Along(0.168f, 0.03f, 0.034f, 0.017f, 0.024f), Along(0.188f, 0.037f, 0.014f, 0.008f, 0.014f), Along(0.195f, 0.035f, 0, 0, 0),
        ], Vector3.UnitZ);
        // Along the foot v runs from heel to toe, not down the leg. With V fixed at 0.9 the foot
        // takes the colour of the lower shaft and bands of the paint do not cross it.
        Paint sole = spot => spot.Position.Y < 0.016f * Scale ? Paints.Ink : paint(spot with { V = 0.9f });
        Model.Add(new(foot.Point, 10, 6)
        {
            RowStops = foot.Rows(),
            Paint = sole,
            Skin = Skins.Along(Skeleton, 0.03f * Scale, Joints.Foot(side), Joints.Toe(side)),
            BlendDistance = 0.025f
        });
    }

    /// <summary>A band around the waist, over the skirt.</summary>
    public void Belt(Paint paint, float centreHeight = 1.075f, float height = 0.075f, float thickness = 0.022f, int columns = 24)
    {
        // Without a skirt the belt lies on a plain shape with the body's waist and hips between
        // 1.2 and 0.93. If Skirt is called afterwards, the belt does not follow it.
        var (skirt, top, bottom) = _skirt
            ?? (new Loft(Vector3.UnitZ, [Ring(1.2f, 0, 0.135f * physique.Waist, 0.092f * physique.Waist, 0.086f * physique.Waist),
                Ring(0.93f, 0, 0.166f * physique.Hips, 0.106f * physique.Hips, 0.118f * physique.Hips)], -Vector3.UnitY), 1.2f, 0.93f);
        var shape = (float u, float v) =>
        {
            float y = centreHeight + height * (0.5f - v);
            // The height becomes a place along the skirt. A belt that reaches above the skirt
            // keeps to its top outline: with a skirt from 1.08, the belt's edge at 1.105 gives a
            // value below 0, which is clamped.
            var point = skirt.Point(u, Math.Clamp((top - y) / (top - bottom), 0, 1));
            var outwards = Vector3.Normalize(point * new Vector3(1, 0, 1));
            // The sixth power makes a flat band with rounded edges. For thickness 0.022 it stands
            // out 0.011 in the middle, and its edges sink 0.004 into the cloth so that no gap
            // shows. Y is set again because the skirt's point may have been clamped.
            return (point + outwards * (thickness * 0.7f * (1 - MathF.Pow(MathF.Abs(v * 2 - 1), 6)) - 0.004f) * Scale) with {
                Y = y * Scale };
        };
        Model.Add(new(shape, columns, 4)
        {
            RowStops = [0, 0.1f, 0.5f, 0.9f, 1],
            Paint = paint,
            Skin = Skins.Along(Skeleton, 0.1f * Scale, Joints.Pelvis, Joints.Spine)
        });
    }

    /// <summary>A strip of cloth that hangs from the belt and lies on the skirt.</summary>
    /// <param name="at">Its position around the waist: 0.5 is in front.</param>
    public void Tail(Paint paint, float at, float from, float to, float width = 0.05f)
    {
        var (skirt, top, bottom) = _skirt ?? throw new InvalidOperationException("a tail needs a skirt to lie on");
        var shape = (float u, float v) =>
        {
            float y = float.Lerp(from, to, v), along = Math.Clamp((top - y) / (top - bottom), 0.02f, 1), widthHere = width * (1 + 0.3f * v);
            // Turns a width in metres into a part of a turn, for a waist with a radius of 0.19: a
            // width of 0.05 is about 0.042 of the turn. The strip becomes 30 percent wider
            // downwards and sways a little.
            float around = at + ((u - 0.5f) * widthHere + 0.005f * MathF.Sin(v * 6)) / (MathF.Tau * 0.19f);
            var point = skirt.Point(around, along);
            // The small addition keeps the vector from being zero, which could not be normalised.
            var outwards = Vector3.Normalize((point * new Vector3(1, 0, 1)) + new Vector3(0, 0, 1e-4f));
            return (point + outwards * (0.02f + 0.004f * MathF.Sin(u * 3 + v * 5)) * Scale) with { Y = y * Scale };
        };
        var facing = skirt.Point(at, 0.5f) * new Vector3(1, 0, 1);
        // A wide strip, such as an apron, needs more columns to follow the curve of the skirt. It
        // uses the skirt's own skin, so both swing together.
        Model.Add(new(shape, width > 0.1f ? 6 : 2, 5) { Paint = paint, Skin = SkirtSkin(from + 0.02f),
            Facing = facing, Detail = 1.2f, BlocksLight = false });
    }

    /// <summary>A cape that hangs from the shoulders and swings with the back of the skirt.</summary>
    public void Cape(Paint paint, Engine.Color lining, float from = 1.475f, float to = 0.46f)
    {
        float width = physique.Shoulders / 0.163f;
        var shape = (float u, float v) =>
        {
            float around = (u - 0.5f) * 2, y = float.Lerp(from, to, v),
                halfWidth = float.Lerp(0.165f * width, 0.3f, Curves.Smooth(0, 1, v));
            // At the top the middle hangs 0.115 behind the body's centre and the edges just 0.015,
            // so the cape wraps over the shoulders. At the hem it is 0.245 and 0.2, almost flat
            // and clear of the legs.
            float behind = 0.115f + 0.13f * Curves.Smooth(0.05f, 0.9f, v) - 0.1f * (1 - 0.55f * v) * around * around;
            float fold = 0.018f * v * MathF.Sin(around * 9 + 0.7f);
            return new Vector3(-around * halfWidth, y - 0.045f * around * around * (1 - v), -behind - fold) * Scale;
        };
        var skirt = SkirtSkin(1.05f);
        // Above 1.32 the cape follows the chest alone, below 0.82 the skirt's bones alone. The
        // cape lies far enough back to get mainly the rear chains.
        var skin = Skins.Mix(Skins.To(Skeleton, Joints.Chest), skirt, point => Curves.Smooth(1.32f, 0.82f, point.Y / Scale));
        Model.Add(new(shape, 10, 8) { Paint = paint, Skin = skin, Facing = -Vector3.UnitZ });
        Model.Add(new((u, v) => shape(u, v) + new Vector3(0, 0, 0.006f), 6, 4) { Paint = Paints.Plain(lining), Skin = skin,
            Facing = Vector3.UnitZ, Detail = 0.3f, BlocksLight = false });
    }

    /// <summary>Armour over the chest and back.</summary>
    public void Breastplate(Paint paint, float from = 1.45f, float to = 1.1f, float thickness = 0.03f)
    {
        var p = physique;
        float t = thickness, bust = p.IsWoman ? 0.022f : 0, width = p.Shoulders / 0.163f;
        // These follow the outline of Torso but further out: at the chest, with a Chest of 1, the
        // front is at 0.148 where a shirt of default thickness has 0.124. The first and last ring
        // use less of the thickness, which turns the rims in towards the body. Heights 1.38 to
        // 1.19 are fixed, so from and to have to lie outside them.
        Ring[] rings =
        [
            Ring(from + 0.012f, -0.02f, 0.1f * width + t * 0.6f, 0.08f * p.Chest + t * 0.3f, 0.09f * p.Chest + t * 0.3f),
            Ring(from, -0.018f, 0.122f * width + t, 0.092f * p.Chest + t, 0.1f * p.Chest + t, 0.1f),
            Ring(1.38f, -0.01f, 0.142f * width + t, 0.112f * p.Chest + bust * 0.7f + t, 0.112f * p.Chest + t, 0.2f),
            Ring(1.29f, -0.008f, 0.155f * p.Chest + t, 0.118f * p.Chest + bust + t, 0.108f * p.Chest + t, 0.2f),
            Ring(1.19f, -0.004f, 0.146f * p.Chest + t, 0.102f * p.Chest + t, 0.096f * p.Chest + t, 0.1f),
            Ring(to, 0, 0.137f * p.Waist + t, 0.094f * p.Waist + t, 0.088f * p.Waist + t),
            Ring(to - 0.01f, 0, 0.13f * p.Waist + t * 0.5f, 0.088f * p.Waist + t * 0.5f, 0.083f * p.Waist + t * 0.5f),
        ];
        var loft = new Loft(Vector3.UnitZ, rings, -Vector3.UnitY);
        Model.Add(new(loft.Point, 16, 6) { RowStops = loft.Rows(), Paint = paint, Skin = TorsoSkin(), Detail = 1.7f });
    }

    /// <summary>Plates over the shoulder, one below the other.</summary>
    public void ShoulderGuard(string side, Paint paint, float width = 0.085f, float length = 0.15f, int plates = 3)
    {
        var (start, bend) = (Skeleton[Joints.UpperArm(side)], Skeleton[Joints.Forearm(side)]);
        var direction = Vector3.Normalize(bend - start);
        var outwards = Vector3.Normalize(new Vector3(side == "L" ? -1 : 1, 0.9f, 0));
        // Removes the part along the arm, so that the plates curve around the arm's axis.
        outwards = Vector3.Normalize(outwards - direction * Vector3.Dot(outwards, direction));
        float l = (physique.Limbs * 0.5f + 0.5f) * (physique.IsWoman ? 0.9f : 1);
        var shape = (float u, float v) =>
        {
            // Splits v into the number of the plate and the place inside it. The cap keeps v = 1
            // in the last plate; otherwise it would start another one.
            float angle = (u - 0.5f) * 3.3f, step = v * plates, plate = MathF.Floor(Math.Min(step, plates - 0.001f)), inside = step - plate;
            // A plate widens by 0.14 along its length, and the next starts narrower again. With
            // three plates the first ends at 0.94 and the second starts at 0.84, so the upper edge
            // of each lower plate seems to lie under the one above.
            float radius = width * l * (0.8f + 0.12f * plate / plates + 0.14f * inside) * (v < 0.02f ? 0.72f : 1);
            float along = -0.045f + length * v - 0.014f * MathF.Cos(angle) * (1 - v) * 2;
            return start
                + (direction * along + outwards * (MathF.Cos(angle) * radius) + Vector3.UnitZ * (MathF.Sin(angle) * radius * 1.02f))
                    * Scale;
        };
        // Two rows per plate, close to its ends, keep the step between plates sharp: with three
        // plates the first step lies between 0.323 and 0.347.
        float[] rows = [0, .. Enumerable.Range(0, plates).SelectMany(i => new[] { (i + 0.04f) / plates, (i + 0.97f) / plates }), 1];
        // The clavicle has a share of 0.6 at the top and 0.15 at the lower end, so the guard rises
        // with the arm less than a sleeve would and does not cut into the neck.
        var skin = Skins.Mix(Skins.To(Skeleton, Joints.UpperArm(side)), Skins.To(Skeleton, Joints.Clavicle(side)),
            point => 0.6f - 0.45f * Curves.Smooth(-0.03f, 0.12f, Vector3.Dot(point - start, direction)));
        Model.Add(new(shape, 8, rows.Length - 1) { RowStops = rows, Paint = paint, Skin = skin, Facing = outwards, Detail = 1.3f });
        Model.Add(new((u, v) => Vector3.Lerp(shape(u, v * 0.7f + 0.3f), start + direction * 0.06f * Scale, 0.07f), 6, 2)
        {
            Paint = Paints.Plain(Paints.Ink),
            Skin = skin,
            Facing = -outwards,
            Detail = 0.3f,
            BlocksLight = false
        });
    }

    /// <summary>What the forearm shows: a guard, a wrapping or bare skin.</summary>
    public void Bracer(string side, Paint paint, float from = 0.34f, float to = 0.98f, float radius = 0.046f)
    {
        float l = physique.Limbs * 0.6f + 0.4f;
        var (bend, end) = (Skeleton[Joints.Forearm(side)], Skeleton[Joints.Hand(side)]);
        // The place is a part of the way from elbow to wrist, and may go past 1 to reach into the
        // hand.
        Ring At(float t, float size) => new(Vector3.Lerp(bend, end, t), size * l * Scale);
        var loft = new Loft(Vector3.UnitZ, [At(from, radius * 0.8f), At(from + 0.02f, radius * 1.24f), At(from + 0.3f, radius * 1.16f),
            At(to - 0.03f, radius * 0.93f), At(to, radius * 0.7f)]);
        Model.Add(new(loft.Point, 8, 4) { RowStops = loft.Rows(), Paint = paint, Skin = Skins.To(Skeleton, Joints.Forearm(side)) });
    }

    /// <summary>A scarf wound around the neck: it lies in folds on the shoulders and hangs lower on the chest.</summary>
    public void Cowl(Paint paint)
    {
        float neck = 0.058f * physique.Neck + 0.008f, shoulders = physique.Shoulders * 0.86f;
        var shape = (float u, float v) =>
        {
            // Is 1 in front, where u is 0.5, and 0 at the sides and in the whole back half. It
            // makes the scarf deeper and lower on the chest.
            float around = u * MathF.Tau, front = MathF.Pow(Math.Max(0, -MathF.Cos(around)), 2);
            float fold = 0.007f * MathF.Sin(v * MathF.Tau * 2.5f + 1.6f * MathF.Sin(around)) + 0.014f * MathF.Sin(v * MathF.PI);
            float side = float.Lerp(neck, shoulders, v) + fold,
                depth = float.Lerp(neck, (0.098f + 0.03f * front) * physique.Chest + 0.014f, v) + fold;
            return new Vector3(-MathF.Sin(around) * side,
                float.Lerp(1.555f, 1.472f, v) - front * (0.02f + 0.06f * v), -MathF.Cos(around) * depth - 0.012f) * Scale;
        };
        // Uses the same wave as the folds in the shape, so that the ridges are light and the
        // hollows dark. A change to one has to be made to the other.
        Paint folded = spot =>
            paint(spot).Times(0.9f + 0.16f * MathF.Sin(spot.V * MathF.Tau * 2.5f + 1.6f * MathF.Sin(spot.U * MathF.Tau)));
        Model.Add(
            new(shape, 16, 8) { Paint = folded, Skin = Skins.Along(Skeleton, 0.06f * Scale, Joints.Chest, Joints.Neck), Detail = 1.3f });
    }

    /// <summary>
    /// Draws a point towards the vertical axis through the body by a share of its distance, not by
    /// a length: with 0.05 a point 0.2 away moves to 0.19. The height stays.
    /// </summary>
    private static Vector3 Inwards(Vector3 point, float amount) => new(point.X * (1 - amount), point.Y, point.Z * (1 - amount));

    /// <summary>
    /// Takes lengths for 1.8 metres and scales them here, so callers must not do it themselves.
    /// </summary>
    private Ring Ring(float y, float z, float side, float front, float back, float square = 0) =>
        new(new Vector3(0, y, z) * Scale, side * Scale, front * Scale, back * Scale, square);

    /// <summary>
    /// Mixes the spine with the arms near the shoulders and above 1.3. The arms get at most 0.45,
    /// so a raised arm lifts the cloth without tearing it from the trunk. The choice between left
    /// and right changes at X = 0, where their share is 0 and no seam can show.
    /// </summary>
    private Skin TorsoSkin()
    {
        var spine = Skins.Along(Skeleton, 0.07f * Scale, Joints.Pelvis, Joints.Spine, Joints.Chest, Joints.Neck);
        float shoulder = Skeleton[Joints.UpperArm("R")].X, height = 1.3f * Scale;
        Skin Arm(string side) => Skins.Along(Skeleton, 0.05f * Scale, Joints.Clavicle(side), Joints.UpperArm(side));
        var (left, right) = (Arm("L"), Arm("R"));
        return Skins.Mix(spine, point => point.X < 0 ? left(point) : right(point),
            point => 0.45f * Curves.Smooth(shoulder * 0.45f, shoulder * 1.15f, MathF.Abs(point.X)) * Curves.Smooth(
                height, height + 0.1f * Scale, point.Y));
    }

    /// <summary>
    /// A hanging sleeve also follows its own bone. The share of that bone grows with the distance
    /// past the elbow and below the forearm's axis, and is 1 from 0.16 along and 0.12 below. Cloth
    /// around the arm itself stays with the arm.
    /// </summary>
    private Skin SleeveSkin(string side, bool hangs)
    {
        var arm = Skins.Along(Skeleton, 0.045f * Scale, Joints.Clavicle(side), Joints.UpperArm(side), Joints.Forearm(side));
        if (!hangs)
            return arm;
        var (elbow, wrist) = (Skeleton[Joints.Forearm(side)], Skeleton[Joints.Hand(side)]);
        var direction = Vector3.Normalize(wrist - elbow);
        return Skins.Mix(arm, Skins.To(Skeleton, Joints.Sleeve(side)), point =>
        {
            var from = point - elbow;
            float along = Vector3.Dot(from, direction), below = -(from - direction * along).Y;
            return Curves.Smooth(0.02f, 0.16f, along) * Curves.Smooth(0.02f, 0.12f, below);
        });
    }

    /// <summary>
    /// One chain from pelvis to foot, used by both trousers and boot shafts, so they bend together
    /// at the knee and ankle.
    /// </summary>
    private Skin LegSkin(string side) =>
        Skins.Along(Skeleton, 0.055f * Scale, Joints.Pelvis, Joints.Thigh(side), Joints.Calf(side), Joints.Foot(side));

    /// <summary>Blends the four bone chains of the skirt by a point's position.</summary>
    /// <param name="side">In front, uses only this side's chain.</param>
    private Skin SkirtSkin(float from, string? side = null)
    {
        var pelvis = Skins.To(Skeleton, Joints.Pelvis);
        Skin Chain(string corner) => Skins.Along(Skeleton, 0.14f * Scale, Joints.Skirt(corner), Joints.Skirt1(corner));
        var (fl, fr, bl, br) = (Chain("FL"), Chain("FR"), Chain("BL"), Chain("BR"));
        return point =>
        {
            // Both are shares by position: beyond 0.13 to the right just the right chains count,
            // beyond 0.12 to the front just the front ones. In between they mix, so the skirt has
            // no edges between its corners.
            float right = Curves.Smooth(-0.13f, 0.13f, point.X / Scale), front = Curves.Smooth(-0.12f, 0.12f, point.Z / Scale);
            var ahead = side == null ? Skins.Mix(fl, fr, _ => right) : side == "L" ? fl : fr;
            var ring = Skins.Mix(Skins.Mix(bl, br, _ => right), ahead, _ => front);
            // At the height from and above it the cloth is fixed to the pelvis; 0.17 lower it
            // follows the chains completely. For 1.05 that is at 0.88.
            return Skins.Mix(pelvis, ring, _ => Curves.Smooth(0, 0.17f, from - point.Y / Scale))(point);
        };
    }
}
