using Orrin.Client.App;
using Orrin.Framework.Events;
using Orrin.Framework.Net;

namespace Orrin.Client.Login;

/// <summary>
/// While the player is in a scene, traces measure how long the server takes to answer, and end a connection that has gone silent.
/// </summary>
public sealed partial class Game
{
    private const string M_STR_PING_TIMER = "__PingTimer__";

    /// <summary>So many ticks may a trace stay unanswered before the silence counts.</summary>
    private const int M_F_PING_TIMER_VALUE = 3;

    private const int ShortestPingInterval = 500;
    private const int TraceHeartbeat = 2;

    /// <summary>Milliseconds above which an answer was late rather than slow: part of the time it waited for the frame.</summary>
    private const long LatePing = 1000;
    private const long ShortestLatePing = 200;

    private int m_nPingInterval;
    private int m_nPingCounter;
    private int m_nNetTimeoutCount;
    private bool m_bPinging;
    private bool m_bPingEnabled;
    private int m_nWifiLoaddingId = -1;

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
        m_nPingInterval = Math.Max(ShortestPingInterval, GameConfigManager.GetIntVal("PingInterval"));
    }

    public void EnbalePing(bool bEnable)
    {
        m_bPingEnabled = bEnable;
        if (bEnable && !TimerManager.IsHaveTimer(M_STR_PING_TIMER))
            TimerManager.AddTimerRepeat(M_STR_PING_TIMER, Math.Max(1, m_nPingInterval / 1000), _ => OnPingTimer());
        ForgetSilence();
    }

    private void OnPingTimer()
    {
        if (!m_bPingEnabled)
            return;
        if (m_gameCore.GetMainNet() is not { } net || !net.IsConnected())
        {
            EnbalePing(false);
            return;
        }

        m_nPingCounter++;
        if (!m_bPinging || EndWait(net))
            SendTrace();
    }

    /// <summary>Whether an unanswered trace has waited long enough for the next one. The connection may end here.</summary>
    private bool EndWait(IClientNetwork net)
    {
        PingValue = (long)m_nPingInterval * m_nPingCounter;
        if (m_nPingCounter < M_F_PING_TIMER_VALUE)
            return false;

        long silence = SteadyClock.Milliseconds - net.GetLastRecvTime() * 1000;
        if (silence >= NetTimeOut && ++m_nNetTimeoutCount >= NetMaxTimeOutCount)
        {
            if (Config.useLoginLog)
                LoginLogicLog.GetInstance().StartLog(LoginLogicLog.LogType.Login_net_broken);
            net.Close(EmSocketReason.EM_SOCKET_CLOSE_HB_TIMEOUT, bForceClear: false);
            EnbalePing(false);
            return false;
        }

        m_nPingCounter = 0;
        m_bPinging = false;
        if (m_nWifiLoaddingId < 0)
            m_nWifiLoaddingId = ShowLoadding(PropmtTipText.LOADDING_TIP_WIFI_BAD, true, 0);
        return true;
    }

    private void SendTrace()
    {
        // On a bad line every second one has to do.
        if (PingValue > LatePing && m_nPingCounter % 2 == 1)
            return;
        LoginNews.Fire<SysEventNetHeartbeat>(news => (news.HeartType, news.NetId) = (TraceHeartbeat, 0));
        m_bPinging = true;
        m_nPingCounter = 0;
    }

    private void OnTraceAnswer(SysEventServerMsgTracert news)
    {
        ForgetSilence();
        PingValue = news.CostTime <= LatePing
            ? news.CostTime
            : Math.Max(ShortestLatePing, news.CostTime - (SteadyClock.Milliseconds - m_nLaststamp));
    }

    private void ForgetSilence()
    {
        HideLoadding(m_nWifiLoaddingId);
        m_nWifiLoaddingId = -1;
        m_bPinging = false;
        m_nPingCounter = 0;
        m_nNetTimeoutCount = 0;
    }
}
