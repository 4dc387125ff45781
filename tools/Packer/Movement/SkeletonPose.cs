using System.Linq;
using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Movement;

/// <summary>The pose of a whole skeleton: where the root is, and how each bone is turned in the model's space.</summary>
public sealed class SkeletonPose(Skeleton skeleton)
{
    private const float Degree = MathF.PI / 180;

    public Skeleton Skeleton => skeleton;

    public Vector3 Root { get; set; } = skeleton.Bones[0].Position;

    /// <summary>In the model's space, by the bones' places in the skeleton.</summary>
    public Quaternion[] Turns { get; } = [.. skeleton.Bones.Select(_ => Quaternion.Identity)];

    /// <summary>Bones that have left their joints, and where they are in their parents' space.</summary>
    public Dictionary<int, Vector3> Moved { get; } = [];

    public static Quaternion Turned(float lean, float turn, float tilt) =>
        Quaternion.CreateFromYawPitchRoll(turn * Degree, lean * Degree, -tilt * Degree);

    public Vector3 PlaceOf(int bone)
    {
        var (_, parent, place) = skeleton.Bones[bone];
        return parent < 0 ? Root : PlaceOf(parent) + Vector3.Transform(place - skeleton.Bones[parent].Position, Turns[parent]);
    }

    public Vector3 PlaceOf(string bone) => PlaceOf(skeleton.IndexOf(bone));

    public Quaternion TurnOf(string bone) => Turns[skeleton.IndexOf(bone)];

    public Quaternion LocalTurn(int bone) =>
        skeleton.Bones[bone].Parent < 0 ? Turns[bone] : Quaternion.Inverse(Turns[skeleton.Bones[bone].Parent]) * Turns[bone];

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

    /// <summary>Puts a bone that has none below it anywhere in the model's space.</summary>
    public void Put(string bone, Vector3 place, Quaternion turn)
    {
        int index = skeleton.IndexOf(bone), parent = skeleton.Bones[index].Parent;
        Turns[index] = turn;
        Moved[index] = Vector3.Transform(place - PlaceOf(parent), Quaternion.Inverse(Turns[parent]));
    }

    private bool IsBelow(int bone, int above)
    {
        while (bone > above)
            bone = skeleton.Bones[bone].Parent;
        return bone == above;
    }
}
