/*
 * Answers at which heights a vertical line meets the meshes below some nodes. The constructor
 * files each triangle, in world space, under the 1 × 1 cells of x and z that its bounds touch, and
 * Find tests only those in the line's cell. Positions are taken once, so nodes that move later
 * need a new sampler.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Editing;

/// <summary>A surface on a vertical line.</summary>
internal readonly record struct SurfaceHit(float Height, int Layer);

/// <summary>Finds the surfaces on a vertical line. Triangles are stored by the cells that their bounds touch.</summary>
internal sealed class SurfaceSampler
{
    private readonly Dictionary<(int X, int Z), List<(Vector3 A, Vector3 B, Vector3 C, int Layer)>> _cells = [];

    /// <param name="roots">The nodes whose renderers count.</param>
    public SurfaceSampler(IEnumerable<Node> roots, int mask)
    {
        var renderers = new List<MeshRenderer>();
        foreach (var root in roots)
            root.GetComponentsBelow(renderers, includeInactive: true);
        // Bit n of the mask admits layer n: a mask of 5 admits layers 0 and 2.
        foreach (var renderer in renderers.Where(renderer => (mask >> renderer.Node.Layer & 1) != 0 && renderer.Mesh != null))
            Add(renderer);
    }

    /// <summary>
    /// Hits come in stored order, not sorted by height.
    /// </summary>
    public void Find(float x, float z, List<SurfaceHit> hits)
    {
        hits.Clear();
        if (!_cells.TryGetValue(((int)MathF.Floor(x), (int)MathF.Floor(z)), out var triangles))
            return;
        foreach (var (a, b, c, layer) in triangles)
        {
            // Twice the signed area seen from above; dividing by it makes the winding irrelevant.
            // It is 0 for a vertical triangle, whose infinite or NaN shares then fail the test.
            float area = (b.X - a.X) * (c.Z - a.Z) - (c.X - a.X) * (b.Z - a.Z);
            // The shares of B and C in the point: 0.25 each, with heights 0, 4 and 8, give 0 + 1 +
            // 2 = 3.
            float second = ((x - a.X) * (c.Z - a.Z) - (c.X - a.X) * (z - a.Z)) / area,
                third = ((b.X - a.X) * (z - a.Z) - (x - a.X) * (b.Z - a.Z)) / area;
            if (second >= 0 && third >= 0 && second + third <= 1)
                hits.Add(new(a.Y + (b.Y - a.Y) * second + (c.Y - a.Y) * third, layer));
        }
    }

    private void Add(MeshRenderer renderer)
    {
        var (corners, node) = (renderer.Mesh!.Positions, renderer.Node);
        foreach (int[] triangles in renderer.ShownTriangles)
            for (int i = 0; i + 2 < triangles.Length; i += 3)
            {
                var (a, b, c) = (PositionOf(triangles[i]), PositionOf(triangles[i + 1]), PositionOf(triangles[i + 2]));
                Vector3 low = Vector3.Min(a, Vector3.Min(b, c)), high = Vector3.Max(a, Vector3.Max(b, c));
                // Floor matches Find and puts -0.5 in cell -1, where a bare cast gives 0. Bounds
                // from 0.5 to 2.2 touch cells 0, 1 and 2.
                for (int x = (int)MathF.Floor(low.X); x <= high.X; x++)
                    for (int z = (int)MathF.Floor(low.Z); z <= high.Z; z++)
                    {
                        if (!_cells.TryGetValue((x, z), out var cell))
                            _cells.Add((x, z), cell = []);
                        cell.Add((a, b, c, node.Layer));
                    }
            }

        Vector3 PositionOf(int corner) => node.ToWorldPoint(corners[corner]);
    }
}
