/*
 * Runs two independent watches. For dimming, CheckScreenBright gathers input and, about once a
 * second, either restores the brightness or starts a timer that dims the screen. For the picture
 * quality, CheckFps starts a repeating timer: each BeginFpsCheck presumes the game is slow, a
 * counting timer starts measurements that UpdateFps finishes, and OfferLowerQuality acts on the
 * result. UpdateFps has to be called once per frame, since it counts its own calls.
 */
using Orrin.Client.MainView;
using Orrin.Client.Presentation;

namespace Orrin.Client.App;

/// <summary>Dims the screen when the player is idle, and offers a lower picture quality.</summary>
public sealed partial class GameOrrin
{
    private const string DimTimer = "IdleStateCheck";
    private const string FpsTimer = "CheckFps";
    private const string FpsCountTimer = "CheckFpsCount";
    private const double IdleCheckSeconds = 1;
    private const double MeasureSeconds = 0.5;

    /// <summary>Seconds at the best quality after which the offer comes in any case.</summary>
    private const double ForcedOfferSeconds = 1800;

    /// <summary>
    /// Takes effect at the next CheckScreenBright, which brightens a dimmed screen and starts no
    /// new timer while this is true.
    /// </summary>
    private static bool s_keepsBright;
    private bool _isDimmed;
    private bool _hasInput;
    private double _lastIdleCheck;
    private int _minFps;
    private bool _isMeasuring;
    private bool _isSlow;
    private double _measureStart;
    private int _frames;

    /// <summary>While true, a good frame rate doesn't hide the offer.</summary>
    public static bool forceUpdateFps { get; set; }

    /// <summary>Prevents the dimming.</summary>
    public static bool BShield
    {
        set => s_keepsBright = value;
    }

    /// <summary>Starts the periodic check of the frame rate, if the configuration asks for one. The main window shows the offer.</summary>
    public void CheckFps(PlayerMainPanel? panel)
    {
        _minFps = GameConfigManager.GetIntVal("MinFps");
        float interval = GameConfigManager.GetFloatVal("CheckTime"), duration = GameConfigManager.GetFloatVal("CheckTimeCount");
        if (interval > 0)
            TimerManager.AddTimerRepeat(FpsTimer, interval, _ => BeginFpsCheck(panel, duration));
        else
            TimerManager.Destroy(FpsTimer);
    }

    protected override void OnPaused() => ResetIdle();

    protected override void OnResumed() => ResetIdle();

    protected override void OnQuitting() => ResetBright();

    /// <summary>
    /// Clearing _isSlow makes a check that is under way end without finding the game slow; the next
    /// BeginFpsCheck sets it again.
    /// </summary>
    private void ResetIdle()
    {
        ResetBright();
        _isSlow = false;
    }

    private void CheckScreenBright()
    {
        if (ObjectManager.mRole == null || s_keepsBright)
        {
            if (_isDimmed)
                ResetBright();
            return;
        }

        // Collected on every call, so that a short touch between two checks isn't lost.
        _hasInput |= World.Input.IsBusy;
        double now = World.Clock.RealTime;
        if (now - _lastIdleCheck <= IdleCheckSeconds)
            return;
        _lastIdleCheck = now;
        if (_hasInput)
        {
            ResetBright();
            return;
        }

        int delay = GameConfigManager.GetIntVal("IdleStateCheckDelay");
        // A timer that is already running is left alone; restarting it at each check would keep
        // pushing the dimming back. A delay of zero or less turns dimming off.
        if (delay > 0 && !_isDimmed && !TimerManager.IsHaveTimer(DimTimer))
            TimerManager.AddDelayTimer(DimTimer, delay, _ => Dim(true));
    }

    private void ResetBright()
    {
        TimerManager.Destroy(DimTimer);
        _hasInput = false;
        if (_isDimmed)
            Dim(false);
    }

    private void Dim(bool isDark)
    {
        _isDimmed = isDark;
        PlatformUtils.SetScreenBrightness(!isDark);
    }

    private void BeginFpsCheck(PlayerMainPanel? panel, float seconds)
    {
        _isSlow = true;
        // Each tick starts a new measurement and drops an unfinished one. The last tick decides at
        // once, so the measurement it starts comes too late to count.
        TimerManager.AddTimerCount(FpsCountTimer, seconds, (left, _) =>
        {
            (_measureStart, _frames, _isMeasuring) = (World.Clock.RealTime, 0, true);
            if (left <= 0 && panel != null)
                OfferLowerQuality();
        });

        double now = World.Clock.RealTime;
        if (SystemSetting.ImageQuality != GameQuality.HIGH || now - SystemSetting.selectHQTimePoint < ForcedOfferSeconds)
            return;
        // Restarts the waiting time: after an offer at 1900 seconds, the next forced one comes at
        // 3700 at the earliest.
        SystemSetting.selectHQTimePoint = now;
        forceUpdateFps = true;
        PlayerMainPanel.Get<PictureOffer>()?.RefreshDownFrameObj(true, true);
    }

    private void OfferLowerQuality()
    {
        if (_isSlow && SystemSetting.ImageQuality != GameQuality.SUPER_LOW && SystemSetting.CheckFps)
            PlayerMainPanel.Get<PictureOffer>()?.RefreshDownFrameObj(true, false);
        else if (!forceUpdateFps)
            PlayerMainPanel.Get<PictureOffer>()?.RefreshDownFrameObj(false, false);
    }

    /// <summary>A single fast half second shows that the game isn't slow.</summary>
    private void UpdateFps()
    {
        if (!_isMeasuring)
            return;
        _frames++;
        double passed = World.Clock.RealTime - _measureStart;
        if (passed <= MeasureSeconds)
            return;
        _isMeasuring = false;
        // For example, 26 frames in 0.52 seconds are 50 per second, which clears the suspicion if
        // MinFps is 30.
        if (_frames / passed > _minFps)
            _isSlow = false;
    }
}
