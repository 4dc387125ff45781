using System.Numerics;

namespace Orrin.Engine.Windows;

/// <summary>Nine positions in a rectangle, row by row from the top.</summary>
public enum Alignment
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Centre,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}

public static class AlignmentExtensions
{
    /// <summary>The position as a fraction of the rectangle, from its lower left corner.</summary>
    public static Vector2 ToFraction(this Alignment alignment) => new((int)alignment % 3 / 2f, 1 - (int)alignment / 3 / 2f);
}

/// <summary>Distances from the edges of a rectangle inwards, such as paddings.</summary>
public readonly record struct Margins(float Left, float Bottom, float Right, float Top)
{
    public Margins(float all) : this(all, all, all, all)
    {
    }

    public Vector2 Size => new(Left + Right, Bottom + Top);
}
