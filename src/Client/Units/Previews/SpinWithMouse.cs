using System.Numerics;
using Orrin.Engine;
using Orrin.Engine.Animation;
using Orrin.Engine.Windows.Pointers;
using Orrin.Framework;

namespace Orrin.Client.Units;

/// <summary>Dragging over the widget turns a body.</summary>
public sealed class SpinWithMouse : PointerTarget
{
    private const double LongPress = 0.5;

    private double _pressed;

    public Action<Vector2>? onDrag;

    /// <summary>Pressed shortly.</summary>
    public Action? onPress;

    [NotStored]
    public Node? Target { get; set; }

    /// <summary>Degrees for each unit of the screen.</summary>
    public float Speed { get; set; } = 0.7f;

    public override void OnPointerDown(PointerEvent pointer) => _pressed = World.Clock.RealTime;

    public override void OnPointerUp(PointerEvent pointer)
    {
        if (World.Clock.RealTime - _pressed < LongPress)
            onPress?.Invoke();
    }

    /// <summary>While the body shows a great blow it can't be turned.</summary>
    public override void OnDrag(PointerEvent pointer)
    {
        if (Target == null || Target.GetComponentBelow<Animator>().OrNull()?.GetState().Tag == "SpeAttackTag")
            return;
        Target.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(-pointer.Movement.X * Speed)) * Target.Rotation;
        onDrag?.Invoke(pointer.Movement);
    }

    protected override void OnDestroyed() => (onDrag, onPress) = (null, null);
}
