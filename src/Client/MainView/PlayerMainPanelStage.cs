using Orrin.Client.Ui;

namespace Orrin.Client.MainView;

public sealed class PlayerMainPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<PlayerMainPanel>();
}
