namespace Orrin.Framework.Tools;

/// <summary>
/// Callbacks that run some frames later, and triggers with a name: by time, which are timers under that name, or by count. An error in a
/// callback is logged and stops nothing else.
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

    /// <summary>Calls back late in a frame: for a delay of 1 or 2 the running or next one, for each more a frame later.</summary>
    public static void CreateFrameTrigger(int frameDelay, OnTrigger? onTrigger, params object?[] args) =>
        s_frameTrigger.Add(new FrameTriggerInfo(frameDelay, onTrigger, args));

    /// <summary>Runs what is due. Once a frame, after everything else has moved.</summary>
    public static void UpdateFrameTrigger()
    {
        // What callbacks add waits for the next frame, so one that renews itself can't hold up this one.
        int index = 0;
        for (int left = s_frameTrigger.Count; left > 0; left--)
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

    /// <summary>Calls back once, with the name, when the seconds are over. False when the name is taken.</summary>
    public static bool CreateTimeTrigger(string name, float delay, OnTrigger? onTrigger, params object?[] args) =>
        IsFree(name)
        && TimerManager.AddTimer(name, delay, OnTime, name)
        && s_triggers.TryAdd(name, new TriggerInfo(1, onTrigger, isTimed: true));

    /// <summary>
    /// Calls back a number of times, with the name, each time the seconds are over. A count of 0 goes on until the timer of that name is
    /// destroyed. False when the name is taken.
    /// </summary>
    public static bool CreateCountTrigger(string name, float delay, int count, OnTrigger? onTrigger, params object?[] args) =>
        IsFree(name)
        && TimerManager.AddTimerRepeat(name, delay, OnTime, name)
        && s_triggers.TryAdd(name, new TriggerInfo(count, onTrigger, isTimed: true));

    /// <summary>Makes a trigger for <see cref="Trigger"/> to count down. False when the name is taken.</summary>
    public static bool CreateTrigger(string name, int count) => IsFree(name) && s_triggers.TryAdd(name, new TriggerInfo(count, null));

    /// <summary>Counts the trigger down; the call that reaches 0 gets its callback, and the trigger is gone.</summary>
    public static void Trigger(string name, OnTrigger? onTrigger, params object?[] args)
    {
        if (!s_triggers.TryGetValue(name, out TriggerInfo? trigger) || --trigger.Count > 0)
            return;
        s_triggers.Remove(name);
        Call(onTrigger, args);
    }

    /// <summary>Whoever destroys the timer of a trigger has ended the trigger too.</summary>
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

    private static void Call(OnTrigger? onTrigger, object?[] args, string place = "")
    {
        try
        {
            onTrigger?.Invoke(args);
        }
        catch (Exception error)
        {
            LogSystem.LogError(place, error);
        }
    }
}
