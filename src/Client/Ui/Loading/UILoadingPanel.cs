/*
 * Shows the text of the current wait and counts its seconds. The text and limit come from
 * UIManager.CurrentWait, not from the parameters of opening, so the wait must be set before the
 * window opens or refreshes. Both paths run OnOpen, which starts the count afresh. At the limit
 * the window asks UIManager to end the wait.
 */
using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

/// <summary>
/// The spinner that shows while the game waits for an answer, with a text. A wait may have a time limit. Open it with
/// <see cref="UIManager.OpenUILoadingPanel"/>.
/// </summary>
public sealed class UILoadingPanel : PanelLogic
{
    /// <summary>
    /// Starting, hiding and closing use this one name, so each of them can stop a count that an
    /// earlier opening began.
    /// </summary>
    private const string TimerName = "ServerTimerRepeat";

    private Text _textInfo = null!;
    private Text _textTime = null!;

    public void MineHide()
    {
        TimerManager.Destroy(TimerName);
        HideAndStayLoaded();
    }

    protected override void OnInit()
    {
        _textInfo = Need<Text>("Root/Text");
        _textTime = Need<Text>("Root/Text/Time");
        // Linear easing keeps the speed even where one full turn joins the next.
        Need("Root/Spin").TweenTurn(new(0, 0, -360), 1.2).WithEase(Ease.Linear).InRealTime().Loop();
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // A refresh can come while the previous wait is still counting. Without this, the old
        // count could end the new wait by its own limit.
        TimerManager.Destroy(TimerName);
        // The wait may be over by the time the window opens. It then hides again and starts no
        // timer.
        if (UIManager.CurrentWait is not var (text, seconds))
        {
            MineHide();
            return;
        }

        BindText(_textInfo, text);
        _textTime.Node.Active = false;
        // The timer's action captures this variable, so each opening counts from 0 on its own.
        int elapsed = 0;
        // A limit of zero or less starts no timer: the seconds stay hidden, and this window
        // doesn't end the wait.
        if (seconds > 0)
            TimerManager.AddTimerRepeat(TimerName, 1, _ => UpdateTime(++elapsed, seconds));
    }

    protected override void OnRefresh(params object?[] showParams) => OnOpen(showParams);

    /// <summary>
    /// Keeps the count from running on after closing and ending a later wait.
    /// </summary>
    protected override void OnClose(bool forceClose) => TimerManager.Destroy(TimerName);

    private void UpdateTime(int elapsed, int seconds)
    {
        // OnOpen hides the seconds, so they first appear at the first tick, as "(1s)". With a
        // limit of 20, tick 20 shows "(20s)" and ends the wait.
        _textTime.Node.Active = true;
        _textTime.Content = $"({elapsed}s)";
        if (elapsed >= seconds)
            UIManager.EndCurrentWait();
    }
}
