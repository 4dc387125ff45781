using System.Linq;
using System.Numerics;
using Orrin.Packer.Characters;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Movement;

/// <summary>The pose of a whole skeleton: where the root is, and how each bone is turned in the model's space.</summary>
public sealed class SkeletonPose(Skeleton skeleton)
{
    private const float Degree = MathF.PI / 180;

    public Skeleton Skeleton => skeleton;

    public Vector3 Root { get; set; } = skeleton.Bones[0].Place;

    /// <summary>In the model's space, by the bones' places in the skeleton.</summary>
    public Quaternion[] Turns { get; } = [.. skeleton.Bones.Select(_ => Quaternion.Identity)];

    public static Quaternion Turned(float lean, float turn, float tilt) => Quaternion.CreateFromYawPitchRoll(turn * Degree, lean * Degree, -tilt * Degree);

    public Vector3 PlaceOf(int bone)
    {
        var (_, parent, place) = skeleton.Bones[bone];
        return parent < 0 ? Root : PlaceOf(parent) + Vector3.Transform(place - skeleton.Bones[parent].Place, Turns[parent]);
    }

    public Vector3 PlaceOf(string bone) => PlaceOf(skeleton.IndexOf(bone));

    public Quaternion TurnOf(string bone) => Turns[skeleton.IndexOf(bone)];

    public Quaternion LocalTurn(int bone) => skeleton.Bones[bone].Parent < 0 ? Turns[bone] : Quaternion.Inverse(Turns[skeleton.Bones[bone].Parent]) * Turns[bone];

    /// <summary>Turns a bone against its parent; those below follow.</summary>
    public void Turn(string bone, Quaternion local)
    {
        int index = skeleton.IndexOf(bone), parent = skeleton.Bones[index].Parent;
        Set(index, parent < 0 ? local : Turns[parent] * local);
    }

    /// <summary>Turns a bone in the model's space; those below it keep their angles to it.</summary>
    public void Set(int bone, Quaternion turn)
    {
        var change = turn * Quaternion.Inverse(Turns[bone]);
        Turns[bone] = turn;
        for (int i = bone + 1; i < Turns.Length; i++)
            if (skeleton.Bones[i].Parent >= bone && IsBelow(i, bone))
                Turns[i] = Quaternion.Normalize(change * Turns[i]);
    }

    private bool IsBelow(int bone, int above)
    {
        while (bone > above)
            bone = skeleton.Bones[bone].Parent;
        return bone == above;
    }
}

/// <summary>Puts a person's skeleton into the poses of a movement. Feet are led to their places, everything else is turned.</summary>
public sealed class PersonPoser(Physique physique)
{
    private const float Degree = MathF.PI / 180;
    private readonly Skeleton _skeleton = physique.MakeSkeleton();

    public Skeleton Skeleton => _skeleton;

    public SkeletonPose Pose(KeyPoses keys, float frame)
    {
        var pose = new SkeletonPose(_skeleton);
        float unit = physique.Scale / 100;
        pose.Root += Vector(keys.At("hips", frame)) * unit;
        foreach (var (part, bone) in new[] { ("pelvis", Joints.Root), ("spine", Joints.Spine), ("chest", Joints.Chest), ("neck", Joints.Neck), ("head", Joints.Head) })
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

        return pose;
    }

    private static Vector3 Vector(float[] values) => new(values[0], values[1], values[2]);

