namespace Orrin.Client.Ui;

/// <summary>
/// Prevents a button from being pressed again while its request is still running. Code that handles a click calls Click first, and only
/// goes on if it returns true. Cool-downs run in real time.
/// </summary>
public static class ButtonCoolTimerManager
{
    private const string Timer = "ButtonCoolTimerManager";

    private static readonly List<Cooling> s_cooling = [];

    private static double Now => World.Current.Clock.RealTime;

    public static void Init() => TimerManager.AddTimerRepeat(Timer, 0, _ => EndCoolDowns(static cooling => cooling.End <= Now));

    /// <summary>Ends all cool-downs.</summary>
    public static void Clear()
    {
        ClearAllCoolTimer();
        TimerManager.Destroy(Timer);
    }

    public static void ClearAllCoolTimer() => EndCoolDowns(static _ => true);

    /// <summary>Registers a click on a node. False during the cool-down of an earlier one.</summary>
    public static bool Click(Node? go, float cool) => TryCool(go, cool);

    /// <summary>
    /// Registers a click on a button, which then can't be pressed for this many seconds. False during the cool-down of an earlier click.
    /// </summary>
    /// <param name="subject">What the button stands for, if that can change: see <see cref="SetSubject"/>.</param>
    public static bool Click(Button? button, float cool, object? subject = null)
    {
        if (!TryCool(button, cool, subject))
            return false;
        button!.IsCoolingDown = true;
        return true;
    }

    /// <summary>The button stands for something else now, so the cool-down of the earlier click ends.</summary>
    internal static void SetSubject(Button button, object subject) => EndCoolDowns(
        cooling => ReferenceEquals(cooling.Target, button) && cooling.About is { } before && !before.Equals(subject));

    public static void RemoveButtonCD(Node node) => EndCoolDowns(cooling => ReferenceEquals(cooling.Target, node));

    private static bool TryCool(EngineObject? target, float seconds, object? subject = null)
    {
        if (target == null || s_cooling.Exists(cooling => ReferenceEquals(cooling.Target, target)))
            return false;
        s_cooling.Add(new(target, Now + seconds, subject));
        if (!TimerManager.IsHaveTimer(Timer))
            Init();
        return true;
    }

    private static void EndCoolDowns(Predicate<Cooling> isOver)
    {
        for (int i = s_cooling.Count - 1; i >= 0; i--)
        {
            var cooling = s_cooling[i];
            if (cooling.Target != null && !isOver(cooling))
                continue;
            s_cooling.RemoveAt(i);
            if (cooling.Target.OrNull() is Button button)
                button.IsCoolingDown = false;
        }
    }

    private readonly record struct Cooling(EngineObject Target, double End, object? About);
}
