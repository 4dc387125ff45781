using System.Numerics;
using Orrin.Engine.Animation;
using Orrin.Engine.Input;
using Orrin.Engine.Windows.Pointers;
using Orrin.Framework;

namespace Orrin.Client.Units;

/// <summary>Turns a model by dragging over a widget. On a node without an area, any drag outside windows turns it.</summary>
public sealed class SpinWithMouse : PointerTarget
{
    private const double LongPressSeconds = 0.5;

    private double _pressed;
    private bool _holdsWorld;

    public Action<Vector2>? onDrag;

    /// <summary>Called after a short press.</summary>
    public Action? onPress;

    [NotStored]
    public Node? Target { get; set; }

    /// <summary>Degrees per pixel.</summary>
    public float Speed { get; set; } = 0.7f;

    public override void OnPointerDown(PointerEvent pointer) => _pressed = World.Clock.RealTime;

    public override void OnPointerUp(PointerEvent pointer)
    {
        if (World.Clock.RealTime - _pressed < LongPressSeconds)
            onPress?.Invoke();
    }

    public override void OnDrag(PointerEvent pointer)
    {
        // A drag isn't a press, however short it is.
        _pressed = double.NegativeInfinity;
        Turn(pointer.Movement);
    }

    protected override void OnFrame()
    {
        if (Node.Area != null || World.Input.TouchCount == 0)
            return;
        var touch = World.Input.Touches[0];
        if (touch.Phase == TouchPhase.Began)
            _holdsWorld = !World.Pointers.IsOverWindow(touch);
        else if (_holdsWorld && touch.Phase == TouchPhase.Moved)
            Turn(touch.Movement);
    }

    protected override void OnDestroyed() => (onDrag, onPress) = (null, null);

    /// <summary>A model can't be turned during a special attack.</summary>
    private void Turn(Vector2 movement)
    {
        if (Target == null || Target.GetComponentBelow<Animator>().OrNull()?.GetState().Tag == "SpeAttackTag")
            return;
        Target.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(-movement.X * Speed)) * Target.Rotation;
        onDrag?.Invoke(movement);
    }
}
