using Orrin.Client.Role.Stages;

namespace Orrin.Client.Combat.Stages;

/// <summary>The bandits' chief has killed the role: with advice on how to beat him, and a price for reviving on the spot.</summary>
public sealed class DeadPromptPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<DeadPromptPanel>(static prompt => prompt.ShowKilledContent(new("0,1", 1, "bandit_chief", 20, 3)));
    }
}

/// <summary>Another player has killed the role.</summary>
public sealed class DeadByPlayerStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<DeadPromptPanel>(static prompt => prompt.ShowKilledContent(new("0,1,2", 2, "Mo Chen", 20, 3, 2)));
    }
}
