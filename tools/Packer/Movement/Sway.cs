using System.Numerics;
using Orrin.Packer.Characters;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Movement;

/// <summary>Simulates how hair, sleeves and skirts swing. The result is baked into the clip.</summary>
public sealed class Sway
{
    private const int StepsPerFrame = 4;
    private const float StepSeconds = 1f / (KeyPoses.FramesPerSecond * StepsPerFrame);

    /// <summary>
    /// The share of the wind that a gust adds or takes away. Each bone feels it a little later, so that waves run along hair and hems.
    /// </summary>
    private const float GustStrength = 0.45f;

    private readonly Skeleton _skeleton;
    private readonly float _scale;
    private readonly List<Link> _links = [];

    public Sway(Skeleton skeleton, float scale) => (_skeleton, _scale) = (skeleton, scale);

    /// <summary>Advances the simulation by one frame, and rotates the swinging bones.</summary>
    /// <param name="gustPhase">The phase of the gust in radians.</param>
    public void Advance(SkeletonPose pose, Vector3 wind, float gustPhase)
    {
        for (int step = 0; step < StepsPerFrame; step++)
            foreach (var link in _links)
                link.Simulate(pose, wind * (1 + GustStrength * MathF.Sin(gustPhase - link.Bone * 1.3f)), this);
        foreach (var link in _links)
            link.Rotate(pose);
    }

    /// <param name="stiffness">How strongly the bones return to their rest pose.</param>
    /// <param name="drag">How strongly the wind moves them.</param>
    public void Add(float stiffness, float drag, params string[] bones)
    {
        for (int i = 0; i < bones.Length; i++)
        {
            int bone = _skeleton.IndexOf(bones[i]);
            var rest = i + 1 < bones.Length ? _skeleton[bones[i + 1]] - _skeleton[bones[i]]
                : bones[i].StartsWith("Sleeve") ? new Vector3(0, -0.16f, 0) * _scale
                : (_skeleton[bones[i]] - _skeleton.Bones[_skeleton.Bones[bone].Parent].Position) * 0.9f;
            _links.Add(new(bone, rest, stiffness, drag, IsSkirt: bones[i].StartsWith("Skirt"), IsHair: bones[i].StartsWith("Hair")));
        }
    }

    /// <summary>Keeps skirts out of the legs, and hair out of the back.</summary>
    private Vector3 PushOut(SkeletonPose pose, Link link, Vector3 tip)
    {
        if (link.IsSkirt)
            return OverLegs(pose, link, tip);

        if (link.IsHair)
        {
            var (chest, neck) = (pose.PositionOf(Joints.Chest), pose.PositionOf(Joints.Neck));
            tip = Outside(tip, chest + (chest - neck) * 0.6f, Vector3.Lerp(chest, neck, 0.7f), 0.125f * _scale,
                Vector3.Transform(-Vector3.UnitZ, pose.RotationOf(Joints.Chest)));
        }

        return tip;
    }

