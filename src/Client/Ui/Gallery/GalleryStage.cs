namespace Orrin.Client.Ui.Gallery;

/// <summary>The widgets of the game in one window.</summary>
public sealed class GalleryStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<GalleryPanel>();
}
