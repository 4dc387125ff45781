using Orrin.Client.Role.Stages;

namespace Orrin.Client.Combat.Stages;

/// <summary>The bands of art that close on a great skill.</summary>
public sealed class SkillBlackEffectStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<SkillBlackEffect>(art => art.Show(0));
    }
}
