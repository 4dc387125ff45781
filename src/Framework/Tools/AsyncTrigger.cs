namespace Orrin.Framework.Tools;

/// <summary>
/// Callbacks after some frames, and named triggers, which fire after a time or a number of calls. Timed triggers are timers of the same
/// name. An exception in a callback is logged.
/// </summary>
public static class AsyncTrigger
{
    public delegate void OnTrigger(params object?[] args);

    private static readonly Dictionary<string, TriggerInfo> s_triggers = [];
    private static readonly List<FrameTriggerInfo> s_frameTrigger = [];

    private sealed class TriggerInfo(int count, OnTrigger? onTrigger, bool isTimed = false)
    {
        public readonly bool IsTimed = isTimed;
        public readonly OnTrigger? OnTrigger = onTrigger;
        public int Count = count;
    }

    private sealed class FrameTriggerInfo(int delay, OnTrigger? onTrigger, object?[] args)
    {
        public readonly OnTrigger? OnTrigger = onTrigger;
        public readonly object?[] Args = args;
        public int Delay = delay;
    }

    /// <summary>
    /// Runs a callback at the next <see cref="UpdateFrameTrigger"/> for a delay of up to 2, at the second one for 3, and so on.
    /// </summary>
    public static void CreateFrameTrigger(int frameDelay, OnTrigger? onTrigger, params object?[] args) =>
        s_frameTrigger.Add(new FrameTriggerInfo(frameDelay, onTrigger, args));

    /// <summary>Runs the frame callbacks that are due. Call it once per frame.</summary>
    public static void UpdateFrameTrigger()
    {
        // Callbacks added meanwhile wait for the next frame. Otherwise one that adds itself again would never end.
        int index = 0;
        for (int remaining = s_frameTrigger.Count; remaining > 0; remaining--)
        {
            FrameTriggerInfo trigger = s_frameTrigger[index];
            if (--trigger.Delay > 1)
            {
                index++;
                continue;
            }
            s_frameTrigger.RemoveAt(index);
            Call(trigger.OnTrigger, trigger.Args, "UpdateFrameTrigger : ");
        }
    }

    /// <summary>
    /// Runs a callback once after <paramref name="delay"/> seconds, with the name as argument. False for a negative delay, or if the name
    /// is taken or empty.
    /// </summary>
    public static bool CreateTimeTrigger(string name, float delay, OnTrigger? onTrigger, params object?[] args) =>
        IsFree(name)
        && TimerManager.AddTimer(name, delay, OnTime, name)
        && s_triggers.TryAdd(name, new TriggerInfo(1, onTrigger, isTimed: true));

    /// <summary>
    /// Runs a callback every <paramref name="delay"/> seconds, with the name as argument. A count of 0 repeats it until the timer of that
    /// name is destroyed. False for a negative delay, or if the name is taken or empty.
    /// </summary>
    public static bool CreateCountTrigger(string name, float delay, int count, OnTrigger? onTrigger, params object?[] args) =>
        IsFree(name)
        && TimerManager.AddTimerRepeat(name, delay, OnTime, name)
        && s_triggers.TryAdd(name, new TriggerInfo(count, onTrigger, isTimed: true));

    /// <summary>Creates a trigger that <see cref="Trigger"/> counts down. False if the name is taken.</summary>
    public static bool CreateTrigger(string name, int count) => IsFree(name) && s_triggers.TryAdd(name, new TriggerInfo(count, null));

    /// <summary>Counts a trigger down. The call that reaches 0 runs <paramref name="onTrigger"/> and removes the trigger.</summary>
    public static void Trigger(string name, OnTrigger? onTrigger, params object?[] args)
    {
        if (!s_triggers.TryGetValue(name, out TriggerInfo? trigger) || --trigger.Count > 0)
            return;
        s_triggers.Remove(name);
        Call(onTrigger, args);
    }

    /// <summary>A trigger whose timer was destroyed no longer occupies its name.</summary>
    private static bool IsFree(string name)
    {
        if (!s_triggers.TryGetValue(name, out TriggerInfo? trigger))
            return true;
        return trigger.IsTimed && !TimerManager.IsHaveTimer(name) && s_triggers.Remove(name);
    }

    private static void OnTime(object?[] args)
    {
        string name = (string)args[0]!;
        if (!s_triggers.TryGetValue(name, out TriggerInfo? trigger))
            return;
        trigger.Count--;
        Call(trigger.OnTrigger, [name]);
        if (trigger.Count != 0)
            return;
        s_triggers.Remove(name);
        TimerManager.Destroy(name);
    }

    private static void Call(OnTrigger? onTrigger, object?[] args, string logPrefix = "")
    {
        try
        {
            onTrigger?.Invoke(args);
        }
        catch (Exception error)
        {
            LogSystem.LogError(logPrefix, error);
        }
    }
}
