using Orrin.Engine.Windows.Pointers;

namespace Orrin.Engine.Windows;

/// <summary>Holds a value in a range, set by dragging.</summary>
public class Slider : Control
{
    /// <summary>Width of the knob, which stays inside the node at both ends.</summary>
    internal const float Knob = 22;

    private float _value;
    private float _least;
    private float _most = 1;
    private bool _isWhole;

    public float Least
    {
        get => _least;
        set
        {
            _least = value;
            Value = _value;
        }
    }

    public float Most
    {
        get => _most;
        set
        {
            _most = value;
            Value = _value;
        }
    }

    /// <summary>Only whole numbers.</summary>
    public bool IsWhole
    {
        get => _isWhole;
        set
        {
            _isWhole = value;
            Value = _value;
        }
    }

    /// <summary>Stays in the range, and tells the listeners of a change.</summary>
    public float Value
    {
        get => _value;
        set
        {
            if (Put(value))
                Changed.Raise(_value);
        }
    }

    /// <summary>The value as a part of the range, 0 to 1.</summary>
    public float Fraction => Most > Least ? (Value - Least) / (Most - Least) : 0;

    public Listeners<float> Changed { get; } = new();

    /// <summary>Changes the value without telling anybody.</summary>
    public void SetSilently(float value) => Put(value);

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        Follow(pointer);
    }

    public override void OnDrag(PointerEvent pointer) => Follow(pointer);

    private bool Put(float value)
    {
        if (_isWhole)
            value = MathF.Round(value);
        value = Math.Min(Math.Max(value, _least), Math.Max(_least, _most));
        if (value == _value)
            return false;
        _value = value;
        Redraw();
        return true;
    }

    private void Follow(PointerEvent pointer)
    {
        if (!Usable || Node.Area is not { } area || area.Width <= Knob)
            return;
        float place = (area.ToLocal(pointer.Position).X - area.Rect.X - Knob / 2) / (area.Width - Knob);
        Value = Least + Math.Clamp(place, 0, 1) * (Most - Least);
    }
}