    private void PoseArm(SkeletonPose pose, KeyPoses keys, float frame, string side)
    {
        float sign = side == "R" ? 1 : -1;
        var rest = Physique.ArmAtRest with { X = sign * MathF.Abs(Physique.ArmAtRest.X) };
        // Written angles count from an arm that hangs down; the skeleton rests with arms held out.
        var hang = Between(rest, -Vector3.UnitY);
        float[] shoulder = keys.At($"shoulder.{side}", frame), arm = keys.At($"arm.{side}", frame), hand = keys.At($"hand.{side}", frame);
        pose.Turn(Joints.Clavicle(side), Quaternion.CreateFromAxisAngle(Vector3.UnitZ, sign * shoulder[0] * Degree) * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * shoulder[1] * Degree));
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitX, -arm[0] * Degree) * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, sign * arm[1] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * arm[2] * Degree);
        pose.Turn(Joints.UpperArm(side), turn * hang);
        var back = Quaternion.Inverse(hang);
        pose.Turn(Joints.Forearm(side), back * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -keys.At($"elbow.{side}", frame)[0] * Degree) * hang);
        // Lifts the fist, turns it inwards, and tips what it holds forwards.
        pose.Turn(Joints.Hand(side), back * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * hand[1] * Degree) * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -sign * hand[2] * Degree)
            * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -hand[0] * Degree) * hang);
        float[] grip = keys.At($"grip.{side}", frame);
        pose.Turn(Joints.Grip(side), back * Quaternion.CreateFromAxisAngle(Vector3.UnitX, grip[0] * Degree) * Quaternion.CreateFromAxisAngle(Vector3.UnitY, -sign * grip[1] * Degree) * hang);
    }

    /// <summary>Leads a hand to what the other one holds, at a distance along it.</summary>
    private void Hold(SkeletonPose pose, string side, float along, float share)
    {
        string other = side == "L" ? "R" : "L";
        var weapon = pose.TurnOf(Joints.Grip(other));
        var fist = pose.PlaceOf(Joints.Grip(other)) + Vector3.Transform(Vector3.UnitZ, weapon) * along;
        var shoulder = pose.PlaceOf(Joints.UpperArm(side));
        Vector3 upper = _skeleton[Joints.Forearm(side)] - _skeleton[Joints.UpperArm(side)], lower = _skeleton[Joints.Hand(side)] - _skeleton[Joints.Forearm(side)];
        float toFist = Vector3.Distance(_skeleton[Joints.Hand(side)], _skeleton[Joints.Grip(side)]);
        var way = fist - shoulder;
        way = Vector3.Normalize(way) * Math.Clamp(way.Length() - toFist * 0.8f, 0.08f, (upper.Length() + lower.Length()) * 0.998f);
        float a = upper.Length(), b = lower.Length(), reach = way.Length(), cosine = Math.Clamp((a * a + reach * reach - b * b) / (2 * a * reach), -1, 1);
        var along1 = Vector3.Normalize(way);
        // The elbow hangs down and outwards.
        var down = new Vector3(side == "R" ? 0.5f : -0.5f, -1, -0.2f);
        down = Vector3.Normalize(down - along1 * Vector3.Dot(down, along1));
        var elbow = along1 * cosine + down * MathF.Sqrt(1 - cosine * cosine);
        int arm = _skeleton.IndexOf(Joints.UpperArm(side)), forearm = _skeleton.IndexOf(Joints.Forearm(side));
        pose.Set(arm, Quaternion.Slerp(pose.Turns[arm], Between(Vector3.Normalize(upper), elbow), share));
        pose.Set(forearm, Quaternion.Slerp(pose.Turns[forearm], Between(Vector3.Normalize(lower), Vector3.Normalize(way - elbow * a)), share));
    }

    private void PoseLeg(SkeletonPose pose, KeyPoses keys, float frame, string side, float unit)
    {
        float sign = side == "R" ? 1 : -1;
        float[] foot = keys.At($"foot.{side}", frame), sole = keys.At($"sole.{side}", frame);
        var hip = pose.PlaceOf(Joints.Thigh(side));
        var stand = _skeleton[Joints.Foot(side)];
        var target = stand + new Vector3(foot[0] * sign, foot[1], foot[2]) * unit;
        float thigh = Vector3.Distance(_skeleton[Joints.Thigh(side)], _skeleton[Joints.Calf(side)]), calf = Vector3.Distance(_skeleton[Joints.Calf(side)], stand);
        var way = target - hip;
        float reach = Math.Clamp(way.Length(), MathF.Abs(thigh - calf) + 0.02f, (thigh + calf) * 0.9985f);
        way = Vector3.Normalize(way);
        float facing = (sole[1] * sign * 0.6f + keys.At($"knee.{side}", frame)[0] * sign) * Degree;
        var pelvis = pose.TurnOf(Joints.Pelvis);
        var forward = Vector3.Transform(new Vector3(MathF.Sin(facing), 0, MathF.Cos(facing)), Quaternion.Slerp(Quaternion.Identity, pelvis, 0.7f));
        // The knee points forwards, at a right angle to the way from hip to ankle.
        var knee = forward - way * Vector3.Dot(forward, way);
        knee = knee.LengthSquared() < 1e-4f ? Vector3.UnitY : Vector3.Normalize(knee);
        float cosine = (thigh * thigh + reach * reach - calf * calf) / (2 * thigh * reach), sine = MathF.Sqrt(Math.Max(0, 1 - cosine * cosine));
        var upper = way * cosine + knee * sine;
        var lower = Vector3.Normalize(way * reach - upper * thigh);
        var axis = Vector3.Cross(way, knee);
        pose.Set(_skeleton.IndexOf(Joints.Thigh(side)), Aim(_skeleton[Joints.Calf(side)] - _skeleton[Joints.Thigh(side)], upper, axis));
        pose.Set(_skeleton.IndexOf(Joints.Calf(side)), Aim(stand - _skeleton[Joints.Calf(side)], lower, axis));
        pose.Set(_skeleton.IndexOf(Joints.Foot(side)), SkeletonPose.Turned(sole[0], sole[1] * sign, 0));
        pose.Turn(Joints.Toe(side), SkeletonPose.Turned(-keys.At($"toe.{side}", frame)[0], 0, 0));
    }

    /// <summary>The turn that brings a bone's resting direction onto another one, with its hinge along an axis.</summary>
    private static Quaternion Aim(Vector3 rest, Vector3 wanted, Vector3 hinge)
    {
        static Quaternion Frame(Vector3 along, Vector3 side)
        {
            var y = Vector3.Normalize(along);
            var x = Vector3.Normalize(side - y * Vector3.Dot(side, y));
            var z = Vector3.Cross(x, y);
            return Quaternion.CreateFromRotationMatrix(new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
        }

        // At rest the way down and the knee's forward give the same hinge.
        return Quaternion.Normalize(Frame(wanted, hinge) * Quaternion.Inverse(Frame(rest, Vector3.Cross(-Vector3.UnitY, Vector3.UnitZ))));
    }

    internal static Quaternion Between(Vector3 from, Vector3 to)
    {
        var axis = Vector3.Cross(from, to);
        float cosine = Vector3.Dot(from, to);
        return cosine < -0.9999f
            ? Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI)
            : Quaternion.Normalize(new Quaternion(axis, 1 + cosine));
    }
}
