using Orrin.Engine.Windows.Pointers;

namespace Orrin.Engine.Windows;

/// <summary>Shows and changes which part of something longer is seen. It lies along the longer side of its node.</summary>
public class Scrollbar : Control
{
    private const float ShortestHandle = 24;

    private float _value;
    private float _size = 1;
    private int _steps;
    private float _grip;

    /// <summary>0 to 1, 0 at the bottom or left. Tells the listeners of a change.</summary>
    public float Value
    {
        get => _value;
        set
        {
            if (Put(value))
                Changed.Raise(_value);
        }
    }

    /// <summary>The part that is seen, 0 to 1.</summary>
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

    /// <summary>Places that the value can take; below 2 it takes all.</summary>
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

        // A press beside the handle takes it there.
        var handle = HandleIn(area.Rect);
        float place = Along(area.ToLocal(pointer.Position)), length = Along(handle.Size);
        _grip = place - Along(new(handle.X, handle.Y));
        if (_grip >= 0 && _grip <= length)
            return;
        _grip = length / 2;
        OnDrag(pointer);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (!Usable || Node.Area is not { } area)
            return;
        var track = area.Rect;
        float room = Along(track.Size) - Along(HandleIn(track).Size);
        if (room > 0)
            Value = (Along(area.ToLocal(pointer.Position)) - _grip - Along(new(track.X, track.Y))) / room;
    }

    /// <summary>The handle's place in the track.</summary>
    internal Rect HandleIn(Rect track)
    {
        float whole = Along(track.Size),
            length = Math.Min(whole, Math.Max(ShortestHandle, whole * _size)), start = (whole - length) * _value;
        return track.Width > track.Height
            ? track with { X = track.X + start, Width = length }
            : track with { Y = track.Y + start, Height = length };
    }

    private float Along(System.Numerics.Vector2 vector) => Node.Area is { } area && area.Width > area.Height ? vector.X : vector.Y;

    private bool Put(float value)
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
