/*
 * Fills a text with the zone's name and the remaining seconds, and hides the panel when the
 * countdown ends. Opening and refreshing take the same path, so a new zone name starts a countdown
 * of its own, and closing removes the timer.
 */
namespace Orrin.Client.Ui;

/// <summary>Announces the zone that the role enters. It is opened with the zone's name.</summary>
public sealed class SystemHintPrompt : PanelLogic
{
    private const string TimeCountDownKey = nameof(TimeCountDownKey);
    private const int CountdownSeconds = 3;

    protected override void OnOpen(params object?[] showParams)
    {
        // Without an argument no countdown is started here.
        if (showParams is not [var zone, ..])
            return;
        var content = Need<Text>("content");
        TimerManager.AddTimerCount(TimeCountDownKey, CountdownSeconds, (remaining, _) =>
        {
            BindTextFormat(content, "TeamZone_EnterHint", zone as string, remaining);
            if (remaining < 1)
                HideSelf();
        });
    }

    protected override void OnRefresh(params object?[] showParams) => OnOpen(showParams);

    /// <summary>
    /// The timer's callback holds the panel's text, so it must not outlive the panel.
    /// </summary>
    protected override void OnClose(bool forceClose) => TimerManager.Destroy(TimeCountDownKey);
}
