using System.Numerics;

namespace Orrin.Client.Ui;

/// <summary>Moves an effect along a round slider, clockwise from the top.</summary>
public sealed class SliderEffFitter : Component
{
    public Slider? slider { get; set; }

    /// <summary>The radius.</summary>
    public float r { get; set; }

    /// <summary>Whether the slider is a quarter of a circle in a corner of the parent. It then runs to the left.</summary>
    public bool isShanBi { get; set; }

    protected override void OnFrame()
    {
        if (slider == null || Node.Area is not { } area)
            return;
        var (x, y) = MathF.SinCos(slider.Value * MathF.Tau / (isShanBi ? 4 : 1));
        area.AnchoredPosition = isShanBi ? new(45 - x * r, y * r - 45) : new Vector2(x, y) * r;
    }
}
