using System.Numerics;

namespace Orrin.Engine.Drawing;

/// <summary>Shows a mesh whose vertices follow bones, which are nodes. Bone n of the mesh is the n-th one here; a missing one stays at the node.</summary>
public sealed class SkinnedMeshRenderer : MeshRenderer
{
    /// <summary>Limbs reach farther than the mesh did in the pose in which it was made.</summary>
    private const float Reach = 1.3f;

    public Node?[] Bones { get; set; } = [];

    public override Bounds Bounds
    {
        get
        {
            var still = base.Bounds;
            return still with { Extents = still.Extents * Reach };
        }
    }

    /// <summary>A plain mesh in the shape that the bones give it now, in the node's space.</summary>
    public Mesh FreezePose()
    {
        var source = Mesh.OrNull() ?? throw new InvalidOperationException($"{Node.Path} has no mesh to freeze");
        var frozen = new Mesh(source.Name) { Uv = source.Uv, Uv2 = source.Uv2, Colors = source.Colors };
        for (int i = 0; i < source.SubMeshCount; i++)
            frozen.SetTriangles(source.GetTriangles(i), i);
        Matrix4x4.Invert(Node.WorldMatrix, out var toNode);
        var bones = new Matrix4x4[BoneCount];
        for (int i = 0; i < bones.Length; i++)
            bones[i] = BoneMatrix(i) * toNode;

        var positions = new Vector3[source.Positions.Length];
        var normals = source.Normals is null ? null : new Vector3[positions.Length];
        for (int i = 0; i < positions.Length; i++)
        {
            var blend = source.BoneWeights is { } weights ? Blend(bones, weights[i]) : Matrix4x4.Identity;
            positions[i] = Vector3.Transform(source.Positions[i], blend);
            if (normals != null)
                normals[i] = Vector3.Normalize(Vector3.TransformNormal(source.Normals![i], blend));
        }

        frozen.Positions = positions;
        frozen.Normals = normals;
        return frozen;
    }

    /// <summary>Where the bones lie in the constants, and in which round of them that holds.</summary>
    internal int BonesPlace { get; set; }

    internal long BonesIn { get; set; }

    internal override int BoneCount => Math.Min(Bones.Length, Mesh.OrNull()?.BindPoses?.Length ?? 0);

    /// <summary>From the mesh to the world by way of one bone.</summary>
    internal Matrix4x4 BoneMatrix(int bone) => Mesh!.BindPoses![bone] * (Bones[bone].OrNull() ?? Node).WorldMatrix;

    private static Matrix4x4 Blend(Matrix4x4[] bones, in BoneWeight weight)
    {
        float sum = weight.Weight0 + weight.Weight1 + weight.Weight2 + weight.Weight3;
        var blend = bones[weight.Bone0] * weight.Weight0 + bones[weight.Bone1] * weight.Weight1
            + bones[weight.Bone2] * weight.Weight2 + bones[weight.Bone3] * weight.Weight3;
        return sum == 0 ? Matrix4x4.Identity : blend * (1 / sum);
    }
}
