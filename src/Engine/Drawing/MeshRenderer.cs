namespace Orrin.Engine.Drawing;

/// <summary>
/// Shows a mesh at its node. Unless <see cref="SubMesh"/> is set, each sub-mesh has the material of its index, and each further material
/// draws the whole mesh again.
/// </summary>
public class MeshRenderer : Renderer
{
    private Bounds _bounds;
    private Bounds _localBounds;
    private int _boundsVersion = -1;

    public Mesh? Mesh { get; set; }

    /// <summary>The index of the only sub-mesh to show, once with each of the materials; −1 shows the whole mesh.</summary>
    public int SubMesh { get; set; } = -1;

    /// <summary>The triangles that it shows, by sub-mesh.</summary>
    public int[][] ShownTriangles => Mesh == null ? [] : SubMesh < 0 ? Mesh.SubMeshes : [Mesh.GetTriangles(SubMesh)];

    internal override void Collect(DrawSequence sequence)
    {
        if (Mesh == null)
            return;
        int subMeshes = SubMesh < 0 ? Mesh.SubMeshCount : 1;
        for (int i = 0; i < Materials.Length; i++)
            if (Materials[i].OrNull() is { } material)
                sequence.Add(this, material, Mesh, SubMesh >= 0 ? SubMesh : i < subMeshes ? i : -1, Math.Max(0, i - subMeshes + 1));
    }

    public override Bounds Bounds
    {
        get
        {
            if (Mesh == null)
                return new(Node.Position, default);
            ref readonly var matrix = ref Node.WorldMatrix;
            var localBounds = SubMesh < 0 ? Mesh.Bounds : Mesh.BoundsOf(SubMesh);
            if (_boundsVersion == Node.PoseVersion && _localBounds == localBounds)
                return _bounds;
            _boundsVersion = Node.PoseVersion;
            _localBounds = localBounds;
            return _bounds = _localBounds.Transform(matrix);
        }
    }
}
