/*
 * Drives the main window through a challenge fight, from countdown to result. Enter clears the
 * window, sets up the way out and subscribes to Challenges, whose Ready, Started and Ended events
 * then lead to the introduction, the remaining time and the result. Exit cancels a result that is
 * still delayed, so that it can't open after the mode is left.
 */
using Orrin.Client.Combat;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Rivals;

/// <summary>The main window during a fight that comes from <see cref="Challenges"/>.</summary>
public sealed class ChallengeBlock() : ModeBlock(MainMode.EnemyChallenge)
{
    private const string ResultTimer = "EnemyChallengeDelay";
    private const float ResultDelaySeconds = 2.5f;

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        Hide(Need("map"), Need("RightTopPanel"), Need("LeftCenterPanel"), Need("Mail"));
        HideNotices();
        Node.GetComponent<WayOut>()!.Begin(this, leave: Challenges.Leave, question: "ArenaGiveUp");
        var challenges = role.Get<Challenges>();
        challenges.Ready.Add(this, ShowIntroduction);
        challenges.Started.Add(this, ShowTimeLeft);
        challenges.Ended.Add(this, ShowResult);
        // The server's times may have arrived before these listeners existed, so the stored ones
        // are replayed. With 10 seconds announced and 4 spent loading, ToBegin is 6 and the
        // introduction counts down from 6.
        if (challenges.SecondsLeft is { ToEnd: > 0 and var left })
            ShowTimeLeft(left);
        else if (challenges.SecondsLeft is { ToBegin: > 0 and var seconds })
            ShowIntroduction(seconds);
    }

    protected override void Exit()
    {
        TimerManager.Destroy(ResultTimer);
        UIManager.HidePanel<EnemyChallengeOverPanel>();
    }

    private void ShowIntroduction(int seconds)
    {
        CountDownPanel.Start(seconds, CountDownPanel.CountDownType.ready);
        SequenceControl.StarCG(CGMode.LocalCG, Challenges.RevengeArenaConfig?.CGName ?? 0);
    }

    private void ShowTimeLeft(int seconds) => Node.GetComponent<WayOut>()!.Begin(this, seconds);

    private void ShowResult((bool IsWon, bool IsAvenger) result)
    {
        SkillControl.CancelLockTarget();
        UIManager.GetPanelScript<PlayerHeadPanel>().OrNull()?.HideTarget();
        Node.GetComponent<ResultView>()!.SetMainCameraPosition();
        Role?.DoAction(result.IsWon ? ActionName.AC_WIN : ActionName.AC_Defeat, 1);
        // The delay leaves the win or defeat action visible before the window opens.
        TimerManager.AddDelayTimer(ResultTimer, ResultDelaySeconds,
            _ => UIManager.CreatePanel<EnemyChallengeOverPanel>(window => window.Show(result.IsWon, result.IsAvenger)));
    }
}
