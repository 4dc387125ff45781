using System.Linq;
using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Movement;

/// <summary>The pose of a skeleton: the position of the root, and the rotation of each bone in the model's space.</summary>
public sealed class SkeletonPose(Skeleton skeleton)
{
    private const float Degree = MathF.PI / 180;

    public Skeleton Skeleton => skeleton;

    public Vector3 Root { get; set; } = skeleton.Bones[0].Position;

    /// <summary>In the model's space, by the index of the bone.</summary>
    public Quaternion[] Rotations { get; } = [.. skeleton.Bones.Select(_ => Quaternion.Identity)];

    /// <summary>The positions of bones that have left their joints, in their parents' space.</summary>
    public Dictionary<int, Vector3> DetachedPositions { get; } = [];

    public static Quaternion FromAngles(float lean, float turn, float tilt) =>
        Quaternion.CreateFromYawPitchRoll(turn * Degree, lean * Degree, -tilt * Degree);

    public Vector3 PositionOf(int bone)
    {
        var (_, parent, position) = skeleton.Bones[bone];
        return parent < 0 ? Root : PositionOf(parent) + Vector3.Transform(position - skeleton.Bones[parent].Position, Rotations[parent]);
    }

    public Vector3 PositionOf(string bone) => PositionOf(skeleton.IndexOf(bone));

    public Quaternion RotationOf(string bone) => Rotations[skeleton.IndexOf(bone)];

    public Quaternion LocalRotation(int bone) =>
        skeleton.Bones[bone].Parent < 0 ? Rotations[bone] : Quaternion.Inverse(Rotations[skeleton.Bones[bone].Parent]) * Rotations[bone];

    /// <summary>Sets a bone's rotation relative to its parent. The bones below it follow.</summary>
    public void Rotate(string bone, Quaternion local)
    {
        int index = skeleton.IndexOf(bone), parent = skeleton.Bones[index].Parent;
        SetRotation(index, parent < 0 ? local : Rotations[parent] * local);
    }

    /// <summary>Sets a bone's rotation in the model's space. The bones below it follow.</summary>
    public void SetRotation(int bone, Quaternion rotation)
    {
        var change = rotation * Quaternion.Inverse(Rotations[bone]);
        Rotations[bone] = rotation;
        for (int i = bone + 1; i < Rotations.Length; i++)
            if (skeleton.Bones[i].Parent >= bone && IsBelow(i, bone))
                Rotations[i] = Quaternion.Normalize(change * Rotations[i]);
    }

    /// <summary>Moves a bone without children away from its joint, to a position and rotation in the model's space.</summary>
    public void Detach(string bone, Vector3 position, Quaternion rotation)
    {
        int index = skeleton.IndexOf(bone), parent = skeleton.Bones[index].Parent;
        Rotations[index] = rotation;
        DetachedPositions[index] = Vector3.Transform(position - PositionOf(parent), Quaternion.Inverse(Rotations[parent]));
    }

    private bool IsBelow(int bone, int ancestor)
    {
        while (bone > ancestor)
            bone = skeleton.Bones[bone].Parent;
        return bone == ancestor;
    }
}
