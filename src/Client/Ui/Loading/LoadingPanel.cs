namespace Orrin.Client.Ui;

/// <summary>Covers the screen while the scene changes.</summary>
public sealed class LoadingPanel : PanelLogic
{
    public void MineHide()
    {
        isShowing = false;
        UIManager.HidePanelIns(Node);
    }
}
