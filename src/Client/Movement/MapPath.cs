using System.Numerics;
using Orrin.Client.Scene.Walking;

namespace Orrin.Client.Movement;

/// <summary>Takes a path that was found: its points, and whether another leg follows.</summary>
public delegate void PathFindEndBack(List<Vector3> paths, bool isStep);

/// <summary>Finds ways over the cells of the scene.</summary>
public sealed partial class MapPath(float gridSize, int width, int height)
{
    public float gridSize = gridSize;
    public int width = width;
    public int height = height;
    public TerrainWalkableData? gridDatas;
}
