using System.Linq;
using System.Numerics;
using Orrin.Packer.Characters;

namespace Orrin.Packer.Movement;

/// <summary>How a weapon is carried on the back while the hands have other work. One of the left hand mirrors it.</summary>
/// <param name="Grip">From the chest's joint, for somebody of 1.8 metres.</param>
/// <param name="Lean">Degrees from the blade pointing up, towards the right.</param>
public sealed record Sling(Vector3 Grip, float Lean);

/// <summary>Puts a person's skeleton into the poses of a movement. Feet are led to their places, everything else is turned.</summary>
public sealed class PersonPoser(Physique physique, Sling? sling = null) : Poser(physique.MakeSkeleton(), physique.Scale)
{
    protected override void AddHanging(Sway sway)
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
            pose.Turn(bone, SkeletonPose.Turned(angles[0], angles[1], angles[2]));
        }

        foreach (string side in new[] { "L", "R" })
        {
            PoseArm(pose, keys, frame, side);
            PoseLeg(pose, keys, frame, side, unit);
        }

        foreach (string side in new[] { "L", "R" })
            if (keys.At($"hold.{side}", frame) is [var along, > 0 and var share])
                Hold(pose, side, along * unit, Math.Min(share, 1));

        if (sling != null && keys.At("stow", frame)[0] > 0)
            Stow(pose, sling);
        return pose;
    }

    /// <summary>It comes down with somebody who sits, kneels or swims.</summary>
    public override float? PlateHeightIn(IEnumerable<SkeletonPose> poses)
    {
        float lower = Skeleton[Joints.Head].Y - poses.Max(pose => pose.PlaceOf(Joints.Head).Y);
        return lower > 0.25f * Scale ? physique.PlateHeight - lower : null;
    }

    private void PoseArm(SkeletonPose pose, KeyPoses keys, float frame, string side)
    {
        float sign = side == "R" ? 1 : -1;
        var rest = Physique.ArmAtRest with { X = sign * MathF.Abs(Physique.ArmAtRest.X) };
        // Written angles count from an arm that hangs down; the skeleton rests with arms held out.
        var hang = Between(rest, -Vector3.UnitY);
        float[] shoulder = keys.At($"shoulder.{side}", frame), arm = keys.At($"arm.{side}", frame), hand = keys.At($"hand.{side}", frame);
        pose.Turn(Joints.Clavicle(side), Quaternion.CreateFromAxisAngle(Vector3.UnitZ, sign * shoulder[0] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * shoulder[1] * Degree));
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitX, -arm[0] * Degree) * Quaternion.CreateFromAxisAngle(
            Vector3.UnitZ, sign * arm[1] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * arm[2] * Degree);
        pose.Turn(Joints.UpperArm(side), turn * hang);
        var back = Quaternion.Inverse(hang);
        pose.Turn(Joints.Forearm(side),
            back * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -keys.At($"elbow.{side}", frame)[0] * Degree) * hang);
        // Lifts the fist, turns it inwards, and tips what it holds forwards.
        pose.Turn(Joints.Hand(side), back * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * hand[1] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -sign * hand[2] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -hand[0] * Degree) * hang);
        float[] grip = keys.At($"grip.{side}", frame);
        pose.Turn(Joints.Grip(side), back * Quaternion.CreateFromAxisAngle(Vector3.UnitX, grip[0] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * grip[1] * Degree) * hang);
    }

    private void Stow(SkeletonPose pose, Sling sling)
    {
        var chest = pose.TurnOf(Joints.Chest);
        // The blade points up and lies flat on the back.
        var flat =
            Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2) * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -MathF.PI / 2);
        foreach (var (side, sign) in new[] { ("R", 1), ("L", -1) })
        {
            var place = sling.Grip * new Vector3(sign, 1, physique.Chest * (sign > 0 ? 1 : 1.1f)) * Scale;
            var lean = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -sign * sling.Lean * Degree);
            pose.Put(Joints.Grip(side), pose.PlaceOf(Joints.Chest) + Vector3.Transform(place, chest), chest * lean * flat);
        }
    }

    /// <summary>Leads a hand to what the other one holds, at a distance along it.</summary>
    private void Hold(SkeletonPose pose, string side, float along, float share)
    {
        string other = side == "L" ? "R" : "L";
        var weapon = pose.TurnOf(Joints.Grip(other));
        var fist = pose.PlaceOf(Joints.Grip(other)) + Vector3.Transform(Vector3.UnitZ, weapon) * along;
        var shoulder = pose.PlaceOf(Joints.UpperArm(side));
        float toFist = Vector3.Distance(Skeleton[Joints.Hand(side)], Skeleton[Joints.Grip(side)]);
        var way = fist - shoulder;
        int arm = Skeleton.IndexOf(Joints.UpperArm(side)), forearm = Skeleton.IndexOf(Joints.Forearm(side));
        var (freeArm, freeForearm) = (pose.Turns[arm], pose.Turns[forearm]);
        // The elbow hangs down and outwards.
        var down = new Vector3(side == "R" ? 0.5f : -0.5f, -1, -0.2f);
        Swing(pose, side, way * (1 - toFist * 0.8f / way.Length()), down);
        pose.Set(arm, Quaternion.Slerp(freeArm, pose.Turns[arm], share));
        pose.Set(forearm, Quaternion.Slerp(freeForearm, pose.Turns[forearm], share));
    }

    /// <summary>Leads an arm without turning it about itself more than it must.</summary>
    private void Swing(SkeletonPose pose, string side, Vector3 way, Vector3 bend)
    {
        Vector3 upper = Skeleton[Joints.Forearm(side)] - Skeleton[Joints.UpperArm(side)],
            lower = Skeleton[Joints.Hand(side)] - Skeleton[Joints.Forearm(side)];
        float a = upper.Length(), b = lower.Length(), reach = Math.Clamp(way.Length(), 0.08f, (a + b) * 0.998f);
        way = Vector3.Normalize(way);
        bend = Vector3.Normalize(bend - way * Vector3.Dot(bend, way));
        float cosine = Math.Clamp((a * a + reach * reach - b * b) / (2 * a * reach), -1, 1);
        var elbow = way * cosine + bend * MathF.Sqrt(1 - cosine * cosine);
        pose.Set(Skeleton.IndexOf(Joints.UpperArm(side)), Between(Vector3.Normalize(upper), elbow));
        pose.Set(Skeleton.IndexOf(Joints.Forearm(side)), Between(Vector3.Normalize(lower), Vector3.Normalize(way * reach - elbow * a)));
    }

    private void PoseLeg(SkeletonPose pose, KeyPoses keys, float frame, string side, float unit)
    {
        float sign = side == "R" ? 1 : -1;
        float[] foot = keys.At($"foot.{side}", frame), sole = keys.At($"sole.{side}", frame);
        var target = Skeleton[Joints.Foot(side)] + new Vector3(foot[0] * sign, foot[1], foot[2]) * unit;
        float facing = (sole[1] * sign * 0.6f + keys.At($"knee.{side}", frame)[0] * sign) * Degree;
        var pelvis = pose.TurnOf(Joints.Pelvis);
        var forward = Vector3.Transform(new Vector3(MathF.Sin(facing), 0, MathF.Cos(facing)),
            Quaternion.Slerp(Quaternion.Identity, pelvis, 0.7f));
        Reach(pose, Joints.Thigh(side), Joints.Calf(side), Joints.Foot(side), target, forward);
        pose.Set(Skeleton.IndexOf(Joints.Foot(side)), SkeletonPose.Turned(sole[0], sole[1] * sign, 0));
        pose.Turn(Joints.Toe(side), SkeletonPose.Turned(-keys.At($"toe.{side}", frame)[0], 0, 0));
    }
}
