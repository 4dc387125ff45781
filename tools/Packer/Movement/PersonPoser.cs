using System.Linq;
using System.Numerics;
using Orrin.Packer.Characters;

namespace Orrin.Packer.Movement;

/// <summary>How a weapon is carried on the back while the hands are busy. A left hand's weapon mirrors it.</summary>
/// <param name="Grip">The position of the grip from the chest's joint, for a person of 1.8 metres.</param>
/// <param name="Lean">How far the blade is turned to the right, in degrees. At 0, it points up.</param>
public sealed record Sling(Vector3 Grip, float Lean);

/// <summary>Poses people. Legs follow from the positions of the feet, most other bones from angles.</summary>
public sealed class PersonPoser(Physique physique, Sling? sling = null) : Poser(physique.MakeSkeleton(), physique.Scale)
{
    protected override void AddSwingingBones(Sway sway)
    {
        sway.Add(0.07f, 2.2f, Joints.Hair, Joints.Hair1, Joints.Hair2);
        foreach (string side in new[] { "L", "R" })
            sway.Add(0.1f, 1.6f, Joints.Sleeve(side));
        foreach (string corner in new[] { "FL", "FR", "BL", "BR" })
            sway.Add(0.16f, 1.7f, Joints.Skirt(corner), Joints.Skirt1(corner));
    }

    public override SkeletonPose Pose(KeyPoses keys, float frame)
    {
        var pose = new SkeletonPose(Skeleton);
        float unit = Scale / 100;
        pose.Root += Vector(keys.At("hips", frame)) * unit;
        foreach (var (part, bone) in new[] { ("pelvis", Joints.Root), ("spine", Joints.Spine), ("chest", Joints.Chest),
            ("neck", Joints.Neck), ("head", Joints.Head) })
        {
            float[] angles = keys.At(part, frame);
            pose.Rotate(bone, SkeletonPose.FromAngles(angles[0], angles[1], angles[2]));
        }

        foreach (string side in new[] { "L", "R" })
        {
            PoseArm(pose, keys, frame, side);
            PoseLeg(pose, keys, frame, side, unit);
        }

        foreach (string side in new[] { "L", "R" })
            if (keys.At($"hold.{side}", frame) is [var distance, > 0 and var weight])
                Hold(pose, side, distance * unit, Math.Min(weight, 1));

        if (sling != null && keys.At("stow", frame)[0] > 0)
            Stow(pose, sling);
        return pose;
    }

    /// <summary>The name is lower above a person who sits, kneels or swims.</summary>
    public override float? PlateHeightIn(IEnumerable<SkeletonPose> poses)
    {
        float lower = Skeleton[Joints.Head].Y - poses.Max(pose => pose.PositionOf(Joints.Head).Y);
        return lower > 0.25f * Scale ? physique.PlateHeight - lower : null;
    }

