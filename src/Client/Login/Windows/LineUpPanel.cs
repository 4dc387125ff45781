using Orrin.Client.App;

namespace Orrin.Client.Login;

/// <summary>Shows the player's place in the queue before a full server, how long it may take, and something to read meanwhile.</summary>
public sealed class LineUpPanel : PanelLogic
{
    private const string WaitTimer = "LineUpTimer";
    private const int LongestNumber = 9999;

    /// <summary>Up to these places the guesses of the settings hold, the last guess for all behind them.</summary>
    private static readonly int[] s_guessedPlaces = [50, 100, 500];

    private Text lblQueneNum = null!;
    private Text lblWaitTime = null!;
    private ScrollView infoContent = null!;
    private int lastLineNum;
    private double lastTime;
    private List<IntroductionTpl> introductList = [];
    private int introductIndex;

    /// <summary>Shows the player's place; 0 ends the wait.</summary>
    [OpenWith]
    public void RefreshQuene(int queneCount)
    {
        if (queneCount < 1)
        {
            HideSelf();
            return;
        }

        if (queneCount == lastLineNum)
            return;
        double now = World.Clock.RealTime;
        BindTextFormat(lblQueneNum, "LineUpPanel_CurQueneNum", queneCount > LongestNumber ? $">{LongestNumber}" : queneCount);
        int seconds = Estimate(queneCount, lastLineNum, now - lastTime, GameConfigManager.GetStrVal("LineUpTime"));
        TimerManager.AddTimerCount(WaitTimer, Math.Max(1, seconds), (left, _) =>
        {
            if (left > 0)
                BindTextFormat(lblWaitTime, "LineUpPanel_WaitTime", $"{left / 60:00}", $"{left % 60:00}");
        });
        (lastLineNum, lastTime) = (queneCount, now);
    }

    /// <summary>The seconds until a place is reached: as fast as the queue moved since the last one, else as the settings guess.</summary>
    public static int Estimate(int place, int lastPlace, double elapsed, string guesses)
    {
        if (lastPlace > place)
            return (int)Math.Min(place * elapsed / (lastPlace - place), int.MaxValue);
        string[] known = guesses.Split(',');
        int guess = s_guessedPlaces.AsSpan().BinarySearch(place);
        return UtilTools.IntParse(known[Math.Min(guess < 0 ? ~guess : guess, known.Length - 1)]);
    }

    protected override void OnInit()
    {
        lblQueneNum = Need<Text>("QueneNum");
        lblWaitTime = Need<Text>("WaitTime");
        infoContent = Need<ScrollView>("InfoPart/Scroll View");
        BindButton(Need<Button>("ExitBtn"), GiveUp);
        BindButton(Need<Button>("InfoPart/LeftBtn"), () => Turn(-1));
        BindButton(Need<Button>("InfoPart/RightBtn"), () => Turn(1));
    }

    protected override void OnOpen(params object?[] showParams)
    {
        Need<Text>("Server/ServerName").Content = Config.mCurServerInfo?.Name ?? "";
        introductList = TemplateManager.GetTemplateData<IntroductionData>()?.GetRandomList() ?? [];
        Need("InfoPart").Active = introductList.Count > 0;
        Turn(0);
    }

    protected override void OnClose(bool forceClose) => TimerManager.Destroy(WaitTimer);

    protected override Button FindEscapeButton() => Need<Button>("ExitBtn");

    private void Turn(int pages)
    {
        if (introductList.Count == 0)
            return;
        introductIndex = Math.Clamp(introductIndex + pages, 0, introductList.Count - 1);
        Need("InfoPart/LeftBtn").Active = introductIndex > 0;
        Need("InfoPart/RightBtn").Active = introductIndex < introductList.Count - 1;
        var page = introductList[introductIndex];
        BindText("InfoPart/Title", page.Title, isPath: true);
        BindText("InfoPart/Name", page.Name, isPath: true);
        BindText(infoContent.Content.OrNull()?.GetComponent<Text>(), page.Content);
        infoContent.Position = new(0, 1);
    }

    private void GiveUp() => SystemPrompt.ShowMsgBox("", TextManager.GetUIString("LineUpPanel_Exit"), PromptType.Style.CANCEL_OK, _ =>
    {
        Instance.Get<Game>()!.TerminateGame();
        UIManager.HideUILoadingPanel();
        UIManager.HidePanel<LineUpPanel>();
    }, owner: this);
}
