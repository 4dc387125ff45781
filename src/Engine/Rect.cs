using System.Numerics;

namespace Orrin.Engine;

/// <summary>A rectangle from its lower left corner; y grows upwards.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public static readonly Rect Unit = new(0, 0, 1, 1);

    public float Right => X + Width;

    public float Top => Y + Height;

    public Vector2 Centre => new(X + Width / 2, Y + Height / 2);

    public Vector2 Size => new(Width, Height);

    public static Rect FromEdges(float left, float bottom, float right, float top) => new(left, bottom, right - left, top - bottom);

    public bool Contains(Vector2 point) => point.X >= X && point.X < Right && point.Y >= Y && point.Y < Top;

    /// <summary>The part that both cover; without width or height when they don't touch.</summary>
    public Rect Intersect(Rect other)
    {
        float left = Math.Max(X, other.X), bottom = Math.Max(Y, other.Y);
        return new(left, bottom, Math.Max(0, Math.Min(Right, other.Right) - left), Math.Max(0, Math.Min(Top, other.Top) - bottom));
    }
}
