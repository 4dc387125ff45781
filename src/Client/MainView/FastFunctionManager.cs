namespace Orrin.Client.MainView;

/// <summary>Which quick functions the server has opened, and when they close.</summary>
public static class FastFunctionManager
{
    /// <summary>
    /// 0 for functions that stay open, negative for closed ones. Otherwise the local time at which the function closes, in seconds since
    /// the year 1.
    /// </summary>
    private static readonly OrderedDictionary<FunctionType, long> s_functionList = [];

    private static readonly Listeners<(FunctionType Function, long State)> s_functionPromptCallBack = new();

    public enum FunctionType
    {
        COMPENSATION = 0,
        TEAM = 1,
        HELP = 2,
        LEADER = 3,
        IMPEACH = 4,
        DINNER = 5,
        GUILD = 6,
        TRANSPORT = 7,
        GIFT = 8,
        KINGWELFARE = 9,
        CROSSFIGHT_APPLY = 10,
        CROSSFIGHT_ENTER = 11,
        TEAM_TREASURY_SEEKING = 12,
        BLACKSTORE = 13,
        GUILDHELP = 14,
        FIRWWORKS = 15,
        NATIONALACTIVITY = 16,
        TEACHERLIST = 17,
        PUPILLIST = 18,
        TEACHER_PUPIL_TASK = 19,
    }

    private static long Now => DateTime.Now.Ticks / TimeSpan.TicksPerSecond;

    /// <summary>Removes all functions and listeners.</summary>
    public static void Init()
    {
        s_functionPromptCallBack.Clear();
        s_functionList.Clear();
    }

    /// <summary>Calls a listener for each known function now, and later whenever one is set.</summary>
    public static void AddFunctionPromptCallback(Action<(FunctionType Function, long State)> callback)
    {
        foreach (var (type, state) in s_functionList)
            callback((type, state));
        s_functionPromptCallBack.Add(callback);
    }

    public static void RemoveFunctionPromptCallback(Action<(FunctionType Function, long State)> callback) =>
        s_functionPromptCallBack.Remove(callback);

    /// <param name="seconds">0 opens it for good, a negative number closes it.</param>
    public static void SetFunctionOpenOrClose(FunctionType type, int seconds)
    {
        long state = seconds < 1 ? seconds : Now + seconds;
        s_functionList[type] = state;
        s_functionPromptCallBack.Raise((type, state));
    }

    public static bool GetFunctionActive(FunctionType type) =>
        s_functionList.TryGetValue(type, out long state) && (state == 0 || state > Now);
}