    private void PoseArm(SkeletonPose pose, KeyPoses keys, float frame, string side)
    {
        float sign = side == "R" ? 1 : -1;
        var restDirection = Physique.ArmAtRest with { X = sign * MathF.Abs(Physique.ArmAtRest.X) };
        // Angles in pose files start from a hanging arm. In the bind pose, the arms are held out.
        var toHanging = RotationBetween(restDirection, -Vector3.UnitY);
        float[] shoulder = keys.At($"shoulder.{side}", frame), arm = keys.At($"arm.{side}", frame), hand = keys.At($"hand.{side}", frame);
        pose.Rotate(Joints.Clavicle(side), Quaternion.CreateFromAxisAngle(Vector3.UnitZ, sign * shoulder[0] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * shoulder[1] * Degree));
        var rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, -arm[0] * Degree) * Quaternion.CreateFromAxisAngle(
            Vector3.UnitZ, sign * arm[1] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * arm[2] * Degree);
        pose.Rotate(Joints.UpperArm(side), rotation * toHanging);
        var fromHanging = Quaternion.Inverse(toHanging);
        pose.Rotate(Joints.Forearm(side),
            fromHanging * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -keys.At($"elbow.{side}", frame)[0] * Degree) * toHanging);
        // Lifts the fist, turns it inwards, and bends it at the wrist.
        pose.Rotate(Joints.Hand(side), fromHanging * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * hand[1] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -sign * hand[2] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -hand[0] * Degree) * toHanging);
        float[] grip = keys.At($"grip.{side}", frame);
        pose.Rotate(Joints.Grip(side), fromHanging * Quaternion.CreateFromAxisAngle(Vector3.UnitX, grip[0] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * grip[1] * Degree) * toHanging);
    }

    private void Stow(SkeletonPose pose, Sling sling)
    {
        var chest = pose.RotationOf(Joints.Chest);
        // Before it leans, the blade points up and lies flat on the back.
        var flat =
            Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2) * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -MathF.PI / 2);
        foreach (var (side, sign) in new[] { ("R", 1), ("L", -1) })
        {
            var position = sling.Grip * new Vector3(sign, 1, physique.Chest * (sign > 0 ? 1 : 1.1f)) * Scale;
            var lean = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -sign * sling.Lean * Degree);
            pose.Detach(Joints.Grip(side), pose.PositionOf(Joints.Chest) + Vector3.Transform(position, chest), chest * lean * flat);
        }
    }

    /// <summary>Moves a hand to the weapon in the other one, at a distance along it.</summary>
    private void Hold(SkeletonPose pose, string side, float distance, float weight)
    {
        string other = side == "L" ? "R" : "L";
        var weapon = pose.RotationOf(Joints.Grip(other));
        var fist = pose.PositionOf(Joints.Grip(other)) + Vector3.Transform(Vector3.UnitZ, weapon) * distance;
        var shoulder = pose.PositionOf(Joints.UpperArm(side));
        float gripDistance = Vector3.Distance(Skeleton[Joints.Hand(side)], Skeleton[Joints.Grip(side)]);
        var toFist = fist - shoulder;
        int arm = Skeleton.IndexOf(Joints.UpperArm(side)), forearm = Skeleton.IndexOf(Joints.Forearm(side));
        var (freeArm, freeForearm) = (pose.Rotations[arm], pose.Rotations[forearm]);
        // The elbow hangs down and outwards.
        var down = new Vector3(side == "R" ? 0.5f : -0.5f, -1, -0.2f);
        ReachWithArm(pose, side, toFist * (1 - gripDistance * 0.8f / toFist.Length()), down);
        pose.SetRotation(arm, Quaternion.Slerp(freeArm, pose.Rotations[arm], weight));
        pose.SetRotation(forearm, Quaternion.Slerp(freeForearm, pose.Rotations[forearm], weight));
    }

    /// <summary>Moves an arm's hand to an offset from the shoulder, with as little twist as possible.</summary>
    private void ReachWithArm(SkeletonPose pose, string side, Vector3 direction, Vector3 bend)
    {
        Vector3 upper = Skeleton[Joints.Forearm(side)] - Skeleton[Joints.UpperArm(side)],
            lower = Skeleton[Joints.Hand(side)] - Skeleton[Joints.Forearm(side)];
        float a = upper.Length(), b = lower.Length(), distance = Math.Clamp(direction.Length(), 0.08f, (a + b) * 0.998f);
        direction = Vector3.Normalize(direction);
        bend = Vector3.Normalize(bend - direction * Vector3.Dot(bend, direction));
        float cosine = Math.Clamp((a * a + distance * distance - b * b) / (2 * a * distance), -1, 1);
        var elbow = direction * cosine + bend * MathF.Sqrt(1 - cosine * cosine);
        pose.SetRotation(Skeleton.IndexOf(Joints.UpperArm(side)), RotationBetween(Vector3.Normalize(upper), elbow));
        pose.SetRotation(Skeleton.IndexOf(Joints.Forearm(side)),
            RotationBetween(Vector3.Normalize(lower), Vector3.Normalize(direction * distance - elbow * a)));
    }

    private void PoseLeg(SkeletonPose pose, KeyPoses keys, float frame, string side, float unit)
    {
        float sign = side == "R" ? 1 : -1;
        float[] foot = keys.At($"foot.{side}", frame), sole = keys.At($"sole.{side}", frame);
        var target = Skeleton[Joints.Foot(side)] + new Vector3(foot[0] * sign, foot[1], foot[2]) * unit;
        float facing = (sole[1] * sign * 0.6f + keys.At($"knee.{side}", frame)[0] * sign) * Degree;
        var pelvis = pose.RotationOf(Joints.Pelvis);
        var forward = Vector3.Transform(new Vector3(MathF.Sin(facing), 0, MathF.Cos(facing)),
            Quaternion.Slerp(Quaternion.Identity, pelvis, 0.7f));
        Reach(pose, Joints.Thigh(side), Joints.Calf(side), Joints.Foot(side), target, forward);
        pose.SetRotation(Skeleton.IndexOf(Joints.Foot(side)), SkeletonPose.FromAngles(sole[0], sole[1] * sign, 0));
        pose.Rotate(Joints.Toe(side), SkeletonPose.FromAngles(-keys.At($"toe.{side}", frame)[0], 0, 0));
    }
}
