namespace Orrin.Framework.Tools;

public enum TIMER_MODE
{
    NORMAL = 0,
    REPEAT = 1,
    COUNTTIME = 2,
    DELAYTIME = 3,
}

public delegate void TimerManagerHandler(object?[] args);

/// <summary>Receives the remaining seconds, rounded up.</summary>
public delegate void TimerManagerCountHandler(int count, object?[] args);

/// <summary>
/// Timers by name. A new timer replaces an older one of the same name. They run in <see cref="Update"/>, whose time is their only clock. A
/// handler may start and destroy any timer, including its own.
/// </summary>
public static class TimerManager
{
    private const double CountIntervalSeconds = 1;

    private static readonly DictionaryEx<string, Timer> s_timerList = [];
    private static readonly DictionaryEx<string, Timer> s_addTimerList = [];
    private static readonly HashSet<string> s_destroyTimerList = [];

    private static double s_now;

    private sealed class Timer(string name, TIMER_MODE mode, double duration, TimerManagerHandler? handler, object?[] args)
    {
        public readonly string Name = name;
        public readonly TIMER_MODE Mode = mode;
        public readonly double Duration = duration;
        public readonly object?[] Args = args;
        public TimerManagerHandler? Handler = handler;
        public double StartTime = s_now;
        public double LastCountTime = double.NegativeInfinity;

        public double TimeLeft => Math.Max(0, Duration - (s_now - StartTime));
    }

    /// <summary>Calls the handler once after the duration in seconds. False without a name or with a negative duration.</summary>
    public static bool AddTimer(string? key, double duration, TimerManagerHandler? handler, params object?[] args)
        => Enqueue(key, TIMER_MODE.NORMAL, duration, handler, args);

    /// <summary>
    /// Calls the handler repeatedly, each time after the duration in seconds. False without a name or with a negative duration.
    /// </summary>
    public static bool AddTimerRepeat(string? key, double duration, TimerManagerHandler? handler, params object?[] args)
        => Enqueue(key, TIMER_MODE.REPEAT, duration, handler, args);

    /// <summary>Calls the handler in the next update and then every second, with the seconds left, down to 0.</summary>
    public static bool AddTimerCount(string? key, double duration, TimerManagerCountHandler? handler, params object?[] args)
        => Enqueue(key, TIMER_MODE.COUNTTIME, duration, handler == null ? null : tick => handler((int)tick[0]!, (object?[])tick[1]!), args);

    /// <summary>Calls the handler once after the duration in seconds, or at once if it is negative. False without a name.</summary>
    public static bool AddDelayTimer(string? key, double duration, TimerManagerHandler? handler, params object?[] args)
    {
        if (string.IsNullOrEmpty(key))
            return false;
        if (duration < 0)
        {
            handler?.Invoke(args);
            return true;
        }

        s_timerList[key] = new Timer(key, TIMER_MODE.DELAYTIME, duration, handler, args);
        s_destroyTimerList.Remove(key);
        s_addTimerList.Remove(key);
        return true;
    }

    public static bool Destroy(string key)
    {
        s_destroyTimerList.Add(key);
        s_addTimerList.Remove(key);
        return true;
    }

    /// <summary>Whether a timer of that name will still fire. One that fires only once counts until its handler has returned.</summary>
    public static bool IsHaveTimer(string key)
        => !s_destroyTimerList.Contains(key) && (s_timerList.ContainsKey(key) || s_addTimerList.ContainsKey(key));

    /// <summary>Whether a timer of that name is running. Changes since the last update may not count yet.</summary>
    public static bool IsRunning(string key) => s_timerList.ContainsKey(key);

    /// <summary>Gives a running timer another handler.</summary>
    public static void RefreshTimer(string key, TimerManagerHandler? handler)
    {
        if (s_timerList.TryGetValue(key, out Timer? timer))
            timer.Handler = handler;
    }

    public static void ClearTimer()
    {
        s_destroyTimerList.Clear();
        s_addTimerList.Clear();
        s_timerList.Clear();
    }

    /// <summary>Destroys the running timers whose names have the prefix. Those started since the last update may stay.</summary>
    public static void ClearTimerWithPrefix(string prefix)
    {
        foreach (string key in s_timerList.mList)
        {
            if (key.StartsWith(prefix, StringComparison.Ordinal))
                Destroy(key);
        }
    }

    /// <summary>
    /// Runs the timers that are due. <paramref name="now"/> is in seconds since any fixed moment, and goes on while the game is paused.
    /// </summary>
    public static void Update(double now)
    {
        if (now < s_now)
            ShiftStartTimes(s_now - now);
        s_now = now;
        foreach (string key in s_destroyTimerList)
            s_timerList.Remove(key);
        s_destroyTimerList.Clear();

        foreach (string key in s_addTimerList.mList)
            s_timerList[key] = s_addTimerList[key];
        s_addTimerList.Clear();

        int count = s_timerList.Count;
        for (int i = 0; i < count && i < s_timerList.Count; i++)
        {
            // An earlier handler may have destroyed or replaced it.
            string key = s_timerList.mList[i];
            if (!s_destroyTimerList.Contains(key) && !s_addTimerList.ContainsKey(key))
                Run(s_timerList[key]);
        }
    }

    /// <summary>Called when the clock was reset. Timers keep their remaining time.</summary>
    private static void ShiftStartTimes(double seconds)
    {
        foreach (var list in (DictionaryEx<string, Timer>[])[s_timerList, s_addTimerList])
            foreach (string key in list.mList)
            {
                list[key].StartTime -= seconds;
                list[key].LastCountTime -= seconds;
            }
    }

    private static bool Enqueue(string? key, TIMER_MODE mode, double duration, TimerManagerHandler? handler, object?[] args)
    {
        if (string.IsNullOrEmpty(key) || duration < 0)
            return false;

        s_addTimerList[key] = new Timer(key, mode, duration, handler, args);
        s_destroyTimerList.Remove(key);
        return true;
    }

    private static void Run(Timer timer)
    {
        try
        {
            switch (timer.Mode)
            {
                case TIMER_MODE.NORMAL when timer.TimeLeft == 0:
                case TIMER_MODE.DELAYTIME when s_now - timer.StartTime > timer.Duration:
                    timer.Handler?.Invoke(timer.Args);
                    End(timer);
                    break;
                case TIMER_MODE.REPEAT when timer.TimeLeft == 0:
                    timer.Handler?.Invoke(timer.Args);
                    timer.StartTime = s_now;
                    break;
                case TIMER_MODE.COUNTTIME when s_now - timer.LastCountTime > CountIntervalSeconds:
                    Count(timer);
                    break;
            }
        }
        catch (Exception exception)
        {
            End(timer);
            LogSystem.LogError(ErrorPrefix(timer.Mode), exception);
        }
    }

    private static void Count(Timer timer)
    {
        timer.LastCountTime = s_now;
        double remaining = timer.TimeLeft;
        if (remaining == 0)
            End(timer);
        timer.Handler?.Invoke([(int)Math.Ceiling(remaining), timer.Args]);
    }

    // The handler may have started a new timer under the name, which has to stay.
    private static void End(Timer timer)
    {
        bool replaced = s_addTimerList.ContainsKey(timer.Name) || s_timerList.GetValueOrDefault(timer.Name) != timer;
        if (!replaced)
            Destroy(timer.Name);
    }

    private static string ErrorPrefix(TIMER_MODE mode) => mode switch
    {
        TIMER_MODE.DELAYTIME => "Time event catch 1",
        TIMER_MODE.COUNTTIME => "Time event catch2 ",
        _ => "",
    };
}
