namespace Orrin.Client.Ui;

/// <summary>Counts down to the entry into a zone, whose name it is opened with.</summary>
public sealed class SystemHintPrompt : PanelLogic
{
    private const string TimeCountDownKey = nameof(TimeCountDownKey);
    private const int Seconds = 3;

    protected override void OnOpen(params object?[] showParams)
    {
        if (showParams is not [var zone, ..])
            return;
        var content = Need<Text>("content");
        TimerManager.AddTimerCount(TimeCountDownKey, Seconds, (left, _) =>
        {
            BindTextFormat(content, "TeamZone_EnterHint", zone as string, left);
            if (left < 1)
                HideSelf();
        });
    }

    protected override void OnRefresh(params object?[] showParams) => OnOpen(showParams);

    protected override void OnClose(bool forceClose) => TimerManager.Destroy(TimeCountDownKey);
}
