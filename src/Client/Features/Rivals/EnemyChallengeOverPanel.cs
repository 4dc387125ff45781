/*
 * Shows the winner's or the loser's frame after a challenge fight, with award cells if an award is
 * due. The frame that Show activates then decides which quit button Enter and Escape use, and both
 * buttons ask the server to leave the ring.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;

namespace Orrin.Client.Features.Rivals;

/// <summary>The result of a fight after a challenge. A challenger who has won gets an award, a few times a day.</summary>
public sealed class EnemyChallengeOverPanel : PanelLogic
{
    [OpenWith]
    public void Show(bool isWon, bool isAvenger)
    {
        Need("WinFrame").Active = isWon;
        Need("FailFrame").Active = !isWon;
        // Without a role, the comparison with null is false and no award is shown. A count equal
        // to the limit still passes.
        bool hasAward = isWon && isAvenger && ObjectManager.mRole?.Get<Friendships>().revengeRecordData.GetAllData().Count
            <= GameConfigManager.GetIntVal("RevengeAwardTimes");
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