    /// <summary>Keeps the front of a skirt before the leg and its back behind it, and both from flying up far.</summary>
    private Vector3 OverLegs(SkeletonPose pose, Link link, Vector3 tip)
    {
        string name = _skeleton.Bones[link.Bone].Name;
        string side = name.Contains('L') ? "L" : "R";
        bool isFront = name.Contains('F'), isUpper = !name.EndsWith('1');
        var leg = isUpper
            ? pose.PositionOf(Joints.Calf(side)) - pose.PositionOf(Joints.Thigh(side))
            : pose.PositionOf(Joints.Foot(side)) - pose.PositionOf(Joints.Calf(side));
        var anchor = pose.PositionOf(link.Bone);
        var rotation = pose.RotationOf(Joints.Pelvis);
        var inverse = Quaternion.Inverse(rotation);
        Vector3 toTip = Vector3.Transform(tip - anchor, inverse), legDirection = Vector3.Transform(leg, inverse);
        // A foot that kicks up behind comes out from under the hem.
        float angle = MathF.Atan2(toTip.Z, -toTip.Y), legAngle = Math.Max(MathF.Atan2(legDirection.Z, -legDirection.Y), -1.25f);
        float tipAngle = isFront
            ? Math.Clamp(angle, Math.Min(legAngle + 0.13f, 1.75f), Math.Max(legAngle + 0.3f, 0.4f))
            : Math.Clamp(angle, Math.Min(legAngle - 0.3f, -0.5f), legAngle - 0.05f);
        float outwards = side == "L" ? -1 : 1, legSideAngle = MathF.Atan2(legDirection.X * outwards,
            new Vector2(legDirection.Y, legDirection.Z).Length()),
            tipSideAngle = MathF.Atan2(toTip.X * outwards, new Vector2(toTip.Y, toTip.Z).Length());
        tipSideAngle = Math.Clamp(tipSideAngle, Math.Min(legSideAngle, 1.2f), Math.Max(legSideAngle + 0.15f, 0.3f));
        float sideCosine = MathF.Cos(tipSideAngle);
        return anchor + Vector3.Transform(new Vector3(MathF.Sin(tipSideAngle) * outwards, -MathF.Cos(tipAngle) * sideCosine,
            MathF.Sin(tipAngle) * sideCosine), rotation)
            * toTip.Length();
    }

    private static Vector3 Outside(Vector3 point, Vector3 from, Vector3 to, float radius, Vector3 outwards)
    {
        float t = Vector3.Dot(point - from, to - from) / (to - from).LengthSquared();
        if (t is < -0.2f or > 1)
            return point;
        var nearest = Vector3.Lerp(from, to, t);
        var offset = point - nearest;
        // A point that went through is pushed back to its own side.
        float side = Vector3.Dot(offset, outwards);
        float depth = radius - (side < 0 ? side : offset.Length());
        return depth > 0 && MathF.Abs(side) < radius * 2.5f ? point + Vector3.Normalize(outwards + offset * 0.5f) * depth : point;
    }

    private sealed record Link(int Bone, Vector3 Rest, float Stiffness, float Drag, bool IsSkirt, bool IsHair)
    {
        private Vector3? _tip;
        private Vector3 _velocity;

        public void Simulate(SkeletonPose pose, Vector3 wind, Sway sway)
        {
            var anchor = pose.PositionOf(Bone);
            var parent = pose.Rotations[pose.Skeleton.Bones[Bone].Parent];
            // Cloth and hair only follow a part of the body's tilt.
            var restOffset = Vector3.Lerp(Vector3.Transform(Rest, parent), Rest, IsSkirt ? 0.6f : 0.35f);
            var tip = _tip ?? anchor + restOffset;
            var force = new Vector3(0, -9.8f, 0) * 0.6f + wind * Drag * 0.5f + (anchor + restOffset - tip) * (Stiffness * 900);
            _velocity = (_velocity + force * StepSeconds) * 0.94f;
            tip += _velocity * StepSeconds;
            tip = sway.PushOut(pose, this, tip);
            tip = anchor + Vector3.Normalize(tip - anchor) * Rest.Length();
            if (_tip is { } previous)
                _velocity = Vector3.Lerp(_velocity, (tip - previous) / StepSeconds, 0.5f);
            _tip = tip;
            pose.SetRotation(Bone, Poser.RotationBetween(Vector3.Normalize(Vector3.Transform(Rest, parent)),
                Vector3.Normalize(tip - anchor)) * parent);
        }

        public void Rotate(SkeletonPose pose)
        {
            var parent = pose.Rotations[pose.Skeleton.Bones[Bone].Parent];
            pose.SetRotation(Bone,
                Poser.RotationBetween(Vector3.Normalize(Vector3.Transform(Rest, parent)),
                    Vector3.Normalize(_tip!.Value - pose.PositionOf(Bone)))
                    * parent);
        }
    }
}
