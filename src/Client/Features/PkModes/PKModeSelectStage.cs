/*
 * Opens the mode window for a sample role, with PT_ATT_CRIME preselected but not confirmed.
 */
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.PkModes;

public sealed class PKModeSelectStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<PKModeSelectPanel>(static panel => panel.SetPkMode(PkT.PT_ATT_CRIME));
    }
}
