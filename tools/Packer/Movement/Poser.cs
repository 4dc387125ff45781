using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Movement;

/// <summary>Poses a skeleton for each frame of a movement.</summary>
/// <param name="scale">The size of the body relative to the one for which movements are written.</param>
public abstract class Poser(Skeleton skeleton, float scale)
{
    protected const float Degree = MathF.PI / 180;

    public Skeleton Skeleton => skeleton;

    public float Scale => scale;

    /// <summary>Nodes outside the skeleton that follow a point of a bone, but not its rotation.</summary>
    public List<(string Node, string Bone, Vector3 Position, Vector3 Offset)> Followers { get; } = [];

    public abstract SkeletonPose Pose(KeyPoses keys, float frame);

    /// <summary>The height of the name plate during a loop; null for the usual height.</summary>
    public virtual float? PlateHeightIn(IEnumerable<SkeletonPose> poses) => null;

    public Sway MakeSway()
    {
        var sway = new Sway(skeleton, scale);
        AddSwingingBones(sway);
        return sway;
    }

    /// <summary>Adds the bones that only hang and swing.</summary>
    protected abstract void AddSwingingBones(Sway sway);

    protected static Vector3 Vector(float[] values) => new(values[0], values[1], values[2]);

    /// <summary>
    /// Inverse kinematics: moves the end of a limb of two bones to a target, or as near as possible. The joint between them bends towards
    /// a direction.
    /// </summary>
    protected void Reach(SkeletonPose pose, string upper, string lower, string end, Vector3 target, Vector3 bend)
    {
        Vector3 first = skeleton[lower] - skeleton[upper], second = skeleton[end] - skeleton[lower];
        float a = first.Length(), b = second.Length();
        var direction = target - pose.PositionOf(upper);
        float distance = Math.Clamp(direction.Length(), MathF.Abs(a - b) + 0.02f * scale, (a + b) * 0.9985f);
        direction = Vector3.Normalize(direction);
        bend -= direction * Vector3.Dot(bend, direction);
        bend = bend.LengthSquared() < 1e-4f ? Vector3.UnitY : Vector3.Normalize(bend);
        float cosine = (a * a + distance * distance - b * b) / (2 * a * distance);
        var upperDirection = direction * cosine + bend * MathF.Sqrt(Math.Max(0, 1 - cosine * cosine));
        var hinge = Vector3.Cross(direction, bend);
        var restHinge = Vector3.Cross(-Vector3.UnitY, Vector3.Dot(bend, Vector3.UnitZ) >= 0 ? Vector3.UnitZ : -Vector3.UnitZ);
        pose.SetRotation(skeleton.IndexOf(upper), Aim(first, restHinge, upperDirection, hinge));
        pose.SetRotation(skeleton.IndexOf(lower),
            Aim(second, restHinge, Vector3.Normalize(direction * distance - upperDirection * a), hinge));
    }

    /// <summary>The shortest rotation from one direction to another.</summary>
    protected internal static Quaternion RotationBetween(Vector3 from, Vector3 to)
    {
        var axis = Vector3.Cross(from, to);
        float cosine = Vector3.Dot(from, to);
        return cosine < -0.9999f
            ? Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI)
            : Quaternion.Normalize(new Quaternion(axis, 1 + cosine));
    }

    /// <summary>The rotation that brings a bone from its rest direction to another one, and its hinge along with it.</summary>
    private static Quaternion Aim(Vector3 rest, Vector3 restHinge, Vector3 direction, Vector3 hinge)
    {
        static Quaternion Frame(Vector3 along, Vector3 side)
        {
            var y = Vector3.Normalize(along);
            var x = Vector3.Normalize(side - y * Vector3.Dot(side, y));
            var z = Vector3.Cross(x, y);
            return Quaternion.CreateFromRotationMatrix(new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
        }

        return Quaternion.Normalize(Frame(direction, hinge) * Quaternion.Inverse(Frame(rest, restHinge)));
    }
}
