using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Rivals;

/// <summary>The result of a fight with an enemy. It shows the award to a challenger who has won.</summary>
public sealed class EnemyChallengeOverPanel : PanelLogic
{
    [OpenWith]
    public void Show(bool isWon, bool isAvenger)
    {
        Need("WinFrame").Active = isWon;
        Need("FailFrame").Active = !isWon;
        bool hasAward = isWon && isAvenger;
        Need("Award").Active = hasAward;
        AwardCells.Show(Need("Award"), hasAward ? AwardManager.ConvertToList(Challenges.RevengeArenaConfig?.RevengeWinReward ?? "") : []);
    }

    protected override void OnInit()
    {
        BindButton("BtnQuitWin", Challenges.Leave);
        BindButton("BtnQuitFail", Challenges.Leave);
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Award"));

    protected override Button? FindEnterButton() => Need<Button>(Need("WinFrame").Active ? "BtnQuitWin" : "BtnQuitFail");

    protected override Button? FindEscapeButton() => FindEnterButton();
}
