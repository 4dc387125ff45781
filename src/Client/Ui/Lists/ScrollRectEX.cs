using System.Numerics;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.Ui;

/// <summary>A scroll view that reports when the player pulls it beyond its upper or lower end, once for each drag.</summary>
public sealed class ScrollRectEX : ScrollView
{
    /// <summary>How far the player has to pull, in units of the canvas.</summary>
    private const float PullDistance = 60;

    private bool _mayReport;

    public Action? verticalTopUpAction { get; set; }

    public Action? verticalButtomDownAction { get; set; }

    public override void OnBeginDrag(PointerEvent pointer)
    {
        base.OnBeginDrag(pointer);
        _mayReport = true;
    }

    protected override void OnDragged(Vector2 overshoot)
    {
        if (!_mayReport || MathF.Abs(overshoot.Y) < PullDistance)
            return;
        _mayReport = false;
        (overshoot.Y > 0 ? verticalTopUpAction : verticalButtomDownAction)?.Invoke();
    }
}
