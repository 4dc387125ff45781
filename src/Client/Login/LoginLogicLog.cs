using System.Globalization;
using Orrin.Client.App;

namespace Orrin.Client.Login;

/// <summary>
/// Measures the steps of a login. The spinner shows the current one. Callers only use it if the profile enables it, and never pass a
/// secret.
/// </summary>
public sealed class LoginLogicLog
{
    private const int SpinnerTimeoutSeconds = 10;

    private static readonly LoginLogicLog s_instance = new();

    private readonly LoginLogicLogInfo _log = new();
    private bool _bStartLog = true;

    public enum LogType
    {
        LimitMemory = 0,
        Login_sdk = 1,
        Login_web = 2,
        Login_list_srv = 3,
        Login_game_srv = 4,
        Login_msg_version = 5,
        Login_create_role_begin = 6,
        Login_Select_role_begin = 7,
        Login_entry_scene = 8,
        Login_user = 9,
        Login_net_broken = 10,
        Login_ExitRole = 11,
        Login_ExitRoleSuccess = 12,
        Login_ExitRoleStatus1 = 13,
        Login_ExitRoleStatus2 = 14,
        Login_ServerErrorCode = 15,
        SocketClose = 16,
        VoiceError = 17,
        None = 18,
    }

    /// <summary>The current step, or the last one. The numeric times are in ticks of 100 nanoseconds.</summary>
    public sealed class LoginLogicLogInfo
    {
        public LogType lastLogType = LogType.None;
        public LogType logType = LogType.None;
        public long phaseCostTime = DateTime.Now.Ticks;
        public int result;
        public string platform = "";
        public string time = "";
        public long costTime;
        public Dictionary<string, string> extraData = [];
    }

    public static LoginLogicLog GetInstance() => s_instance;

    /// <summary>Converts the data of a step to texts.</summary>
    public static Dictionary<string, string> Data(ReadOnlySpan<(string Name, object Value)> data)
    {
        var texts = new Dictionary<string, string>();
        foreach (var (name, value) in data)
            texts[name] = Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
        return texts;
    }

    /// <param name="bContinue">The total time continues from the previous step, which must not have ended.</param>
    /// <param name="bNoUI">Doesn't change the spinner.</param>
    /// <param name="bNoAnalytics">Sends no record to the analytics service.</param>
    public void StartLog(LogType logType, Dictionary<string, string>? extraData = null, bool bContinue = false,
        bool bNoUI = false, bool bNoAnalytics = false)
    {
        long now = DateTime.Now.Ticks;
        _bStartLog = true;
        (_log.lastLogType, _log.logType) = (_log.logType, logType);
        _log.result = 0;
        _log.platform = PlatformUtils.sdkChannelInfo.channelName;
        _log.extraData = extraData ?? [];
        _log.time = DateTime.Now.ToString(CultureInfo.CurrentCulture);
        _log.phaseCostTime = now - _log.phaseCostTime;
        if (!bContinue)
            _log.costTime = now;
        if (!bNoUI)
            PostToUILoadingPanel();
        if (!bNoAnalytics)
            PostToAnalytics(bStart: true);
        _log.phaseCostTime = now;
    }

    /// <summary>Ends the current step. While the connection is lost, the ends of other steps are ignored.</summary>
    /// <param name="result">1 for success.</param>
    public void EndLog(LogType logType, int result, Dictionary<string, string>? extraData = null)
    {
        if (!_bStartLog || (_log.logType == LogType.Login_net_broken && logType != LogType.Login_net_broken))
            return;
        long now = DateTime.Now.Ticks;
        _bStartLog = false;
        _log.logType = logType;
        _log.costTime = now - _log.costTime;
        _log.phaseCostTime = now - _log.phaseCostTime;
        _log.time = DateTime.Now.ToString(CultureInfo.CurrentCulture);
        _log.result = result;
        _log.extraData = extraData ?? [];
        UIManager.HideUILoadingPanel();
        PostToAnalytics(bStart: false);
        _log.phaseCostTime = now;
    }

    /// <summary>The displayed name of a step, by default of the current one.</summary>
    public string GetLogTypeName(string logName = "") =>
        Config.GetUdpateLangage("str" + (logName.Length > 0 ? logName : _log.logType.ToString()));

    public void PostToUILoadingPanel() => UIManager.OpenUILoadingPanel(GetLogTypeName(), SpinnerTimeoutSeconds);

    /// <summary>Would send a record to an analytics service; there is none.</summary>
    public void PostToAnalytics(LogType logType, Dictionary<string, string> dic) { }

    private void PostToAnalytics(bool bStart)
    {
        var record = new Dictionary<string, string>
        {
            ["LogTime"] = _log.time,
            ["LogPhaseTime"] = $"{_log.phaseCostTime / TimeSpan.TicksPerMillisecond}ms",
            ["LogName"] = Config.GetUdpateLangage(bStart ? "strLogin_LogStart" : "strLogin_LogEnd") + GetLogTypeName(),
        };
        if (bStart)
            record["LogLastType"] = _log.lastLogType.ToString();
        else
            record["LogCostTime"] = $"{_log.costTime / TimeSpan.TicksPerMillisecond}ms";
        foreach (var (name, value) in _log.extraData)
            record[name] = value;
        PostToAnalytics(_log.logType, record);
    }
}
