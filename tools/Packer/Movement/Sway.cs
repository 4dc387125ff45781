using System.Numerics;
using Orrin.Packer.Characters;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Movement;

/// <summary>Lets hair, sleeves and skirts follow a movement by their weight. It is worked out once, when the clip is packed.</summary>
public sealed class Sway
{
    private const int Steps = 4;
    private const float Step = 1f / (KeyPoses.FramesPerSecond * Steps);

    /// <summary>How much the wind swells and ebbs. Each bone feels that a little later, so that waves run along hair and hems.</summary>
    private const float Gusts = 0.45f;

    private readonly Skeleton _skeleton;
    private readonly float _scale;
    private readonly List<Link> _links = [];

    public Sway(Skeleton skeleton, float scale) => (_skeleton, _scale) = (skeleton, scale);

    /// <summary>Moves what hangs by one frame and turns its bones.</summary>
    /// <param name="gust">Goes round once with each gust, in radians.</param>
    public void Follow(SkeletonPose pose, Vector3 wind, float gust)
    {
        for (int step = 0; step < Steps; step++)
            foreach (var link in _links)
                link.Move(pose, wind * (1 + Gusts * MathF.Sin(gust - link.Bone * 1.3f)), this);
        foreach (var link in _links)
            link.Turn(pose);
    }

    /// <param name="stiff">How much it keeps its shape.</param>
    /// <param name="drag">How much the wind moves it.</param>
    public void Add(float stiff, float drag, params string[] bones)
    {
        for (int i = 0; i < bones.Length; i++)
        {
            int bone = _skeleton.IndexOf(bones[i]);
            var rest = i + 1 < bones.Length ? _skeleton[bones[i + 1]] - _skeleton[bones[i]]
                : bones[i].StartsWith("Sleeve") ? new Vector3(0, -0.16f, 0) * _scale
                : (_skeleton[bones[i]] - _skeleton.Bones[_skeleton.Bones[bone].Parent].Position) * 0.9f;
            _links.Add(new(bone, rest, stiff, drag, IsSkirt: bones[i].StartsWith("Skirt"), IsHair: bones[i].StartsWith("Hair")));
        }
    }

    /// <summary>Legs push skirts away, the back holds hair up.</summary>
    private Vector3 PushOut(SkeletonPose pose, Link link, Vector3 tip)
    {
        if (link.IsSkirt)
            return OverLegs(pose, link, tip);

        if (link.IsHair)
        {
            var (chest, neck) = (pose.PlaceOf(Joints.Chest), pose.PlaceOf(Joints.Neck));
            tip = Outside(tip, chest + (chest - neck) * 0.6f, Vector3.Lerp(chest, neck, 0.7f), 0.125f * _scale,
                Vector3.Transform(-Vector3.UnitZ, pose.TurnOf(Joints.Chest)));
        }

        return tip;
    }

    /// <summary>A skirt lies in front of a leg that is raised, and behind one that reaches back; it never flies up beyond that.</summary>
    private Vector3 OverLegs(SkeletonPose pose, Link link, Vector3 tip)
    {
        string name = _skeleton.Bones[link.Bone].Name;
        string side = name.Contains('L') ? "L" : "R";
        bool isFront = name.Contains('F'), isUpper = !name.EndsWith('1');
        var leg = isUpper
            ? pose.PlaceOf(Joints.Calf(side)) - pose.PlaceOf(Joints.Thigh(side))
            : pose.PlaceOf(Joints.Foot(side)) - pose.PlaceOf(Joints.Calf(side));
        var anchor = pose.PlaceOf(link.Bone);
        var turn = pose.TurnOf(Joints.Pelvis);
        var back = Quaternion.Inverse(turn);
        Vector3 way = Vector3.Transform(tip - anchor, back), along = Vector3.Transform(leg, back);
        // A foot that kicks up behind comes out from under the hem.
        float angle = MathF.Atan2(way.Z, -way.Y), limit = Math.Max(MathF.Atan2(along.Z, -along.Y), -1.25f);
        float held = isFront
            ? Math.Clamp(angle, Math.Min(limit + 0.13f, 1.75f), Math.Max(limit + 0.3f, 0.4f))
            : Math.Clamp(angle, Math.Min(limit - 0.3f, -0.5f), limit - 0.05f);
        float outwards = side == "L" ? -1 : 1, legOut = MathF.Atan2(along.X * outwards, new Vector2(along.Y, along.Z).Length()),
            wayOut = MathF.Atan2(way.X * outwards, new Vector2(way.Y, way.Z).Length());
        wayOut = Math.Clamp(wayOut, Math.Min(legOut, 1.2f), Math.Max(legOut + 0.15f, 0.3f));
        float flat = MathF.Cos(wayOut);
        return anchor + Vector3.Transform(new Vector3(MathF.Sin(wayOut) * outwards, -MathF.Cos(held) * flat, MathF.Sin(held) * flat), turn)
            * way.Length();
    }

    private static Vector3 Outside(Vector3 point, Vector3 from, Vector3 to, float radius, Vector3 outwards)
    {
        float part = Vector3.Dot(point - from, to - from) / (to - from).LengthSquared();
        if (part is < -0.2f or > 1)
            return point;
        var near = Vector3.Lerp(from, to, part);
        var away = point - near;
        // Whatever went through the leg comes back on its own side.
        float side = Vector3.Dot(away, outwards);
        float missing = radius - (side < 0 ? side : away.Length());
        return missing > 0 && MathF.Abs(side) < radius * 2.5f ? point + Vector3.Normalize(outwards + away * 0.5f) * missing : point;
    }

    private sealed record Link(int Bone, Vector3 Rest, float Stiff, float Drag, bool IsSkirt, bool IsHair)
    {
        private Vector3? _tip;
        private Vector3 _moving;

        public void Move(SkeletonPose pose, Vector3 wind, Sway sway)
        {
            var anchor = pose.PlaceOf(Bone);
            var parent = pose.Turns[pose.Skeleton.Bones[Bone].Parent];
            // Cloth wants to hang straight down more than it wants to keep its angle to the body.
            var wanted = Vector3.Lerp(Vector3.Transform(Rest, parent), Rest, IsSkirt ? 0.6f : 0.35f);
            var tip = _tip ?? anchor + wanted;
            var force = new Vector3(0, -9.8f, 0) * 0.6f + wind * Drag * 0.5f + (anchor + wanted - tip) * (Stiff * 900);
            _moving = (_moving + force * Step) * 0.94f;
            tip += _moving * Step;
            tip = sway.PushOut(pose, this, tip);
            tip = anchor + Vector3.Normalize(tip - anchor) * Rest.Length();
            if (_tip is { } before)
                _moving = Vector3.Lerp(_moving, (tip - before) / Step, 0.5f);
            _tip = tip;
            pose.Set(Bone, Poser.Between(Vector3.Normalize(Vector3.Transform(Rest, parent)), Vector3.Normalize(tip - anchor)) * parent);
        }

        public void Turn(SkeletonPose pose)
        {
            var parent = pose.Turns[pose.Skeleton.Bones[Bone].Parent];
            pose.Set(Bone,
                Poser.Between(Vector3.Normalize(Vector3.Transform(Rest, parent)), Vector3.Normalize(_tip!.Value - pose.PlaceOf(Bone)))
                    * parent);
        }
    }
}
