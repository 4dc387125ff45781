using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Rivals;

/// <summary>How a fight with an enemy has ended. Who had called the other out, and won, gets something for it.</summary>
public sealed class EnemyChallengeOverPanel : PanelLogic
{
    [OpenWith]
    public void Show(bool isWon, bool isAvenger)
    {
        Need("WinFrame").Active = isWon;
        Need("FailFrame").Active = !isWon;
        bool isPaid = isWon && isAvenger;
        Need("Award").Active = isPaid;
        AwardCells.Show(Need("Award"), isPaid ? AwardManager.ConvertToList(Challenges.RevengeArenaConfig?.RevengeWinReward ?? "") : []);
    }

    protected override void OnInit()
    {
        BindButton("BtnQuitWin", Challenges.Leave);
        BindButton("BtnQuitFail", Challenges.Leave);
    }

    protected override void OnClose(bool forceClose) => AwardCells.TakeBack(Need("Award"));

    protected override Button? FindEnterButton() => Need<Button>(Need("WinFrame").Active ? "BtnQuitWin" : "BtnQuitFail");

    protected override Button? FindEscapeButton() => FindEnterButton();
}
