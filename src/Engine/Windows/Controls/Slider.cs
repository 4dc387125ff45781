namespace Orrin.Engine.Windows;

/// <summary>Holds a value in a range, set by dragging.</summary>
public class Slider : Control
{
    private float _value;

    public float Least { get; set; }

    public float Most { get; set; } = 1;

    /// <summary>Only whole numbers.</summary>
    public bool IsWhole { get; set; }

    public float Value
    {
        get => _value;
        set
        {
            _value = Math.Clamp(value, Least, Most);
            Redraw();
        }
    }

    /// <summary>The value as a part of the range, 0 to 1.</summary>
    public float Fraction => Most > Least ? (Value - Least) / (Most - Least) : 0;

    public Listeners<float> Changed { get; } = new();
}
