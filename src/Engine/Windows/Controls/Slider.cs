using Orrin.Engine.Windows.Pointers;

namespace Orrin.Engine.Windows;

/// <summary>Holds a value in a range, and lets the player change it.</summary>
public class Slider : Control
{
    /// <summary>The maximum width of the knob, which stays inside the node at both ends.</summary>
    internal const float MaxKnobWidth = 22;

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

    /// <summary>Whether the value is rounded to an integer.</summary>
    public bool IsWhole
    {
        get => _isWhole;
        set
        {
            _isWhole = value;
            Value = _value;
        }
    }

    /// <summary>The value is limited to the range. A change raises <see cref="Changed"/>.</summary>
    public float Value
    {
        get => _value;
        set
        {
            if (TrySetValue(value))
                Changed.Raise(_value);
        }
    }

    /// <summary>The position of the value in the range, 0 to 1.</summary>
    public float Fraction => Most > Least ? (Value - Least) / (Most - Least) : 0;

    public Listeners<float> Changed { get; } = new();

    /// <summary>Changes the value without raising <see cref="Changed"/>.</summary>
    public void SetSilently(float value) => TrySetValue(value);

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        Follow(pointer);
    }

    public override void OnDrag(PointerEvent pointer) => Follow(pointer);

    private bool TrySetValue(float value)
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
        if (!Usable || Node.Area is not { } area || area.Width <= MaxKnobWidth)
            return;
        float fraction = (area.ToLocal(pointer.Position).X - area.Rect.X - MaxKnobWidth / 2) / (area.Width - MaxKnobWidth);
        Value = Least + Math.Clamp(fraction, 0, 1) * (Most - Least);
    }
}
