/*
 * Shows how a fight for a tower floor ended and sends the player's choice to the server.
 * ShowBaseInfo reads the message in order: the floor, then for a victory the time, first-victory
 * flag and award, and last the countdown. It also stores the floor, which the buttons bound in
 * OnInit use to fight again or go on to the next one.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The result of the fight for a floor. Without a choice, the role leaves after a countdown.</summary>
public sealed class PolishTowerOverPanel : PanelLogic
{
    private int _floor;

    /// <param name="message">The server's message, from the floor on.</param>
    [OpenWith]
    public void ShowBaseInfo(MessageValues message, bool isWon)
    {
        _floor = message.Int();
        Need("winFrame").Active = isWon;
        Need("failFrame").Active = !isWon;
        // A lost fight's message lacks these values, and a won one's must be read before the
        // countdown.
        if (isWon)
            ShowAward(message);
        // The last floor has no next one, and without template data the comparison is false, which
        // hides the button too.
        bool hasNext = isWon && _floor < TemplateManager.GetTemplateData<PolishTowerData>()?.GetAll().Count();
        Need("nextBtn").Active = hasNext;
        // Whole seconds: 30,000 becomes 30. The countdown is written on the leave button of the
        // frame that is shown.
        CountDown.Start(Need<Text>(isWon ? "exitBtn/Label" : "returnBtn/Label"), message.Int() / 1000,
            static seconds => UtilTools.FormatWith(TextManager.GetUIString("TowerReturnTime"), seconds));
    }

    protected override void OnInit()
    {
        BindButton("exitBtn", Leave);
        BindButton("returnBtn", Leave);
        // Reads _floor at the click and not when bound, so it uses the floor that ShowBaseInfo
        // stored.
        BindButton("againBtn", () => Fight(_floor));
        BindButton("nextBtn", () => Fight(_floor + 1));
        Need("Grid").GetOrAddComponent<GrowthWays>().BindButtons(static () => Tower.SendRequest(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_LEAVE));
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("awardContainer"));

    /// <summary>
    /// After a defeat Enter leaves; after a victory it goes on to the next floor if there is one.
    /// </summary>
    protected override Button? FindEnterButton() =>
        Need<Button>(Need("failFrame").Active ? "returnBtn" : Need("nextBtn").Active ? "nextBtn" : "exitBtn");

    /// <summary>
    /// Escape leaves after a victory too, and doesn't start the next fight.
    /// </summary>
    protected override Button? FindEscapeButton() => Need<Button>(Need("failFrame").Active ? "returnBtn" : "exitBtn");

    private static void Leave()
    {
        UIManager.ResetSnapShotPanel(nameof(PolishTowerPanel), [], force: true);
        Tower.SendRequest(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_LEAVE);
    }

    private void Fight(int floor)
    {
        Tower.SendRequest(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_START_CHALLENGE, floor);
        HideSelf();
    }

    /// <summary>
    /// Uses up exactly three values, which puts ShowBaseInfo at the countdown. A time of 43,000 is
    /// passed on as 43 seconds.
    /// </summary>
    private void ShowAward(MessageValues message)
    {
        BindTextFormat(Need<Text>("costTime"), "TowerPassTime", UtilTools.ConvertSecsToMinute(message.Int() / 1000));
        Need("firstPass").Active = message.Int() == 1;
        AwardCells.Show(Need("awardContainer"), Tower.GetAwards(message.Text()));
    }
}
