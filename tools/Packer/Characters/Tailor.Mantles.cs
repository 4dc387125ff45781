using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

public sealed partial class Tailor
{
    /// <summary>A cape that lies on the shoulders all around. It covers the upper arms, which lift it a little.</summary>
    /// <param name="bottom">Below 1.36, the lower it is, the longer the cape.</param>
    /// <param name="flare">How much wider it is at the hem.</param>
    /// <param name="pointLength">The length of the points at its hem.</param>
    /// <param name="pointCount">The number of points.</param>
    public void Mantle(Paint paint, Engine.Color lining, float bottom, float flare = 0.02f, float pointLength = 0, int pointCount = 0)
    {
        float width = physique.Shoulders / 0.163f, chest = physique.Chest, neck = 0.066f * physique.Neck;
        var loft = new Loft(Vector3.UnitZ,
        [
            Ring(1.548f, -0.018f, neck, neck + 0.004f, neck + 0.002f),
            Ring(1.515f, -0.02f, 0.096f * width, 0.092f * chest, 0.094f * chest),
            Ring(1.468f, -0.018f, 0.19f * width, 0.122f * chest, 0.124f * chest, 0.1f),
            Ring(1.41f, -0.014f, 0.245f * width, 0.145f * chest, 0.148f * chest, 0.15f),
            Ring(Math.Min(bottom, 1.36f), -0.012f, 0.268f * width + flare, 0.152f * chest + flare, 0.158f * chest + flare, 0.1f),
        ], -Vector3.UnitY);
        float fall = Math.Max(0, 1.36f - bottom);
        Vector3 Shape(float u, float v)
        {
            var point = loft.Point(u, v);
            float t = Curves.Smooth(0.55f, 1, v);
            return point with { Y = point.Y - (fall * t + pointLength * t * MathF.Abs(MathF.Sin(u * MathF.PI * pointCount))) * Scale };
        }

        var body = Skins.Along(Skeleton, 0.05f * Scale, Joints.Chest, Joints.Neck);
        Skin Arm(string side) => Skins.To(Skeleton, Joints.UpperArm(side));
        var (left, right) = (Arm("L"), Arm("R"));
        Skin arms = point => point.X < 0 ? left(point) : right(point);
        var skin = Skins.Mix(body, arms,
            point => 0.45f * Curves.Smooth(0.1f, 0.24f, MathF.Abs(point.X) / Scale) * Curves.Smooth(1.5f, 1.38f, point.Y / Scale));
        Model.Add(new(Shape, Math.Max(24, pointCount * 3), 9) { Paint = paint, Skin = skin, Detail = 1.5f });
        Model.Add(new((u, v) => Inwards(Shape(u, 0.5f + 0.5f * v), 0.06f), Math.Max(18, pointCount * 2), 3) { Paint = Paints.Plain(lining),
            Skin = skin, Flipped = true, Detail = 0.3f, BlocksLight = false });
    }
}
