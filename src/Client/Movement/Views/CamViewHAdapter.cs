using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Movement.Views;

/// <summary>Keeps a camera's picture away from the sides of a very wide screen, also when its window changes.</summary>
public sealed class CamViewHAdapter : Component
{
    private const float MarginLimitRate = 2;
    private const float MarginLeftSize = 0.0541f;
    private const float MarginRightSize = 0.0418f;

    public Camera? target { get; set; }

    public void AdaptCamera()
    {
        if (target != null)
            target.Viewport = Screen.Width > Screen.Height * MarginLimitRate
                ? new(MarginLeftSize, 0, 1 - MarginLeftSize - MarginRightSize, 1)
                : new(0, 0, 1, 1);
    }

    protected override void OnFrame() => AdaptCamera();
}
