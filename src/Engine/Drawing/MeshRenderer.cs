namespace Orrin.Engine.Drawing;

/// <summary>Shows a mesh at its node.</summary>
public class MeshRenderer : Renderer
{
    private Bounds _bounds;
    private Bounds _boundsOf;
    private int _boundsPose = -1;

    public Mesh? Mesh { get; set; }

    internal override void Collect(DrawSequence sequence)
    {
        if (Mesh == null)
            return;
        int subMeshes = Mesh.SubMeshCount;
        for (int i = 0; i < Materials.Length; i++)
            if (Materials[i].OrNull() is { } material)
                sequence.Add(this, material, Mesh, i < subMeshes ? i : -1, Math.Max(0, i - subMeshes + 1));
    }

    public override Bounds Bounds
    {
        get
        {
            if (Mesh == null)
                return new(Node.Position, default);
            ref readonly var matrix = ref Node.WorldMatrix;
            if (_boundsPose == Node.PoseVersion && _boundsOf == Mesh.Bounds)
                return _bounds;
            _boundsPose = Node.PoseVersion;
            _boundsOf = Mesh.Bounds;
            return _bounds = _boundsOf.Transform(matrix);
        }
    }
}
