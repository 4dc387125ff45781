/*
 * Opens three windows with fixed arguments, one for each stage, through the UIManager calls that
 * take a wait, a flag or a setup action.
 */
namespace Orrin.Client.Ui;

public sealed class UILoadingPanelStage : PanelStage
{
    protected override void Open() => UIManager.OpenUILoadingPanel("Asking the server", 20);
}

public sealed class LoadingPanelStage : PanelStage
{
    protected override void Open() => UIManager.ShowLoadingPanel(true);
}

public sealed class HelpPromotePanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("loadingtips_011"));
}
