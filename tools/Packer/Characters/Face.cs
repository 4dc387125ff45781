/*
 * Builds a human head from a set of measurements and colours, and adds it to the model of a
 * Tailor. A new HeadMaker sculpts the skull in the head's own space, unscaled, so the head joint
 * must already be in the skeleton. AddFace then casts rays from a centre inside the skull to get
 * the surface, adds neck and ears, and hands over PaintFace as the paint. OnSkull and
 * ProjectOntoSkull use the same rays to place other things on the head. Eyes, nose and mouth are
 * both sculpted and painted, with positions written in both places, so change them together.
 */
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>The shape and the colours of a face.</summary>
public sealed record Face
{
    public Color Skin { get; init; } = Paints.Skin;

    public Color Iris { get; init; } = Paints.Hex(0x3A2518);

    /// <summary>
    /// Also tints the cheeks, the nose and the ears, so a strong colour here shows beyond the
    /// mouth.
    /// </summary>
    public Color Lips { get; init; } = Paints.Hex(0xC47A66);

    public Color Brows { get; init; } = Paints.Hex(0x241C1A);

    /// <summary>0 young, 1 old: lines beside the mouth and on the brow.</summary>
    public float Age { get; init; }

    /// <summary>Width of the jaw; 1 is usual.</summary>
    public float Jaw { get; init; } = 1;

    public float Cheeks { get; init; } = 1;

    /// <summary>
    /// Scales the painted eye only; the socket in the skull keeps its size.
    /// </summary>
    public float Eyes { get; init; } = 1;

    /// <summary>Angle of the brows; above 0 stern.</summary>
    public float Stern { get; init; } = 0.15f;

    public float Rouge { get; init; } = 0.25f;

    /// <summary>A shaven head shows where the hair would be.</summary>
    public bool Shaven { get; init; }

    /// <summary>Colour of a mark between the brows; clear for none.</summary>
    public Color Mark { get; init; } = Color.Clear;

    /// <summary>
    /// The colour of what covers the skin, such as greasepaint or a cloth, at a position from the head's joint. Alpha is its opacity.
    /// </summary>
    public Func<Vector3, Color>? Mask { get; init; }
}

/// <summary>Builds heads. Positions are in metres from the head's joint, for an adult.</summary>
public sealed class HeadMaker(Tailor tailor, Face face)
{
    /// <summary>
    /// Must lie inside the skull, since the rays to the surface start here.
    /// </summary>
    private static readonly Vector3 s_centre = new(0, 0.088f, 0.008f);

    private readonly Sculpture _skull = MakeSkull(face, tailor.Physique.IsWoman);
    private readonly float _scale = tailor.Physique.HeadScale;
    /// <summary>
    /// Read once, so the joint must not move while this maker is in use.
    /// </summary>
    private readonly Vector3 _joint = tailor.Skeleton[Joints.Head];

    public Vector3 At(float x, float y, float z) => _joint + new Vector3(x, y, z) * _scale;

    public float Scale => _scale;

    /// <summary>The point of the skull in a direction from its centre, or a point at a height above it.</summary>
    /// <param name="azimuth">Radians from behind, clockwise seen from above.</param>
    /// <param name="elevation">Radians above the horizon.</param>
    public Vector3 OnSkull(float azimuth, float elevation, float height = 0)
    {
        // Azimuth 0 gives -z, the back of the head, and pi gives z, the face. Height is added
        // before scaling, so it grows with the head.
        var direction = new Vector3(-MathF.Sin(azimuth) * MathF.Cos(elevation), MathF.Sin(elevation),
            -MathF.Cos(azimuth) * MathF.Cos(elevation));
        return _joint + (_skull.SurfacePoint(s_centre, direction, 0.2f) + direction * height) * _scale;
    }

    /// <summary>Projects a point onto the skull, or to a height above it, as seen from the head's centre.</summary>
    public Vector3 ProjectOntoSkull(float x, float y, float z, float height)
    {
        // Only the direction counts, not the distance. The point is in the head's own space, so a
        // result of At doesn't fit here, and the centre itself has no direction.
        var direction = Vector3.Normalize(new Vector3(x, y, z) - s_centre);
        return _joint + (_skull.SurfacePoint(s_centre, direction, 0.2f) + direction * height) * _scale;
    }

