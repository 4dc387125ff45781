namespace Orrin.Client.Scene.Terrain;

/// <summary>The levels of detail of a tile's ground, the finest first.</summary>
public sealed class TerrainLODConfig
{
    /// <summary>
    /// The greatest distance from the viewer for each level. Where regions have a coarse mesh, <see cref="TerrainConfig.tileRange"/>
    /// decides instead.
    /// </summary>
    public float[] lodDistanceRanges = [45, 1e16f];

    /// <summary>Squares along a tile's side. Only the last level's is used; detailed ground has <see cref="TileMesh.Segments"/>.</summary>
    public int[] lodSegments = [16, 8];

    /// <summary>The distance between two vertices, in vertices of the finest mesh. Not used.</summary>
    public int[] lodSteps = [1, 2];

    /// <summary>Vertices along a side of the mesh. Not used.</summary>
    public int[] lodPatchSize = [17, 9];

    public int LevelAt(float distance)
    {
        int level = 0;
        while (level < lodDistanceRanges.Length - 1 && distance > lodDistanceRanges[level])
            level++;
        return level;
    }
}
