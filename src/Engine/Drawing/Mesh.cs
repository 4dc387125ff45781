using System.Linq;
using System.Numerics;
using Orrin.Framework;

namespace Orrin.Engine.Drawing;

/// <summary>Up to four bones that move a vertex, with their weights.</summary>
public record struct BoneWeight(int Bone0, int Bone1, int Bone2, int Bone3, float Weight0, float Weight1, float Weight2, float Weight3);

/// <summary>
/// Triangles for drawing. The arrays are taken over as they are given; assign one again after changing it. One mesh can serve many
/// renderers. Its graphics memory is filled at the first use and given back when the mesh is destroyed or nobody holds it any more.
/// </summary>
public sealed class Mesh : Asset
{
    public const int MaxVertices = ushort.MaxValue + 1;

    private readonly List<int[]> _triangles = [[]];
    private Bounds? _bounds;
    private Bounds[]? _subMeshBounds;
    private float[]? _boneRadii;
    private bool _changed = true;
    private bool _trianglesChanged = true;
    private MeshMemory? _memory;

    public Mesh() : this("")
    {
    }

    public Mesh(string name) : base(name)
    {
    }

    /// <summary>
    /// When false, the arrays are dropped once they are in graphics memory: for large meshes that nobody changes or reads. The bounds stay,
    /// but not those of single sub-meshes.
    /// </summary>
    [NotStored]
    public bool KeepsArrays { get; set; } = true;

    /// <summary>
    /// Marks a ground mesh. Each sub-mesh is a tile with its own vertices, stored one tile after the other, and has a renderer of its own
    /// (<see cref="MeshRenderer.SubMesh"/>). Visible tiles share a draw call where possible, so there may be at most 256. Coarse levels
    /// keep the edges of the tiles, so that they meet without a gap.
    /// </summary>
    public bool IsGround { get; set; }

    public Vector3[] Positions { get; set => Replace(out field, value, resetsBounds: true); } = [];

    public Vector3[]? Normals { get; set => Replace(out field, value); }

    /// <summary>Usually the direction in which u grows; w is then the sign of the bitangent.</summary>
    public Vector4[]? Tangents { get; set => Replace(out field, value); }

    public Color[]? Colors { get; set => Replace(out field, value); }

    public Vector2[]? Uv { get; set => Replace(out field, value); }

    /// <summary>The second set, such as for lightmaps; without it, shaders read the first one.</summary>
    public Vector2[]? Uv2 { get; set => Replace(out field, value); }

    public BoneWeight[]? BoneWeights { get; set => Replace(out field, value); }

    /// <summary>The matrices from the mesh to each bone, in the pose in which the mesh was made.</summary>
    public Matrix4x4[]? BindPoses { get; set; }

    /// <summary>The distance from each bone to the farthest vertex that it moves; 0 for bones that move none.</summary>
    internal float[] BoneRadii => _boneRadii ??= MeasureBoneRadii();

    /// <summary>Each sub-mesh can have a material of its own.</summary>
    public int SubMeshCount => _triangles.Count;

    /// <summary>The triangles of every sub-mesh.</summary>
    public int[][] SubMeshes
    {
        get => [.. _triangles];
        set
        {
            _triangles.Clear();
            _triangles.AddRange(value);
            _changed = _trianglesChanged = true;
            _subMeshBounds = null;
        }
    }

    /// <summary>The triangles of the first sub-mesh, three indices each; clockwise ones face the viewer.</summary>
    [NotStored]
    public int[] Triangles
    {
        get => _triangles[0];
        set => SetTriangles(value, 0);
    }

    /// <summary>The box around all vertices, unless another one is set. Replacing the positions resets it.</summary>
    public Bounds Bounds
    {
        get => _bounds ??= Bounds.Around(Positions);
        set => _bounds = value;
    }

    public int[] GetTriangles(int subMesh) => _triangles[subMesh];

    /// <summary>The box around the vertices of one sub-mesh.</summary>
    public Bounds BoundsOf(int subMesh) =>
        (_subMeshBounds ??= [.. _triangles
            .Select(triangles => Bounds.Around([.. triangles.Select(corner => Positions[corner])]))])[subMesh];

    public void SetTriangles(int[] triangles, int subMesh)
    {
        while (_triangles.Count <= subMesh)
            _triangles.Add([]);
        _triangles[subMesh] = triangles;
        _changed = _trianglesChanged = true;
        _subMeshBounds = null;
    }

    public void RecalculateBounds() => _bounds = Bounds.Around(Positions);

    /// <summary>Computes smooth normals from the triangles around each vertex, weighted by their area.</summary>
    public void RecalculateNormals()
    {
        var normals = new Vector3[Positions.Length];
        foreach (int[] triangles in _triangles)
            for (int i = 0; i + 2 < triangles.Length; i += 3)
            {
                var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
                var normal = Vector3.Cross(Positions[b] - Positions[a], Positions[c] - Positions[a]);
                normals[a] += normal;
                normals[b] += normal;
                normals[c] += normal;
            }

        for (int i = 0; i < normals.Length; i++)
            normals[i] = normals[i] == default ? Vector3.UnitY : Vector3.Normalize(normals[i]);
        Normals = normals;
    }

    private float[] MeasureBoneRadii()
    {
        var poses = BindPoses ?? [];
        float[] radii = new float[poses.Length];
        for (int i = 0; i < BoneWeights?.Length; i++)
        {
            var weight = BoneWeights[i];
            Include(weight.Bone0, weight.Weight0);
            Include(weight.Bone1, weight.Weight1);
            Include(weight.Bone2, weight.Weight2);
            Include(weight.Bone3, weight.Weight3);

            void Include(int bone, float share)
            {
                if (share > 0)
                    radii[bone] = Math.Max(radii[bone], Vector3.Transform(Positions[i], poses[bone]).Length());
            }
        }

        return radii;
    }

    protected override void OnReleased()
    {
        _memory?.Dispose();
        _memory = null;
    }

    /// <summary>Sends changes to graphics memory and returns the mesh there; null if it can't be drawn.</summary>
    internal MeshMemory? Prepare(GraphicsDevice device)
    {
        if (!_changed && _memory?.Device == device)
            return _memory;
        if (IsDestroyed || Positions.Length == 0)
            return null;
        if (Positions.Length > MaxVertices)
        {
            Faults.Report($"mesh \"{Name}\" has {Positions.Length} vertices; {MaxVertices} are possible");
            Positions = [];
            return null;
        }

        _memory = MeshMemory.Fill(device, this, _trianglesChanged, _memory);
        if (!KeepsArrays)
            DropArrays();
        _changed = _trianglesChanged = false;
        return _memory;
    }

    private void DropArrays()
    {
        var bounds = Bounds;
        (Positions, Normals, Tangents, Colors, Uv, Uv2, BoneWeights) = ([], null, null, null, null, null, null);
        for (int i = 0; i < _triangles.Count; i++)
            _triangles[i] = [];
        Bounds = bounds;
    }

    private void Replace<T>(out T field, T value, bool resetsBounds = false)
    {
        field = value;
        _changed = true;
        _boneRadii = null;
        if (resetsBounds)
            (_bounds, _subMeshBounds) = (null, null);
    }
}
