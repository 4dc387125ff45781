using Orrin.Client.App;

namespace Orrin.Client.Login;

/// <summary>Shows the player's place in the queue before a full server, how long it may take, and something to read meanwhile.</summary>
public sealed class LineUpPanel : PanelLogic
{
    private const string WaitTimer = "LineUpTimer";
    private const int LongestNumber = 9999;

    /// <summary>Up to these places the guesses of the settings hold, the last guess for all behind them.</summary>
    private static readonly int[] s_guessedPlaces = [50, 100, 500];

    private Text _lblQueueNum = null!;
    private Text _lblWaitTime = null!;
    private ScrollView _infoContent = null!;
    private int _lastLineNum;
    private double _lastTime;
    private List<IntroductionTpl> _introductList = [];
    private int _introductIndex;

    /// <summary>Shows the player's place; 0 ends the wait.</summary>
    [OpenWith]
    public void RefreshQuene(int queneCount)
    {
        if (queneCount < 1)
        {
            HideSelf();
            return;
        }

        if (queneCount == _lastLineNum)
            return;
        double now = World.Clock.RealTime;
        BindTextFormat(_lblQueueNum, "LineUpPanel_CurQueneNum", queneCount > LongestNumber ? $">{LongestNumber}" : queneCount);
        int seconds = Estimate(queneCount, _lastLineNum, now - _lastTime, GameConfigManager.GetStrVal("LineUpTime"));
        TimerManager.AddTimerCount(WaitTimer, Math.Max(1, seconds), (left, _) =>
        {
            if (left > 0)
                BindTextFormat(_lblWaitTime, "LineUpPanel_WaitTime", $"{left / 60:00}", $"{left % 60:00}");
        });
        (_lastLineNum, _lastTime) = (queneCount, now);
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
        _lblQueueNum = Need<Text>("QueneNum");
        _lblWaitTime = Need<Text>("WaitTime");
        _infoContent = Need<ScrollView>("InfoPart/Scroll View");
        BindButton(Need<Button>("ExitBtn"), GiveUp);
        BindButton(Need<Button>("InfoPart/LeftBtn"), () => Turn(-1));
        BindButton(Need<Button>("InfoPart/RightBtn"), () => Turn(1));
    }

    protected override void OnOpen(params object?[] showParams)
    {
        Need<Text>("Server/ServerName").Content = Config.mCurServerInfo?.Name ?? "";
        _introductList = TemplateManager.GetTemplateData<IntroductionData>()?.GetRandomList() ?? [];
        Need("InfoPart").Active = _introductList.Count > 0;
        Turn(0);
    }

    protected override void OnClose(bool forceClose) => TimerManager.Destroy(WaitTimer);

    protected override Button FindEscapeButton() => Need<Button>("ExitBtn");

    private void Turn(int pages)
    {
        if (_introductList.Count == 0)
            return;
        _introductIndex = Math.Clamp(_introductIndex + pages, 0, _introductList.Count - 1);
        Need("InfoPart/LeftBtn").Active = _introductIndex > 0;
        Need("InfoPart/RightBtn").Active = _introductIndex < _introductList.Count - 1;
        var page = _introductList[_introductIndex];
        BindText("InfoPart/Title", page.Title, isPath: true);
        BindText("InfoPart/Name", page.Name, isPath: true);
        BindText(_infoContent.Content.OrNull()?.GetComponent<Text>(), page.Content);
        _infoContent.Position = new(0, 1);
    }

    private void GiveUp() => SystemPrompt.ShowMsgBox("", TextManager.GetUIString("LineUpPanel_Exit"), PromptType.Style.CANCEL_OK, _ =>
    {
        Instance.Get<Game>()!.TerminateGame();
        UIManager.HideUILoadingPanel();
        UIManager.HidePanel<LineUpPanel>();
    }, owner: this);
}
