namespace Orrin.Client.Ui.Gallery;

/// <summary>Opens the window that shows the game's widgets.</summary>
public sealed class GalleryStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<GalleryPanel>();
}
