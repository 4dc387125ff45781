namespace Orrin.Client.Ui;

/// <summary>
/// Keeps buttons from being pressed again while a request is on its way: whoever acts on a click asks first, and acts only when the answer
/// is yes. Cool-downs run in real time.
/// </summary>
public static class ButtonCoolTimerManager
{
    private const string Timer = "ButtonCoolTimerManager";

    private static readonly List<Cooling> s_cooling = [];

    private static double Now => World.Current.Clock.RealTime;

    public static void Init() => TimerManager.AddTimerRepeat(Timer, 0, _ => EndCoolDowns(static cooling => cooling.End <= Now));

    /// <summary>Ends all cool-downs and stops watching.</summary>
    public static void Clear()
    {
        ClearAllCoolTimer();
        TimerManager.Destroy(Timer);
    }

    public static void ClearAllCoolTimer() => EndCoolDowns(static _ => true);

    /// <summary>Takes a click on a node; false while an earlier one is cooling.</summary>
    public static bool Click(Node? go, float cool) => TryCool(go, cool);

    /// <summary>
    /// Takes a click on a button, which then can't be pressed for so many seconds; false while an earlier one is cooling.
    /// </summary>
    /// <param name="about">Whom or what the press was about, if the button may come to stand for another: see <see cref="Turn"/>.</param>
    public static bool Click(Button? button, float cool, object? about = null)
    {
        if (!TryCool(button, cool, about))
            return false;
        button!.Rests = true;
        return true;
    }

    /// <summary>A button stands for somebody else now, and has no reason to rest for what was pressed before.</summary>
    internal static void Turn(Button button, object about) => EndCoolDowns(
        cooling => ReferenceEquals(cooling.Target, button) && cooling.About is { } before && !before.Equals(about));

    public static void RemoveButtonCD(Node node) => EndCoolDowns(cooling => ReferenceEquals(cooling.Target, node));

    private static bool TryCool(EngineObject? target, float seconds, object? about = null)
    {
        if (target == null || s_cooling.Exists(cooling => ReferenceEquals(cooling.Target, target)))
            return false;
        s_cooling.Add(new(target, Now + seconds, about));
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
                button.Rests = false;
        }
    }

    private readonly record struct Cooling(EngineObject Target, double End, object? About);
}
