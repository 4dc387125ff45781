using System.Numerics;
using Orrin.Engine.Platform;

namespace Orrin.Client.Ui;

/// <summary>Keeps a node at the left edge of its window clear of the notch that one kind of screen has there.</summary>
public sealed class SpecialScreen : Component
{
    private const float PmpOffsetX = 55;

    private float _offset;

    protected override void OnEnabled()
    {
        Screen.Resized += Fit;
        Fit();
    }

    protected override void OnDisabled() => Screen.Resized -= Fit;

    private void Fit()
    {
        float change = ((Screen.Width, Screen.Height) == (2436, 1125) ? PmpOffsetX : 0) - _offset;
        if (change == 0 || Node.Area is not { } area)
            return;
        _offset += change;
        // One that reaches from edge to edge only gets narrower.
        bool isStretched = area.AnchorMax.X > area.AnchorMin.X;
        if (isStretched)
            area.SizeOffset -= new Vector2(change, 0);
        area.AnchoredPosition += new Vector2(isStretched ? change * (1 - area.Pivot.X) : change, 0);
    }
}
