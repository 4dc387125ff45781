using System.Numerics;
using Orrin.Packer.Characters;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Movement;

/// <summary>
/// Puts animals into the poses of a movement. Lengths are written as hundredths of the height at which the hips are, so that large and
/// small ones can share a gait.
/// </summary>
public sealed class BeastPoser(Skeleton skeleton) : Poser(skeleton, skeleton.Bones[0].Position.Y)
{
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
                float share = part == "neck" ? 0.5f : 1;
                pose.Turn(bone, SkeletonPose.Turned(angles[0] * share, angles[1] * share, angles[2] * share));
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
            var place = Skeleton[Joints.Foot(side)] + new Vector3(side == "L" ? -foot.X : foot.X, foot.Y, foot.Z) * unit;
            Reach(pose, Joints.Thigh(side), Joints.Calf(side), Joints.Foot(side), place, -Vector3.UnitZ);
            pose.Set(Skeleton.IndexOf(Joints.Foot(side)), SkeletonPose.Turned(keys.At($"sole.{side}", frame)[0], 0, 0));
            PoseWing(pose, keys, frame, side);
        }

        return pose;
    }

    protected override void AddHanging(Sway sway)
    {
    }

    private void PoseLeg(SkeletonPose pose, KeyPoses keys, float frame, string corner, string[] bones, Vector3 bend)
    {
        float[] paw = keys.At($"paw.{corner}", frame);
        float unit = Scale / 100, sign = corner.EndsWith('L') ? -1 : 1;
        string foot = Joints.Paw(corner);
        var place = Skeleton[foot] + new Vector3(paw[0] * sign, paw[1], paw[2]) * unit;
        // The lowest bone is led by its angle, the two above it follow.
        var turn = SkeletonPose.Turned(keys.At($"cannon.{corner}", frame)[0], 0, 0);
        var joint = place - Vector3.Transform(Skeleton[foot] - Skeleton[bones[2]], turn);
        Reach(pose, bones[0], bones[1], bones[2], joint, bend);
        var reached = Skeleton[foot] - Skeleton[bones[2]];
        pose.Set(Skeleton.IndexOf(bones[2]), Between(Vector3.Normalize(reached), Vector3.Normalize(place - pose.PlaceOf(bones[2]))));
        pose.Set(Skeleton.IndexOf(foot), SkeletonPose.Turned(keys.At($"cannon.{corner}", frame)[0] * 1.3f, 0, 0));
    }

    private static void PoseWing(SkeletonPose pose, KeyPoses keys, float frame, string side)
    {
        float sign = side == "L" ? -1 : 1;
        foreach (var (part, bone) in new[] { ("wing", Joints.Wing(side)), ("wing1", Joints.Wing1(side)) })
        {
            // Up, forwards, and twisted.
            float[] angles = keys.At($"{part}.{side}", frame);
            pose.Turn(bone, SkeletonPose.Turned(angles[2], -sign * angles[1], -sign * angles[0]));
        }
    }
}
