/*
 * Plays the role's victory or defeat, then shows the matching frame with its awards. Show hides
 * both frames and starts a routine, which waits, counts up the experience and battle soul, and
 * adds the ranks and items after a victory. The quit buttons only send Arena.GiveUpArena; the
 * window closes itself when OnRole brings a different role.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.MainView;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Rivals;

/// <summary>The result of a fight in the arena, and its awards.</summary>
public sealed class ArenaOverPanel : PanelLogic
{
    private const string Soul = "CapitalBattleSoul";
    private const double CountUpSeconds = 1;

    /// <summary>The role's animation for a victory or defeat comes first.</summary>
    private const double ResultDelaySeconds = 2;

    private CRoleObject? _role;

    [OpenWith]
    public void Show(ArenaEndInfo result)
    {
        PlayerMainPanel.Get<ResultView>()?.SetMainCameraPosition(result: this);
        ObjectManager.mRole?.DoAction(result.fightValue ? ActionName.AC_WIN : ActionName.AC_Defeat, 1);
        // Neither frame shows during the delay. Stopping the earlier routine keeps a previous
        // result from appearing over this one.
        Need("WinFrame").Active = Need("FailFrame").Active = false;
        StopRoutines();
        StartRoutine(ShowAfterDelay(result));
    }

    protected override void OnInit()
    {
        BindButton("BtnQuitWin", Arena.GiveUpArena);
        BindButton("BtnQuitFail", Arena.GiveUpArena);
        Need("Growth").GetOrAddComponent<GrowthWays>().BindButtons(Arena.GiveUpArena);
    }

    /// <summary>Closes the window if it is still open in the next scene.</summary>
    protected override void OnRole(CRoleObject role)
    {
        // The first call only remembers the role. A later call with the same role leaves the
        // window open.
        if (_role != null && _role != role)
            HideSelf();
        _role = role;
    }

    /// <summary>
    /// Returns the award cells that ShowRank put into the container.
    /// </summary>
    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("itemContainer"));

    /// <summary>
    /// During the delay neither frame is active and this gives the button for a defeat. That makes
    /// no difference, since both buttons do the same.
    /// </summary>
    protected override Button? FindEnterButton() => Need<Button>(Need("WinFrame").Active ? "BtnQuitWin" : "BtnQuitFail");

    protected override Button? FindEscapeButton() => FindEnterButton();

    private IEnumerator<Wait?> ShowAfterDelay(ArenaEndInfo result)
    {
        yield return Wait.Seconds(ResultDelaySeconds);
        Need("WinFrame").Active = result.fightValue;
        Need("FailFrame").Active = !result.fightValue;
        string frame = result.fightValue ? "WinFrame" : "FailFrame";
        CountUp(Node.FindBelow(frame)!.FindBelow("Exp")!, result.exp);
        // A fight without this reward counts up to 0.
        CountUp(Node.FindBelow(frame)!.FindBelow("Soul")!, result.moneyRewards.GetValueOrDefault(Soul));
        if (result.fightValue)
            ShowRank(result);
    }

    private void ShowRank(ArenaEndInfo result)
    {
        bool hasAward = result.capital.Length > 0 || result.items.Length > 0;
        // The best rank sent is the one from before the fight, so the new rank may replace it. A
        // best of 40 and a new rank of 30 give 30; 20 and 30 give 20; 0 means no earlier rank and
        // gives the new one.
        int bestRank = result.bestRanking < 1 || result.newRanking < result.bestRanking ? result.newRanking : result.bestRanking;
        BindTextFormat(Need<Text>("BestRank"), hasAward ? "ArenaOverPanel_BestRankingAward" : "ArenaOverPanel_OldRanking", bestRank);
        BindTextFormat(Need<Text>("NewRank"), hasAward ? "ArenaOverPanel_HistoryRanking" : "ArenaOverPanel_NewRanking", result.newRanking);
        // The old rank minus the new one, so a climb is positive: from 50 to 42 gives 8. Without
        // an old rank neither arrow is shown.
        int change = result.oriRanking == 0 ? 0 : result.oriRanking - result.newRanking;
        Need("UpRank").Active = change > 0;
        Need("DownRank").Active = change < 0;
        BindTextFormat(Need<Text>("UpRank"), "ArenaOverPanel_RankingUp", change);
        BindTextFormat(Need<Text>("DownRank"), "ArenaOverPanel_RankingDown", -change);
        // Empty parts are left out before joining, so that no stray comma reaches the award
        // parser.
        AwardCells.Show(Need("itemContainer"),
            AwardManager.ConvertToList(string.Join(',', ((string[])[result.capital, result.items]).Where(static part => part.Length > 0))));
    }

    private static void CountUp(Node number, int amount)
    {
        var text = number.GetComponent<Text>()!;
        // The tween is tied to its text, so an earlier count on the same text can be stopped
        // before both write to it.
        Tween.Stop(text);
        text.Content = "0";
        Tween.Value(0L, amount, CountUpSeconds, value => text.Content = $"{value:N0}", text);
    }
}
