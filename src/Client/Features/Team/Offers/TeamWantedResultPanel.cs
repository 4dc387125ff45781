using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Team.Offers;

/// <summary>How an errand has ended. The window goes by itself.</summary>
public sealed class TeamWantedResultPanel : PanelLogic
{
    private const double Seconds = 5;

    private double _end;

    [OpenWith]
    public void ShowSuccess(int seconds, long experience, List<PackDataViewBaseItem> awards)
    {
        Begin(isSuccess: true);
        BindText("passTime", UtilTools.FormatWith(TextManager.GetUIString("PassTime_Hint"), UtilTools.ConvertSecsToMinute(seconds)));
        if (experience > 0)
            Add(UtilsProp.GetItemInfo("Exp", 0), experience);
        foreach (PackDataViewBaseItem award in awards)
            Add(award.itemInfo, award.StackNumber);
    }

    [OpenWith]
    public void ShowFailure()
    {
        Begin(isSuccess: false);
        BindText("result", TextManager.GetUIString("ArenaOverPanel_ChallengeFaild"));
    }

    protected override void OnInit() => BindButton("ChallengeBtn", HideSelf);

    protected override void OnClose(bool forceClose) => AwardCells.TakeBack(Need("NormalItemContainer"));

    protected override Button? FindEnterButton() => Need<Button>("ChallengeBtn");

    protected override Button? FindEscapeButton() => FindEnterButton();

    protected override void OnFrame()
    {
        int left = (int)Math.Ceiling(_end - World.Clock.RealTime);
        BindText("ChallengeBtn/Text", UtilTools.FormatWith(TextManager.GetUIString("ConfirmCountDown"), Math.Max(1, left)));
        if (left < 1)
            HideSelf();
    }

    private void Begin(bool isSuccess)
    {
        AwardCells.TakeBack(Need("NormalItemContainer"));
        _end = World.Clock.RealTime + Seconds;
        Need("SuccessPanel").Active = isSuccess;
        Need("FailedPanel").Active = !isSuccess;
    }

    private void Add(ItemInfo? item, long count)
    {
        if (item != null)
            UIManager.CreateNormalItem(item, count, tip: true).OrNull()?.AddTo(Need("NormalItemContainer"));
    }
}
