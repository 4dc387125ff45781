using Orrin.Client.Features.Character;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.MainView;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Rivals;

/// <summary>How a fight in the arena has ended, and what it brought.</summary>
public sealed class ArenaOverPanel : PanelLogic
{
    private const string Soul = "CapitalBattleSoul";
    private const double Growing = 1;

    /// <summary>First the player sees his role, cheering or beaten.</summary>
    private const double UntilResult = 2;

    private CRoleObject? _role;

    [OpenWith]
    public void Show(ArenaEndInfo end)
    {
        PlayerMainPanel.Get<ResultView>()?.SetMainCameraPosition(result: this);
        ObjectManager.mRole?.DoAction(end.fightValue ? ActionName.AC_WIN : ActionName.AC_Defeat, 1);
        Need("WinFrame").Active = Need("FailFrame").Active = false;
        StopRoutines();
        StartRoutine(ShowLater(end));
    }

    protected override void OnInit()
    {
        BindButton("BtnQuitWin", Arena.GiveUpArena);
        BindButton("BtnQuitFail", Arena.GiveUpArena);
        Need("Growth").GetOrAddComponent<GrowthWays>().Offer(Arena.GiveUpArena);
    }

    /// <summary>The next scene ends it: the server leads the player back.</summary>
    protected override void OnRole(CRoleObject role)
    {
        if (_role != null && _role != role)
            HideSelf();
        _role = role;
    }

    protected override void OnClose(bool forceClose) => AwardCells.TakeBack(Need("itemContainer"));

    protected override Button? FindEnterButton() => Need<Button>(Need("WinFrame").Active ? "BtnQuitWin" : "BtnQuitFail");

    protected override Button? FindEscapeButton() => FindEnterButton();

    private IEnumerator<Wait?> ShowLater(ArenaEndInfo end)
    {
        yield return Wait.Seconds(UntilResult);
        Need("WinFrame").Active = end.fightValue;
        Need("FailFrame").Active = !end.fightValue;
        string side = end.fightValue ? "WinFrame" : "FailFrame";
        Count(Node.FindBelow(side)!.FindBelow("Exp")!, end.exp);
        Count(Node.FindBelow(side)!.FindBelow("Soul")!, end.moneyRewards.GetValueOrDefault(Soul));
        if (end.fightValue)
            ShowPlace(end);
    }

    private void ShowPlace(ArenaEndInfo end)
    {
        bool hasAward = end.capital.Length > 0 || end.items.Length > 0;
        int best = end.bestRanking < 1 || end.newRanking < end.bestRanking ? end.newRanking : end.bestRanking;
        BindTextFormat(Need<Text>("BestRank"), hasAward ? "ArenaOverPanel_BestRankingAward" : "ArenaOverPanel_OldRanking", best);
        BindTextFormat(Need<Text>("NewRank"), hasAward ? "ArenaOverPanel_HistoryRanking" : "ArenaOverPanel_NewRanking", end.newRanking);
        int change = end.oriRanking == 0 ? 0 : end.oriRanking - end.newRanking;
        Need("UpRank").Active = change > 0;
        Need("DownRank").Active = change < 0;
        BindTextFormat(Need<Text>("UpRank"), "ArenaOverPanel_RankingUp", change);
        BindTextFormat(Need<Text>("DownRank"), "ArenaOverPanel_RankingDown", -change);
        AwardCells.Show(Need("itemContainer"),
            AwardManager.ConvertToList(string.Join(',', ((string[])[end.capital, end.items]).Where(static part => part.Length > 0))));
    }

    private static void Count(Node number, int amount)
    {
        var text = number.GetComponent<Text>()!;
        Tween.Stop(text);
        text.Content = "0";
        Tween.Value(0L, amount, Growing, value => text.Content = $"{value:N0}", text);
    }
}
