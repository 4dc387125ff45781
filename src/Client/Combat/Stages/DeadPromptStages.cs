using Orrin.Client.Role.Stages;

namespace Orrin.Client.Combat.Stages;

/// <summary>A wolf was stronger; to rise on the spot costs something by now.</summary>
public sealed class DeadPromptPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<DeadPromptPanel>(static prompt => prompt.ShowKilledContent(new("0,1", 1, "beast_wolf", 20, 3)));
    }
}

/// <summary>Another player did it.</summary>
public sealed class DeadByPlayerStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<DeadPromptPanel>(static prompt => prompt.ShowKilledContent(new("0,1,2", 2, "Mo Chen", 20, 3, 2)));
    }
}
