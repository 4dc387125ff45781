namespace Orrin.Client.Ui;

/// <summary>Spins while the game waits for an answer.</summary>
public sealed class UILoadingPanel : PanelLogic
{
    public void MineHide()
    {
        isShowing = false;
        UIManager.HidePanelIns(Node);
    }
}
