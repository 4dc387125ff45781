using System.Numerics;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.Ui;

/// <summary>A scroll view that reports when the player pulls it beyond an end, once for each drag.</summary>
public sealed class ScrollRectEX : ScrollView
{
    /// <summary>How far the player has to pull, in units of the canvas.</summary>
    private const float Pull = 60;

    private bool _isArmed;

    public Action? verticalTopUpAction { get; set; }

    public Action? verticalButtomDownAction { get; set; }

    public override void OnBeginDrag(PointerEvent pointer)
    {
        base.OnBeginDrag(pointer);
        _isArmed = true;
    }

    protected override void OnDragged(Vector2 overshoot)
    {
        if (!_isArmed || MathF.Abs(overshoot.Y) < Pull)
            return;
        _isArmed = false;
        (overshoot.Y > 0 ? verticalTopUpAction : verticalButtomDownAction)?.Invoke();
    }
}
