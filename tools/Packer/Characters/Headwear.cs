/*
 * Models hats, helmets, scarves and beards as patches on the tailor's model, all bound to the head
 * joint. Points come from head.At and the close cap from head.OnSkull, while ring sizes are
 * multiplied by the head's scale, aside from two closing tips of 0.002. TallHat, Helmet and
 * HeadScarf start with Cap and add their own parts to it. Each call only adds patches, so a hat
 * and a beard can be worn together.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>Hats, helmets and beards.</summary>
public sealed class Headwear(Tailor tailor, HeadMaker head)
{
    private readonly Skin _onHead = Skins.To(tailor.Skeleton, Joints.Head);

    /// <summary>A wide pointed hat of straw.</summary>
    public void StrawHat(Color straw)
    {
        // The rings run from the tip down to the widest point at 0.265, then turn back up and
        // inwards to 0.06, which gives the hat an underside as well as a top.
        var loft = new Loft(Vector3.UnitZ,
        [
            new(head.At(0, 0.3f, -0.02f), 0.003f * Scale), new(head.At(0, 0.275f, -0.02f), 0.05f * Scale),
            new(head.At(0, 0.205f, -0.015f), 0.16f * Scale), new(head.At(0, 0.15f, -0.01f), 0.265f * Scale),
            new(head.At(0, 0.143f, -0.01f), 0.262f * Scale), new(head.At(0, 0.185f, -0.015f), 0.14f * Scale),
            new(head.At(0, 0.2f, -0.015f), 0.06f * Scale),
        ], -Vector3.UnitY);
        // U makes 40 whole waves around the hat, so the pattern meets itself where U passes from 1
        // to 0. A fractional count would show a seam.
        Paint weave = spot =>
            straw.Times(0.86f + 0.1f * MathF.Sin(spot.U * MathF.Tau * 40) + 0.1f * MathF.Sin(spot.V * 90) + 0.05f * spot.Normal.Y);
        tailor.Model.Add(
            new(loft.Point, 16, 1) { RowStops = loft.Rows(), Paint = weave.Band(0.53f, 0.56f, straw.Times(0.6f)), Skin = _onHead });
    }

    /// <summary>A close cap over the hair, with a band.</summary>
    public void Cap(Color cloth, Color band, float line = 0.5f, float height = 0.018f, Color? jewel = null)
    {
        var shape = (float u, float v) =>
        {
            float behind = MathF.Abs(u - 0.5f) * 2, edge = float.Lerp(line, line - 0.5f, Curves.Smooth(0.1f, 0.7f, behind)),
                elevation = float.Lerp(edge, MathF.PI / 2, v);
            // The distance from the skull is 0.006 at the very rim and at least 0.024 from v 0.04
            // up to the crown, so the rim tucks in under the cloth. The bulge from height peaks
            // near v 0.65.
            return head.OnSkull(u * MathF.Tau, elevation,
                0.018f + height * MathF.Sin(v * 2.4f) + 0.006f * Curves.Smooth(0, 0.04f, v) - 0.012f * (v < 0.01f ? 1 : 0));
        };
        // The jewel is an ellipse around u 0.5, v 0.11, inside the band that ends at v 0.2.
        // Without a jewel its opacity is 0, and the fallback to the band colour only satisfies the
        // type.
        tailor.Model.Add(new(shape, 16, 1)
        {
            RowStops = [0, 0.04f, 0.2f, 0.4f, 0.65f, 1],
            Skin = _onHead,
            Paint = Paints.Cloth(cloth).Band(0, 0.2f, band).Over(
                spot => jewel == null ? 0 : Paints.Edge(1 - new Vector2((spot.U - 0.5f) / 0.022f, (spot.V - 0.11f) / 0.06f).Length(), 0.1f),
                jewel ?? band),
        });
    }

    /// <summary>A cap with a raised crown behind.</summary>
    public void TallHat(Color cloth, Color band)
    {
        Cap(cloth, band, 0.46f, 0.008f);
        var loft = new Loft(Vector3.UnitZ,
            [new(head.At(0, 0.17f, -0.03f), 0.07f * Scale, 0.05f * Scale, 0.055f * Scale, 0.5f),
                new(head.At(0, 0.23f, -0.04f), 0.062f * Scale, 0.04f * Scale, 0.05f * Scale, 0.5f),
                new(head.At(0, 0.262f, -0.045f), 0.055f * Scale, 0.034f * Scale, 0.044f * Scale, 0.5f),
                new(head.At(0, 0.268f, -0.045f), 0.002f)],
            Vector3.UnitY);
        tailor.Model.Add(new(loft.Point, 10, 1) { RowStops = loft.Rows(), Paint = Paints.Cloth(cloth), Skin = _onHead });
    }

    /// <summary>A helmet with a neck guard and a plume.</summary>
    public void Helmet(Color metal, Color trim, Color plume)
    {
        Cap(metal, trim, 0.52f, 0.02f, trim);
        var guard = (float u, float v) =>
        {
            // The angle spans about 123 degrees to each side of the back, which leaves the face
            // open. From v 0 to 1 the guard drops from y 0.085 to -0.03 and flares outwards.
            float angle = (u - 0.5f) * 4.3f;
            return head.At(MathF.Sin(angle) * (0.094f + 0.035f * v), 0.085f - 0.115f * v,
                -MathF.Cos(angle) * (0.104f + 0.04f * v) - 0.005f);
        };
        var plates = Paints.Scales(metal, trim, 16, 4);
        tailor.Model.Add(new(guard, 10, 2) { Paint = plates, Skin = _onHead, Facing = -Vector3.UnitZ });
        tailor.Model.Add(
            new(guard, 8, 1) { Paint = Paints.Plain(Paints.Ink), Skin = _onHead, Facing = Vector3.UnitZ, Detail = 0.3f,
                BlocksLight = false });
        var tip = new Loft(Vector3.UnitZ, [new(head.At(0, 0.225f, -0.01f), 0.02f * Scale), new(head.At(0, 0.25f, -0.01f), 0.01f * Scale),
            new(head.At(0, 0.27f, -0.01f), 0.012f * Scale), new(head.At(0, 0.32f, -0.035f), 0.026f * Scale),
            new(head.At(0, 0.35f, -0.09f), 0.02f * Scale), new(head.At(0, 0.33f, -0.13f), 0.002f)], new Vector3(0, 1, -0.5f));
        tailor.Model.Add(
            new(tip.Point, 6, 1) { RowStops = tip.Rows(), Paint = Paints.Cloth(plume, 0.2f).Band(0, 0.25f, trim), Skin = _onHead });
    }

    /// <summary>A cloth bound around the head, knotted behind.</summary>
    public void HeadScarf(Color cloth)
    {
        Cap(cloth, cloth.Times(0.8f), 0.5f, 0.004f);
        // Each tail of the knot drifts outwards from 0.01 to 0.05 as it drops, and billows back
        // most near its middle. The loop variable is new in each pass, so each lambda keeps its
        // own sign.
        foreach (float sign in new[] { -1f, 1f })
            tailor.Model.Add(new((u, v) => head.At(sign * (0.01f + 0.04f * v) + (u - 0.5f) * 0.035f, 0.1f - 0.13f * v,
                -0.108f - 0.03f * MathF.Sin(v * 3)), 1, 3) { Paint = Paints.Cloth(cloth), Skin = _onHead, Facing = -Vector3.UnitZ });
    }

    /// <summary>A beard from the chin down, with a moustache.</summary>
    public void Beard(Color hair, float length = 0.12f, float width = 0.03f)
    {
        Ring At(float y, float z, float side, float thickness) => new(head.At(0, y, z), side * Scale, thickness * Scale, thickness * Scale);
        // Only the three lower rings follow length: 0.12 puts them at -0.042, -0.09 and -0.12. The
        // upper two stay at the chin.
        var loft = new Loft(Vector3.UnitZ,
            [At(0.014f, 0.078f, width * 0.5f, 0.006f), At(0.0f, 0.083f, width, 0.013f), At(-length * 0.35f, 0.088f, width * 0.85f, 0.014f),
                At(-length * 0.75f, 0.086f, width * 0.45f, 0.009f), At(-length, 0.08f, 0.002f, 0.002f)], -Vector3.UnitY);
        Paint strands = spot => hair.Times(0.9f + 0.12f * MathF.Sin(spot.U * 60 + 2 * MathF.Sin(spot.V * 6)));
        tailor.Model.Add(new(loft.Point, 8, 1) { RowStops = loft.Rows(), Paint = strands, Skin = _onHead });
        foreach (float sign in new[] { -1f, 1f })
        {
            // The check for i == 3 narrows the last of four points to a tip, so it must change if
            // points are added or removed. That last point also hangs lower with a longer beard,
            // at -0.03 for length 0.12.
            var whisker = new Loft(Vector3.UnitZ, new[] { new Vector3(0.003f, 0.039f, 0.096f),
                new(0.016f, 0.036f, 0.092f), new(0.028f, 0.02f, 0.08f), new(0.031f, -0.012f - length * 0.15f, 0.076f) }
                .Select((point, i) => new Ring(head.At(point.X * sign, point.Y, point.Z), (i == 3 ? 0.001f : 0.0055f) * Scale)));
            tailor.Model.Add(new(whisker.Point, 4, 1) { RowStops = whisker.Rows(), Paint = strands, Skin = _onHead, Detail = 0.6f });
        }
    }

    private float Scale => head.Scale;
}
