/*
 * Opens cutscene windows one at a time with sample content, without playing a cutscene.
 */
namespace Orrin.Client.Presentation;

public sealed class CGPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<CGPanel>(static window => window.StartDialogue(
    [
        new() { Content = "Everybody who crosses the bridge is looking for something.", Time = 1 },
        new() { Content = "Most of them find tea first.", Time = 60 },
    ]));
}

public sealed class CGShowPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<CGShowPanel>(static card => card.Show(CGShowPanel.CGPanelEnum.Scene, "valley"));
}

public sealed class FadeInOutPanelStage : PanelStage
{
    /// <summary>
    /// Fades to black and back again, since the callback that starts the way back runs once the
    /// picture is black.
    /// </summary>
    protected override void Open() => FadeInOutPanel.OnCGStart(FadeInOutPanel.OnCGOver);
}
