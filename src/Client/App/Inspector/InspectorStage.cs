using Orrin.Client.Role.Stages;

namespace Orrin.Client.App.Inspector;

/// <summary>The inspector over a role with some properties.</summary>
public sealed class InspectorStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<InspectorPanel>(true, 0);
    }
}
