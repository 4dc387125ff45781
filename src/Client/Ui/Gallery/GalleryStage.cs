namespace Orrin.Client.Ui.Gallery;

/// <summary>Opens the window that shows all widgets.</summary>
public sealed class GalleryStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<GalleryPanel>();
}
