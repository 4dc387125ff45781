/*
 * Adapts the main window to a fight in the arena and drives the red dot for unseen results. Enter
 * hides what isn't needed, prepares the way out and subscribes to the three fight events of Arena:
 * the countdown, the start and the end. The red dot works apart from this and depends only on
 * Arena's fightResultTip.
 */
using Orrin.Client.Combat;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Rivals;

/// <summary>The main window in the arena.</summary>
public sealed class ArenaBlock() : ModeBlock(MainMode.Arena)
{
    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        Hide(Need("map"), Need("RightTopPanel"), Need("LeftCenterPanel"), Need("Mail"));
        HideNotices();
        Node.GetComponent<WayOut>()!.Begin(this, leave: Arena.GiveUpArena, question: "ArenaGiveUp");
        var arena = role.Get<Arena>();
        arena.arenaFightReadyCallback.Add(this, static seconds => CountDownPanel.Start(seconds, CountDownPanel.CountDownType.ready));
        arena.arenaFightStartCallback.Add(this, FightStart);
        arena.arenaFightEndCallback.Add(this, FightEnd);
    }

    private void FightStart(int seconds)
    {
        // Enter has already set the leave action and the question; this second call adds the
        // seconds, which are known only once the fight starts.
        Node.GetComponent<WayOut>()!.Begin(this, seconds);
        HangUpManager.SetHangUp();
    }

    private void FightEnd(ArenaEndInfo result)
    {
        // Ends the automatic fighting that FightStart switched on, and drops the target, before
        // the result window opens.
        HangUpManager.CloseHangup();
        SkillControl.CancelLockTarget();
        UIManager.GetPanelScript<PlayerHeadPanel>().OrNull()?.HideTarget();
        UIManager.CreatePanel<ArenaOverPanel>(window => window.Show(result));
    }
}

/// <summary>There was a fight in the arena, and the player hasn't seen its result yet.</summary>
[RedDot(typeof(ActivityRedPointTipper), 1)]
public sealed class ArenaRedPointTipper() : RPTTreeNode(Kind.ArenaRedPointTipper, FuncType.Arena)
{
    /// <summary>
    /// Arena raises this both when a new result is announced and when the results are requested, so
    /// the dot appears and disappears through the same callback.
    /// </summary>
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Get<Arena>().arenaFightResultDataChangeCallback);

    protected override bool ShouldShow(CRoleObject role) => role.Get<Arena>().fightResultTip;
}
