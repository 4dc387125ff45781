using System.Numerics;

namespace Orrin.Engine.Drawing;

/// <summary>Shows a mesh whose vertices follow bones, which are nodes. Bone n of the mesh is the n-th one here; a missing one stays at the node.</summary>
public sealed class SkinnedMeshRenderer : MeshRenderer
{
    private Bounds _bounds;
    private long _boundsIn = -1;

    public Node?[] Bones { get; set; } = [];

    /// <summary>Measured once a frame.</summary>
    public override Bounds Bounds
    {
        get
        {
            if (BoneCount == 0)
                return base.Bounds;
            if (_boundsIn == World.Clock.FrameCount)
                return _bounds;
            _boundsIn = World.Clock.FrameCount;
            return _bounds = MeasureBounds();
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

    /// <summary>Around each bone there is a ball that holds all it moves.</summary>
    private Bounds MeasureBounds()
    {
        float[] reaches = Mesh!.BoneReaches;
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        int bones = BoneCount;
        for (int i = 0; i < bones; i++)
        {
            if (reaches[i] == 0)
                continue;
            ref readonly var matrix = ref (Bones[i].OrNull() ?? Node).WorldMatrix;
            var reach = new Vector3(reaches[i] * new Vector3(matrix.M11, matrix.M12, matrix.M13).Length());
            min = Vector3.Min(min, matrix.Translation - reach);
            max = Vector3.Max(max, matrix.Translation + reach);
        }

        return min.X > max.X ? base.Bounds : Bounds.FromCorners(min, max);
    }

    private static Matrix4x4 Blend(Matrix4x4[] bones, in BoneWeight weight)
    {
        float sum = weight.Weight0 + weight.Weight1 + weight.Weight2 + weight.Weight3;
        var blend = bones[weight.Bone0] * weight.Weight0 + bones[weight.Bone1] * weight.Weight1
            + bones[weight.Bone2] * weight.Weight2 + bones[weight.Bone3] * weight.Weight3;
        return sum == 0 ? Matrix4x4.Identity : blend * (1 / sum);
    }
}
