namespace Orrin.Client.Ui;

/// <summary>Shows the remaining time in a text. It ends with the node. While the node is hidden, it goes on counting.</summary>
public sealed class CountDown : Component
{
    private Func<double> _seconds = static () => 0;
    private int _shown;
    private Func<int, string> _format = UtilTools.ConvertSecsToHours;
    private Action? _onEnd;

    private int Left => (int)Math.Ceiling(Math.Max(0, _seconds()));

    /// <summary>Starts to count in a text. Replaces the count that is there already.</summary>
    /// <param name="format">Writes the remaining seconds as a text; by default as 00:01:30.</param>
    /// <param name="onEnd">Called once, when the count reaches 0.</param>
    public static void Start(Text text, double seconds, Func<int, string>? format = null, Action? onEnd = null)
    {
        var clock = text.World.Clock;
        double end = clock.RealTime + seconds;
        Begin(text, () => end - clock.RealTime, format, onEnd);
    }

    /// <summary>Counts down to a time of the server, in seconds since 1970. It stays correct if the server's clock changes.</summary>
    public static void Until(Text text, long moment, Func<int, string>? format = null, Action? onEnd = null) =>
        Begin(text, () => moment - UtilTools.tick, format, onEnd);

    /// <summary>Stops counting, because the text is used for something else.</summary>
    public static void Stop(Text text)
    {
        if (text.Node.GetComponent<CountDown>() is { } count)
            count.Enabled = false;
    }

    protected override void OnFrame()
    {
        Show();
        if (_shown > 0)
            return;
        Enabled = false;
        _onEnd?.Invoke();
    }

    private static void Begin(Text text, Func<double> seconds, Func<int, string>? format, Action? onEnd)
    {
        var count = text.Node.GetOrAddComponent<CountDown>();
        (count._seconds, count._shown) = (seconds, -1);
        (count._format, count._onEnd) = (format ?? UtilTools.ConvertSecsToHours, onEnd);
        count.Enabled = true;
        count.Show();
    }

    private void Show()
    {
        if (Left == _shown)
            return;
        _shown = Left;
        Node.GetComponent<Text>()!.Content = _format(_shown);
    }
}
