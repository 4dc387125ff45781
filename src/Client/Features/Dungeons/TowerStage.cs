using Orrin.Client.MainView;
using Orrin.Client.Objects.Stages;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The main window on the twelfth floor of the tower.</summary>
public sealed class TowerStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        base.Open();
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_TOWER, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_COUNTDOWN, 12, 95_500);
        Panel.EnterMode(ObjectManager.mRole!, MainMode.Tower);
    }
}
