using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

/// <summary>A countdown before a fight and its end, and until the player is revived. It closes by itself.</summary>
public sealed class CountDownPanel : PanelLogic
{
    private const int AnimatedSeconds = 10;

    private CountDownType _type;

    public enum CountDownType
    {
        none = 0,
        ready = 1,
        battleStart = 2,
        battleEnd = 3,
        dead = 4,
    }

    [OpenWith]
    public static void Start(int seconds, CountDownType type)
    {
        // The window opens a moment after the request, but must agree with other countdowns.
        double end = World.Current.Clock.RealTime + seconds;
        UIManager.CreatePanel<CountDownPanel>(window => window.Begin(end - World.Current.Clock.RealTime, type));
    }

    /// <summary>The countdown is hidden, but goes on, while a window covers the fight, such as a map.</summary>
    protected override void OnFrame()
    {
        base.OnFrame();
        if (UIManager.IsWorldCoveredExceptBy(this))
            Need("Band").Hide(this);
        else
            Need("Band").Unhide(this);
    }

    protected override Button? FindEscapeButton() => null;

    private void Begin(double seconds, CountDownType type)
    {
        _type = type;
        foreach (var title in Need("Titles").Children)
            title.Active = title.Name == $"{type}";
        CountDown.Start(Need<Text>("Seconds"), seconds, FormatSeconds, HideSelf);
    }

    /// <summary>Returns the text for the remaining seconds. Before a fight and its end, animates the last ten.</summary>
    private string FormatSeconds(int remaining)
    {
        var seconds = Need("Seconds");
        Tween.Stop(seconds);
        seconds.LocalScale = new(1);
        if (remaining <= AnimatedSeconds && _type != CountDownType.dead)
        {
            seconds.LocalScale = new(_type == CountDownType.ready ? 3 : 1.5f);
            seconds.TweenScale(1, 0.6).WithEase(Ease.QuartOut);
        }

        return remaining > AnimatedSeconds && _type is CountDownType.battleStart or CountDownType.battleEnd
            ? UtilTools.TimeFormat(remaining) : $"{remaining}";
    }
}

public sealed class CountDownPanelStage : PanelStage
{
    protected override void Open() => CountDownPanel.Start(10, CountDownPanel.CountDownType.battleStart);
}
