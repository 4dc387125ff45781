namespace Orrin.Client.Ui;

/// <summary>Prevents a button from being pressed again for some seconds of real time.</summary>
public static class ButtonCoolTimerManager
{
    private const string Timer = "ButtonCoolTimerManager";

    private static readonly List<Cooldown> s_cooldowns = [];

    private static double Now => World.Current.Clock.RealTime;

    public static void Init() => TimerManager.AddTimerRepeat(Timer, 0, _ => EndCooldowns(static cooldown => cooldown.End <= Now));

    /// <summary>Ends all cooldowns.</summary>
    public static void Clear()
    {
        ClearAllCoolTimer();
        TimerManager.Destroy(Timer);
    }

    public static void ClearAllCoolTimer() => EndCooldowns(static _ => true);

    /// <summary>Registers a click on a node. False during the cooldown of an earlier one.</summary>
    public static bool Click(Node? go, float cool) => TryStartCooldown(go, cool);

    /// <summary>
    /// Registers a click on a button, which then can't be pressed for this many seconds. False during the cooldown of an earlier click.
    /// </summary>
    /// <param name="subject">What the button stands for, if that can change: see <see cref="EndForOtherSubject"/>.</param>
    public static bool Click(Button? button, float cool, object? subject = null)
    {
        if (!TryStartCooldown(button, cool, subject))
            return false;
        button!.IsCoolingDown = true;
        return true;
    }

    /// <summary>Ends the cooldown if the button stood for another subject at its last click.</summary>
    internal static void EndForOtherSubject(Button button, object subject) => EndCooldowns(
        cooldown => ReferenceEquals(cooldown.Target, button) && cooldown.Subject is { } previous && !previous.Equals(subject));

    public static void RemoveButtonCD(Node node) => EndCooldowns(cooldown => ReferenceEquals(cooldown.Target, node));

    private static bool TryStartCooldown(EngineObject? target, float seconds, object? subject = null)
    {
        if (target == null || s_cooldowns.Exists(cooldown => ReferenceEquals(cooldown.Target, target)))
            return false;
        s_cooldowns.Add(new(target, Now + seconds, subject));
        if (!TimerManager.IsHaveTimer(Timer))
            Init();
        return true;
    }

    private static void EndCooldowns(Predicate<Cooldown> isOver)
    {
        for (int i = s_cooldowns.Count - 1; i >= 0; i--)
        {
            var cooldown = s_cooldowns[i];
            if (cooldown.Target != null && !isOver(cooldown))
                continue;
            s_cooldowns.RemoveAt(i);
            if (cooldown.Target.OrNull() is Button button)
                button.IsCoolingDown = false;
        }
    }

    private readonly record struct Cooldown(EngineObject Target, double End, object? Subject);
}
