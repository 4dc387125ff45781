namespace Orrin.Client.MainView;

/// <summary>Copies the scale of another node in every frame.</summary>
public sealed class MainpanelFitSliderScale : Component
{
    public Node? target { get; set; }

    protected override void OnFrame()
    {
        if (target != null)
            Node.LocalScale = target.LocalScale;
    }
}
