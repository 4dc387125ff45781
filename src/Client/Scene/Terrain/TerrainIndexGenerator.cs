namespace Orrin.Client.Scene.Terrain;

/// <summary>The triangles of a square patch of ground, whose edges match those of coarser neighbours.</summary>
public static class TerrainIndexGenerator
{
    // Sides that are drawn in full; the others meet a neighbour with half the vertices.
    public const int kDirectionLeftFlag = 1;
    public const int kDirectionRightFlag = 2;
    public const int kDirectionUpFlag = 4;
    public const int kDirectionDownFlag = 8;
    public const int kDirectionDirectNeighbourMask = 15;

    /// <summary>Vertex (x, y) has the number x * <paramref name="patchSize"/> + y; x goes east and y north.</summary>
    /// <param name="patchSize">Vertices along a side, an odd number.</param>
    public static int[] GetTriangles(int edgeMask, int patchSize)
    {
        int last = patchSize - 1;
        var triangles = new List<int>(last * last * 6);
        for (int y = 0; y < last; y++)
            for (int x = 0; x < last; x++)
            {
                int low = At(x, y), high = At(x + 1, y + 1);
                Add(low, At(x, y + 1), high);
                Add(low, high, At(x + 1, y));
            }
        return [.. triangles];

        // On a side with a coarser neighbour every second vertex is replaced by the one before it.
        int At(int column, int row)
        {
            var (x, y) = (column, row);
            if ((column == 0 && IsCoarse(kDirectionLeftFlag)) || (column == last && IsCoarse(kDirectionRightFlag)))
                y -= row % 2;
            if ((row == 0 && IsCoarse(kDirectionDownFlag)) || (row == last && IsCoarse(kDirectionUpFlag)))
                x -= column % 2;
            return x * patchSize + y;
        }

        bool IsCoarse(int side) => (edgeMask & side) == 0;

        void Add(int a, int b, int c)
        {
            if (a != b && b != c && c != a)
                triangles.AddRange([a, b, c]);
        }
    }
}
