using System.Numerics;

namespace Orrin.Engine.Windows;

/// <summary>An image that catches presses inside a polygon only.</summary>
public class PolygonImage : Image
{
    /// <summary>Corners in the node's own space.</summary>
    public Vector2[] Polygon { get; set; } = [];
}
