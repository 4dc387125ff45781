using System.Numerics;

namespace Orrin.Engine.Drawing;

/// <summary>
/// Shows a mesh whose vertices follow bones, which are nodes. Bone n of the mesh follows item n of <see cref="Bones"/>. If that node is
/// missing, the bone follows the renderer's own node.
/// </summary>
public sealed class SkinnedMeshRenderer : MeshRenderer
{
    private const int ParentNotSearched = -2;

    private Bounds _bounds;
    private long _boundsFrame = -1;

    /// <summary>
    /// The bones' world matrices. Most are computed here and not read from the nodes, since that would slow down the nodes' next move.
    /// </summary>
    private Matrix4x4[] _boneMatrices = [];
    private (long Frame, long MoveCount) _matricesFrom = (-1, -1);

    /// <summary>
    /// For each bone, the index of its parent among the bones before it; −1 if none of them is its parent. A bone with −1 isn't checked
    /// again until <see cref="Bones"/> is set.
    /// </summary>
    private int[] _parents = [];

    public Node?[] Bones
    {
        get;
        set
        {
            field = value;
            (_boneMatrices, _parents) = ([], []);
        }
    } = [];

    /// <summary>Measured at most once a frame if there are bones.</summary>
    public override Bounds Bounds
    {
        get
        {
            if (BoneCount == 0)
                return base.Bounds;
            if (_boundsFrame == World.Clock.FrameCount)
                return _bounds;
            _boundsFrame = World.Clock.FrameCount;
            return _bounds = MeasureBounds();
        }
    }

    /// <summary>A static mesh that shows the current pose, in the node's space.</summary>
    public Mesh FreezePose()
    {
        var source = Mesh.OrNull() ?? throw new InvalidOperationException($"{Node.Path} has no mesh to freeze");
        var frozen = new Mesh(source.Name) { Uv = source.Uv, Uv2 = source.Uv2, Colors = source.Colors };
        for (int i = 0; i < source.SubMeshCount; i++)
            frozen.SetTriangles(source.GetTriangles(i), i);
        Matrix4x4.Invert(Node.WorldMatrix, out var toNode);
        var bones = new Matrix4x4[BoneCount];
        for (int i = 0; i < bones.Length; i++)
            bones[i] = source.BindPoses![i] * UpdateMatrices()[i] * toNode;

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

    /// <summary>
    /// Where the bones were last written in the constants. Only valid while the constants have the content <see cref="BonesContentId"/>.
    /// </summary>
    internal int BonesOffset { get; set; }

    internal long BonesContentId { get; set; }

    internal override int BoneCount => Math.Min(Bones.Length, Mesh.OrNull()?.BindPoses?.Length ?? 0);

    /// <summary>Fills the rows, three for each bone, with the matrices from the mesh to the world.</summary>
    internal void WriteBones(Span<Vector4> rows)
    {
        var (poses, matrices) = (Mesh!.BindPoses!, UpdateMatrices());
        for (int bone = 0; bone * 3 < rows.Length; bone++)
            DrawSequence.WriteRows(rows[(bone * 3)..], poses[bone] * matrices[bone]);
    }

    private Matrix4x4[] UpdateMatrices()
    {
        var now = (World.Clock.FrameCount, World.MoveCount);
        if (_matricesFrom == now && _boneMatrices.Length == Bones.Length)
            return _boneMatrices;
        if (_boneMatrices.Length != Bones.Length)
        {
            (_boneMatrices, _parents) = (new Matrix4x4[Bones.Length], new int[Bones.Length]);
            Array.Fill(_parents, ParentNotSearched);
        }

        for (int i = 0; i < _boneMatrices.Length; i++)
        {
            if (Bones[i].OrNull() is not { } bone)
                _boneMatrices[i] = Node.WorldMatrix;
            else if (FindParent(i, bone.Parent.OrNull()) is var parentIndex and >= 0)
                _boneMatrices[i] = bone.LocalMatrix * _boneMatrices[parentIndex];
            else
                _boneMatrices[i] = bone.WorldMatrix;
        }

        _matricesFrom = now;
        return _boneMatrices;
    }

    private int FindParent(int bone, Node? parent)
    {
        int parentIndex = _parents[bone];
        if (parentIndex == ParentNotSearched || (parentIndex >= 0 && !ReferenceEquals(Bones[parentIndex], parent)))
            _parents[bone] = parentIndex = parent == null ? -1 : Array.IndexOf(Bones, parent, 0, bone);
        return parentIndex;
    }

    /// <summary>The box around the bones' spheres (<see cref="Mesh.BoneRadii"/>), which is faster than measuring the vertices.</summary>
    private Bounds MeasureBounds()
    {
        float[] radii = Mesh!.BoneRadii;
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        var matrices = UpdateMatrices();
        int bones = BoneCount;
        for (int i = 0; i < bones; i++)
        {
            if (radii[i] == 0)
                continue;
            ref readonly var matrix = ref matrices[i];
            var radius = new Vector3(radii[i] * new Vector3(matrix.M11, matrix.M12, matrix.M13).Length());
            min = Vector3.Min(min, matrix.Translation - radius);
            max = Vector3.Max(max, matrix.Translation + radius);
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
