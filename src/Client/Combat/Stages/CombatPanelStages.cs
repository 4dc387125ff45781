using Orrin.Client.Role.Stages;

namespace Orrin.Client.Combat.Stages;

/// <summary>The picture that closes over the screen for a strong skill.</summary>
public sealed class SkillBlackEffectStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<SkillBlackEffect>(panel => panel.Show(0));
    }
}

/// <summary>The role uses the skill of its mark again and again, with its picture and screen effects.</summary>
public sealed class GreatSkillStage : FightStage
{
    private const int Rounds = 30;
    private const float RoundSeconds = 4;

    protected override int Career => 3;

    protected override (float, Action)[] Script =>
        [(0.2f, Begin), .. Enumerable.Range(0, Rounds)
            .Select(static round => (1 + round * RoundSeconds, (Action)(static () => SkillControl.CastSkill("MarkSkill03"))))];
}
