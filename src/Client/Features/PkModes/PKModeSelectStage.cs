using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.PkModes;

/// <summary>The choice of the fight mode.</summary>
public sealed class PKModeSelectStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<PKModeSelectPanel>(static panel => panel.SetPkMode(PkT.PT_ATT_CRIME));
    }
}
