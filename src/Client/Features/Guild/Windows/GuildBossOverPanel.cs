using Orrin.Client.Features.Character;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Guild;

/// <summary>The result of the fight against the guild's boss: the player's damage, the grade and the award.</summary>
public sealed class GuildBossOverPanel : PanelLogic
{
    private const double StepSeconds = 0.5;

    private long _shownDamage = -1;

    /// <summary>Shows one after the other: the damage, the grade, the award and the button that leaves.</summary>
    [OpenWith]
    public void OnShowGuildBossResult(long damage, int grade, string awards)
    {
        if (_shownDamage == damage)
            return;
        _shownDamage = damage;
        var number = Need<Text>("damageNumText");
        Tween.Value(0, damage, StepSeconds, value => number.Content = $"{value:N0}", number).OnEnd(() => ShowGradeText(grade, awards));
    }

    protected override void OnInit()
    {
        Need("quit").Active = false;
        BindButton("quit", () =>
        {
            GuildLife.OnLogicQuitGuildBoss();
            HideSelf();
        });
    }

    protected override Button? FindEscapeButton() => Need<Button>("quit");

    protected override Button? FindEnterButton() => Need<Button>("quit");

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("awardParent"));

    private void ShowGradeText(int grade, string awards)
    {
        BindText("gradeText", $"GuildBossStep_{grade}");
        Need("gradeText").TweenScale(1, StepSeconds).WithEase(Ease.QuartIn).OnEnd(() => ShowAward(awards));
    }

    private void ShowAward(string awards)
    {
        AwardCells.Show(Need("awardParent"), awards.Length > 0 ? AwardManager.ConvertToList(awards) : []);
        Need("awardParent").TweenScale(1, StepSeconds).OnEnd(() => Need("quit").Active = true);
    }
}
