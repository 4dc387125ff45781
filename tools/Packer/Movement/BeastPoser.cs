/*
 * Turns the key poses of an animal at a given frame into a skeleton pose. Pose moves the root and
 * turns the trunk first, then places the limbs: four legs through PoseLeg, or two legs and a pair
 * of wings. Paw and foot targets are offsets from the rest skeleton, not from the moved hips, so a
 * foot can stay planted while the body shifts.
 */
using System.Numerics;
using Orrin.Packer.Characters;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Movement;

/// <summary>
/// Poses animals. Lengths in pose files are hundredths of the hips' height, so that large and small animals can share a gait.
/// </summary>
public sealed class BeastPoser(Skeleton skeleton) : Poser(skeleton, skeleton.Bones[0].Position.Y)
{
    /// <summary>
    /// The front left paw alone decides between the two body plans.
    /// </summary>
    private readonly bool _hasFourLegs = skeleton.Has(Joints.Paw("FL"));

    public override SkeletonPose Pose(KeyPoses keys, float frame)
    {
        var pose = new SkeletonPose(Skeleton);
        float unit = Scale / 100;
        pose.Root += Vector(keys.At("hips", frame)) * unit;
        foreach (var (part, bone) in new[]
        {
            ("pelvis", Joints.Root), ("spine", Joints.Spine), ("chest", Joints.Chest), ("neck", Joints.Neck), ("neck", Joints.Neck1),
            ("head", Joints.Head), ("tail", Joints.Tail), ("tail1", Joints.Tail1),
        })
            if (Skeleton.Has(bone))
            {
                float[] angles = keys.At(part, frame);
                // Both neck bones read the same keys, so each takes half: an angle of 30 becomes
                // 15 and 15.
                float weight = part == "neck" ? 0.5f : 1;
                pose.Rotate(bone, SkeletonPose.FromAngles(angles[0] * weight, angles[1] * weight, angles[2] * weight));
            }

        foreach (string side in new[] { "L", "R" })
        {
            if (_hasFourLegs)
            {
                PoseLeg(pose, keys, frame, $"F{side}", [Joints.UpperArm(side), Joints.Forearm(side), Joints.Hand(side)], -Vector3.UnitZ);
                PoseLeg(pose, keys, frame, $"B{side}", [Joints.Thigh(side), Joints.Calf(side), Joints.Foot(side)], Vector3.UnitZ);
                continue;
            }

            var foot = Vector(keys.At($"foot.{side}", frame));
            // The x is mirrored on the left, so equal values on both sides spread the feet: at a
            // unit of 0.01, an x of 5 gives -0.05 and 0.05.
            var position = Skeleton[Joints.Foot(side)] + new Vector3(side == "L" ? -foot.X : foot.X, foot.Y, foot.Z) * unit;
            Reach(pose, Joints.Thigh(side), Joints.Calf(side), Joints.Foot(side), position, -Vector3.UnitZ);
            pose.SetRotation(Skeleton.IndexOf(Joints.Foot(side)), SkeletonPose.FromAngles(keys.At($"sole.{side}", frame)[0], 0, 0));
            PoseWing(pose, keys, frame, side);
        }

        return pose;
    }

    protected override void AddSwingingBones(Sway sway)
    {
    }

    /// <summary>
    /// Expects the leg's three bones from top to bottom; the paw comes from the corner, whose last
    /// letter picks the side.
    /// </summary>
    private void PoseLeg(SkeletonPose pose, KeyPoses keys, float frame, string corner, string[] bones, Vector3 bend)
    {
        float[] paw = keys.At($"paw.{corner}", frame);
        float unit = Scale / 100, sign = corner.EndsWith('L') ? -1 : 1;
        string foot = Joints.Paw(corner);
        var position = Skeleton[foot] + new Vector3(paw[0] * sign, paw[1], paw[2]) * unit;
        // The file gives the angle of the cannon bone. The two above it follow from the paw's position.
        var rotation = SkeletonPose.FromAngles(keys.At($"cannon.{corner}", frame)[0], 0, 0);
        // Works back from the paw: subtracting the turned cannon bone gives the place its upper
        // end must reach.
        var joint = position - Vector3.Transform(Skeleton[foot] - Skeleton[bones[2]], rotation);
        Reach(pose, bones[0], bones[1], bones[2], joint, bend);
        var restDirection = Skeleton[foot] - Skeleton[bones[2]];
        // Has to follow Reach, since it aims the cannon bone from where its upper end really is.
        // If the leg falls short of the joint, the bone still points at the paw's target.
        pose.SetRotation(Skeleton.IndexOf(bones[2]),
            RotationBetween(Vector3.Normalize(restDirection), Vector3.Normalize(position - pose.PositionOf(bones[2]))));
        // The paw tilts further than the cannon bone: 20 degrees there give 26 here.
        pose.SetRotation(Skeleton.IndexOf(foot), SkeletonPose.FromAngles(keys.At($"cannon.{corner}", frame)[0] * 1.3f, 0, 0));
    }

    private static void PoseWing(SkeletonPose pose, KeyPoses keys, float frame, string side)
    {
        float sign = side == "L" ? -1 : 1;
        foreach (var (part, bone) in new[] { ("wing", Joints.Wing(side)), ("wing1", Joints.Wing1(side)) })
        {
            // The angles lift the wing, sweep it forwards, and twist it.
            float[] angles = keys.At($"{part}.{side}", frame);
            // A mirror image keeps the twist but reverses the other two angles. A lift of 30
            // becomes 30 on the left and -30 on the right.
            pose.Rotate(bone, SkeletonPose.FromAngles(angles[2], -sign * angles[1], -sign * angles[0]));
        }
    }
}
