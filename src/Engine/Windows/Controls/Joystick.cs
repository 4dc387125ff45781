using System.Numerics;
using Orrin.Engine.Windows.Pointers;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>A virtual joystick. The game finds it by the name of its node.</summary>
public class Joystick : Control
{
    /// <summary>The size of the knob, relative to the ring.</summary>
    internal const float KnobSize = 0.45f;

    private static readonly List<Joystick> s_all = [];

    /// <summary>A node that moves as the knob.</summary>
    public Node? Knob { get; set; }

    /// <summary>The finger that holds it, or −1.</summary>
    public int Finger { get; private set; } = -1;

    /// <summary>From −1 to 1 on each axis, with a length of at most 1.</summary>
    [NotStored]
    public Vector2 Axes { get; private set; }

    /// <summary>0 to 360: the arc tangent of the axes plus 180.</summary>
    public float AngleDegrees => MathF.Atan2(Axes.Y, Axes.X) * 180 / MathF.PI + 180;

    internal override bool IsSelectable => false;

    private float MaxOffset => Node.Area is { } area ? Math.Min(area.Width, area.Height) / 2 * (1 - KnobSize) : 0;

    /// <summary>The joystick on a node of that name, or null.</summary>
    [LiveResult]
    public static Joystick? Find(string name)
    {
        foreach (var stick in s_all)
            if (stick != null && stick.Node.Name == name && stick.World == World.Current)
                return stick;
        return null;
    }

    /// <summary>Releases the stick, even if a finger is still on it.</summary>
    public void Stop()
    {
        Finger = -1;
        SetAxes(Vector2.Zero);
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!Usable || Finger >= 0)
            return;
        Finger = pointer.Finger;
        Follow(pointer);
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        base.OnPointerUp(pointer);
        if (pointer.Finger == Finger)
            Stop();
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (pointer.Finger == Finger)
            Follow(pointer);
    }

    protected internal override void OnCreated() => s_all.Add(this);

    protected internal override void OnDestroyed() => s_all.Remove(this);

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        Stop();
    }

    private void Follow(PointerEvent pointer)
    {
        if (Node.Area is not { } area || MaxOffset <= 0)
            return;
        var offset = (area.ToLocal(pointer.Position) - area.Rect.Centre) / MaxOffset;
        SetAxes(offset.Length() > 1 ? Vector2.Normalize(offset) : offset);
    }

    private void SetAxes(Vector2 axes)
    {
        Axes = axes;
        if (Knob.OrNull()?.Area is { } knob)
            knob.AnchoredPosition = axes * MaxOffset;
        Redraw();
    }
}
