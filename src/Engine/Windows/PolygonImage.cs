using System.Numerics;

namespace Orrin.Engine.Windows;

/// <summary>An image that catches presses inside a polygon only.</summary>
public class PolygonImage : Image
{
    /// <summary>Corners in the node's own space.</summary>
    public Vector2[] Polygon { get; set; } = [];

    public override bool Covers(Vector2 point)
    {
        // A ray to the left crosses the edges of the polygon an odd number of times from inside.
        bool isInside = false;
        for (int i = 0, last = Polygon.Length - 1; i < Polygon.Length; last = i++)
        {
            var (from, to) = (Polygon[last], Polygon[i]);
            if (from.Y > point.Y != to.Y > point.Y && point.X > from.X + (to.X - from.X) * (point.Y - from.Y) / (to.Y - from.Y))
                isInside = !isInside;
        }

        return isInside && Touchable;
    }
}
