using System.Numerics;
using Orrin.Engine;
using Orrin.Framework;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.Units;

/// <summary>Dragging over the widget turns a body.</summary>
public sealed class SpinWithMouse : PointerTarget
{
    public Action<Vector2>? onDrag;

    /// <summary>Pressed shortly, without dragging.</summary>
    public Action? onPress;

    [NotStored]
    public Node? Target { get; set; }

    /// <summary>Degrees for each unit of the screen.</summary>
    public float Speed { get; set; } = 0.7f;

    public bool BCreateRole { get; set; }
}
