namespace Orrin.Client.Ui;

/// <summary>Prevents a button from being pressed again for some seconds of real time.</summary>
public static class ButtonCoolTimerManager
{
    private const string Timer = "ButtonCoolTimerManager";

    private static readonly List<CoolDown> s_coolDowns = [];

    private static double Now => World.Current.Clock.RealTime;

    public static void Init() => TimerManager.AddTimerRepeat(Timer, 0, _ => EndCoolDowns(static coolDown => coolDown.End <= Now));

    /// <summary>Ends all cooldowns.</summary>
    public static void Clear()
    {
        ClearAllCoolTimer();
        TimerManager.Destroy(Timer);
    }

    public static void ClearAllCoolTimer() => EndCoolDowns(static _ => true);

    /// <summary>Registers a click on a node. False during the cooldown of an earlier one.</summary>
    public static bool Click(Node? go, float cool) => TryStartCoolDown(go, cool);

    /// <summary>
    /// Registers a click on a button, which then can't be pressed for this many seconds. False during the cooldown of an earlier click.
    /// </summary>
    /// <param name="subject">What the button stands for, if that can change: see <see cref="EndForOtherSubject"/>.</param>
    public static bool Click(Button? button, float cool, object? subject = null)
    {
        if (!TryStartCoolDown(button, cool, subject))
            return false;
        button!.IsCoolingDown = true;
        return true;
    }

    /// <summary>Ends the cooldown if the button stood for another subject at its last click.</summary>
    internal static void EndForOtherSubject(Button button, object subject) => EndCoolDowns(
        coolDown => ReferenceEquals(coolDown.Target, button) && coolDown.Subject is { } previous && !previous.Equals(subject));

    public static void RemoveButtonCD(Node node) => EndCoolDowns(coolDown => ReferenceEquals(coolDown.Target, node));

    private static bool TryStartCoolDown(EngineObject? target, float seconds, object? subject = null)
    {
        if (target == null || s_coolDowns.Exists(coolDown => ReferenceEquals(coolDown.Target, target)))
            return false;
        s_coolDowns.Add(new(target, Now + seconds, subject));
        if (!TimerManager.IsHaveTimer(Timer))
            Init();
        return true;
    }

    private static void EndCoolDowns(Predicate<CoolDown> isOver)
    {
        for (int i = s_coolDowns.Count - 1; i >= 0; i--)
        {
            var coolDown = s_coolDowns[i];
            if (coolDown.Target != null && !isOver(coolDown))
                continue;
            s_coolDowns.RemoveAt(i);
            if (coolDown.Target.OrNull() is Button button)
                button.IsCoolingDown = false;
        }
    }

    private readonly record struct CoolDown(EngineObject Target, double End, object? Subject);
}