    public void AddFace()
    {
        // The sheet stops about 64 degrees below the horizon, which leaves a hole for the neck,
        // and its columns meet in one point at the crown.
        const float minElevation = -1.12f, maxElevation = MathF.PI / 2;
        // Fractions of a turn from the back, closest around 0.5, the face: steps of 0.013 are
        // under 5 degrees, against 43 at the back. They mirror about 0.5, so both halves of the
        // face are divided alike.
        float[] columns = [0, 0.12f, 0.24f, 0.32f, 0.375f, 0.415f, 0.445f, 0.47f, 0.487f, 0.5f, 0.513f, 0.53f, 0.555f,
            0.585f, 0.625f, 0.68f, 0.76f, 0.88f, 1];
        float[] elevations = [minElevation, -0.92f, -0.76f, -0.64f, -0.53f, -0.43f, -0.33f, -0.22f, -0.1f,
            0.02f, 0.14f, 0.28f, 0.48f, 0.75f, 1.15f, maxElevation];
        var skin = Skins.To(tailor.Skeleton, Joints.Head);
        tailor.Model.Add(new((u, v) => OnSkull(u * MathF.Tau, float.Lerp(minElevation, maxElevation, v)), 1, 1)
        {
            ColumnStops = columns,
            RowStops = Array.ConvertAll(elevations, elevation => (elevation - minElevation) / (maxElevation - minElevation)),
            Paint = PaintFace,
            Skin = skin,
            Detail = 1.35f,
            ShadeStrength = 0.32f,
            Rounded = (At(0, 0.06f, -0.02f), 0.62f),
        });

        float neck = 0.047f * tailor.Physique.Neck;
        var bottom = tailor.Skeleton[Joints.Neck];
        // The top ring lies inside the skull, which hides the end of the neck.
        var loft = new Loft(Vector3.UnitZ,
            [new(bottom + new Vector3(0, -0.03f, 0.005f) * _scale, neck * 1.35f * _scale),
                new(bottom + new Vector3(0, 0.03f, 0.008f) * _scale, neck * 1.04f * _scale), new(At(0, 0.035f, 0.004f), neck * _scale)],
            Vector3.UnitY);
        tailor.Model.Add(new(loft.Point, 8, 2)
        {
            RowStops = loft.Rows(),
            Paint = Paints.Plain(face.Skin.Times(0.94f)),
            Skin = Skins.Along(tailor.Skeleton, 0.04f, Joints.Chest, Joints.Neck, Joints.Head),
            BlendDistance = 0.01f
        });
        AddEars(skin);
    }

    private void AddEars(Skin skin)
    {
        foreach (float sign in new[] { -1f, 1f })
        {
            var ear = new Loft(Vector3.UnitZ,
            [
                new(At(sign * 0.066f, 0.055f, -0.002f), 0.003f * _scale),
                new(At(sign * 0.073f, 0.064f, 0), 0.006f * _scale, 0.011f * _scale, 0.009f * _scale),
                new(At(sign * 0.079f, 0.088f, -0.006f), 0.007f * _scale, 0.015f * _scale, 0.015f * _scale),
                new(At(sign * 0.077f, 0.108f, -0.009f), 0.004f * _scale, 0.008f * _scale, 0.01f * _scale),
            ], Vector3.UnitY);
            tailor.Model.Add(new(ear.Point, 5, 3)
            {
                RowStops = ear.Rows(),
                Paint = Paints.Plain(Paints.Mix(face.Skin, face.Lips, 0.2f)),
                Skin = skin,
                Detail = 0.7f
            });
        }
    }

    private static Sculpture MakeSkull(Face face, bool isWoman)
    {
        // Only 0.6 of the lower face's width follows the jaw: 0.84 gives 0.4 + 0.504 = 0.904 of
        // it.
        float jaw = face.Jaw * (isWoman ? 0.84f : 1), brow = isWoman ? 0.35f : 1, nose = isWoman ? 0.86f : 1;
        // The sockets at (0.031, 0.087) lie under the eye painted at (0.0315, 0.0865), and the
        // last two balls, the lips, lie above and below the painted line of the mouth at 0.0225.
        return new Sculpture()
            .Ball(new(0, 0.122f, -0.014f), new(0.075f, 0.09f, 0.094f))
            .Ball(new(0, 0.116f, 0.03f), new(0.058f, 0.055f, 0.058f), 0.03f)
            .Ball(new(0, 0.062f, 0.03f), new(0.054f * (0.4f + 0.6f * jaw), 0.07f, 0.054f), 0.03f)
            .Balls(new(0.036f * jaw, 0.03f, 0.014f), new(0.02f, 0.026f, 0.03f), 0.03f)
            .Ball(new(0, 0.03f, 0.05f), new(0.038f, 0.04f, 0.036f), 0.03f)
            .Ball(new(0, -0.002f, 0.062f), new(0.022f * jaw, 0.018f, 0.024f), 0.03f)
            .Balls(new(0.034f, 0.062f, 0.058f), new Vector3(0.022f, 0.02f, 0.02f) * face.Cheeks, 0.028f)
            .Balls(new(0.027f, 0.108f, 0.074f), new Vector3(0.026f, 0.008f, 0.01f) * (0.7f + 0.3f * brow), 0.022f)
            .Hollows(new(0.031f, 0.087f, 0.106f), new(0.021f, 0.012f, 0.019f), 0.016f)
            .Capsule(new(0, 0.098f, 0.083f), new(0, 0.06f, 0.083f + 0.018f * nose), 0.006f, 0.0085f * nose, 0.014f)
            .Balls(new(0.0085f * nose, 0.055f, 0.09f), new Vector3(0.0065f, 0.005f, 0.007f) * nose, 0.009f)
            .Ball(new(0, 0.0265f, 0.084f), new(0.019f, 0.0075f, 0.009f), 0.014f)
            .Ball(new(0, 0.0175f, 0.083f), new(0.015f, 0.006f, 0.008f), 0.012f);
    }

