namespace Orrin.Client.Ui;

/// <summary>
/// Shows in the text of its node how long something still takes. It ends with the node; hidden, it goes on without a word, and catches
/// up when it is seen again.
/// </summary>
public sealed class CountDown : Component
{
    private Func<double> _seconds = static () => 0;
    private int _shown;
    private Func<int, string> _write = UtilTools.ConvertSecsToHours;
    private Action? _whenOver;

    private int Left => (int)Math.Ceiling(Math.Max(0, _seconds()));

    /// <summary>Counts in a text, in place of what it counted before.</summary>
    /// <param name="write">Puts the seconds that are left into words; by default 00:01:30.</param>
    /// <param name="whenOver">Runs once, at 0.</param>
    public static void Start(Text text, double seconds, Func<int, string>? write = null, Action? whenOver = null)
    {
        var clock = text.World.Clock;
        double end = clock.RealTime + seconds;
        Begin(text, () => end - clock.RealTime, write, whenOver);
    }

    /// <summary>Counts down to a moment of the server's clock, in seconds since 1970, also when that clock leaps meanwhile.</summary>
    public static void Until(Text text, long moment, Func<int, string>? write = null, Action? whenOver = null) =>
        Begin(text, () => moment - UtilTools.tick, write, whenOver);

    /// <summary>The text belongs to somebody else now.</summary>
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
        _whenOver?.Invoke();
    }

    private static void Begin(Text text, Func<double> seconds, Func<int, string>? write, Action? whenOver)
    {
        var count = text.Node.GetOrAddComponent<CountDown>();
        (count._seconds, count._shown) = (seconds, -1);
        (count._write, count._whenOver) = (write ?? UtilTools.ConvertSecsToHours, whenOver);
        count.Enabled = true;
        count.Show();
    }

    private void Show()
    {
        if (Left == _shown)
            return;
        _shown = Left;
        Node.GetComponent<Text>()!.Content = _write(_shown);
    }
}
