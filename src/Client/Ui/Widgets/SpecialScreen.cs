using System.Numerics;
using Orrin.Engine.Platform;

namespace Orrin.Client.Ui;

/// <summary>Moves a node away from the notch that some screens have at the left edge.</summary>
public sealed class SpecialScreen : Component
{
    private const float NotchOffset = 55;

    private float _offset;

    protected override void OnEnabled()
    {
        Screen.Resized += Fit;
        Fit();
    }

    protected override void OnDisabled() => Screen.Resized -= Fit;

    private void Fit()
    {
        float change = ((Screen.Width, Screen.Height) == (2436, 1125) ? NotchOffset : 0) - _offset;
        if (change == 0 || Node.Area is not { } area)
            return;
        _offset += change;
        // A node that is stretched from edge to edge only gets narrower.
        bool isStretched = area.AnchorMax.X > area.AnchorMin.X;
        if (isStretched)
            area.SizeOffset -= new Vector2(change, 0);
        area.AnchoredPosition += new Vector2(isStretched ? change * (1 - area.Pivot.X) : change, 0);
    }
}
