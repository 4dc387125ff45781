using Orrin.Client.Combat;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Rivals;

/// <summary>The main window while enemies fight in the ring.</summary>
public sealed class ChallengeBlock() : ModeBlock(MainMode.EnemyChallenge)
{
    private const string ResultDelay = "EnemyChallengeDelay";
    private const float UntilResult = 2.5f;

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        Hide(Need("map"), Need("RightTopPanel"), Need("LeftCenterPanel"), Need("Mail"));
        HideNews();
        Node.GetComponent<WayOut>()!.Begin(this, leave: Challenges.Leave, question: "ArenaGiveUp");
        var challenges = role.Get<Challenges>();
        challenges.Ready.Add(this, ShowBoth);
        challenges.Begun.Add(this, Begin);
        challenges.Ended.Add(this, End);
        if (challenges.Rests is { ToEnd: > 0 and var left })
            Begin(left);
        else if (challenges.Rests is { ToBegin: > 0 and var seconds })
            ShowBoth(seconds);
    }

    protected override void Exit()
    {
        TimerManager.Destroy(ResultDelay);
        UIManager.HidePanel<EnemyChallengeOverPanel>();
    }

    private void ShowBoth(int seconds)
    {
        CountDownPanel.Count(seconds, CountDownPanel.CountDownType.ready);
        SequenceControl.StarCG(CGMode.LocalCG, Challenges.RevengeArenaConfig?.CGName ?? 0);
    }

    private void Begin(int seconds) => Node.GetComponent<WayOut>()!.Begin(this, seconds);

    private void End((bool IsWon, bool IsAvenger) result)
    {
        SkillControl.CancelLockTarget();
        UIManager.GetPanelScript<PlayerHeadPanel>().OrNull()?.HideTarget();
        Node.GetComponent<ResultView>()!.SetMainCameraPosition();
        Role?.DoAction(result.IsWon ? ActionName.AC_WIN : ActionName.AC_Defeat, 1);
        TimerManager.AddDelayTimer(ResultDelay, UntilResult,
            _ => UIManager.CreatePanel<EnemyChallengeOverPanel>(window => window.Show(result.IsWon, result.IsAvenger)));
    }
}
