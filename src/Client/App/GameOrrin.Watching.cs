using Orrin.Client.MainView;
using Orrin.Client.Presentation;

namespace Orrin.Client.App;

/// <summary>Dims the screen for a player who rests, and offers a simpler picture when the game stays slow.</summary>
public sealed partial class GameOrrin
{
    private const string IDLESTATECHECK = "IdleStateCheck";
    private const string FpsTimer = "CheckFps";
    private const string FpsCountTimer = "CheckFpsCount";
    private const double IdleInterval = 1;
    private const double UpdateInterval = 0.5;

    /// <summary>After so many seconds in the best quality the offer comes in any case.</summary>
    private const double ForceUpdateFpsInterval = 1800;

    private static bool s_isShielded;
    private bool _bSetBright;
    private bool _bInputOrTouch;
    private double _lastIIdleInterval;
    private int _minFps;
    private bool _bUpdateFps;
    private bool _bReduceFps;
    private double _lastInterval;
    private int _frames;

    /// <summary>The offer that comes in any case shows; the main window clears this when it goes.</summary>
    public static bool forceUpdateFps { get; set; }

    /// <summary>Keeps the screen bright, whatever the player does.</summary>
    public static bool BShield
    {
        set => s_isShielded = value;
    }

    /// <summary>Looks at the speed again and again; the main window shows the offer.</summary>
    public void CheckFps(PlayerMainPanel? panel)
    {
        _minFps = GameConfigManager.GetIntVal("MinFps");
        float every = GameConfigManager.GetFloatVal("CheckTime"), during = GameConfigManager.GetFloatVal("CheckTimeCount");
        if (every > 0)
            TimerManager.AddTimerRepeat(FpsTimer, every, _ => BeginFpsCheck(panel, during));
        else
            TimerManager.Destroy(FpsTimer);
    }

    protected override void OnPaused() => Rest();

    protected override void OnResumed() => Rest();

    protected override void OnQuitting() => ResetBright();

    private void Rest()
    {
        ResetBright();
        _bReduceFps = false;
    }

    private void CheckScreenBright()
    {
        if (ObjectManager.mRole == null || s_isShielded)
        {
            if (_bSetBright)
                ResetBright();
            return;
        }

        _bInputOrTouch |= World.Input.IsBusy;
        double now = World.Clock.RealTime;
        if (now - _lastIIdleInterval <= IdleInterval)
            return;
        _lastIIdleInterval = now;
        if (_bInputOrTouch)
        {
            ResetBright();
            return;
        }

        int delay = GameConfigManager.GetIntVal("IdleStateCheckDelay");
        if (delay > 0 && !_bSetBright && !TimerManager.IsHaveTimer(IDLESTATECHECK))
            TimerManager.AddDelayTimer(IDLESTATECHECK, delay, _ => Dim(true));
    }

    private void ResetBright()
    {
        TimerManager.Destroy(IDLESTATECHECK);
        _bInputOrTouch = false;
        if (_bSetBright)
            Dim(false);
    }

    private void Dim(bool isDark)
    {
        _bSetBright = isDark;
        PlatformUtils.SetScreenBrightness(!isDark);
    }

    private void BeginFpsCheck(PlayerMainPanel? panel, float seconds)
    {
        _bReduceFps = true;
        TimerManager.AddTimerCount(FpsCountTimer, seconds, (left, _) =>
        {
            (_lastInterval, _frames, _bUpdateFps) = (World.Clock.RealTime, 0, true);
            if (left <= 0 && panel != null)
                OfferLess();
        });

        double now = World.Clock.RealTime;
        if (SystemSetting.ImageQuality != GameQuality.HIGH || now - SystemSetting.selectHQTimePoint < ForceUpdateFpsInterval)
            return;
        SystemSetting.selectHQTimePoint = now;
        forceUpdateFps = true;
        PlayerMainPanel.Get<PictureOffer>()?.RefreshDownFrameObj(true, true);
    }

    private void OfferLess()
    {
        if (_bReduceFps && SystemSetting.ImageQuality != GameQuality.SUPER_LOW && SystemSetting.CheckFps)
            PlayerMainPanel.Get<PictureOffer>()?.RefreshDownFrameObj(true, false);
        else if (!forceUpdateFps)
            PlayerMainPanel.Get<PictureOffer>()?.RefreshDownFrameObj(false, false);
    }

    /// <summary>One fast half second is enough: the game isn't slow.</summary>
    private void UpdateFps()
    {
        if (!_bUpdateFps)
            return;
        _frames++;
        double passed = World.Clock.RealTime - _lastInterval;
        if (passed <= UpdateInterval)
            return;
        _bUpdateFps = false;
        if (_frames / passed > _minFps)
            _bReduceFps = false;
    }
}
