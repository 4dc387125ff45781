using Orrin.Client.App;
using Orrin.Framework.Events;
using Orrin.Framework.Net;

namespace Orrin.Client.Login;

/// <summary>
/// While the player is in a scene, traces measure how long the server takes to answer, and end a connection that has gone silent.
/// </summary>
public sealed partial class Game
{
    private const string PingTimer = "__PingTimer__";

    /// <summary>So many ticks may a trace stay unanswered before the silence counts.</summary>
    private const int PingTimerValue = 3;

    private const int ShortestPingInterval = 500;
    private const int TraceHeartbeat = 2;

    /// <summary>Milliseconds above which an answer was late rather than slow: part of the time it waited for the frame.</summary>
    private const long LatePing = 1000;
    private const long ShortestLatePing = 200;

    private int _nPingInterval;
    private int _nPingCounter;
    private int _nNetTimeoutCount;
    private bool _bPinging;
    private bool _bPingEnabled;
    private int _nWifiLoadingId = -1;

    /// <summary>The milliseconds that players see.</summary>
    public long PingValue { get; set; }

    /// <summary>Milliseconds of silence that count as one time-out.</summary>
    public int NetTimeOut { get; set; }

    /// <summary>So many time-outs in a row end the connection.</summary>
    public int NetMaxTimeOutCount { get; set; }

    private void ReadPingSettings()
    {
        NetTimeOut = GameConfigManager.GetIntVal("NET_HB_TIME_OUT") is var time and > 0 ? time : 5000;
        NetMaxTimeOutCount = GameConfigManager.GetIntVal("NET_HB_CONTINUE_COUNT") is var count and > 0 ? count : 4;
        _nPingInterval = Math.Max(ShortestPingInterval, GameConfigManager.GetIntVal("PingInterval"));
    }

    public void EnbalePing(bool bEnable)
    {
        _bPingEnabled = bEnable;
        if (bEnable && !TimerManager.IsHaveTimer(PingTimer))
            TimerManager.AddTimerRepeat(PingTimer, Math.Max(1, _nPingInterval / 1000), _ => OnPingTimer());
        ForgetSilence();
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
        if (!_bPinging || EndWait(net))
            SendTrace();
    }

    /// <summary>Whether an unanswered trace has waited long enough for the next one. The connection may end here.</summary>
    private bool EndWait(IClientNetwork net)
    {
        PingValue = (long)_nPingInterval * _nPingCounter;
        if (_nPingCounter < PingTimerValue)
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
        // On a bad line every second one has to do.
        if (PingValue > LatePing && _nPingCounter % 2 == 1)
            return;
        LoginNews.Fire<SysEventNetHeartbeat>(news => (news.HeartType, news.NetId) = (TraceHeartbeat, 0));
        _bPinging = true;
        _nPingCounter = 0;
    }

    private void OnTraceAnswer(SysEventServerMsgTracert news)
    {
        ForgetSilence();
        PingValue = news.CostTime <= LatePing
            ? news.CostTime
            : Math.Max(ShortestLatePing, news.CostTime - (SteadyClock.Milliseconds - _nLaststamp));
    }

    private void ForgetSilence()
    {
        HideLoadding(_nWifiLoadingId);
        _nWifiLoadingId = -1;
        _bPinging = false;
        _nPingCounter = 0;
        _nNetTimeoutCount = 0;
    }
}
