using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Movement.Views;

/// <summary>Leaves a margin at the sides of a camera's picture on very wide screens, also when the window is resized.</summary>
public sealed class CamViewHAdapter : Component
{
    private const float WideAspectRatio = 2;
    private const float LeftMarginShare = 0.0541f;
    private const float RightMarginShare = 0.0418f;

    public Camera? target { get; set; }

    public void AdaptCamera()
    {
        if (target != null)
            target.Viewport = Screen.Width > Screen.Height * WideAspectRatio
                ? new(LeftMarginShare, 0, 1 - LeftMarginShare - RightMarginShare, 1)
                : new(0, 0, 1, 1);
    }

    protected override void OnFrame() => AdaptCamera();
}
