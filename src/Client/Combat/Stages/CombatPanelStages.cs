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

/// <summary>The role calls on its mark, over and over: art and light fill the picture.</summary>
public sealed class GreatSkillStage : FightStage
{
    private const int Rounds = 30;
    private const float Round = 4;

    protected override int Career => 3;

    protected override (float, Action)[] Script =>
        [(0.2f, Begin), .. Enumerable.Range(0, Rounds)
            .Select(static round => (1 + round * Round, (Action)(static () => SkillControl.CastSkill("MarkSkill03"))))];
}
