/*
 * Keeps a waiting player informed until the queue lets them in or they give up. Each new position
 * goes to RefreshQuene, which shows it, has Estimate work out the waiting time and starts a
 * countdown with it. The last position and its time are stored for the next estimate, which
 * measures the queue's speed from them. Independently of that, OnOpen loads a random list of
 * pages, and Turn moves through it.
 */
using Orrin.Client.App;

namespace Orrin.Client.Login;

/// <summary>Shows the player's position in the queue of a full server, the estimated waiting time, and something to read.</summary>
public sealed class LineUpPanel : PanelLogic
{
    private const string WaitTimer = "LineUpTimer";
    private const int MaxShownPosition = 9999;

    /// <summary>The highest position for each estimate in the settings. The last estimate is for all positions behind them.</summary>
    private static readonly int[] s_estimatedPositions = [50, 100, 500];

    private Text _lblQueueNum = null!;
    private Text _lblWaitTime = null!;
    private ScrollView _infoContent = null!;
    /// <summary>
    /// 0 before the first position, which makes the first estimate come from the settings.
    /// </summary>
    private int _lastLineNum;
    private double _lastTime;
    private List<IntroductionTpl> _introductList = [];
    private int _introductIndex;

    /// <summary>Shows the player's position; 0 closes the window.</summary>
    [OpenWith]
    public void RefreshQuene(int queneCount)
    {
        if (queneCount < 1)
        {
            HideSelf();
            return;
        }

        // An unchanged position leaves the countdown running and keeps the old time, so the next
        // speed covers the whole wait since the last move.
        if (queneCount == _lastLineNum)
            return;
        double now = World.Clock.RealTime;
        BindTextFormat(_lblQueueNum, "LineUpPanel_CurQueneNum", queneCount > MaxShownPosition ? $">{MaxShownPosition}" : queneCount);
        int seconds = Estimate(queneCount, _lastLineNum, now - _lastTime, GameConfigManager.GetStrVal("LineUpTime"));
        // An estimate of 0 still counts as one second. At the end the last text stays instead of
        // 00:00; 125 seconds show as 02 and 05.
        TimerManager.AddTimerCount(WaitTimer, Math.Max(1, seconds), (left, _) =>
        {
            if (left > 0)
                BindTextFormat(_lblWaitTime, "LineUpPanel_WaitTime", $"{left / 60:00}", $"{left % 60:00}");
        });
        (_lastLineNum, _lastTime) = (queneCount, now);
    }

    /// <summary>
    /// The estimated waiting time in seconds: by the speed of the queue since the last position, or else by the estimates in the settings.
    /// </summary>
    public static int Estimate(int position, int lastPosition, double elapsed, string estimates)
    {
        // From position 40 to 30 in 20 seconds is 10 places, so the remaining 30 take 30 * 20 / 10
        // = 60 seconds. The limit keeps a very slow queue within the range of int.
        if (lastPosition > position)
            return (int)Math.Min(position * elapsed / (lastPosition - position), int.MaxValue);
        string[] values = estimates.Split(',');
        // The search needs ascending positions. A miss gives the complement of the next higher
        // entry's index: 50 gives 0, 51 gives 1, 501 gives 3. If the settings have fewer values,
        // the last one is used.
        int index = s_estimatedPositions.AsSpan().BinarySearch(position);
        return UtilTools.IntParse(values[Math.Min(index < 0 ? ~index : index, values.Length - 1)]);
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
        // Moves no page, but shows the current one and fits an index from an earlier opening into
        // the new list.
        Turn(0);
    }

    protected override void OnClose(bool forceClose) => TimerManager.Destroy(WaitTimer);

    protected override Button FindEscapeButton() => Need<Button>("ExitBtn");

    private void Turn(int pages)
    {
        if (_introductList.Count == 0)
            return;
        // Stops at both ends instead of wrapping around, in line with the arrows hidden there.
        _introductIndex = Math.Clamp(_introductIndex + pages, 0, _introductList.Count - 1);
        Need("InfoPart/LeftBtn").Active = _introductIndex > 0;
        Need("InfoPart/RightBtn").Active = _introductIndex < _introductList.Count - 1;
        var page = _introductList[_introductIndex];
        BindText("InfoPart/Title", page.Title, isPath: true);
        BindText("InfoPart/Name", page.Name, isPath: true);
        BindText(_infoContent.Content.OrNull()?.GetComponent<Text>(), page.Content);
        // Resets the scrolling, so a new page doesn't start where the last one was left.
        _infoContent.Position = new(0, 1);
    }

    /// <summary>
    /// Nothing ends until the prompt calls back; then the session is ended before the windows are
    /// hidden.
    /// </summary>
    private void GiveUp() => SystemPrompt.ShowMsgBox("", TextManager.GetUIString("LineUpPanel_Exit"), PromptType.Style.CANCEL_OK, _ =>
    {
        Instance.Get<Game>()!.TerminateGame();
        UIManager.HideUILoadingPanel();
        UIManager.HidePanel<LineUpPanel>();
    }, owner: this);
}