    private Color PaintFace(Spot spot)
    {
        var position = (spot.Position - _joint) / _scale;
        var (color, mask) = (PaintSkin(position), face.Mask?.Invoke(position) ?? Color.Clear);
        // The mask's alpha serves as the weight, so it is set to 1 in the colour and doesn't count
        // twice. Without a mask the weight is 0 and the skin remains.
        return Paints.Mix(color, mask with { A = 1 }, mask.A);
    }

    private Color PaintSkin(Vector3 position)
    {
        var color = face.Skin;
        bool isFront = position.Z > 0.02f;
        // The sign of x is dropped, so one eye, one cheek and half a mouth serve for both sides.
        float x = MathF.Abs(position.X), y = position.Y;
        // Cheeks and nose are redder, and the skin below the chin is darker.
        color = Paints.Mix(color,
            face.Lips, face.Rouge * (Curves.Bump(0, 1, new Vector2((x - 0.042f) / 0.03f, (y - 0.058f) / 0.022f).Length())
                + 0.5f * Curves.Bump(0, 0.014f, new Vector2(x, y - 0.058f).Length())));
        color = Paints.Mix(color, color.Times(0.8f), Curves.Smooth(0.03f, -0.03f, position.Y - position.Z * 0.2f) * 0.6f);
        if (face.Shaven)
            color = Paints.Mix(color, Paints.Hex(0x6F6A66),
                0.34f * Curves.Smooth(0.13f, 0.16f, y - position.Z * 0.25f + (isFront ? 0 : 0.03f)));
        // The features below look only at x and y, so without this they would appear on the back
        // of the head too.
        if (!isFront)
            return color;
        color = PaintNose(color, x, y);
        color = PaintMouth(color, x, y);
        color = PaintEye(color, x, y);
        color = Paints.Mix(color, color.Times(0.78f), face.Age * (0.7f * Line(x, y, 0.018f, 0.05f, 0.031f, 0.02f, 0.0016f)
            + 0.6f * Line(x, y, 0.01f, 0.128f, 0.03f, 0.126f, 0.0014f)));
        if (face.Mark.A > 0)
            color = Paints.Mix(color, face.Mark, Paints.Edge(1 - new Vector2(x / 0.0035f, (y - 0.118f) / 0.009f).Length(), 0.2f));
        return color;
    }

    /// <summary>A warm shade below the tip, the nostrils, and light on the bridge.</summary>
    private Color PaintNose(Color color, float x, float y)
    {
        var shade = Paints.Mix(face.Skin, face.Lips, 0.55f).Times(0.8f);
        // Dividing by the radii turns an ellipse into a circle: the length is 0 in its middle and
        // 1 on its edge, where the bump has faded out.
        color = Paints.Mix(color, shade, 0.6f * Curves.Bump(0, 1, new Vector2(x / 0.016f, (y - 0.0495f) / 0.0055f).Length()));
        color = Paints.Mix(color, shade.Times(0.6f),
            0.7f * Curves.Bump(0, 1, new Vector2((x - 0.0072f) / 0.0045f, (y - 0.0505f) / 0.0026f).Length()));
        color = Paints.Mix(color, shade, 0.22f * Curves.Bump(0, 1, new Vector2((x - 0.011f) / 0.006f, (y - 0.072f) / 0.026f).Length()));
        return Paints.Mix(color, Color.White, 0.16f * Curves.Bump(0, 1, new Vector2(x / 0.005f, (y - 0.068f) / 0.02f).Length()));
    }

    private Color PaintMouth(Color color, float x, float y)
    {
        float width = 0.0215f;
        float along = Math.Clamp(x / width, 0, 1);
        // At the corner, where along is 1, both lips shrink to nothing and the line is 0.0024
        // higher. The bump at 0.3 gives the upper lip a peak on each side of the middle.
        float middle = 0.0225f + 0.0024f * along * along,
            upper = 0.0055f * (1 - along * along) * (0.82f + 0.3f * Curves.Bump(0.3f, 0.3f, along)), lower = 0.0068f * (1 - along * along);
        float inside = x < width ? Paints.Edge(y > middle ? middle + upper - y : y - middle + lower, 0.0012f) : 0;
        color = Paints.Mix(color, face.Lips, inside * 0.9f);
        // Beyond the corner along stays 1, and the line would run on across the cheek; the limit
        // on x ends it.
        float gap = x < width * 1.05f ? Paints.Edge(0.0011f - MathF.Abs(y - middle), 0.0008f) : 0;
        return Paints.Mix(color, face.Lips.Times(0.4f), gap);
    }

