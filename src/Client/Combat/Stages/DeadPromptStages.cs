using Orrin.Client.Role.Stages;

namespace Orrin.Client.Combat.Stages;

/// <summary>The bandits' chief was stronger, and it says how to beat him; to rise on the spot costs something by now.</summary>
public sealed class DeadPromptPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<DeadPromptPanel>(static prompt => prompt.ShowKilledContent(new("0,1", 1, "bandit_chief", 20, 3)));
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
