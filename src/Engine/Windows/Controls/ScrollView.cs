using System.Numerics;
using Orrin.Engine.Windows.Pointers;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>Moves a larger node behind the rectangle above it.</summary>
public class ScrollView : PointerTarget
{
    public Node? Content { get; set; }

    public bool Horizontal { get; set; }

    public bool Vertical { get; set; } = true;

    /// <summary>Can be dragged beyond the ends and springs back; otherwise it is free.</summary>
    public bool IsElastic { get; set; } = true;

    /// <summary>0 to 1 on each axis, 0 at the lower left.</summary>
    [NotStored]
    public Vector2 Position { get; set; }

    public Listeners<Vector2> Moved { get; } = new();
}
