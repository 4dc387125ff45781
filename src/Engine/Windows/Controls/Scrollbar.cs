namespace Orrin.Engine.Windows;

/// <summary>Shows and changes which part of something longer is seen.</summary>
public class Scrollbar : Control
{
    /// <summary>0 to 1, 0 at the bottom.</summary>
    public float Value { get; set; }

    /// <summary>The part that is seen, 0 to 1.</summary>
    public float Size { get; set; } = 1;

    public Listeners<float> Changed { get; } = new();
}
