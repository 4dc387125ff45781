using System.Numerics;

namespace Orrin.Engine.Drawing;

/// <summary>
/// Shows a mesh whose vertices follow bones, which are nodes. Bone n of the mesh is the n-th one here; a missing one stays at the node.
/// </summary>
public sealed class SkinnedMeshRenderer : MeshRenderer
{
    private const int NotKnown = -2;

    private Bounds _bounds;
    private long _boundsIn = -1;

    /// <summary>
    /// The bones' matrices to the world. They are worked out here and not by the nodes: nobody else asks most bones, and nodes that nobody
    /// has asked needn't hear of every move above them.
    /// </summary>
    private Matrix4x4[] _places = [];
    private (long Frame, long Moves) _placedIn = (-1, -1);

    /// <summary>For each bone the number of the one it hangs on, which comes before it; -1 for another node.</summary>
    private int[] _above = [];

    public Node?[] Bones
    {
        get;
        set
        {
            field = value;
            (_places, _above) = ([], []);
        }
    } = [];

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
            bones[i] = source.BindPoses![i] * FindPlaces()[i] * toNode;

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

    /// <summary>Writes the ways from the mesh to the world by each of its bones, three rows of a matrix for one.</summary>
    internal void WriteBones(Span<Vector4> rows)
    {
        var (poses, places) = (Mesh!.BindPoses!, FindPlaces());
        for (int bone = 0; bone * 3 < rows.Length; bone++)
            DrawSequence.WriteRows(rows[(bone * 3)..], poses[bone] * places[bone]);
    }

    /// <summary>The bones' matrices as they are now.</summary>
    private Matrix4x4[] FindPlaces()
    {
        var now = (World.Clock.FrameCount, World.Moves);
        if (_placedIn == now && _places.Length == Bones.Length)
            return _places;
        if (_places.Length != Bones.Length)
        {
            (_places, _above) = (new Matrix4x4[Bones.Length], new int[Bones.Length]);
            Array.Fill(_above, NotKnown);
        }

        for (int i = 0; i < _places.Length; i++)
        {
            if (Bones[i].OrNull() is not { } bone)
                _places[i] = Node.WorldMatrix;
            else if (FindAbove(i, bone.Parent.OrNull()) is var above and >= 0)
                _places[i] = bone.LocalMatrix * _places[above];
            else
                _places[i] = bone.WorldMatrix;
        }

        _placedIn = now;
        return _places;
    }

    private int FindAbove(int bone, Node? parent)
    {
        int above = _above[bone];
        if (above == NotKnown || (above >= 0 && !ReferenceEquals(Bones[above], parent)))
            _above[bone] = above = parent == null ? -1 : Array.IndexOf(Bones, parent, 0, bone);
        return above;
    }

    /// <summary>Around each bone there is a ball that holds all it moves.</summary>
    private Bounds MeasureBounds()
    {
        float[] reaches = Mesh!.BoneReaches;
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        var places = FindPlaces();
        int bones = BoneCount;
        for (int i = 0; i < bones; i++)
        {
            if (reaches[i] == 0)
                continue;
            ref readonly var matrix = ref places[i];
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
