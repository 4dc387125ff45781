using Orrin.Engine.Windows.Pointers;

namespace Orrin.Engine.Windows;

/// <summary>Shows and changes the visible part of longer content. It runs along the longer side of its node.</summary>
public class Scrollbar : Control
{
    private const float MinHandleLength = 24;

    private float _value;
    private float _size = 1;
    private int _steps;
    private float _grabOffset;

    /// <summary>0 to 1, 0 at the bottom or left. A change raises <see cref="Changed"/>.</summary>
    public float Value
    {
        get => _value;
        set
        {
            if (TrySetValue(value))
                Changed.Raise(_value);
        }
    }

    /// <summary>The visible fraction, 0 to 1.</summary>
    public float Size
    {
        get => _size;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (_size == value)
                return;
            _size = value;
            Redraw();
        }
    }

    /// <summary>The number of positions that the value can take. Below 2 it is continuous.</summary>
    public int Steps
    {
        get => _steps;
        set
        {
            _steps = value;
            Value = _value;
        }
    }

    public Listeners<float> Changed { get; } = new();

    internal override bool IsSelectable => false;

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!Usable || Node.Area is not { } area)
            return;

        // A press beside the handle moves the handle there.
        var handle = HandleIn(area.Rect);
        float position = Along(area.ToLocal(pointer.Position)), length = Along(handle.Size);
        _grabOffset = position - Along(new(handle.X, handle.Y));
        if (_grabOffset >= 0 && _grabOffset <= length)
            return;
        _grabOffset = length / 2;
        OnDrag(pointer);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (!Usable || Node.Area is not { } area)
            return;
        var track = area.Rect;
        float range = Along(track.Size) - Along(HandleIn(track).Size);
        if (range > 0)
            Value = (Along(area.ToLocal(pointer.Position)) - _grabOffset - Along(new(track.X, track.Y))) / range;
    }

    internal Rect HandleIn(Rect track)
    {
        float trackLength = Along(track.Size),
            length = Math.Min(trackLength, Math.Max(MinHandleLength, trackLength * _size)), start = (trackLength - length) * _value;
        return track.Width > track.Height
            ? track with { X = track.X + start, Width = length }
            : track with { Y = track.Y + start, Height = length };
    }

    private float Along(System.Numerics.Vector2 vector) => Node.Area is { } area && area.Width > area.Height ? vector.X : vector.Y;

    private bool TrySetValue(float value)
    {
        value = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1);
        if (_steps > 1)
            value = MathF.Round(value * (_steps - 1)) / (_steps - 1);
        if (value == _value)
            return false;
        _value = value;
        Redraw();
        return true;
    }
}
