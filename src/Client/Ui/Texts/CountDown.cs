namespace Orrin.Client.Ui;

/// <summary>
/// Shows the remaining time in a text. The countdown ends when the node is destroyed. While the node is hidden, it continues.
/// </summary>
public sealed class CountDown : Component
{
    private Func<double> _getSeconds = static () => 0;
    private int _shownSeconds;
    private Func<int, string> _format = UtilTools.ConvertSecsToHours;
    private Action? _onEnd;

    private int RemainingSeconds => (int)Math.Ceiling(Math.Max(0, _getSeconds()));

    /// <summary>Starts a countdown in a text. Replaces the countdown that is there already.</summary>
    /// <param name="format">Converts the remaining seconds to a text; by default as 00:01:30.</param>
    /// <param name="onEnd">Called once, when the countdown has reached 0 and the node is visible.</param>
    public static void Start(Text text, double seconds, Func<int, string>? format = null, Action? onEnd = null)
    {
        var clock = text.World.Clock;
        double end = clock.RealTime + seconds;
        Begin(text, () => end - clock.RealTime, format, onEnd);
    }

    /// <summary>Counts down to a time of the server, in seconds since 1970. It stays correct if the server's clock changes.</summary>
    public static void Until(Text text, long time, Func<int, string>? format = null, Action? onEnd = null) =>
        Begin(text, () => time - UtilTools.tick, format, onEnd);

    public static void Stop(Text text)
    {
        if (text.Node.GetComponent<CountDown>() is { } countDown)
            countDown.Enabled = false;
    }

    protected override void OnFrame()
    {
        Show();
        if (_shownSeconds > 0)
            return;
        Enabled = false;
        _onEnd?.Invoke();
    }

    private static void Begin(Text text, Func<double> seconds, Func<int, string>? format, Action? onEnd)
    {
        var countDown = text.Node.GetOrAddComponent<CountDown>();
        (countDown._getSeconds, countDown._shownSeconds) = (seconds, -1);
        (countDown._format, countDown._onEnd) = (format ?? UtilTools.ConvertSecsToHours, onEnd);
        countDown.Enabled = true;
        countDown.Show();
    }

    private void Show()
    {
        if (RemainingSeconds == _shownSeconds)
            return;
        _shownSeconds = RemainingSeconds;
        Node.GetComponent<Text>()!.Content = _format(_shownSeconds);
    }
}
