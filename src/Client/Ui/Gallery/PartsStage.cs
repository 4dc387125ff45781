using Orrin.Client.Features.Character.Stages;

namespace Orrin.Client.Ui.Gallery;

/// <summary>Lists, people, awards, counts and prices in one window.</summary>
public sealed class PartsStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<PartsPanel>();
    }
}
