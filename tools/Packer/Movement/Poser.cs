using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Movement;

/// <summary>Puts a skeleton into the poses of a movement.</summary>
/// <param name="scale">Size of the body beside the one that movements are written for.</param>
public abstract class Poser(Skeleton skeleton, float scale)
{
    protected const float Degree = MathF.PI / 180;

    public Skeleton Skeleton => skeleton;

    public float Scale => scale;

    /// <summary>Nodes beside the skeleton that keep to a place on a bone without turning with it.</summary>
    public List<(string Node, string Bone, Vector3 Place, Vector3 Offset)> Followers { get; } = [];

    public abstract SkeletonPose Pose(KeyPoses keys, float frame);

    /// <summary>Where the name floats during a lasting movement; null for where it always does.</summary>
    public virtual float? PlateHeightIn(IEnumerable<SkeletonPose> poses) => null;

    public Sway MakeSway()
    {
        var sway = new Sway(skeleton, scale);
        AddHanging(sway);
        return sway;
    }

    /// <summary>Names the bones that only hang and swing.</summary>
    protected abstract void AddHanging(Sway sway);

    protected static Vector3 Vector(float[] values) => new(values[0], values[1], values[2]);

    /// <summary>Leads a limb of two bones to a place. The joint between them bends towards a direction.</summary>
    protected void Reach(SkeletonPose pose, string upper, string lower, string end, Vector3 target, Vector3 bend)
    {
        Vector3 first = skeleton[lower] - skeleton[upper], second = skeleton[end] - skeleton[lower];
        float a = first.Length(), b = second.Length();
        var way = target - pose.PlaceOf(upper);
        float reach = Math.Clamp(way.Length(), MathF.Abs(a - b) + 0.02f * scale, (a + b) * 0.9985f);
        way = Vector3.Normalize(way);
        bend -= way * Vector3.Dot(bend, way);
        bend = bend.LengthSquared() < 1e-4f ? Vector3.UnitY : Vector3.Normalize(bend);
        float cosine = (a * a + reach * reach - b * b) / (2 * a * reach);
        var along = way * cosine + bend * MathF.Sqrt(Math.Max(0, 1 - cosine * cosine));
        var hinge = Vector3.Cross(way, bend);
        var restHinge = Vector3.Cross(-Vector3.UnitY, Vector3.Dot(bend, Vector3.UnitZ) >= 0 ? Vector3.UnitZ : -Vector3.UnitZ);
        pose.Set(skeleton.IndexOf(upper), Aim(first, restHinge, along, hinge));
        pose.Set(skeleton.IndexOf(lower), Aim(second, restHinge, Vector3.Normalize(way * reach - along * a), hinge));
    }

    /// <summary>The shortest turn from one direction to another.</summary>
    protected internal static Quaternion Between(Vector3 from, Vector3 to)
    {
        var axis = Vector3.Cross(from, to);
        float cosine = Vector3.Dot(from, to);
        return cosine < -0.9999f
            ? Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI)
            : Quaternion.Normalize(new Quaternion(axis, 1 + cosine));
    }

    /// <summary>The turn that brings a bone's resting direction onto another one, and its hinge along with it.</summary>
    private static Quaternion Aim(Vector3 rest, Vector3 restHinge, Vector3 wanted, Vector3 hinge)
    {
        static Quaternion Frame(Vector3 along, Vector3 side)
        {
            var y = Vector3.Normalize(along);
            var x = Vector3.Normalize(side - y * Vector3.Dot(side, y));
            var z = Vector3.Cross(x, y);
            return Quaternion.CreateFromRotationMatrix(new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
        }

        return Quaternion.Normalize(Frame(wanted, hinge) * Quaternion.Inverse(Frame(rest, restHinge)));
    }
}
