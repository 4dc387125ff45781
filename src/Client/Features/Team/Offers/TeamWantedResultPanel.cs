/*
 * Shows either the success or the failure view of a finished fight, with a button that counts down
 * to closing. Both entry methods go through ShowFrame first, which empties the award container and
 * sets _closeTime; OnFrame then compares that time with the clock.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Team.Offers;

/// <summary>The result of a friendship quest. The window closes by itself.</summary>
public sealed class TeamWantedResultPanel : PanelLogic
{
    private const double VisibleSeconds = 5;

    private double _closeTime;

    [OpenWith]
    public void ShowSuccess(int seconds, long experience, List<PackDataViewBaseItem> awards)
    {
        ShowFrame(isSuccess: true);
        BindText("passTime", UtilTools.FormatWith(TextManager.GetUIString("PassTime_Hint"), UtilTools.ConvertSecsToMinute(seconds)));
        // Experience is shown as an item cell like the other awards, and left out when there is
        // none.
        if (experience > 0)
            AddAward(UtilsProp.GetItemInfo("Exp", 0), experience);
        foreach (PackDataViewBaseItem award in awards)
            AddAward(award.itemInfo, award.StackNumber);
    }

    [OpenWith]
    public void ShowFailure()
    {
        ShowFrame(isSuccess: false);
        BindText("result", TextManager.GetUIString("ArenaOverPanel_ChallengeFaild"));
    }

    protected override void OnInit() => BindButton("ChallengeBtn", HideSelf);

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("NormalItemContainer"));

    protected override Button? FindEnterButton() => Need<Button>("ChallengeBtn");

    protected override Button? FindEscapeButton() => FindEnterButton();

    protected override void OnFrame()
    {
        // Rounds up, so 4.2 seconds left read as 5, and the value drops below 1 just when the time
        // is over. Math.Max keeps the label at 1 in that last frame instead of showing 0.
        int secondsLeft = (int)Math.Ceiling(_closeTime - World.Clock.RealTime);
        BindText("ChallengeBtn/Text", UtilTools.FormatWith(TextManager.GetUIString("ConfirmCountDown"), Math.Max(1, secondsLeft)));
        if (secondsLeft < 1)
            HideSelf();
    }

    private void ShowFrame(bool isSuccess)
    {
        // Has to run before awards are added, or cells of an earlier result would remain among the
        // new ones.
        AwardCells.Recycle(Need("NormalItemContainer"));
        _closeTime = World.Clock.RealTime + VisibleSeconds;
        Need("SuccessPanel").Active = isSuccess;
        Need("FailedPanel").Active = !isSuccess;
    }

    private void AddAward(ItemInfo? item, long count)
    {
        if (item != null)
            UIManager.CreateNormalItem(item, count, tip: true).OrNull()?.AddTo(Need("NormalItemContainer"));
    }
}
