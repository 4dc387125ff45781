using Orrin.Client.Features.Character.Stages;

namespace Orrin.Client.Ui.Gallery;

/// <summary>Opens the window that shows the larger shared parts: lists, people, awards, counters and prices.</summary>
public sealed class PartsStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<PartsPanel>();
    }
}
