using Orrin.Engine.Drawing;

namespace Orrin.Engine.Windows;

/// <summary>Shows materials one after the other on the image beside it, from the first whenever the node appears.</summary>
public sealed class FrameMovie : Component
{
    public const double FrameTime = 0.05;

    public List<Material> Frames { get; set; } = [];

    public bool Repeats { get; set; } = true;
}
