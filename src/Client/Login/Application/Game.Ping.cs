using Orrin.Client.App;
using Orrin.Framework.Events;
using Orrin.Framework.Net;

namespace Orrin.Client.Login;

/// <summary>
/// Measures the latency while the player is in a scene, with messages that are called traces, and closes a connection that no longer
/// answers.
/// </summary>
public sealed partial class Game
{
    private const string PingTimer = "__PingTimer__";

    /// <summary>After so many ticks an unanswered trace may count as a timeout.</summary>
    private const int TimeoutTicks = 3;

    private const int MinIntervalMilliseconds = 500;
    private const int TraceHeartbeat = 2;

    /// <summary>If an answer takes longer, the time since the last frame is subtracted from the latency.</summary>
    private const long MaxExactPingMilliseconds = 1000;
    private const long MinLatePingMilliseconds = 200;

    private int _nPingInterval;
    private int _nPingCounter;
    private int _nNetTimeoutCount;
    private bool _bPinging;
    private bool _bPingEnabled;
    private int _nWifiLoadingId = -1;

    /// <summary>The displayed latency in milliseconds.</summary>
    public long PingValue { get; set; }

    /// <summary>Milliseconds of silence that count as one timeout.</summary>
    public int NetTimeOut { get; set; }

    /// <summary>The number of timeouts after which the connection is closed, if no trace is answered meanwhile.</summary>
    public int NetMaxTimeOutCount { get; set; }

    private void ReadPingSettings()
    {
        NetTimeOut = GameConfigManager.GetIntVal("NET_HB_TIME_OUT") is var time and > 0 ? time : 5000;
        NetMaxTimeOutCount = GameConfigManager.GetIntVal("NET_HB_CONTINUE_COUNT") is var count and > 0 ? count : 4;
        _nPingInterval = Math.Max(MinIntervalMilliseconds, GameConfigManager.GetIntVal("PingInterval"));
    }

    public void EnbalePing(bool bEnable)
    {
        _bPingEnabled = bEnable;
        if (bEnable && !TimerManager.IsHaveTimer(PingTimer))
            TimerManager.AddTimerRepeat(PingTimer, Math.Max(1, _nPingInterval / 1000), _ => OnPingTimer());
        ResetPing();
    }

    private void OnPingTimer()
    {
        if (!_bPingEnabled)
            return;
        if (_gameCore.GetMainNet() is not { } net || !net.IsConnected())
        {
            EnbalePing(false);
            return;
        }

        _nPingCounter++;
        if (!_bPinging || CheckTimeout(net))
            SendTrace();
    }

    /// <summary>Whether an unanswered trace has timed out, so that the next one can be sent. May close the connection.</summary>
    private bool CheckTimeout(IClientNetwork net)
    {
        PingValue = (long)_nPingInterval * _nPingCounter;
        if (_nPingCounter < TimeoutTicks)
            return false;

        long silence = SteadyClock.Milliseconds - net.GetLastRecvTime() * 1000;
        if (silence >= NetTimeOut && ++_nNetTimeoutCount >= NetMaxTimeOutCount)
        {
            if (Config.useLoginLog)
                LoginLogicLog.GetInstance().StartLog(LoginLogicLog.LogType.Login_net_broken);
            net.Close(EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, bForceClear: false);
            EnbalePing(false);
            return false;
        }

        _nPingCounter = 0;
        _bPinging = false;
        if (_nWifiLoadingId < 0)
            _nWifiLoadingId = ShowLoadding(PropmtTipText.LOADDING_TIP_WIFI_BAD, true, 0);
        return true;
    }

    private void SendTrace()
    {
        // On a slow connection, the first tick after an answer sends no trace.
        if (PingValue > MaxExactPingMilliseconds && _nPingCounter % 2 == 1)
            return;
        LoginEvents.Fire<SysEventNetHeartbeat>(args => (args.HeartType, args.NetId) = (TraceHeartbeat, 0));
        _bPinging = true;
        _nPingCounter = 0;
    }

    private void OnTraceAnswered(SysEventServerMsgTracert args)
    {
        ResetPing();
        PingValue = args.CostTime <= MaxExactPingMilliseconds
            ? args.CostTime
            : Math.Max(MinLatePingMilliseconds, args.CostTime - (SteadyClock.Milliseconds - _nLaststamp));
    }

    private void ResetPing()
    {
        HideLoadding(_nWifiLoadingId);
        _nWifiLoadingId = -1;
        _bPinging = false;
        _nPingCounter = 0;
        _nNetTimeoutCount = 0;
    }
}