    private Color PaintEye(Color color, float x, float y)
    {
        const float eyeX = 0.0315f, eyeY = 0.0865f;
        float halfWidth = 0.0162f * face.Eyes, dx = (x - eyeX) / halfWidth, slant = 0.0012f * dx;
        // An almond: flatter below than above, its outer corner higher.
        float across = Math.Max(0, 1 - dx * dx), rise = y - eyeY - slant;
        // The root gives a full arch above, the plain square a flatter curve below: 0.0088 and
        // 0.0052 in the middle, about 0.0048 and 0.0019 at dx = 0.8, near the outer corner.
        float upper = 0.0088f * face.Eyes * MathF.Sqrt(across) * (1 - 0.12f * dx), lower = 0.0052f * face.Eyes * across;
        // Past the corners both lids are 0 and the soft edge would still leave a streak, hence the
        // test on dx.
        float inside = MathF.Abs(dx) < 1 ? Paints.Edge(rise > 0 ? upper - rise : rise + lower, 0.0007f) : 0;
        color = Paints.Mix(color, color.Times(0.72f), 0.5f * Curves.Bump(0, 1, new Vector2(dx / 1.5f, (rise - 0.006f) / 0.011f).Length()));
        float iris = new Vector2(x - eyeX + 0.0005f, rise - 0.0012f).Length(), radius = 0.0072f * face.Eyes;
        // The eye is painted whole, with white, iris, pupil and glint in turn, and only then cut
        // to shape by inside, so the lids can cover part of the iris.
        var eye = Paints.Mix(new Color(0.95f, 0.93f, 0.9f), new Color(0.62f, 0.56f, 0.56f), Curves.Smooth(0.001f, 0.008f, rise));
        eye = Paints.Mix(eye, Paints.Mix(face.Iris.Times(1.5f), face.Iris.Times(0.55f), Curves.Smooth(-0.005f, 0.004f, rise)),
            Paints.Edge(radius - iris, 0.0008f));
        eye = Paints.Mix(eye, Color.Black, Paints.Edge(radius * 0.45f - iris, 0.0008f));
        eye = Paints.Mix(eye, Color.White, Paints.Edge(0.0018f - new Vector2(x - eyeX - 0.0022f, rise - 0.0042f).Length(), 0.0006f));
        color = Paints.Mix(color, eye, inside);
        // Lashes above, thicker outside, drawn a little beyond the corner.
        float reach = MathF.Abs(dx) < 1.16f ? 1 : 0,
            arch = 0.0088f * face.Eyes * MathF.Sqrt(Math.Max(0, 1 - dx * dx / 1.3f)) * (1 - 0.12f * dx);
        float lash = reach * Paints.Edge(0.0013f + 0.0009f * Math.Max(0, dx) - MathF.Abs(rise - arch), 0.0007f);
        color = Paints.Mix(color, face.Brows.Times(0.7f), lash);
        // browAt runs from -1 near the nose to 1 near the temple. With Stern at 0.15 the inner end
        // is at 0.1039 and the outer at 0.1081; a higher value spreads them.
        float browAt = (x - 0.033f) / 0.0225f, brow = 0.1085f + face.Stern * 0.014f * browAt - 0.0035f * browAt * browAt + 0.001f;
        float browThickness = 0.0034f * (1 - 0.55f * Curves.Smooth(0, 1.1f, browAt)) * (MathF.Abs(browAt) < 1.05f ? 1 : 0);
        // A thickness of 0 would still leave a soft thread along the brow's curve, so the last
        // factor removes it.
        return Paints.Mix(color, face.Brows, 0.92f * Paints.Edge(browThickness - MathF.Abs(y - brow), 0.0011f)
            * (browThickness > 0 ? 1 : 0));
    }

    private static float Line(float x, float y, float x1, float y1, float x2, float y2, float halfWidth)
    {
        var (from, to, point) = (new Vector2(x1, y1), new Vector2(x2, y2), new Vector2(x, y));
        // The nearest place on the segment, held between its ends. The ends must differ, or this
        // divides by zero.
        float t = Math.Clamp(Vector2.Dot(point - from, to - from) / (to - from).LengthSquared(), 0, 1);
        return Paints.Edge(halfWidth - Vector2.Distance(point, Vector2.Lerp(from, to, t)), halfWidth * 0.7f);
    }
}
