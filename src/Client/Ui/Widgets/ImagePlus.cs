using System.Numerics;

namespace Orrin.Client.Ui;

/// <summary>An image that reacts to clicks only inside a polygon.</summary>
public sealed class ImagePlus : Image
{
    /// <summary>
    /// The corners in order, where 0 is the left or lower edge of the node and 1 the opposite one. If empty, the whole node reacts.
    /// </summary>
    public Vector2[] Polygon { get; set; } = [];

    public override bool Covers(Vector2 point)
    {
        if (!base.Covers(point) || Node.Area is not { Rect: var area })
            return false;
        return Polygon.Length == 0 || IsInside((point - new Vector2(area.X, area.Y)) / area.Size);
    }

    /// <summary>A point is inside if a line from it to one side crosses the polygon's edge an odd number of times.</summary>
    private bool IsInside(Vector2 point)
    {
        bool isInside = false;
        for (int i = 0; i < Polygon.Length; i++)
        {
            var (from, to) = (Polygon[i], Polygon[(i + 1) % Polygon.Length]);
            if (from.Y > point.Y != to.Y > point.Y && point.X < from.X + (to.X - from.X) * (point.Y - from.Y) / (to.Y - from.Y))
                isInside = !isInside;
        }

        return isInside;
    }
}
