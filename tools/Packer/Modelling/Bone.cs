using System.Linq;
using System.Numerics;

namespace Orrin.Packer.Modelling;

/// <summary>A bone in the bind pose. All bones have the same orientation there, so positions alone describe the pose.</summary>
/// <param name="Position">In the model's space.</param>
public sealed record Bone(string Name, int Parent, Vector3 Position);

/// <summary>The bones of one model, parents first.</summary>
public sealed class Skeleton
{
    private readonly List<Bone> _bones = [];

    public IReadOnlyList<Bone> Bones => _bones;

    public Vector3 this[string name] => _bones[IndexOf(name)].Position;

    public int IndexOf(string name)
    {
        int index = _bones.FindIndex(bone => bone.Name == name);
        return index >= 0 ? index
            : throw new ArgumentException($"there is no bone \"{name}\"; there are {string.Join(", ", _bones.Select(bone => bone.Name))}");
    }

    public bool Has(string name) => _bones.Exists(bone => bone.Name == name);

    public void Add(string name, string? parent, Vector3 position) =>
        _bones.Add(new(name, parent == null ? -1 : IndexOf(parent), position));
}
