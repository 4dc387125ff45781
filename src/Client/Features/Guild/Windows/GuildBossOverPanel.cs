using Orrin.Client.Features.Character;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Guild;

/// <summary>What the player has done to the guild's boss, and what it brought.</summary>
public sealed class GuildBossOverPanel : PanelLogic
{
    private const double Moment = 0.5;

    private long _shown = -1;

    /// <summary>First the damage counts up, then comes the grade, then the award and the way out.</summary>
    [OpenWith]
    public void OnShowGuildBossResult(long damage, int grade, string awards)
    {
        if (_shown == damage)
            return;
        _shown = damage;
        var number = Need<Text>("damageNumText");
        Tween.Value(0, damage, Moment, value => number.Content = $"{value:N0}", number).OnEnd(() => ShowGradeText(grade, awards));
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

    protected override void OnClose(bool forceClose) => AwardCells.TakeBack(Need("awardParent"));

    private void ShowGradeText(int grade, string awards)
    {
        BindText("gradeText", $"GuildBossStep_{grade}");
        Need("gradeText").TweenScale(1, Moment).WithEase(Ease.QuartIn).OnEnd(() => ShowAward(awards));
    }

    private void ShowAward(string awards)
    {
        AwardCells.Show(Need("awardParent"), awards.Length > 0 ? AwardManager.ConvertToList(awards) : []);
        Need("awardParent").TweenScale(1, Moment).OnEnd(() => Need("quit").Active = true);
    }
}
