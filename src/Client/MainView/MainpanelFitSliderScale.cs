namespace Orrin.Client.MainView;

/// <summary>Gives its node the scale of another one, frame by frame.</summary>
public sealed class MainpanelFitSliderScale : Component
{
    public Node? target { get; set; }

    protected override void OnFrame()
    {
        if (target != null)
            Node.LocalScale = target.LocalScale;
    }
}
