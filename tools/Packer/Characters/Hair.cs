using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>Hair, in masses that read from afar: a cap with strands, knots, locks and a fall down the back.</summary>
public sealed class HairMaker(Tailor tailor, HeadMaker head, Color color)
{
    private readonly Skin _onHead = Skins.To(tailor.Skeleton, Joints.Head);

    /// <summary>The hair on the skull, combed towards a point.</summary>
    /// <param name="line">Height of the hairline at the forehead, in radians above the eyes' height.</param>
    /// <param name="volume">Thickness.</param>
    public void Cap(float line = 0.62f, float volume = 0.016f, float temples = 0.1f, float nape = -0.62f)
    {
        const float lowest = -0.75f, highest = MathF.PI / 2;
        var shape = (float u, float v) =>
        {
            float rise = float.Lerp(lowest, highest, v), turn = u * MathF.Tau, toFront = MathF.Abs(u - 0.5f) * 2;
            // From the forehead down the temples to the nape, where it ends below the skin.
            float edge = float.Lerp(float.Lerp(line - 0.05f * Curves.Bump(0, 0.06f, toFront), temples, Curves.Smooth(0.2f, 0.4f, toFront)), nape, Curves.Smooth(0.42f, 0.62f, toFront));
            float thickness = volume * Curves.Smooth(-0.03f, 0.35f, rise - edge) + 0.006f * Curves.Smooth(-0.06f, 0.02f, rise - edge) - 0.012f * Curves.Smooth(0.02f, -0.12f, rise - edge);
            float strands = 0.0022f * MathF.Sin(turn * 15 + 2 * MathF.Sin(turn * 4)) * Curves.Smooth(1.3f, 0.8f, rise);
            return head.OnSkull(turn, rise, thickness + strands * Curves.Smooth(0, 0.2f, rise - edge));
        };
        tailor.Model.Add(new(shape, 20, 1) { RowStops = [0, 0.12f, 0.24f, 0.34f, 0.43f, 0.5f, 0.57f, 0.65f, 0.75f, 0.87f, 1], Paint = Strands(36), Skin = _onHead, Detail = 0.8f });
    }

    /// <summary>A knot on the crown with a ring around its foot and a pin through it.</summary>
    public void TopKnot(Color ring, float size = 1, float height = 0.2f, float back = -0.03f, Color? pin = null)
    {
        float scale = head.Scale * size;
        var foot = head.At(0, height, back);
        var way = Vector3.Normalize(new Vector3(0, 1, -0.35f)) * head.Scale * size;
        var knot = new Loft(Vector3.UnitZ, [new(foot - way * 0.012f, 0.024f * scale), new(foot + way * 0.012f, 0.02f * scale), new(foot + way * 0.03f, 0.034f * scale), new(foot + way * 0.052f, 0.036f * scale), new(foot + way * 0.074f, 0.024f * scale), new(foot + way * 0.084f, 0.001f)], way);
        tailor.Model.Add(new(knot.Point, 8, 5) { RowStops = knot.Rows(), Paint = Strands(9), Skin = _onHead });
        var band = new Loft(Vector3.UnitZ, [new(foot - way * 0.004f, 0.024f * scale), new(foot + way * 0.002f, 0.031f * scale), new(foot + way * 0.022f, 0.029f * scale), new(foot + way * 0.026f, 0.018f * scale)], way);
        tailor.Model.Add(new(band.Point, 8, 3) { RowStops = band.Rows(), Paint = Paints.Plain(ring).Band(0.42f, 0.58f, ring.Times(0.7f)), Skin = _onHead });
        if (pin is { } metal)
        {
            var middle = foot + way * 0.014f;
            var rod = new Loft(Vector3.UnitY, [new(middle - Vector3.UnitX * 0.075f * scale, 0.0025f * scale), new(middle + Vector3.UnitX * 0.06f * scale, 0.003f * scale), new(middle + Vector3.UnitX * 0.075f * scale, 0.009f * scale), new(middle + Vector3.UnitX * 0.085f * scale, 0.002f * scale)], Vector3.UnitX);
            tailor.Model.Add(new(rod.Point, 5, 3) { RowStops = rod.Rows(), Paint = Paints.Plain(metal), Skin = _onHead, Detail = 0.6f });
        }

    }

    /// <summary>Hair that falls down the back and swings.</summary>
    public void Fall(float length = 0.42f, float width = 0.07f, float from = 0.1f, float thickness = 0.028f, float narrow = 0.45f)
    {
        var rings = new List<Ring>();
        for (int i = 0; i <= 6; i++)
        {
            float part = i / 6f, wide = width * (0.9f + 0.25f * MathF.Sin(part * 3)) * float.Lerp(1, narrow, part * part), thick = thickness * (1 - 0.75f * part * part);
            float y = from - length * part;
            // Over the nape it leaves the head and follows the back.
            float z = -0.088f - 0.035f * Curves.Smooth(0, 0.4f, part) - 0.01f * part;
            rings.Add(new(head.At(0, y, z), wide * head.Scale, thick * head.Scale, thick * 0.8f * head.Scale, 0.2f));
        }

        rings.Add(new(head.At(0, from - length - 0.03f, rings[^1].Centre.Z / head.Scale), 0.004f * head.Scale));
        var loft = new Loft(Vector3.UnitZ, rings, -Vector3.UnitY) { Relief = (u, v) => 0.004f * head.Scale * MathF.Sin(u * MathF.Tau * 7) * Curves.Smooth(0, 0.2f, v) };
        tailor.Model.Add(new(loft.Point, 10, 7) { RowStops = loft.Rows(), Paint = Strands(16), Skin = Skins.Along(tailor.Skeleton, 0.07f * head.Scale, Joints.Head, Joints.Hair, Joints.Hair1, Joints.Hair2) });
    }

    /// <summary>A lock through points beside the face, by measures from the head's joint; on both sides unless told.</summary>
    public void Lock(Vector3[] points, float width, float thick = 0.4f, bool bothSides = true, Skin? skin = null)
    {
        foreach (float sign in bothSides ? [1f, -1f] : new[] { 1f })
        {
            var rings = points.Select((point, i) =>
            {
                float part = i / (points.Length - 1f), w = width * (i == points.Length - 1 ? 0.06f : 1 - 0.55f * part * part) * (i == 0 ? 0.6f : 1);
                return new Ring(head.At(point.X * sign, point.Y, point.Z), w * head.Scale, w * thick * head.Scale, w * thick * head.Scale);
            });
            var middle = points[points.Length / 2];
            var front = Vector3.Normalize(new Vector3(middle.X * sign, 0, middle.Z + 0.02f));
            var loft = new Loft(front, rings);
            tailor.Model.Add(new(loft.Point, 5, points.Length - 1) { RowStops = loft.Rows(), Paint = Strands(4), Skin = skin ?? _onHead, Detail = 0.8f });
        }
    }

    /// <summary>Fine streaks with a band of light across, as painters do hair.</summary>
    public Paint Strands(float count) => spot =>
    {
        float streaks = MathF.Sin(spot.U * MathF.Tau * count + 3 * MathF.Sin(spot.V * 5)) * 0.5f + 0.5f * MathF.Sin(spot.U * MathF.Tau * count * 2.7f + 1);
        float gloss = Curves.Bump(0.62f, 0.3f, spot.Normal.Y) * (0.55f + 0.45f * streaks);
        return Paints.Mix(color.Times(0.86f + 0.12f * streaks), Paints.Mix(color, new Color(0.75f, 0.72f, 0.78f), 0.45f), gloss * 0.5f);
    };
}
